/** The scripted matches of a newcomer: fixed dice, the cells to aim at, and what the bot's shots bring. */

import type { CellCoord, MatchTuningComponent } from "../../schema/generated/game_pb";
import { type BoardCell, type MatchShipPlacement, placementFromStored } from "./fleet";
import type { MatchConfig } from "./matchConfig";

export interface CuratedTurn {
  playerCuratedDice: number[];
  playerCuratedReRollDice?: number[];
  playerCuratedTargetCell?: BoardCell;
  /** Where a turn has two shots. */
  playerCuratedTargetCellShot2?: BoardCell;
  /** Where a turn goes on after an impact. */
  playerCuratedTargetCellChainShot2?: BoardCell;
  playerCuratedTargetCellChainShot3?: BoardCell;
}

export interface FtueMatchConfig {
  isFtue: true;
  opponentFtueMatchShipLayout: MatchShipPlacement[];
  /** One for each of the player's turns. */
  curatedTurns: CuratedTurn[];
  /** "hit", "nearMiss" or "miss" for each of the bot's turns. */
  opponentCuratedTurnResults: string[];
}

export function readFtueMatchConfig(tuning: MatchTuningComponent): FtueMatchConfig {
  return {
    isFtue: true,
    opponentFtueMatchShipLayout: tuning.opponentFtueMatchShipLayout.map(placementFromStored),
    curatedTurns: tuning.curatedRoundDice.map(({ curatedRollDice: [roll, reroll] }, turn) => ({
      playerCuratedDice: roll?.diceValues ?? [],
      playerCuratedReRollDice: reroll?.diceValues,
      playerCuratedTargetCell: toCell(tuning.playerFtueCuratedTargetCell[turn]),
      playerCuratedTargetCellShot2: toCell(tuning.playerFtueCuratedTargetCellShot2[turn]),
      playerCuratedTargetCellChainShot2: toCell(tuning.playerFtueCuratedTargetCellChainShot2[turn]),
      playerCuratedTargetCellChainShot3: toCell(tuning.playerFtueCuratedTargetCellChainShot3[turn]),
    })),
    opponentCuratedTurnResults: [...tuning.opponentFtueMatchTurnResults],
  };
}

const toCell = (cell: CellCoord | undefined) => cell && { row: cell.row, col: cell.col };

/** The cell that the player is led to with the next shot of a turn. */
export function getCuratedTarget(
  turn: CuratedTurn | undefined,
  shotsFired: number,
  { chainShotsOnHit }: Pick<MatchConfig, "chainShotsOnHit">,
): BoardCell | undefined {
  const later = chainShotsOnHit
    ? [turn?.playerCuratedTargetCellChainShot2, turn?.playerCuratedTargetCellChainShot3]
    : [turn?.playerCuratedTargetCellShot2];
  return later.slice(0, shotsFired).findLast((cell) => cell) ?? turn?.playerCuratedTargetCell;
}
