/*
 * Checks the planning of bot matches twice: first the pure planner against fixed situations, then
 * the whole manager in a simulated world over many visits. The table tests need no world, as they
 * pass in time, matches and history themselves. The later tests share one `LiveWorld`, move its
 * clock forward and switch its network between visits.
 */
import { afterAll, beforeAll, expect, test } from "vitest";
import { services } from "../../core/services";
import { gameState } from "../../simulation/gameState";
import { badNetwork, goodNetwork, LiveWorld } from "../testLiveWorld";
import { planBotMatches } from "./botMatches";
import type { MatchParticipant } from "./matchParticipant";
import type { Match } from "./matchRecords";

const ME = 7;
const HOUR = 3600;
const NOW = 1_750_000_000;

/**
 * Hours count from `NOW`, so -1 is a match already due. The cast leaves out what the planner
 * doesn't read.
 */
const scheduled = (...hours: number[]) =>
  ({
    playerId: ME,
    scheduledBotMatches: hours.map((hour) => ({ firesOn: NOW + hour * HOUR })),
  }) as MatchParticipant;
/**
 * The first `waiting` matches are the player's turn, the rest are player 8's.
 */
const running = (waiting: number, others = 0, isBotMatch = true) =>
  [...Array(waiting).fill(ME), ...Array(others).fill(8)].map(
    (activePlayer) => ({ status: "InProgress", activePlayer, isBotMatch }) as Match,
  );

/** Each delay as the window into which it falls. */
const kindOf = (delay: number) =>
  delay < 0
    ? "at once"
    : delay < 4 * HOUR
      ? "early"
      : delay < 24 * HOUR
        ? "day"
        : delay < 48 * HOUR
          ? "second day"
          : "too late";

// The columns after the name are participant, running matches, games started, early match had, and
// expected windows. With three matches running, one of them waiting for the player, 3 - 1 = 2 come
// at once, and three running are enough to hold back the later ones. A match due an hour ago fills
// no window, so that row still gets one for the day.
test.each([
  ["a newcomer", scheduled(), [], 0, false, ["at once", "early", "day", "second day"]],
  ["one who had their early match", scheduled(), [], 0, true, ["at once", "day", "second day"]],
  ["one with all of them ahead", scheduled(3, 30), running(1), 1, false, []],
  ["one whose matches are due", scheduled(-1, 30), running(1), 1, true, ["day"]],
  ["a regular without matches", scheduled(0, 47), [], 2, true, ["at once", "at once", "at once"]],
  ["one with two bots waiting for them", scheduled(), running(2), 1, true, []],
  ["one who waits for two bots", scheduled(), running(0, 2), 2, true, ["at once", "at once", "at once"]],
  ["one with three matches running", scheduled(), running(1, 2, false), 2, true, ["at once", "at once"]],
])("%s gets the matches they need", (_, participant, matches, gamesStarted, hadEarlyMatch, kinds) => {
  const plan = planBotMatches(participant, matches, NOW, { hadEarlyMatch, gamesStarted });
  expect(plan.delays.map(kindOf)).toEqual(kinds);
  // This short form holds for these rows because the one with a schedule and no early match yet
  // has a match in 3 hours, inside the early window.
  expect(plan.includesEarlyMatch).toBe(!hadEarlyMatch && participant.scheduledBotMatches.length === 0);
});

const world = new LiveWorld();
beforeAll(() => world.start());
afterAll(() => world.close());

const openMatches = () =>
  [...services.match.allMatches.values()].filter(({ status }) => status === "InProgress");

test.each([
  ["a good", goodNetwork, 1],
  ["a bad", badNetwork(1), 0],
])("over %s network, opponents come for weeks, and never too many", async (_, network, atLeast) => {
  await world.newPlayer();
  const stats = gameState.player.playerStats;
  for (let visit = 0; visit < 60; visit++) {
    const { match } = services;
    world.network = network;
    // The second call finds `isScheduling` set and returns, so a pair must not schedule twice.
    await Promise.all([match.scheduleAndActivateBotGames(), match.scheduleAndActivateBotGames()]);
    const open = openMatches();
    expect(open.length).toBeGreaterThanOrEqual(visit < 3 ? atLeast : 3 * atLeast);
    expect(open.length + match.me!.scheduledBotMatches.length).toBeLessThanOrEqual(15);
    for (const { uniqueId } of open.slice(0, 1 + (visit % 3))) {
      // Counted by hand, as `completeMatch` doesn't do it and the planner tops up to three waiting
      // matches only from two started games on.
      stats.gamesStarted++;
      await match.completeMatch(uniqueId, -1, '{"turns":[]}');
    }
    // Steps of 1, 8, 15, 22 and 29 hours in turn, 900 hours over the 60 visits.
    world.backend.time += (1 + (visit % 5) * 7) * HOUR * 1000;
    world.network = goodNetwork;
    if (visit % 4 === 0) await world.enter();
  }
  // The network is good again by now, so even the player who had a bad one must end up with three.
  await services.match.scheduleAndActivateBotGames();
  expect(openMatches().length).toBeGreaterThanOrEqual(3);
  expect(gameState.player.checkFlag("early_match_schedule")).toBe(true);
});
