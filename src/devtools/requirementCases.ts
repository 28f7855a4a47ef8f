/** What the requirements test asks of the player who is loaded. */

interface Definition {
  requirementType: string;
  /**
   * One of the names in checkTypes. Only compare fills it, together with checkAmount, so a
   * definition fresh from type, counter or another small builder has neither yet.
   */
  checkType?: string;
  checkSubject?: string;
  /**
   * A number where resource names a currency, a string where a feature is named. The text subjects
   * of flags, counters and platforms go into checkSubject instead, and no case here fills both.
   */
  checkSubjectId?: number | string;
  checkAmount?: number;
  /**
   * Filled by logic alone. Each entry is a finished definition with a comparison of its own, and
   * entries may nest.
   */
  subRequirements?: Definition[];
}

/**
 * Plain data: a case says what to check and how to describe it, and nothing is evaluated here.
 * Cases come from the two builders below, or are written out where the comparison or the shape of
 * a set doesn't fit them.
 */
export interface RequirementCase {
  /**
   * Display text, which nothing ties to the check: holds('Flag "has_rated_app" == 1', ...) shows
   * "==" but stores GreaterThanOrEqualTo with 1. In cases the label is made from the comparison
   * itself, so there the two can't drift apart.
   */
  label: string;
  /**
   * Tells what it means when the check passes, or, in several of the written-out cases, which
   * result to expect, as in "One of two fails".
   */
  desc: string;
  /** Alone, or as the lists of a set. */
  requirement: Definition | { visible: Definition[]; unlock?: Definition[] };
}

/**
 * The signs a comparison may begin with. There is no "<=", and since the keys are plain strings
 * the compiler doesn't object to an unlisted sign: the lookup gives undefined and the definition
 * ends up without a check type. For whole numbers "< 6" says the same as "<= 5".
 */
const checkTypes: Record<string, string> = {
  ">=": "GreaterThanOrEqualTo",
  "==": "EqualTo",
  "!=": "NotEqualTo",
  "<": "LessThan",
  ">": "GreaterThan",
};

/**
 * Turns a readable comparison into the two fields of a definition. With resource(163600) and ">=
 * 100" the result has requirementType "ResourceRequirement", checkSubjectId 163600, checkType
 * "GreaterThanOrEqualTo" and checkAmount 100. The argument is copied, not changed, which lets
 * cases reuse one base definition for a whole list of comparisons.
 */
function compare(requirement: Definition, comparison: string): Definition {
  // Sign and amount must be parted by exactly one space. From ">=5" the split yields a single
  // piece, so the sign isn't found and the amount becomes NaN; the cast hides this from the
  // compiler.
  const [sign, amount] = comparison.split(" ") as [string, string];
  // The spread comes first, so a comparison that the requirement already carries is replaced.
  return { ...requirement, checkType: checkTypes[sign], checkAmount: Number(amount) };
}

/** One case for each comparison, with what it means. */
const cases = (
  what: string,
  requirement: Definition,
  comparisons: Record<string, string>,
  note = "",
): RequirementCase[] =>
  Object.entries(comparisons).map(([comparison, desc]) => ({
    label: `${what} ${comparison}${note}`,
    desc,
    requirement: compare(requirement, comparison),
  }));

/** What holds counts as 1. */
const holds = (label: string, desc: string, requirement: Definition): RequirementCase => ({
  label,
  desc,
  requirement: compare(requirement, ">= 1"),
});

/**
 * Adds the common ending: type("Ram") gives "RamRequirement". A type whose name lacks that ending
 * has to be spelled out, as never does.
 */
const type = (kind: string): Definition => ({ requirementType: `${kind}Requirement` });
/**
 * Currencies are told apart by number, not by name, so the label passed to cases is the only place
 * where a reader sees which one is meant.
 */
const resource = (checkSubjectId: number): Definition => ({ ...type("Resource"), checkSubjectId });
const counter = (checkSubject: string): Definition => ({ ...type("Counter"), checkSubject });
const flag = (checkSubject: string): Definition => ({ ...type("Flag"), checkSubject });
const history = (checkSubject: string): Definition => ({ ...type("PlayerHistory"), checkSubject });
/**
 * Like the three builders above it, this returns a definition without a comparison, which still
 * has to go through compare, cases or holds.
 */
const experiment = (checkSubject: string): Definition => ({ ...type("ExperimentVariant"), checkSubject });

/**
 * The comparison would fail if the 1 that True returns were really held against 0. The logic and
 * set cases built on this constant therefore also rest on True passing whatever its comparison
 * says.
 */
const always = compare(type("True"), "== 0");
/**
 * Built without type, because this type name has no "Requirement" at its end.
 */
const never = compare({ requirementType: "Unachieveable" }, "== 0");
/**
 * The amount passes through the text form that compare takes apart, so the space in the template
 * matters. levels(0) lets everybody through, while levels(9999) serves as a bar that a player is
 * expected to miss.
 */
const levels = (amount: number) => compare(type("TotalLevelsCompleted"), `>= ${amount}`);
/**
 * An operand for logic, so it needs its comparison here: holds adds one to the outermost
 * definition only.
 */
