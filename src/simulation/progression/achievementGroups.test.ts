/*
 * Follows achievement groups through their cycles: dealing out, scoring, claiming, resting and
 * starting over. Most tests start a game with one group of three achievements, move its clock and
 * refresh the group by hand, since a new cycle is dealt out by the refresh. The last two call the
 * choice of members and the reckoning of cycles directly, without a game.
 */
import { create } from "@bufbuild/protobuf";
import { beforeEach, expect, test, vi } from "vitest";
import { DAY_MS, MINUTE_MS } from "../../core/timeUnits";
import {
  AchievementGroupComponentSchema,
  EngagementModComponentSchema,
  RequirementCheckType,
  RequirementType,
} from "../../schema/generated/game_pb";
import * as commands from "../commands";
import { NOW } from "../handlers/testGame";
import { chooseMembers, getCycle } from "./achievementGroups";
import type { AchievementInfo } from "./achievementRecords";
import { COINS, coins, startAchievements, submitTurn, tiers } from "./testAchievements";

const GROUP = 50;
const members = [10, 11, 12];

beforeEach(() => {
  // Vitest runs the function returned from `beforeEach` after the test, which brings the real
  // timers back even when the test fails.
  vi.useFakeTimers();
  return () => vi.useRealTimers();
});

/** Two of three achievements for ten minutes, then five minutes of rest. One of the three asks for a flag. */
async function startGroup(group = {}) {
  // The cycle began a minute before NOW, so nine minutes of scoring are left and the next cycle
  // starts after fourteen. `BigInt` throws on fractions, so NOW has to be a whole number of
  // seconds.
  const component = {
    startTimestamp: BigInt(NOW / 1000 - 60),
    groupDuration: 600,
    groupCooldown: 300,
    numAchievements: 2,
    allowRepeats: true,
    groupCompleteRewards: [coins(100)],
    ...group,
  };
  const member = { achievementGroupEtid: GROUP, tiers: tiers(2) };
  const requirements = [
    {
      requirementType: RequirementType.FlagRequirement,
      checkSubject: "journey",
      checkAmount: 1,
      checkType: RequirementCheckType.EqualTo,
    },
  ];
  // The flag starts at 1, which leaves all three achievements open until a test changes it.
  const game = await startAchievements(
    { 10: member, 11: member, 12: { ...member, requirements } },
    { dauDate: Math.floor(NOW / DAY_MS), flags: { journey: 1 } },
    { [GROUP]: component },
  );
  const { manager } = game;
  const dealtOut = () => manager.getActiveGroupAchievements(GROUP).map(({ etid }) => etid);
  const claimGroup = commands.createClaimAchievementGroupRewardCommand(GROUP);
  // A turn gives each achievement in play one point and the goal is 2, so two turns finish the set
  // from any score.
  const finish = async () => {
    for (let turns = 0; turns < 2; turns++) await submitTurn();
  };
  return { ...game, dealtOut, claimGroup, finish };
}

test("a group deals out achievements, pays for all of them, rests and begins anew", async () => {
  const { player, manager, run, refusal, pass, dealtOut, claimGroup, finish, stateOf } = await startGroup();
  expect(manager.getGroupCycleEndTime(GROUP)).toEqual(new Date(NOW + 9 * MINUTE_MS));
  expect(await refusal(claimGroup)).toBe("No group state for 50");
  // Two refreshes at once must deal out only one set: a second deal would show up in the counters
  // below, which have to be 1 for exactly the two chosen.
  await Promise.all([manager.refreshGroups(), manager.refreshGroups()]);
  const chosen = dealtOut();
  expect(chosen).toHaveLength(2);
  expect(player.proto.achievementGroupStates[GROUP]?.lastSeenCounter).toEqual({
    [chosen[0]!]: 1,
    [chosen[1]!]: 1,
  });

  await submitTurn();
  await manager.refreshGroups();
  // The achievement that wasn't chosen has no score at all, so turns count only for those dealt
  // out.
  expect(members.map((id) => stateOf(id)?.score)).toEqual(
    members.map((id) => (chosen.includes(id) ? 1 : undefined)),
  );
  expect(await refusal(claimGroup)).toBe("Not all group achievements are complete");
  await finish();
  await run(commands.createClaimAchievementTierRewardsCommand(chosen[0]!));
  await run(claimGroup);
  // 100 from the group and 2 from the one tier claimed. The tier of the other achievement is still
  // open, which is the 1 counted below.
  expect(player.getWalletBalance(COINS)).toBe(102);
  expect(await refusal(claimGroup)).toBe("Group reward already claimed");
  expect(manager.getAllClaimableCount()).toBe(1);

  // Ten minutes into the cycle the rest begins. The open tier can't be claimed any more, and the
  // group has neither achievements nor an end time.
  pass(9 * MINUTE_MS);
  expect(manager.getAllClaimableCount()).toBe(0);
  await manager.refreshGroups();
  expect([dealtOut(), manager.getGroupCycleEndTime(GROUP)]).toEqual([[], undefined]);
  // Fifteen minutes after its start the cycle is over, and the next one deals out achievements
  // with their scores back at 0, even if they were in the last set.
  pass(5 * MINUTE_MS);
  await manager.refreshGroups();
  expect(dealtOut().map((id) => stateOf(id)?.score)).toEqual([0, 0]);
});

