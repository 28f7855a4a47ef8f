/*
 * Plays shots, turns, repairs, bombs and power-up limits against real match states. Where a match
 * in play is needed it comes from startMatch, which gives both sides the same fleet, so a cell
 * holds the same ship whoever fires at it. Shots change that state in place, so a test that fires
 * builds its own, and the order of its calls is part of what it checks.
 */
import { create } from "@bufbuild/protobuf";
import { describe, expect, it } from "vitest";
import { PowerupComponentSchema } from "../../schema/generated/game_pb";
import { getShipCells } from "./fleet";
import {
  commitFleet,
  getDamagedCells,
  getRepairableDamagedCells,
  isPlayerDefeated,
  removeDamagedCell,
} from "./matchFleets";
import { createMatchGameState, type MatchGameState } from "./matchState";
import { applyBomb, getPowerupUsesRemaining, isValidBombAnchor, recordPowerupUse } from "./powerups";
import { computeScoreboard } from "./scoreboard";
import { fireShot, getShotsFiredBy, isOpponentDue, recordTurn, resolveShot } from "./shots";
import { BOT, config, fleet, ME, startMatch } from "./testMatch";

const twoShots = { ...config, shotsPerTurn: 2 };
/**
 * fireShot looks at chainShotsOnHit before shotsPerTurn, so this mode needs no shot limit of its
 * own.
 */
const chain = { ...config, chainShotsOnHit: true };
const cell = (row: number, col: number) => ({ row, col });

const fire = (state: MatchGameState, shooter: number, row: number, col: number, mode = config) =>
  fireShot(state, shooter, cell(row, col), mode, 0);

describe("committing fleets", () => {
  it("starts the match with the second legal one", () => {
    const state = createMatchGameState("m1", ME, BOT);
    // Turned down because the ship of size 4 is missing; the next call fails because 3 is neither
    // of the two players.
    expect(commitFleet(state, ME, fleet.slice(1), config)).toBe(false);
    expect(commitFleet(state, 3, fleet, config)).toBe(false);
    expect(commitFleet(state, ME, fleet, config)).toBe(true);
    expect(state.phase).toBe("setup");
    commitFleet(state, BOT, fleet, config);
    expect(state.phase).toBe("play");
  });
});

describe("a shot", () => {
  // The ship of size 2 lies on columns 1 and 2 of row 4. Touching it by a side is a near miss, as
  // at (4, 3), while a cell that meets a ship at a corner, as (5, 3) does, is a plain miss.
  it.each([
    [4, 2, "impact"],
    [4, 3, "nearMiss"],
    [5, 2, "nearMiss"],
    [5, 3, "miss"],
    [3, 4, "miss"],
  ])("at row %i, column %i is a(n) %s", (row, col, outcome) => {
    expect(resolveShot(startMatch(), ME, cell(row, col)).outcome).toBe(outcome);
  });

  it("tells of the ship that it completes", () => {
    const state = startMatch();
    expect(fire(state, ME, 4, 1).shipSizeDestroyed).toBeUndefined();
    expect(fire(state, ME, 4, 2).shipSizeDestroyed).toBe(2);
  });

  it("ends the match with the last cell afloat", () => {
    const state = startMatch();
    const cells = fleet.flatMap(getShipCells);
    // The first cell is held back, so one ship still floats until the shot after the loop.
    for (const { row, col } of cells.slice(1)) fire(state, ME, row, col);
    expect(isPlayerDefeated(state, BOT)).toBe(false);
    fire(state, ME, cells[0]!.row, cells[0]!.col);
    expect(isPlayerDefeated(state, BOT)).toBe(true);
    // A player who has not placed a fleet has no ship afloat either, but must not count as
    // defeated.
    expect(isPlayerDefeated(createMatchGameState("m1", ME, BOT), BOT)).toBe(false);
  });
});

