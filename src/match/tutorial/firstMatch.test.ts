// @vitest-environment happy-dom
import { create } from "@bufbuild/protobuf";
import { beforeEach, expect, it, vi } from "vitest";
import { firstMatch } from "../../../content/tutorial/firstMatch";
import { welcome } from "../../../content/tutorial/welcome";
import { provide } from "../../core/services";
import { MatchTuningComponentSchema, UxScriptContext } from "../../schema/generated/game_pb";
import { aimAllDice, aimHeldDice } from "../rules/aiming";
import { createBot, playBotTurn } from "../rules/bot";
import { autoPlaceFleet, cellsEqual } from "../rules/fleet";
import { getMatchConfig, isTurnOver } from "../rules/matchConfig";
import { commitFleet } from "../rules/matchFleets";
import { createMatchGameState } from "../rules/matchState";
import { getCuratedTarget, readFtueMatchConfig } from "../rules/scriptedMatch";
import { fireShot, getCellsTargetedBy, getTurnsOf } from "../rules/shots";
import { BOT, ME, seededRandom } from "../rules/testMatch";
import { createPlayerTurnState } from "../rules/turnState";
import { resolveAdvancementCriteria } from "./steps";
import { loadTutorial, type Script, send } from "./testTutorial";

beforeEach(() => {
  // Keeps the many log lines of a whole match out of the test output.
  vi.spyOn(console, "log").mockImplementation(() => {});
});

/** A match on the table: it does what the player does, and sends what the match screen would send. */
function openMatch(config: ReturnType<typeof getMatchConfig>, isShotDirect: boolean) {
  // A fixed seed gives the same fleet and the same bot in each run.
  const random = seededRandom(1);
  const tuning = create(MatchTuningComponentSchema, firstMatch.e_match_tuning_ftue_01?.matchTuning as object);
  const script = readFtueMatchConfig(tuning);
  const state = createMatchGameState("ftue", ME, BOT);
  const bot = createBot({
    playerId: BOT,
    targetId: ME,
    random,
    curatedResults: script.opponentCuratedTurnResults,
  });
  let turn = createPlayerTurnState();
  /** What happens by itself after the player's last move, whether somebody waits for it or not. */
  let coming: string[] = [];

  // Counted by the bot's turns, so the script moves on to its next turn only after the bot has
  // answered, not after each shot of the player.
  const curatedTurn = () => script.curatedTurns[getTurnsOf(state, BOT).length];
  // Depends on the shots already fired, so a second shot in the same turn can have a target of its
  // own.
  const target = () => getCuratedTarget(curatedTurn(), turn.shotsFiredThisTurn, config)!;
  const roll = (values: number[] | undefined) => {
    // A roll and a reroll both let go of all held dice.
    turn = { ...turn, diceValues: values!, diceHeld: [false, false, false], turnStarted: true };
    coming = ["RollComplete"];
  };

  // The keys are an event's name and its criteria, joined by a space; an event without criteria is
  // its name alone. A script that awaits anything else fails in play().
  const moves: Record<string, (numbers: string[]) => void> = {
    TapAnywhere: () => {},
    "ButtonClicked DeployFleetButton": () => {},
    FleetDeployed: () => {
      commitFleet(state, ME, autoPlaceFleet(config, random), config);
      // The bot's fleet comes from the script, and it has to be one that the match rules accept.
      expect(commitFleet(state, BOT, script.opponentFtueMatchShipLayout, config)).toBe(true);
      coming = ["PlayerTurnStarted"];
    },
    "ButtonClicked RollButton": () => {
      expect(turn.turnStarted).toBe(false);
      roll(curatedTurn()?.playerCuratedDice);
    },
    RerollTapped: () => {
      expect(turn.turnStarted).toBe(true);
      roll(curatedTurn()?.playerCuratedReRollDice);
    },
    "DiceHeld 2": (numbers) => {
      const { row, col } = target();
      // Sorted, because the arrows may name the two numbers in either order.
      expect([...numbers].sort()).toEqual([row, col].map(String).sort());
      const first = turn.diceValues.indexOf(row);
      // Row and column need two different dice. For row 3 and column 3, dice of 3, 3, 5 give 0 and
      // 1, but dice of 3, 4, 5 give 0 and -1, which fails the check below.
      const second = turn.diceValues.findIndex((value, die) => value === col && die !== first);
      expect(Math.min(first, second)).toBeGreaterThanOrEqual(0);
      turn.diceHeld = turn.diceHeld.map((_, die) => die === first || die === second);
    },
    ShotTaken: () => {
      const aim = isShotDirect ? aimAllDice : aimHeldDice;
      const { cells, areTargets } = aim(turn, getCellsTargetedBy(state, ME), config.boardSize);
      // The dice alone must allow the scripted shot, or a player who follows the arrows would be
      // stuck here.
      expect(areTargets && cells.some((cell) => cellsEqual(cell, target()))).toBe(true);
      const shot = fireShot(state, ME, target(), config, 0);
      turn.shotsFiredThisTurn++;
      turn.diceHeld = [false, false, false];
      // With shots left the turn goes on with the same dice, none of them held, and the bot does
      // not play yet.
      if (!isTurnOver(config, shot, turn.shotsFiredThisTurn)) return;
      // Spreading plays the bot's turn through to its end in one go.
      expect([...playBotTurn(state, bot, config, () => 0)]).not.toContain(null);
      turn = createPlayerTurnState();
      coming = ["PlayerTurnStarted"];
    },
  };

  return {
    play(move: string, numbers: string[]) {
      expect(Object.keys(moves)).toContain(move);
      moves[move]!(numbers);
      send(...(move.split(" ") as [string, string]));
      // The list is emptied before anything is sent, so these events go out once, and after the
      // move that caused them.
      for (const event of coming.splice(0)) send(event);
    },
  };
}

// After the name come the values of shots_per_turn and shot_direct. All six combinations have to
// lead through the same script.
it.each([
  ["one shot", 0, 0],
  ["two shots", 1, 0],
  ["chained shots", 2, 0],
  ["one shot, aimed by all dice", 0, 1],
  ["two shots, aimed by all dice", 1, 1],
  ["chained shots, aimed by all dice", 2, 1],
])("a newcomer who does as told gets through the first match: %s", async (_, shotsPerTurn, shotDirect) => {
  const variants: Record<string, number> = { shots_per_turn: shotsPerTurn, shot_direct: shotDirect };
  // Has to be there before the tutorial is loaded, so that whatever asks for a variant gets the
  // one under test.
  provide("experiments", { getVariant: (name: string) => variants[name] } as never);
  const ftue = await loadTutorial({ welcome: welcome.e_ftue_korvane_welcome?.uxscript as Script });
  const match = openMatch(getMatchConfig(undefined, shotsPerTurn), shotDirect === 1);

  ftue.lookForScripts(UxScriptContext.GameScriptContext);
  for (let moves = 0; ftue.isScriptActive; moves++) {
    // Fails a script that goes round in circles, instead of letting the test run forever.
    expect(moves).toBeLessThan(100);
    const action = ftue.activeDriver!.currentAction!;
    // Where several events would do, the first one is played.
    const { eventName, eventCriteria } = resolveAdvancementCriteria(action)[0]!;
    // The trim removes the space left by empty criteria, so that the move matches its key. The
    // arrows' keys serve as the numbers to hold.
    match.play(`${eventName} ${eventCriteria}`.trim(), action.highlightElements[0]?.arrowTargetKeys ?? []);
  }
  expect(ftue.isScriptComplete("welcome")).toBe(true);
});
