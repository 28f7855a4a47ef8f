// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { provide, withdraw } from "../../core/services";
import { runtime } from "../../platform/runtime";
import { KnownETs } from "../../schema/knownTemplates";
import { gameState } from "../../simulation/gameState";
import { startTestWorld } from "../../simulation/testWorld";
import { emitMatchEvent, type MatchEvents, onMatchEvent } from "../events";
import { getShipCells, includesCell } from "../rules/fleet";
import { getDamagedCells } from "../rules/matchFleets";
import { deserializeMatchGameState, type MatchGameState } from "../rules/matchState";
import { fireShot, getShotsFiredBy } from "../rules/shots";
import { BOT, config, fleet, ME, seededRandom, startMatch } from "../rules/testMatch";
import { createPlayerTurnState, parsePlayerTurnState } from "../rules/turnState";
import { GameScene } from "./gameScene";
import { defaultRoom } from "./room";
import { BoardView, DiceTray3 } from "./testTable";

// Vitest lifts these calls above the imports, so the scene under test already loads with the
// fakes. They share one module, through which the tests reach the boards and dice on show.
vi.mock("phaser", () => import("./testTable"));
vi.mock("./boardTextures", () => import("./testTable"));
vi.mock("./boardView", () => import("./testTable"));
vi.mock("./diceTray", () => import("./testTable"));
vi.mock("./effects", () => import("./testTable"));
vi.mock("./gameCanvas", () => import("./testTable"));

/**
 * Serves as both sounds and haptics, so it has the methods of either.
 */
const silent = {
  playSfx() {},
  impact() {},
  notification() {},
  selectionStart() {},
  selectionEnd() {},
} as never;
let scene: GameScene;
let heard: [string, unknown][];
let stopListening: (() => void)[];
/** How the next commands are answered. */
let answer: Promise<{ successful: boolean }>;

/**
 * The newest event of that name. It is undefined when none was heard, whatever the type says, and
 * some tests rely on that.
 */
const latest = <Name extends keyof MatchEvents>(name: Name) =>
  heard.findLast(([each]) => each === name)?.[1] as MatchEvents[Name];
/**
 * Read from what was announced, not from inside the scene, so these helpers fail before the first
 * such event.
 */
const state = () => deserializeMatchGameState(latest("matchStateChanged").serialized)!;
const turn = () => parsePlayerTurnState(latest("playerTurnStateChanged").serialized)!;
const names = () => heard.map(([name]) => name);
/**
 * Moves the fake clock and lets promises settle on the way. With 0 it runs what is due now, such
 * as the answer to a command.
 */
const pass = (ms = 5000) => vi.advanceTimersByTimeAsync(ms);

/**
 * The scene finds its players and match on the window. Without a match it begins with placing the
 * fleets; the promise, if given, holds back how a match that was left goes on.
 */
function open(match?: MatchGameState, met?: Promise<void>): void {
  window.__matchPlayerIds = { myId: ME, opponentId: BOT };
  window.__matchGameState = match;
  scene = new GameScene({} as never, undefined, met);
  scene.create();
}

/**
 * The faces must be set before the click, as the roll starts within it.
 */
async function roll(...faces: number[]): Promise<void> {
  DiceTray3.nextFaces = faces;
  emitMatchEvent("rollClick");
  await pass(0);
}

/**
 * Tells the scene after every single die, as when a player taps them one by one.
 */
function hold(...dice: number[]): void {
  for (const die of dice) {
    DiceTray3.shown.held[die] = true;
    DiceTray3.shown.onHold();
  }
}

/**
 * The second argument says whether the cell is refused, which is looked up in what the board shows
 * at that moment.
 */
