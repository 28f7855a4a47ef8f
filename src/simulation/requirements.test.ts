/*
 * Checks the requirement manager from the outside, with players built by `startTestWorld` and a
 * fixed time. Most cases go through `holds`, which builds a requirement from a few fields and asks
 * whether it is met. Tables cover the comparisons, the logical operators, the values read from the
 * player and the versions. The later tests follow features that depend on each other, the results
 * for whole sets, and the reading of JSON.
 */
import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { beforeEach, expect, test, vi } from "vitest";
import { Log } from "../core/log";
import { provide, services } from "../core/services";
import {
  RequirementCheckType as Check,
  RequirementSchema,
  RequirementSetSchema,
  RequirementType as Type,
} from "../schema/generated/game_pb";
import type { Player } from "./player";
import { startTestWorld } from "./testWorld";

type Init = MessageInitShape<typeof RequirementSchema>;
/**
 * A whole number of seconds, which matters below: `BigInt` throws on a fraction.
 */
const now = new Date(1_750_000_000_000);
/**
 * `create` fills in what a case leaves out. A requirement without a `checkType` is compared for
 * equality, and the tables below rely on that.
 */
const holds = (player: Player, requirement: Init) =>
  services.requirements.checkRequirement(create(RequirementSchema, requirement), player, now);

// The spies are set up afresh for each test, so that a warning expected in one can't come from
// another. They also keep the log silent.
beforeEach(() => {
  vi.restoreAllMocks();
  for (const level of ["Warn", "Info", "Error"] as const) vi.spyOn(Log, level).mockImplementation(() => {});
});

test("the player's value stands on the left of the comparison", () => {
  const player = startTestWorld({ player: { counters: { wins: 3 } } });
  // Returns those of the amounts 2, 3 and 4 for which the check holds, while the counter stands at
  // 3. `LessThan` thus gives [4], because 3 is less than 4.
  const passing = (checkType: Check) =>
    [2, 3, 4].filter((checkAmount) =>
      holds(player, {
        requirementType: Type.CounterRequirement,
        checkSubject: "wins",
        checkType,
        checkAmount,
      }),
    );
  expect(passing(Check.EqualTo)).toEqual([3]);
  expect(passing(Check.NotEqualTo)).toEqual([2, 4]);
  expect(passing(Check.LessThan)).toEqual([4]);
  expect(passing(Check.LessThanOrEqualTo)).toEqual([3, 4]);
  expect(passing(Check.GreaterThan)).toEqual([2]);
  expect(passing(Check.GreaterThanOrEqualTo)).toEqual([2, 3]);
  // A check type that has no comparison holds for no amount.
  expect(passing(9 as Check)).toEqual([]);
});

const yes = { requirementType: Type.TrueRequirement };
const no = { requirementType: Type.Unachieveable };
// The last column is the value that the operator must yield. With no operands, "or" and "and" give
// 1 but "not" gives 0. With several, "not" gives 1 when none of them holds.
test.each<[Type, Init[], number]>([
  [Type.OrRequirement, [], 1],
  [Type.OrRequirement, [no, yes], 1],
  [Type.OrRequirement, [no, no], 0],
  [Type.AndRequirement, [], 1],
  [Type.AndRequirement, [yes, no], 0],
  [Type.NotRequirement, [], 0],
  [Type.NotRequirement, [no, no], 1],
  [Type.NotRequirement, [no, yes], 0],
])("logical requirement %i of %j gives %i", (requirementType, subRequirements, checkAmount) => {
  const player = startTestWorld();
  expect(holds(player, { requirementType, subRequirements, checkAmount })).toBe(true);
  // The opposite amount must fail too; otherwise an operator that held whatever the amount would
  // go unnoticed.
  expect(holds(player, { requirementType, subRequirements, checkAmount: 1 - checkAmount })).toBe(false);
});

