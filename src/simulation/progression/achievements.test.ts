/*
 * Checks how achievements score, are claimed and describe themselves, by running commands against
 * a game that startAchievements sets up. Most tests define one achievement under FEAT, move its
 * score with a turn, a score command or scoreAchievements, and read the state back. Timers are
 * faked, so whatever waits on a timer moves on only when a test advances the clock.
 */
import type { MessageInitShape } from "@bufbuild/protobuf";
import { beforeEach, expect, test, vi } from "vitest";
import { Loc } from "../../core/texts/loc";
import { DAY_MS } from "../../core/timeUnits";
import {
  type AchievementScoreRequirementSchema,
  AchievementScoreActionType as Action,
  AchievementScoreRequirementType as Fact,
  GrantType,
  RequirementCheckType as Is,
  LocalizationSheet,
  RequirementType,
} from "../../schema/generated/game_pb";
import * as commands from "../commands";
import { NOW } from "../handlers/testGame";
import { markPlayerChanged } from "../playerChanges";
import { type AchievementScoreInput, shouldShowProgressToast } from "./achievementScoring";
import { scoreAchievements } from "./scoreAchievements";
import { CHEST, COINS, coins, startAchievements, submitTurn, tiers } from "./testAchievements";

const FEAT = 10;

beforeEach(() => {
  vi.useFakeTimers();
  // Vitest runs the returned function after each test, so the faked clock doesn't leak into the
  // next one.
  return () => vi.useRealTimers();
});

const claim = commands.createClaimAchievementTierRewardsCommand;

test("a score grows up to its goal, which is claimed once", async () => {
  const { player, manager, run, refusal, stateOf } = await startAchievements({
    [FEAT]: { tiers: tiers(2, 3) },
  });
  // No state exists before the first score, and that is refused differently from an unknown id, as
  // the last check shows.
  expect(await refusal(claim(FEAT))).toBe("No state for achievement 10");
  await submitTurn();
  expect(await refusal(claim(FEAT))).toBe("Score 1 < goal 2");
  await submitTurn();
  await submitTurn();
  // Three turns were submitted, yet the score stops at the current goal of 2 until that tier is
  // claimed.
  expect([stateOf(FEAT)?.score, manager.getAllClaimableCount()]).toEqual([2, 1]);
  await run(claim(FEAT));
  await submitTurn();
  await run(claim(FEAT));
  expect([player.getWalletBalance(COINS), manager.isComplete(FEAT), manager.getAllClaimableCount()]).toEqual([
    5,
    true,
    0,
  ]);
  // Both tiers are claimed, so one more turn has nothing to count towards and the score stays at
  // 3.
  await submitTurn();
  expect(stateOf(FEAT)?.score).toBe(3);
  expect(await refusal(claim(FEAT))).toBe("Achievement 10 already complete");
  expect(await refusal(claim(404))).toBe("Unknown achievement etid: 404");
});

test("an achievement can begin anew, keep what goes beyond its goal, and show what its chests held", async () => {
  const rewards = [{ grantType: GrantType.LootTableGrant, grantSubjectId: CHEST, grantAmount: 2 }, coins(1)];
  const { player, run, stateOf } = await startAchievements({
    [FEAT]: { tiers: [{ goals: [{ score: 10, rewards }] }], tierReset: true, recycleTiers: true },
  });
  await run(commands.createScoreAchievementCommand(FEAT, 12));
  const { PlayerCommandResultInternal: shown } = await run(claim(FEAT));
  // The grants shown are what the two chests held, 5 coins each. The coin granted directly isn't
  // among them but does reach the wallet: 5 + 5 + 1 = 11.
  expect(shown.value).toMatchObject({ grants: [coins(5), coins(5)] });
  expect(player.getWalletBalance(COINS)).toBe(11);
  // Of the 12 scored, the goal takes 10 and 2 stay; recycling puts the tier index back to 0, so
  // the same tier can be reached again.
  expect(stateOf(FEAT)).toMatchObject({ score: 2, tierIndex: 0, lastClaimedTierIndex: 0 });
});