function tap(mode: "enemy" | "own", row: number, col: number): void {
  const board = BoardView.shown[mode];
  board.onCellTap({ row, col }, includesCell(board.denied, { row, col }));
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, "log").mockImplementation(() => {});
  vi.spyOn(console, "warn").mockImplementation(() => {});
  // A fresh seed for every test keeps the results independent of the order in which tests run.
  runtime.random = seededRandom(7);
  Object.assign(document, { fonts: { load: async () => [] } });
  startTestWorld({
    templates: {
      [KnownETs.PremiumCurrency]: { resource: { maxValue: 1000 } },
      [KnownETs.Swap]: { resource: { maxValue: 10 } },
      [KnownETs.MatchTuningMain]: { matchTuning: { freeRerollsPerTurn: 1 } },
    },
  });
  provide("sounds", silent);
  provide("haptics", silent);
  provide("ftue", { isScriptActive: false, activeDriver: null } as never);
  answer = Promise.resolve({ successful: true });
  // Reads the variable at each command, so a test can change the answer halfway.
  provide("simulation", { enqueue: () => answer } as never);

  heard = [];
  const all: (keyof MatchEvents)[] = [
    "matchStateChanged",
    "matchPhaseChanged",
    "playerTurnStateChanged",
    "btnState",
    "statusText",
    "actionChanged",
    "outOfCoins",
    "shotResolved",
    "scanResult",
    "playerTurnComplete",
    "opponentTurnComplete",
    "playerTurnStarted",
  ];
  stopListening = all.map((name) => onMatchEvent(name, (detail) => heard.push([name, detail])));
  // Nobody else here reports that the progress of a turn has been shown, so this does it as soon
  // as the player's turn is complete.
  stopListening.push(onMatchEvent("playerTurnComplete", () => emitMatchEvent("turnProgressDone")));
});
afterEach(() => {
  // Some tests have closed the scene already, so closing must bear being done twice.
  scene.close();
  withdraw("experiments");
  for (const stop of stopListening) stop();
  vi.useRealTimers();
});

test("a match goes from the fleets to the last ship, turn by turn", async () => {
  open();
  // One ship short, the fleet is turned down and the match stays in setup.
  emitMatchEvent("commitFleetClick", { placements: fleet.slice(1) });
  expect(state().phase).toBe("setup");
  emitMatchEvent("commitFleetClick", { placements: fleet });
  expect(latest("btnState")).toMatchObject({ phase: "play", roll: true, reroll: false });

  // The player's dice have their own sequence, apart from the random numbers that the game draws.
  const random = seededRandom(3);
  const face = () => 1 + Math.floor(6 * random());
  // The limit ends the loop if a match never finishes; the phase check below then fails.
  for (let turns = 0; state().phase === "play" && turns < 400; turns++) {
    await roll(face(), face(), face());
    hold(0, 1);
    // Two dice name at most two cells. When both were shot at before, none is lit and passing is
    // the way on.
    const [target] = BoardView.shown.enemy.lit;
    if (target) tap("enemy", target.row, target.col);
    else emitMatchEvent("passClick");
    await pass();
  }
  expect(state().phase).toBe("gameOver");
  expect(latest("actionChanged")).toEqual({ action: "GameOver", canLeave: false });
  // Looks at the turn ends of both sides, since the match must announce its end once, whoever
  // wins.
  const ends = heard.filter(
    ([name, detail]) => /TurnComplete/.test(name) && (detail as { gameOver: boolean }).gameOver,
  );
  expect(ends).toHaveLength(1);
  // The player begins, so even places belong to them and odd ones to the opponent.
  const players = state().turns.map(({ playerId }) => playerId);
  expect(players.every((playerId, i) => playerId === (i % 2 === 0 ? ME : BOT))).toBe(true);
});

test("the held dice aim, and a cell that was shot at before is refused without a loss", async () => {
  const match = startMatch();
  fireShot(match, ME, { row: 2, col: 5 }, config, 0);
  fireShot(match, BOT, { row: 1, col: 1 }, config, 0);
  open(match);
  await roll(2, 5, 6);
  expect(latest("statusText")).toEqual({ key: "select_dice_to_target" });
  // A 2 and a 5 can be read as row 2, column 5 or the other way round. The first was shot at
  // above, which leaves row 5, column 2.
  hold(0, 1);
  expect(BoardView.shown.enemy).toMatchObject({ lit: [{ row: 5, col: 2 }], denied: [{ row: 2, col: 5 }] });
  tap("enemy", 2, 5);
  expect(latest("statusText")).toEqual({ key: "shot_already_taken" });
  // The refusal lets go of the dice, and after 1.8 seconds the hint to choose returns.
  expect(DiceTray3.shown.held).toEqual([false, false, false]);
  await pass(1800);
  expect(latest("statusText")).toEqual({ key: "select_dice_to_target" });
  // Still just the shot from the setup.
  expect(getShotsFiredBy(match, ME)).toHaveLength(1);
});