// The last column is the exact value expected, as equality is the default check. Types are given
// by name so that the test's title shows them.
test.each<[keyof typeof Type, Init, number]>([
  ["ResourceRequirement", { checkSubjectId: 5 }, 12],
  ["FlagRequirement", { checkSubject: "seen" }, 1],
  ["FlagRequirement", { checkSubject: "cleared" }, 0],
  ["PlayerHistoryRequirement", { checkSubject: "RvsSeen" }, 4],
  ["DaysSinceInstallRequirement", {}, 2],
  ["EngagementModValueRequirement", { checkSubject: "dau" }, 2],
  ["MaxTilesRequirement", {}, 2],
  ["OwnsTileRequirement", { checkSubjectId: 8 }, 1],
  ["AdFreeMinutesRequirement", {}, 1],
  ["AverageDailyTurnsCompletedRequirement", {}, 4],
  ["PremiumAccountRequirement", {}, 0],
  ["CountryCodeRequirement", { checkSubject: "US,CA" }, 1],
  ["RamRequirement", {}, 2048],
  ["LocaleRequirement", { checkSubject: "de,en" }, 1],
  // Nobody has started these managers.
  ["LeagueTierRequirement", { checkSubject: "Gold" }, 0],
  ["XpLevelRequirement", {}, 0],
  ["EventActiveRequirement", { checkSubjectId: 1 }, 0],
  ["WordStageCompletedRequirement", {}, 0],
])("%s looks at the player", (type, requirement, checkAmount) => {
  // Counts back from `now`, so a negative argument lies in the future: `seconds(-9)` is nine
  // seconds ahead.
  const seconds = (before: number) => ({ seconds: BigInt(now.getTime() / 1000 - before) });
  // Several values sit where rounding or mere presence decides. Two of the three expiring items
  // are still to run out, which gives 10 + 2 = 12. A flag of 2 counts as 1, empty tile states
  // count as owned, and 119 seconds without ads make one minute.
  const player = startTestWorld({
    player: {
      wallet: { 5: 10 },
      expiringWallet: { 5: { expirations: [seconds(-9), seconds(-9), seconds(9)] } },
      flags: { seen: 2, cleared: 0 },
      playerHistory: { rvsSeen: 4 },
      installDate: seconds(2.5 * 86_400),
      engagementModValues: { dau: 1.5 },
      cosmeticsState: { tileStates: { 8: {}, 9: {} } },
      adFreeDate: seconds(-119),
      recentDaysTurnsPlayed: [3, 4],
    },
  });
  expect(holds(player, { requirementType: Type[type], ...requirement, checkAmount })).toBe(true);
});

// The running version stands on the left: 1.2.3 is less than 1.2.4 and greater than 1.1.9.
test.each([
  ["1.2.3", Check.EqualTo, true],
  ["1.2.4", Check.LessThan, true],
  ["1.2.4", Check.GreaterThanOrEqualTo, false],
  ["1.1.9", Check.GreaterThan, true],
  ["1.2", Check.NotEqualTo, false],
])("version 1.2.3 against %s by check %i: %s", (checkSubject, checkType, expected) => {
  // Provides just the field that the version check reads; the cast spares the test the rest of the
  // environment.
  provide("environment", { version: "1.2.3" } as never);
  const requirement = { requirementType: Type.ApplicationVersionRequirement, checkSubject, checkType };
  expect(holds(startTestWorld(), requirement)).toBe(expected);
});

test("a feature is open when what it asks for is; features that ask for each other are not", () => {
  const asksFor = (requirement: Init) => ({ feature: { requirements: { unlock: [requirement] } } });
  const open = (checkSubjectId: number) => ({
    requirementType: Type.FeatureUnlockedRequirement,
    checkSubjectId,
    checkAmount: 1,
  });
  // Template 1 asks for nothing and is open, which opens 2. Template 3 asks for what can't be had,
  // and 4 and 5 wait for each other until the depth limit ends the circle.
  const player = startTestWorld({
    templates: { 1: {}, 2: asksFor(open(1)), 3: asksFor(no), 4: asksFor(open(5)), 5: asksFor(open(4)) },
  });
  expect([1, 2, 3, 4, 404].map((id) => holds(player, open(id)))).toEqual([true, true, false, false, false]);
  // The name is tried before the id, so the id 404, which has no template, does no harm here.
  expect(holds(player, { ...open(404), checkSubject: "template_2" })).toBe(true);
});

test("the first requirement that fails is told; nothing asked is nothing failed, but for skipping", () => {
  const player = startTestWorld();
  const { requirements } = services;
  // The two failing entries differ in `checkAmount` because `toEqual` compares by content: with
  // equal ones the test couldn't tell which was reported.
  const set = create(RequirementSetSchema, { visible: [yes], unlock: [yes, no, { ...no, checkAmount: 2 }] });
  expect(requirements.checkVisibleAndUnlocked(set, player, now)).toEqual({
    success: false,
    failedRequirement: set.unlock[1],
  });
  expect(requirements.checkVisibleAndUnlocked(undefined, player, now).success).toBe(true);
  // The set has no skip list, and that alone refuses the skip.
  expect(requirements.checkSkip(set, player, now).success).toBe(false);
});

test("requirements are read from JSON, whatever its spelling", () => {
  // Can be taken off the manager because it is a plain function that doesn't use `this`.
  const { parseRequirement } = services.requirements;
  const read = parseRequirement({
    requirement_type: "OrRequirement",
    checkType: "EQUALTO",
    check_amount: 1,
    subRequirements: [
      { requirementType: 11, checkSubjectId: "e_feature_shop" },
      { requirementType: "Nonsense", check_subject_id: 5, check_subjects: ["a", 1] },
    ],
  });
  expect(read).toMatchObject({
    requirementType: Type.OrRequirement,
    checkAmount: 1,
    subRequirements: [
      { requirementType: Type.FeatureUnlockedRequirement, checkSubject: "e_feature_shop", checkSubjectId: 0 },
      { requirementType: Type.UnknownRequirement, checkSubjectId: 5, checkSubjects: ["a", "1"] },
    ],
  });
  // The unknown name is reported, yet its requirement stays in the result with type 0 and its
  // other fields intact.
  expect(Log.Warn).toHaveBeenCalledWith('[RequirementParser] unknown requirementType "Nonsense"');
});