const isTutorialComplete = compare(flag("tutorial_complete"), ">= 1");
const isInstalled = compare(type("DaysSinceInstall"), ">= 0");

/**
 * Wraps finished definitions and leaves the outer one without a comparison. In holds("NOT(True)",
 * ...) the NotRequirement gets GreaterThanOrEqualTo 1 from holds, while the operand keeps its
 * EqualTo 0. Operands are stored by reference, and always and never occur in many cases, so
 * changing one in place would change them all.
 */
const logic = (kind: string, ...subRequirements: Definition[]): Definition => ({
  ...type(kind),
  subRequirements,
});

/**
 * Goes in as the note of cases and so lands behind the comparison, as in "XpLevel >= 5 (stub)".
 * Since holds takes a finished label, its stub cases write the mark out by hand.
 */
const STUB = " (stub)";

/**
 * Built once when the module loads, in the order written. Object.entries keeps the order of the
 * comparisons too, because keys such as ">= 10" are not integers, which would be sorted first.
 * That one subject is spread in twice, as Coins is, merely places its cases apart.
 */
export const requirementCases: readonly RequirementCase[] = [
  holds("TrueRequirement == 1", "Always passes", type("True")),
  {
    label: "TrueRequirement == 0",
    desc: "True returns 1, but check type is special-cased to always pass",
    requirement: always,
  },
  {
    label: "Unachieveable (always false)",
    desc: "Always-false sentinel; used to permanently hide content",
    requirement: never,
  },
  ...cases("TotalLevelsCompleted", type("TotalLevelsCompleted"), {
    ">= 0": "Every player",
    ">= 1": "Has completed a level",
    ">= 5": "Has completed 5 levels",
    ">= 10": "Has completed 10 levels",
    ">= 50": "Has completed 50 levels",
    ">= 100": "Has completed 100 levels",
    ">= 500": "Has completed 500 levels",
    ">= 1000": "Has completed 1000 levels",
    "== 0": "Has not completed any level",
    "!= 0": "Has completed some level",
    "< 10": "Has completed fewer than 10 levels",
    "> 0": "Has completed more than no level",
  }),
  ...cases("Coins", resource(163600), {
    ">= 0": "Every wallet",
    ">= 100": "Can pay 100 coins",
    ">= 10000": "Can pay 10000 coins",
  }),
  ...cases("PremiumCurrency", resource(163605), {
    ">= 0": "Every wallet",
    ">= 50": "Can pay 50 gems",
    ">= 500": "Can pay 500 gems",
    ">= 9999": "Can pay 9999 gems",
  }),
  ...cases("Xp", resource(163609), {
    ">= 0": "Every player",
    ">= 100": "Has earned 100 experience points",
  }),
  ...cases("Coins", resource(163600), { "== 0": "Has no coins" }),
  ...cases("PremiumCurrency", resource(163605), {
    "!= 0": "Has gems",
    "< 1000000": "Has less than a million gems",
  }),
  ...cases('Counter "games_played"', counter("games_played"), {
    ">= 0": "A counter that was never raised stands at 0",
    ">= 5": "Has been raised 5 times",
    ">= 100": "Has been raised 100 times",
  }),
  ...cases('Counter "ads_clicked"', counter("ads_clicked"), { "== 0": "Has never been raised" }),
  ...cases('Counter "shop_visits"', counter("shop_visits"), { ">= 1": "Has been raised" }),
  holds('Flag "tutorial_complete" == 1', "The flag is set", flag("tutorial_complete")),
  ...cases('Flag "tutorial_complete"', flag("tutorial_complete"), { "== 0": "The flag is not set" }),
  holds('Flag "has_rated_app" == 1', "The flag is set", flag("has_rated_app")),
  ...cases('Flag "has_rated_app"', flag("has_rated_app"), { "== 0": "The flag is not set" }),
  ...cases('Flag "ftue_done"', flag("ftue_done"), { ">= 1": "The flag is set" }),
  ...cases('Flag "onboarding_seen"', flag("onboarding_seen"), { "!= 0": "The flag is set" }),
  ...cases("DaysSinceInstall", type("DaysSinceInstall"), {
    ">= 0": "Every player whose clock is right",
    ">= 1": "Installed a day ago or earlier",
    ">= 3": "Installed 3 days ago or earlier",
    ">= 7": "Installed a week ago or earlier",
    ">= 14": "Installed 2 weeks ago or earlier",
    ">= 30": "Installed 30 days ago or earlier",
    ">= 90": "Installed 90 days ago or earlier",
    ">= 365": "Installed a year ago or earlier",
    "< 7": "Installed within the last week",
    "< 30": "Installed within the last 30 days",
  }),
  ...cases("UnixTimestamp", type("UnixTimestamp"), {
    "> 0": "The game clock is past 1970",
    "> 1700000000": "The game clock is past November 2023",
    "< 2000000000": "The game clock is before May 2033",
  }),
  ...cases("InstallDate", type("InstallDate"), {
    "> 0": "The date of installation is known",
    "> 1700000000": "Installed after November 2023",
    "< 2000000000": "Installed before May 2033",
  }),
  ...["web", "ios", "android"].map((checkSubject) =>
    holds(`Platform == "${checkSubject}"`, "The account was made there", {
      ...type("Platform"),
      checkSubject,
    }),
  ),
  ...cases("ReleaseBuild", type("ReleaseBuild"), { ">= 1": "Counts as a release" }, " (is prod)"),
  ...cases("ReleaseBuild", type("ReleaseBuild"), { "== 0": "Counts as a development build" }, " (is dev)"),
  ...cases('History "BonusWords"', history("BonusWords"), {
    ">= 0": "Every player",
    ">= 10": "Has found 10 bonus words",
  }),
  ...cases('History "AdsSeen"', history("AdsSeen"), {
    ">= 0": "Every player",
    ">= 1": "Has seen an interstitial",
  }),
  ...cases('History "SessionCount"', history("SessionCount"), {
    ">= 1": "Has begun a session",
    ">= 10": "Has begun 10 sessions",
  }),
  ...cases('History "TotalWordsFound"', history("TotalWordsFound"), { ">= 0": "Every player" }),
  ...cases('History "StarsEarned"', history("StarsEarned"), { ">= 0": "Every player" }),
  ...cases('History "LifetimeCoinsEarned"', history("LifetimeCoinsEarned"), { ">= 0": "Every player" }),
  ...[
    [
      "e_feature_settings_menu",
      "Recursive check: looks up the feature template and evaluates its requirements",
    ],
    ["e_feature_achievements", "Achievements are open to the player"],
    ["e_feature_shop", "The shop is open to the player"],
    ["e_feature_att", "The tracking question is open to the player"],
  ].map(([name, desc]) =>
    holds(`Feature "${name}" unlocked`, desc!, { ...type("FeatureUnlocked"), checkSubjectId: name }),
  ),
  holds("AND(True, True)", "Both hold", logic("And", always, always)),
  holds("AND(True, Unachieveable)", "One of two fails", logic("And", always, never)),
  holds("OR(True, Unachieveable)", "One of two holds", logic("Or", always, never)),
  holds("OR(Unachieveable, Unachieveable)", "Both fail", logic("Or", never, never)),
  holds("NOT(Unachieveable)", "The opposite of never", logic("Not", never)),
  holds("NOT(True)", "The opposite of always", logic("Not", always)),
  holds(
    "AND(Levels>=0, Flag tutorial)",
    "Every player who has done the tutorial",
    logic("And", levels(0), isTutorialComplete),
  ),
  holds(
    "OR(Levels>=1000, DaysSince>=0)",
    "Every player, whatever their levels",
    logic("Or", levels(1000), isInstalled),
  ),
  holds("NOT(Levels>=9999)", "Every player who has not seen it all", logic("Not", levels(9999))),
  {
    label: "Set: visible(True) + unlock(Levels>=0)",
    desc: "Visible and open",
    requirement: { visible: [always], unlock: [levels(0)] },
  },
  {
    label: "Set: visible(True) + unlock(Levels>=9999)",
    desc: "Visible but locked; feature shown but greyed out",
    requirement: { visible: [always], unlock: [levels(9999)] },
  },
  {
    label: "Set: visible(Unachieveable)",
    desc: "Not visible; entire feature is hidden from the player",
    requirement: { visible: [never] },
  },
  ...cases(
    "PremiumAccount",
    type("PremiumAccount"),
    { ">= 1": "Has a subscription, or plays for free", "== 0": "Has no subscription" },
    STUB,
  ),
  ...cases(
    'Experiment "test_exp"',
    experiment("test_exp"),
    { ">= 1": "Takes part in the experiment", "== 0": "Does not take part" },
    STUB,
  ),
  ...cases("XpLevel", type("XpLevel"), { ">= 5": "Has reached level 5" }, STUB),
  ...cases("SessionSeconds", type("SessionSeconds"), { ">= 60": "Has played for a minute" }, STUB),
  ...cases(
    "LifetimeSpend",
    type("LifetimeSpend"),
    { ">= 100": "Has paid a dollar or more", "== 0": "Has never paid" },
    STUB,
  ),
  ...cases("EngagementLevel", type("EngagementLevel"), { ">= 2": "Plays much today" }, STUB),
  ...cases("EventActive", type("EventActive"), { ">= 1": "The event with the id 0 is running" }, STUB),
  ...cases("DuelJourneyEventActive", type("DuelJourneyEventActive"), {
    "== 1":
      "Passes when a Duel Journey event is currently running on the server (has started, has not ended)",
  }),
  holds('Locale == "en" (stub)', "The game speaks English", { ...type("Locale"), checkSubject: "en" }),
  ...cases("English", type("English"), { ">= 1": "The game speaks English" }, STUB),
  holds('CountryCode == "US" (stub)', "The account is from there", {
    ...type("CountryCode"),
    checkSubject: "US",
  }),
  ...cases("RAM", type("Ram"), { ">= 2048": "The device has 2 GB of memory or more" }, STUB),
  holds('LeagueTier == "Gold" (stub)', "Is in that league", { ...type("LeagueTier"), checkSubject: "Gold" }),
];