test("re-rolls cost gems once the free one is used, and swaps cost none", async () => {
  const { player } = gameState;
  player.setResourceValue(KnownETs.PremiumCurrency, 30);
  player.setResourceValue(KnownETs.Swap, 1);
  open(startMatch());
  await roll(1, 2, 3);
  hold(0);
  const after = async (event: "rerollClick" | "swapClick") => {
    DiceTray3.nextFaces = [6, 6, 6];
    emitMatchEvent(event);
    // Taken before any timer runs. The same state afterwards shows that the new dice are kept at
    // once, not when they land.
    const keptAtOnce = turn();
    await pass(0);
    expect(turn()).toEqual(keptAtOnce);
    return [turn().rerollsUsed, player.getResourceValueWithExpiring(KnownETs.PremiumCurrency)];
  };
  // The first re-roll is free. The held 1 stays, and the other two become sixes.
  expect(await after("rerollClick")).toEqual([1, 30]);
  expect(turn().diceValues).toEqual([1, 6, 6]);
  expect(latest("btnState")).toMatchObject({ reroll: true, cost: 20, swaps: 1 });
  expect(await after("swapClick")).toEqual([2, 30]);
  // No swap is left, so neither the count nor the gems move.
  expect(await after("swapClick")).toEqual([2, 30]);
  // Now it costs 20, which leaves 10 of 30. The next one can't be paid: nothing changes, and the
  // lack of coins is announced.
  expect(await after("rerollClick")).toEqual([3, 10]);
  expect(names()).not.toContain("outOfCoins");
  expect(await after("rerollClick")).toEqual([3, 10]);
  expect(names()).toContain("outOfCoins");
});

test("a power-up takes one target, and has effect only when it is paid", async () => {
  const match = startMatch();
  fireShot(match, BOT, { row: 1, col: 1 }, config, 0);
  open(match);
  const scan = (index: number) => emitMatchEvent("scanTargetSelected", { direction: "row", index });

  // The command fails, so no scan is recorded and the action is cleared.
  answer = Promise.resolve({ successful: false });
  emitMatchEvent("scanClick");
  scan(1);
  await pass(0);
  expect([match.players[0]!.scans, latest("actionChanged")]).toEqual([
    [],
    { action: "None", canLeave: true },
  ]);

  answer = Promise.resolve({ successful: true });
  emitMatchEvent("scanClick");
  scan(1);
  // Comes before the first is answered, and is ignored.
  scan(2);
  await pass();
  expect(match.players[0]!.scans.map(({ index }) => index)).toEqual([1]);
  expect(latest("scanResult")).toEqual({ detectedCount: 4 });
  // A scan doesn't use up the turn: the player can still roll.
  expect(latest("btnState")).toMatchObject({ roll: true });

  emitMatchEvent("repairClick");
  await pass(0);
  tap("own", 1, 1);
  // The second tap must not repair, or end the turn, again. Unlike a scan, a repair takes the
  // whole turn, so the opponent follows.
  tap("own", 1, 1);
  await pass(0);
  expect(getDamagedCells(match, ME)).toEqual([]);
  expect(match.turns.map(({ playerId }) => playerId)).toEqual([BOT, ME]);
  await pass();
  expect(match.turns.map(({ playerId }) => playerId)).toEqual([BOT, ME, BOT]);
});

test("a closed match says nothing more, and leaves nothing behind", async () => {
  const match = startMatch();
  open(match);
  await roll(6, 6, 6);
  hold(0, 1);
  tap("enemy", 6, 6);
  // Closed with the shot still under way, so that its later steps would show up as events.
  scene.close();
  const before = heard.length;
  emitMatchEvent("rollClick");
  await pass();
  expect(heard).toHaveLength(before);
  expect(window.__matchGameState).toBeUndefined();
});