// Fifteen minutes are one whole cycle, so the clock stands at the same point of the next one. The
// old set stays as long as anything in it can be claimed: the group reward alone doesn't free it,
// only the tiers of both achievements do as well.
test("a finished set can wait for its rewards into the next cycle", async () => {
  const { manager, run, pass, dealtOut, claimGroup, finish, stateOf } = await startGroup({
    skipRefreshIfClaimable: true,
  });
  await manager.refreshGroups();
  await finish();
  const finished = dealtOut();
  pass(15 * MINUTE_MS);
  await manager.refreshGroups();
  expect(dealtOut()).toEqual(finished);
  await run(claimGroup);
  await manager.refreshGroups();
  expect(dealtOut()).toEqual(finished);
  for (const etid of finished) await run(commands.createClaimAchievementTierRewardsCommand(etid));
  await manager.refreshGroups();
  expect(dealtOut().map((id) => stateOf(id)?.score)).toEqual([0, 0]);
});

// All three are dealt out and have 1 of 2 points when the flag closes 12. It drops out, and the
// group pays for 10 and 11 alone. Once the flag is back, 12 returns and gets finished; closing it
// again no longer removes it.
test("what can't be done any more keeps nobody from finishing the others, and what is done stays", async () => {
  const { player, manager, run, dealtOut, claimGroup, finish } = await startGroup({ numAchievements: 3 });
  await manager.refreshGroups();
  await submitTurn();
  player.setFlag("journey", 0);
  expect(dealtOut().sort()).toEqual([10, 11]);
  await run(commands.createScoreAchievementCommand(10, 1));
  await run(commands.createScoreAchievementCommand(11, 1));
  await run(claimGroup);
  expect(player.getWalletBalance(COINS)).toBe(100);

  player.setFlag("journey", 1);
  await finish();
  player.setFlag("journey", 0);
  expect(dealtOut().sort()).toEqual(members);
});

test("single achievements of a group can be exchanged", async () => {
  const { manager, run, dealtOut, stateOf } = await startGroup({ numAchievements: 3 });
  await manager.refreshGroups();
  await submitTurn();
  const [first, second, third] = dealtOut();
  // The same achievement is taken out and put in. It comes back at the end of the list with its
  // score at 0, while the other two keep their places and points.
  await run(commands.createReplaceAchievementsInGroupCommand(GROUP, [second!], [second!]));
  expect(dealtOut()).toEqual([first, third, second]);
  expect(dealtOut().map((id) => stateOf(id)?.score)).toEqual([1, 1, 0]);
});

test("the goals of a group can follow how much the player plays", async () => {
  const { player, manager, run } = await startGroup();
  const engagementMod = create(EngagementModComponentSchema, {
    modValues: [{ value: 0.5 }],
    calcMethod: { case: "dailyTurnsAvg", value: { minDays: 1, avgDays: 7 } },
  });
  // The templates have to be changed before the refresh, because that is when the factor is worked
  // out and stored with the player.
  for (const { template } of manager.getAllAchievements()) template.components.engagementMod = engagementMod;
  await manager.refreshGroups();
  expect(player.proto.engagementModValues).toEqual({ ach: 0.5 });
  await submitTurn();
  const [{ etid }] = manager.getActiveGroupAchievements(GROUP) as [AchievementInfo];
  // The goal of 2 times 0.5 is 1, so a single turn is enough for the claim below to go through.
  expect(manager.getGoalScore(etid)).toBe(1);
  await run(commands.createClaimAchievementTierRewardsCommand(etid));
});

// In each case there are exactly as many candidates as free places, or no free place, so shuffling
// can't change who is chosen. In the last case four achievements have been seen: 3 was had twice,
// and 4 - 2 is below the minimum of 3, while 4 and 5 reach it with 4 - 1. The 9 for achievement 1
// doesn't matter, as it is always in the group.
test.each<[string, object, seen: Record<number, number>, chosen: number[]]>([
  ["those always in it, even too many", { numAchievements: 1 }, {}, [1, 2]],
  ["what the player hasn't had", { numAchievements: 3 }, { 3: 1, 4: 1 }, [1, 2, 5]],
  ["any, when they have had them all", { numAchievements: 5 }, { 3: 1, 4: 1, 5: 1 }, [1, 2, 3, 4, 5]],
  [
    "what they haven't had of late",
    { numAchievements: 4, allowRepeats: true, minRepeatCount: 3 },
    { 1: 9, 3: 2, 4: 1, 5: 1 },
    [1, 2, 4, 5],
  ],
])("a group chooses %s", (_, group, seen, chosen) => {
  const all = [1, 2, 3, 4, 5].map((etid) => ({ etid, component: { requiredInGroup: etid < 3 } }));
  const component = create(AchievementGroupComponentSchema, group);
  const picked = chooseMembers(component, all as AchievementInfo[], seen).map(({ etid }) => etid);
  expect(picked.sort()).toEqual(chosen);
});

// The calendar date wins over `startTimestamp`, which would have put the start in 1970 and given a
// cycle even a second before midnight. Months count from 1 in the group and from 0 in `Date`. One
// second into the second day, the cycle starts at that day's midnight; without a cooldown its rest
// begins where it ends.
test("cycles can begin at the player's midnight", () => {
  const day = { groupDuration: 86_400, altStartTime: { year: 2024, month: 3, day: 1 }, startTimestamp: 5n };
  const group = create(AchievementGroupComponentSchema, day);
  const midnight = new Date(2024, 2, 1).getTime() / 1000;
  expect(getCycle(group, midnight - 1)).toBeUndefined();
  expect(getCycle(group, midnight + 86_401)).toEqual({
    start: midnight + 86_400,
    restsFrom: midnight + 2 * 86_400,
    end: midnight + 2 * 86_400,
  });
});