const ship = (size: number): AchievementScoreInput => ({ type: Fact.ShipSize, intValue: size });
const streak = (wins: number): AchievementScoreInput => ({ type: Fact.MyWinStreak, intValue: wins });
const outcome = (stringValue: string): AchievementScoreInput => ({ type: Fact.MatchOutcome, stringValue });

type Condition = MessageInitShape<typeof AchievementScoreRequirementSchema>;
const large = (more: Condition = {}): Condition => ({
  type: Fact.ShipSize,
  req: { case: "intReq", value: { value: 3, checkType: Is.GreaterThanOrEqualTo } },
  ...more,
});
/**
 * Text is compared without regard to case: the cases below report "win" and still meet this.
 */
const won: Condition = { type: Fact.MatchOutcome, req: { case: "stringReq", value: { value: "Win" } } };
/**
 * Only the excess over the current score counts, so the score rises to the record instead of
 * adding it: with 3 scored, a streak of 7 adds 4, and a streak of 3 misses the condition.
 */
const highest: Condition = {
  type: Fact.MyWinStreak,
  useValueAsScore: true,
  req: { case: "customReq", value: { value: "ScoreAsValue" } },
};

// The last column is the score after starting from 3. A condition that is met but asks for no
// score of its own adds 1, giving 4. A ship of size 4 taken as value gives 7, and two of three
// ships passing give 5.
test.each<[string, { all?: Condition[]; any?: Condition[] }, AchievementScoreInput[], score: number]>([
  ["an action without conditions", {}, [], 4],
  ["a condition met", { all: [large()] }, [ship(4)], 4],
  ["its value", { all: [large({ useValueAsScore: true })] }, [ship(4)], 7],
  ["a condition missed", { all: [large()] }, [ship(2)], 0],
  ["a fact not reported", { all: [won, large()] }, [outcome("win")], 0],
  [
    "how often it is met",
    { any: [won, large({ usePassCountAsScore: true })] },
    [ship(3), ship(4), ship(1)],
    5,
  ],
  ["none of several conditions", { any: [won, large()] }, [ship(1), outcome("Loss")], 0],
  ["a new record", { all: [highest] }, [streak(7)], 7],
  ["no new record", { all: [highest] }, [streak(3)], 0],
])("3 scored so far, then %s", async (_, { all, any }, inputs, score) => {
  // With this reset criterion a missed action drops the score to 0, which tells a miss apart from
  // a score left at 3.
  const { run, stateOf } = await startAchievements({
    [FEAT]: {
      tiers: tiers(100),
      scoreAction: { type: Action.SubmitTurn, allRequirements: all, anyRequirements: any },
      scoreResetCriteria: { case: "didntScore", value: {} },
    },
  });
  await run(commands.createScoreAchievementCommand(FEAT, 3));
  await scoreAchievements(Action.SubmitTurn, inputs);
  expect(stateOf(FEAT)?.score).toBe(score);
});

test("nothing scores while its conditions on the player, or the whole feature, are closed", async () => {
  const never = { requirementType: RequirementType.Unachieveable };
  const { manager, stateOf } = await startAchievements({
    [FEAT]: { tiers: tiers(5), requirements: [never] },
    11: {
      tiers: tiers(5),
      scoreAction: { type: Action.SubmitTurn, anyRequirements: [{ activeRequirements: [never] }] },
    },
    12: { tiers: tiers(5) },
  });
  // FEAT is closed as a whole and 11 only through its one scoring condition; neither gets a state,
  // while 12 shows that the turn did count.
  await submitTurn();
  expect([FEAT, 11, 12].map((id) => stateOf(id)?.score)).toEqual([undefined, undefined, 1]);
  // Overrides the gate on this manager alone. Achievement 12 has just scored, so only the closed
  // feature can keep it at 1.
  manager.isFeatureUnlocked = () => false;
  await submitTurn();
  expect(stateOf(12)?.score).toBe(1);
});

