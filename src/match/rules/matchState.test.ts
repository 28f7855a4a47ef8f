/*
 * Pins down the text in which a match is stored, and what reading it back accepts. One test plays
 * a few moves and compares the result character by character with a written-out text, then reads
 * that text back. The others start from a new match and leave out or spoil parts of it, to
 * separate what is filled in from what makes the whole text be refused.
 */
import { describe, expect, it } from "vitest";
import { createMatchGameState, deserializeMatchGameState, serializeMatchGameState } from "./matchState";
import { applyBomb, applyScan, recordPowerupUse, resolveScan } from "./powerups";
import { fireShot, recordOrAppendMultiShot, recordTurn, resolveShot } from "./shots";
import { BOT, config, ME, startMatch } from "./testMatch";

describe("the stored text of a match", () => {
  it("is what running matches hold", () => {
    const state = startMatch();
    // Hits the bot's ship of one cell, so the turn carries shipSizeDestroyed and the cell shows up
    // in player 2's damage.
    fireShot(state, ME, { row: 6, col: 1 }, config, 1000);
    recordTurn(state, BOT, null, 2000);
    // Row 4 holds the ship of two, hence two detected cells. The scan goes to the player's `scans`
    // and adds no turn.
    applyScan(state, ME, resolveScan(state, ME, "row", 4));
    // Uses are counted by this separate call.
    recordPowerupUse(state, ME, "e_feature_powerup_scan");
    applyBomb(state, ME, 5, 5, 3000);
    recordOrAppendMultiShot(state, BOT, resolveShot(state, BOT, { row: 5, col: 5 }), 2, 4000);

    const ships =
      '[{"size":4,"row":1,"col":1,"orientation":"horizontal"},{"size":3,"row":2,"col":1,"orientation":"horizontal"},' +
      '{"size":2,"row":4,"col":1,"orientation":"horizontal"},{"size":1,"row":6,"col":1,"orientation":"horizontal"}]';
    const miss = (row: number, col: number) => `{"cell":{"row":${row},"col":${col}},"outcome":"miss"}`;
    // JSON.stringify writes fields in the order they were added, so even reordering the fields
    // where a state or turn is built breaks this comparison.
    const text =
      '{"matchId":"m1","phase":"play","players":[' +
      `{"playerId":1,"score":0,"shipPlacements":${ships},"hasCommittedFleet":true,` +
      '"scans":[{"direction":"row","index":4,"detectedCells":[{"row":4,"col":1},{"row":4,"col":2}]}],' +
      '"damagedCells":[],"powerupUsesByFeature":{"e_feature_powerup_scan":1}},' +
      `{"playerId":2,"score":0,"shipPlacements":${ships},"hasCommittedFleet":true,"scans":[],` +
      '"damagedCells":[{"row":6,"col":1}],"powerupUsesByFeature":{}}],"turns":[' +
      '{"playerId":1,"shot":{"cell":{"row":6,"col":1},"outcome":"impact","shipSizeDestroyed":1},"timestamp":1000,"turnScore":0},' +
      '{"playerId":2,"timestamp":2000,"turnScore":0,"passed":true},' +
      `{"playerId":1,"bombShots":[${miss(5, 5)},${miss(5, 6)},${miss(6, 5)},${miss(6, 6)}],"timestamp":3000,"turnScore":0},` +
      `{"playerId":2,"multiShots":[${miss(5, 5)}],"timestamp":4000,"turnScore":0}],` +
      '"botDifficultyEtid":"e_bot_difficulty_default","botHitStreak":0,"botMissStreak":0}';
    expect(serializeMatchGameState(state)).toBe(text);
    expect(deserializeMatchGameState(text)).toEqual(state);
  });

  // Parses a new copy on each call, so one case can't change another. It must stand above the
  // table below, which calls it while the tests are being collected.
  const stored = () => JSON.parse(serializeMatchGameState(createMatchGameState("m1", ME, BOT)));

  it("gives a player the lists that an older text lacks", () => {
    const older = stored();
    older.players[0] = {
      playerId: ME,
      shipPlacements: [],
      hasCommittedFleet: false,
      powerupUsesByFeature: null,
    };
    const [player] = deserializeMatchGameState(JSON.stringify(older))!.players;
    expect(player).toMatchObject({ scans: [], damagedCells: [], powerupUsesByFeature: {} });
  });

  // The cases fail at different points. "null" parses, but reading a field of it throws; an
  // undefined field is dropped by JSON.stringify, so the type check misses its number; a null
  // player throws in the loop that fills in lists. Each throw is caught and becomes null.
  it.each([
    ["", "no JSON"],
    ["null", "nothing"],
    [JSON.stringify({ ...stored(), botMissStreak: undefined }), "no run of misses"],
    [JSON.stringify({ ...stored(), players: [null] }), "a player that is none"],
  ])("is refused: %s (%s)", (text) => {
    expect(deserializeMatchGameState(text)).toBeNull();
  });
});
