/** A whole match without a screen: a player who reasons over the dice, against the game's own bot. */

import { aimAllDice } from "./aiming";
import { type BotSetup, createBot, playBotTurn } from "./bot";
import { pickRandom, type Random, randomWhole } from "./chance";
import { autoPlaceFleet, type BoardCell, getShipCells, includesCell, manhattan } from "./fleet";
import { getMatchConfig, isTurnOver, type MatchConfig } from "./matchConfig";
import { commitFleet, getSunkShips, isPlayerDefeated } from "./matchFleets";
import { createMatchGameState, type MatchGameState } from "./matchState";
import { fireShot, getCellsTargetedBy, getShotsFiredBy, recordTurn } from "./shots";
import { createPlayerTurnState, getRerollCost } from "./turnState";

const PLAYER = 1;
const OPPONENT = 2;

interface PlayedMatch {
  winner: "player" | "opponent";
  state: MatchGameState;
}

export function playBotMatch(
  random: Random,
  config: MatchConfig = getMatchConfig(),
  setup: Partial<BotSetup> = {},
): PlayedMatch {
  const state = createMatchGameState("played", PLAYER, OPPONENT, setup.difficultyName);
  // The spread comes first, so the ids and the random source given here win over those in `setup`.
  const bot = createBot({ ...setup, playerId: OPPONENT, targetId: PLAYER, random });
  // The second commit moves the match from "setup" to "play".
  for (const id of [PLAYER, OPPONENT]) commitFleet(state, id, autoPlaceFleet(config, random), config);

  // The only way out is a defeat, looked for after each side's turn, so a beaten bot doesn't get
  // to answer.
  while (true) {
    playPlayerTurn(state, config, random);
    if (isPlayerDefeated(state, OPPONENT)) return finish(state, "player");
    for (const _shot of playBotTurn(state, bot, config, clock)) {
      // Each step of the turn plays itself.
    }
    if (isPlayerDefeated(state, PLAYER)) return finish(state, "opponent");
  }
}

/**
 * Every timestamp is 0, which keeps real time out of the record.
 */
const clock = () => 0;

function finish(state: MatchGameState, winner: PlayedMatch["winner"]): PlayedMatch {
  state.phase = "gameOver";
  return { winner, state };
}

function playPlayerTurn(state: MatchGameState, config: MatchConfig, random: Random): void {
  const turn = createPlayerTurnState();
  const roll = () => {
    turn.diceValues = turn.diceValues.map(() => randomWhole(1, 6, random));
  };
  roll();
  while (true) {
    const targets = aimAllDice(turn, getCellsTargetedBy(state, PLAYER), config.boardSize).cells;
    const { cell, isPromising } = pickLikeliest(state, targets, random);
    // Rerolls only while that costs nothing. Having no target at all also counts as unpromising,
    // so a free reroll is tried before passing.
    if (!isPromising && getRerollCost(turn, config) === 0) {
      roll();
      turn.rerollsUsed++;
      continue;
    }
    if (!cell) {
      // A pass is recorded only if no shot was fired this turn; otherwise the turn just ends.
      if (turn.shotsFiredThisTurn === 0) recordTurn(state, PLAYER, null, clock());
      return;
    }
    const shot = fireShot(state, PLAYER, cell, config, clock());
    // Counted before isTurnOver compares: with two shots per turn, 1 goes on with the same dice
    // and 2 ends it. Defeat is checked first, because under chainShotsOnHit the impact that sinks
    // the last ship would not end the turn.
    turn.shotsFiredThisTurn++;
    if (isPlayerDefeated(state, OPPONENT) || isTurnOver(config, shot, turn.shotsFiredThisTurn)) return;
  }
}

/** Judges by what the player's own shots have shown, as a person would. */
function pickLikeliest(state: MatchGameState, cells: readonly BoardCell[], random: Random) {
  const sunk = getSunkShips(state, OPPONENT).flatMap(getShipCells);
  // Hits on sunk ships are left out, or they would keep drawing shots to the cells around them.
  const clues = getShotsFiredBy(state, PLAYER).filter((shot) => !includesCell(sunk, shot.cell));
  // A cell beside an impact and a near miss scores 3 + 1 = 4, but a single miss beside it brings
  // any sum down to minus infinity.
  const weight = { impact: 3, nearMiss: 1, miss: Number.NEGATIVE_INFINITY };
  const scores = cells.map((cell) =>
    clues
      .filter((shot) => manhattan(shot.cell, cell) === 1)
      .reduce((score, shot) => score + weight[shot.outcome], 0),
  );
  // Without cells this is minus infinity, and the pick below gives null. If every cell lies beside
  // a miss, all tie at minus infinity and one is still picked, though not as promising.
  const best = Math.max(...scores);
  const cell = pickRandom(
    cells.filter((_, i) => scores[i] === best),
    random,
  );
  return { cell, isPromising: best > 0 };
}