test("the first start of a day counts", async () => {
  const achievements = { [FEAT]: { tiers: tiers(5), scoreAction: { type: Action.OpenAppNewDay } } };
  const { manager, run, stateOf } = await startAchievements(achievements, {});
  // The manager's init doesn't await the scoring of the day, so it gets time to finish before the
  // day is logged.
  await vi.advanceTimersByTimeAsync(0);
  await run(commands.createLogDAUCommand(Math.floor(NOW / DAY_MS)));
  // The logged day is now today's, so this returns before scoring and the count stays at 1.
  await manager.scoreOpenAppNewDayIfNeeded();
  expect(stateOf(FEAT)?.score).toBe(1);
});

test("the first day counts once there is something to achieve, and only once", async () => {
  const achievements = {
    [FEAT]: {
      tiers: tiers(5),
      scoreAction: { type: Action.OpenAppNewDay },
      requirements: [{ requirementType: RequirementType.GamesCompletedRequirement, checkAmount: 1 }],
    },
  };
  const { manager, player, run, stateOf } = await startAchievements(achievements, {});
  await run(commands.createLogDAUCommand(Math.floor(NOW / DAY_MS)));
  // No game is completed yet, so the requirement holds the first day back although the day is
  // already logged.
  expect(stateOf(FEAT)).toBeUndefined();
  // Several changes in a row must end the wait once and not score once for each change.
  for (let changes = 0; changes < 3; changes++) {
    player.playerStats.gamesPlayed = 1;
    markPlayerChanged();
  }
  await vi.advanceTimersByTimeAsync(0);
  expect(stateOf(FEAT)?.score).toBe(1);
  // A second init finds that the achievement has a state and doesn't count the first day again.
  await manager.init();
  await vi.advanceTimersByTimeAsync(0);
  expect(stateOf(FEAT)?.score).toBe(1);
});

// The goals are 50, 100 and 200. A score of 120 on tier 0 passes the first two, so the answer is
// 1. On tier 2 it misses 200, and the answer is the tier before, again 1; likewise 49 on tier 0
// gives -1.
test.each([
  [49, 0, -1],
  [120, 0, 1],
  [120, 2, 1],
])("a score of %i on tier %i lets the player claim up to tier %i", async (score, tierIndex, last) => {
  const player = { achievementStates: { [FEAT]: { score, tierIndex } } };
  const { manager } = await startAchievements({ [FEAT]: { tiers: tiers(50, 100, 200) } }, player);
  expect(manager.getMaxClaimableTierIndex(FEAT)).toBe(last);
});

test("a description tells the goal, and the last one when all are reached", async () => {
  await Loc.load();
  const description = { sheet: LocalizationSheet.Achievements, key: "02_game_complete_desc" };
  const { manager, run } = await startAchievements({
    [FEAT]: { tiers: tiers(1, 5), presentation: { description } },
  });
  // A goal of exactly 1 picks the text under the key with "_singular" added, if the sheet has one;
  // hence "match" here and "matches" later.
  const seen = [manager.getAchievementDescription(FEAT)];
  await run(commands.createScoreAchievementCommand(FEAT, 5));
  for (let claims = 0; claims < 2; claims++) {
    await run(claim(FEAT));
    seen.push(manager.getAchievementDescription(FEAT));
  }
  // Past the last tier the current goal is 0, so the description falls back to the goal of the
  // last tier and repeats 5.
  expect(seen).toEqual(["Complete 1 match", "Complete 5 matches", "Complete 5 matches"]);
});

// Goals up to 10, and any goal just reached, show every step. Up to 50 a multiple of 5 must be
// crossed: 12 to 14 stays between 10 and 15, while 14 to 16 passes 15. Above that it is a multiple
// of 10, so 19 to 21 shows and 11 to 19 doesn't.
test.each([
  [9, 10, 10, true],
  [1, 2, 8, true],
  [12, 14, 40, false],
  [14, 16, 40, true],
  [11, 19, 100, false],
  [19, 21, 100, true],
])("a score that goes from %i to %i of %i is worth a toast: %s", (before, after, goal, isShown) => {
  expect(shouldShowProgressToast(before, after, goal)).toBe(isShown);
});