test.each([
  { left: "after the player's shot", shots: [[ME, 1]], goesOn: "opponentTurnComplete" },
  { left: "after the shot that won", shots: [[ME, 10]], goesOn: "playerTurnComplete", gameOver: true },
  { left: "after the shot that lost", shots: [[BOT, 10]], goesOn: "opponentTurnComplete", gameOver: true },
] as const)("a match left $left goes on after the splash", async ({ shots, goesOn, gameOver = false }) => {
  const match = startMatch();
  for (const [shooter, count] of shots) {
    // Fires at the first cells of the fleet. One hit leaves the match open, while ten decide it.
    for (const cell of fleet.flatMap(getShipCells).slice(0, count)) fireShot(match, shooter, cell, config, 0);
  }
  // Dice are already rolled, as in a turn that was broken off after its shot.
  window.__playerTurnState = { ...createPlayerTurnState(), diceValues: [1, 2, 3], turnStarted: true };
  // Kept outside so the test decides when the promise resolves. Until then neither a click nor
  // five seconds may move the match on.
  let meet = () => {};
  open(match, new Promise((resolve) => (meet = resolve)));
  emitMatchEvent("rollClick");
  await pass();
  expect(latest(goesOn)).toBeUndefined();
  meet();
  await pass();
  expect(latest(goesOn)).toEqual({ gameOver });
  expect(match.phase).toBe(gameOver ? "gameOver" : "play");
});

test("a turn that was left in the middle has its dice and only the shots not fired yet", async () => {
  // Gives 1 for this experiment and 0 for any other; with it a turn has two shots.
  provide("experiments", { getVariant: (name: string) => Number(name === "shots_per_turn") } as never);
  const match = startMatch();
  open(match);
  await roll(1, 6, 6);
  hold(0, 1);
  // Saved before the tap, so it knows nothing of the first shot. The match does, and the scene
  // must work out from it that one shot remains.
  const saved = turn();
  tap("enemy", 1, 6);
  scene.close();
  window.__playerTurnState = saved;
  open(match);
  expect(DiceTray3.shown).toMatchObject({ values: [1, 6, 6], held: [false, false, false] });
  hold(0, 1);
  tap("enemy", 6, 1);
  await pass();
  // The player's two shots, one from each side of the break, count as one turn; the opponent then
  // fires two as well.
  expect(match.turns.map(({ multiShots }) => multiShots?.length)).toEqual([2, 2]);
});

test("a scripted match rolls its own dice, and leads to its targets", async () => {
  const told: string[] = [];
  const marked: string[] = [];
  const moved: string[] = [];
  window.__ftueEmit = (type, id) => told.push(id ? `${type} ${id}` : type);
  window.__ftueRegisterRect = (key) => marked.push(key);
  window.__ftueUpdateRect = (key) => moved.push(key);
  provide("ftue", { isScriptActive: true, activeDriver: null } as never);
  window.__ftueMatchConfig = {
    isFtue: true,
    opponentFtueMatchShipLayout: fleet,
    curatedTurns: [
      { playerCuratedDice: [5, 2, 4], playerCuratedTargetCell: { row: 2, col: 5 } },
      { playerCuratedDice: [1, 1, 3] },
    ],
    opponentCuratedTurnResults: ["hit", "miss"],
  };
  open();
  emitMatchEvent("commitFleetClick", { placements: fleet });
  expect(state().players[1]!.shipPlacements).toEqual(fleet);
  // Asks for sixes, but the script's own dice win.
  await roll(6, 6, 6);
  expect(turn().diceValues).toEqual([5, 2, 4]);
  // Holding the third die and letting go adds nothing to the list below, where each count of held
  // dice stands once.
  hold(2);
  DiceTray3.shown.releaseAll();
  hold(0, 1);
  expect(marked).toContain("TargetCell");
  // A new room moves the target that was marked, which must be reported as a move of the same key.
  scene.setRoom(defaultRoom({ width: 390, height: 844 }));
  expect(moved).toContain("TargetCell");
  tap("enemy", 2, 5);
  await pass();
  expect(told).toEqual([
    "FleetDeployed",
    "PlayerTurnStarted",
    "RollComplete",
    "DiceHeld 1",
    "DiceHeld 2",
    "ShotTaken",
    "PlayerTurnStarted",
  ]);
  // The script's "hit" for the opponent's first turn comes out as an impact.
  expect(getShotsFiredBy(state(), BOT).map(({ outcome }) => outcome)).toEqual(["impact"]);
  await roll(6, 6, 6);
  // The second scripted turn names no target, yet its dice still apply.
  expect(turn().diceValues).toEqual([1, 1, 3]);
});
