// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from "vitest";
import { services } from "../../core/services";
import { chestOverlayQueue } from "../../live/dialogRequests";
import { GrantType } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { emitMatchEvent, onMatchEvent } from "../events";
import { getRemainingOwnShipCells } from "../rules/matchFleets";
import { fireShot } from "../rules/shots";
import { BOT, config, ME, startMatch } from "../rules/testMatch";
import type { MatchSession } from "./matchSession";
import { startTestSession } from "./testSession";
import { recordShipsSunk, submitTurns } from "./turnSubmission";

const LOOT = 900_001;
const GEM = { grantType: GrantType.ResourceGrant, grantSubjectId: KnownETs.PremiumCurrency, grantAmount: 5 };
/**
 * With a goal of 1, the single ship of sinkShip is enough to open the chest. The loot table has
 * one roll with one outcome, so the result is the same five gems whatever is drawn.
 */
const templates = {
  [KnownETs.FeatureTurnProgressChest]: {
    turnProgressChest: {
      tuning: [
        {
          goal: 1,
          chestType: "wood",
          grants: [{ grantType: GrantType.LootTableGrant, grantSubjectId: LOOT }],
        },
      ],
    },
  },
  [LOOT]: { lootTable: { rolls: [{ outcomes: [{ grants: [GEM] }] }] } },
};
const done = vi.fn();
// This listener stays for all tests of the file, so the calls it counts have to be cleared before
// each of them.
onMatchEvent("turnProgressDone", done);

beforeEach(() => {
  vi.useFakeTimers();
  done.mockClear();
});

/** And the player sees the shot that did it. */
function sinkShip(match: MatchSession): void {
  // The ship is recorded first because recordShipsSunk calls lookAtShot, and the chest then waits
  // for the look that the next line ends.
  recordShipsSunk(match, { size2: 1 });
  match.endLookAtShot();
}

const endTurn = () => emitMatchEvent("playerTurnComplete", { gameOver: false });

it("gives what a chest holds at once, and lets the opponent wait until it has been seen", async () => {
  const { match, player } = startTestSession({ matchId: "m1", templates });
  submitTurns(match);
  sinkShip(match);
  endTurn();
  // Advancing by zero lets pending promises run without any time passing.
  await vi.advanceTimersByTimeAsync(0);
  expect(player.getWalletBalance(KnownETs.PremiumCurrency)).toBe(5);
  await vi.advanceTimersByTimeAsync(5000);
  // The chest is queued but not resolved, so chestsOpened is still pending and submitTurns hasn't
  // reached its event.
  expect(done).not.toHaveBeenCalled();
  const chest = chestOverlayQueue.take()!;
  expect(chest).toMatchObject({ chestType: "wood", grants: [GEM] });
  chest.resolve();
  await vi.advanceTimersByTimeAsync(0);
  expect(done).toHaveBeenCalledOnce();
  expect(player.proto.turnsCompleted).toBe(1);
});

it("keeps the chest of the winning shot for the claim, and the result doesn't wait for it", async () => {
  const { match, player } = startTestSession({ matchId: "m1", templates });
  submitTurns(match);
  const state = startMatch();
  // Shooting every cell that the bot has left makes isWon true. The state is set before the ship
  // is recorded, because isWon is asked as soon as the count has settled.
  for (const cell of getRemainingOwnShipCells(state, BOT)) fireShot(state, ME, cell, config, 0);
  match.state.value = state;
  sinkShip(match);
  emitMatchEvent("playerTurnComplete", { gameOver: true });
  await vi.advanceTimersByTimeAsync(5000);
  expect(done).toHaveBeenCalledOnce();
  // The gems are in the wallet although no chest has been queued: loot is given before the wait
  // for match.claimed.
  expect(player.getWalletBalance(KnownETs.PremiumCurrency)).toBe(5);
  expect(chestOverlayQueue.take()).toBeNull();
  match.claim();
  await vi.advanceTimersByTimeAsync(0);
  expect(chestOverlayQueue.take()).toMatchObject({ chestType: "wood" });
});

it("lets the opponent play though everything else fails", async () => {
  // Being async, it rejects instead of throwing on the spot, as a failed command or display would.
  const fail = async () => {
    throw new Error("broken");
  };
  const { match } = startTestSession(
    { matchId: "m1" },
    { interstitialPlanner: { getTurnPrompt: () => ({}), display: fail } },
  );
  vi.spyOn(services.simulation, "enqueue").mockImplementation(fail);
  submitTurns(match);
  sinkShip(match);
  endTurn();
  await vi.advanceTimersByTimeAsync(0);
  // Each failure ends in a different place: the turn command's becomes undefined in recordTurn,
  // the ship count's is logged by recordShipsSunk, and the prompt's is caught in submitTurns.
  expect(done).toHaveBeenCalledOnce();
});

it("is silent once the match is closed", async () => {
  const display = vi.fn(async () => true);
  const { match } = startTestSession(
    { matchId: "m1" },
    { interstitialPlanner: { getTurnPrompt: () => ({}), display } },
  );
  submitTurns(match);
  endTurn();
  // The match closes before the waits of submitTurns are over, so its isClosed checks have to hold
  // back both the prompt and the event.
  match.close();
  await vi.advanceTimersByTimeAsync(5000);
  expect(display).not.toHaveBeenCalled();
  expect(done).not.toHaveBeenCalled();
});
