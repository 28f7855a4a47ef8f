// @vitest-environment happy-dom
import { expect, it, vi } from "vitest";
import { emitMatchEvent } from "../events";
import type { ShotResult } from "../rules/matchState";
import { fireShot } from "../rules/shots";
import { BOT, config, ME, startMatch } from "../rules/testMatch";
import { keepRecord } from "./keepRecord";
import { startTestSession } from "./testSession";

it("records what the player does, and not what the opponent does", () => {
  const lookForScripts = vi.fn();
  const { match, player, counted } = startTestSession({ matchId: "m1" }, { ftue: { lookForScripts } });
  keepRecord(match);
  const state = startMatch();
  // The state is set before the event is sent, because the listeners look up the turn in
  // `match.state`. It gets a copy, as later shots go on changing `state`.
  const shoot = (attackerId: number, row: number, col: number) => {
    const shot = fireShot(state, attackerId, { row, col }, config, 0);
    match.state.value = structuredClone(state);
    emitMatchEvent("shotResolved", { attackerId, ...shot });
  };
  // Emptying the list makes each expectation see only what came since the last one.
  const events = () => counted.splice(0).map(([name, props]) => [name, props]);
  const modifiers = () => lookForScripts.mock.calls.splice(0).map(([, modifier]) => modifier);

  emitMatchEvent("rerollClick");
  emitMatchEvent("rerollClick");
  shoot(ME, 6, 1);
  emitMatchEvent("rerollClick");
  // The shot between the rerolls sets the index back to 1. Row 6 and column 1 arrive as `shot_y` 6
  // and `shot_x` 1.
  expect(events()).toMatchObject([
    ["dice_re_rolled", { re_roll_index: 1 }],
    ["dice_re_rolled", { re_roll_index: 2 }],
    ["cannon_fired_impact", { game_id: "m1", shot_x: 1, shot_y: 6, is_first_strike: true, ship_size: 1 }],
    ["ship_destroyed", { ship_size: 1 }],
    ["dice_re_rolled", { re_roll_index: 1 }],
  ]);

  emitMatchEvent("playerTurnStarted");
  expect(modifiers()).toEqual([251]);
  shoot(BOT, 2, 1);
  shoot(ME, 6, 2);
  expect(events()).toMatchObject([["cannon_fired_near_miss", { shot_x: 2, shot_y: 6 }]]);
  emitMatchEvent("playerTurnStarted");
  // The bot's hit adds 250 and the player's near miss 253, in the order in which the occasions are
  // listed.
  expect(modifiers()).toEqual([251, 250, 253]);

  const sunk = (shipSizeDestroyed: number): ShotResult => ({
    cell: { row: 4, col: 1 },
    outcome: "impact",
    shipSizeDestroyed,
  });
  // The bomb adds sizes 2 and 3; size 1 was already sunk by the first shot.
  emitMatchEvent("bombResult", { anchorRow: 3, anchorCol: 1, bombShots: [sunk(2), sunk(3)] });
  expect(player.playerStats).toMatchObject({ shipsSunkSize1: 1, shipsSunkSize2: 1, shipsSunkSize3: 1 });
});