describe("the turns of a match", () => {
  it("hold as many shots as the mode allows", () => {
    const shotsPerTurn = (mode: typeof config) => {
      const state = startMatch();
      for (const col of [1, 2, 3]) fire(state, ME, 1, col, mode);
      // Turns of a single shot have no multiShots, hence the 1. With two shots a turn, the third
      // shot finds the list full and opens a new turn: [2, 1].
      return state.turns.map((turn) => turn.multiShots?.length ?? 1);
    };
    expect(shotsPerTurn(config)).toEqual([1, 1, 1]);
    expect(shotsPerTurn(twoShots)).toEqual([2, 1]);
    expect(shotsPerTurn(chain)).toEqual([3]);
  });

  // The last two columns are turnStarted and the expected answer. A passed second shot leaves no
  // trace in the turns, so there only turnStarted being false tells that the turn is over.
  it.each([
    ["nothing was played", [], config, false, false],
    ["the player's shot landed", [[ME, 1, 1]], config, true, true],
    [
      "the bot has answered",
      [
        [ME, 1, 1],
        [BOT, 1, 1],
      ],
      config,
      true,
      false,
    ],
    ["one of two shots is left", [[ME, 1, 1]], twoShots, true, false],
    ["the player passed the second shot", [[ME, 1, 1]], twoShots, false, true],
    ["a chain goes on", [[ME, 1, 1]], chain, true, false],
    [
      "a chain has broken",
      [
        [ME, 1, 1],
        [ME, 5, 5],
      ],
      chain,
      true,
      true,
    ],
  ] as const)("tell who plays when it is opened again: %s", (_, shots, mode, turnStarted, isDue) => {
    const state = startMatch();
    for (const [shooter, row, col] of shots) fire(state, shooter, row, col, mode);
    expect(isOpponentDue(state, ME, mode, turnStarted)).toBe(isDue);
  });
});

describe("a repair", () => {
  it("is for ships afloat, and makes them whole again for good", () => {
    const state = startMatch();
    // This sinks the ship of size 1, which puts its cell beyond repair; the next shot merely
    // damages the ship of size 2.
    fire(state, BOT, 6, 1);
    fire(state, BOT, 4, 1);
    expect(getRepairableDamagedCells(state, ME)).toEqual([cell(4, 1)]);

    removeDamagedCell(state, ME, cell(4, 1));
    recordTurn(state, ME, null, 0);
    // Sinking is judged by the damage that is left, not by the shots fired: with (4, 1) repaired,
    // a hit on (4, 2) is one cell of two.
    expect(fire(state, BOT, 4, 2).shipSizeDestroyed).toBeUndefined();
    // Both cells were hit, but the ship still floats.
    expect(computeScoreboard(state, ME)).toMatchObject({ opponentScore: 1, ownSunkSizes: new Set([1]) });
  });
});

describe("a bomb", () => {
  it("strikes the cells not shot at before, and tells which one completed a ship", () => {
    const state = startMatch();
    // A near miss inside the block to come, so the bomb skips this cell and strikes three of its
    // four.
    fire(state, ME, 5, 1);
    // Damage is applied between the strikes of one bomb, so the second one already finds (4, 1)
    // hit and reports the ship of size 2.
    expect(applyBomb(state, ME, 4, 1, 0)).toEqual([
      { cell: cell(4, 1), outcome: "impact" },
      { cell: cell(4, 2), outcome: "impact", shipSizeDestroyed: 2 },
      { cell: cell(5, 2), outcome: "nearMiss" },
    ]);
    expect(getDamagedCells(state, BOT)).toHaveLength(2);
    expect(applyBomb(state, ME, 4, 1, 0)).toEqual([]);
    // One shot and two bombs: a bomb that finds nothing left to strike still takes a turn, but
    // adds no shots.
    expect(state.turns).toHaveLength(3);
    expect(getShotsFiredBy(state, ME)).toHaveLength(4);
  });

  it("needs room for its block", () => {
    // On a board of 6 the anchor may go up to 5, since the block also covers the next row and
    // column. NaN must fail as well.
    expect([
      isValidBombAnchor(5, 5, 6),
      isValidBombAnchor(6, 1, 6),
      isValidBombAnchor(Number.NaN, 1, 6),
    ]).toEqual([true, false, false]);
  });
});

describe("the uses of a power-up", () => {
  it("are counted for each player and never fall below none", () => {
    const state = startMatch();
    const twice = create(PowerupComponentSchema, { maxUsesPerMatch: 2 });
    const left = (playerId: number) => getPowerupUsesRemaining(state, playerId, "scan", twice);
    // Three uses against a limit of two: the last would give -1 and is held at 0.
    for (const expected of [1, 0, 0]) {
      recordPowerupUse(state, ME, "scan");
      expect(left(ME)).toBe(expected);
    }
    expect(left(BOT)).toBe(2);
    expect(getPowerupUsesRemaining(state, ME, "scan", undefined)).toBe(Number.POSITIVE_INFINITY);
  });
});
