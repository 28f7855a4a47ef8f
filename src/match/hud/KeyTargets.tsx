/*
 * Lays real buttons over the dice and cells that are painted on the canvas, so that the keyboard
 * can reach them. Their places come from the table's state, and the current action decides which
 * of them exist. A button doesn't make the choice itself: a click hands its element to `tapOn`, so
 * the rules for choosing aren't repeated here.
 */
import { useContext } from "preact/hooks";
import { Loc } from "../../core/texts/loc";
import { emitMatchEvent, type Rect } from "../events";
import { GamePageContext, type MatchSession } from "../page/matchSession";
import { type BoardCell, boardCells } from "../rules/fleet";
import { getRepairableDamagedCells } from "../rules/matchFleets";
import { placeAt } from "./placeAt";
import { middleOf, tapOn } from "./tapOn";

/** Dice and cells that a tap would choose now, as buttons for those who play without a pointer. */
export function KeyTargets() {
  const match = useContext(GamePageContext);
  const { board, dice } = match.told.tableState.value;
  const { values, held } = match.told.diceState.value;
  // Cells are square, so one side serves for both directions. A board 300 wide with a boardSize of
  // 6 has sides of 50, which puts row 2, column 3 at 100 to the right and 50 down.
  const side = board.width / match.config.boardSize;
  return (
    <>
      {areDiceOut(match) &&
        dice.map((place, die) => (
          <Target
            key={die}
            place={place}
            label={Loc.get("Game", "die_value", { value: values[die]! })}
            isHeld={held[die]}
          />
        ))}
      {findCells(match).map(({ row, col }) => (
        <Target
          key={`${row} ${col}`}
          place={{ x: board.x + (col - 1) * side, y: board.y + (row - 1) * side, width: side, height: side }}
          label={Loc.get("Game", "board_cell", { row, column: col })}
        />
      ))}
    </>
  );
}

/**
 * Only dice pass `isHeld`. For a cell it is undefined, which leaves the attribute out, so cells
 * aren't announced as toggles.
 */
function Target({ place, label, isHeld }: { place: Rect; label: string; isHeld?: boolean }) {
  return (
    <button
      type="button"
      style={placeAt(place)}
      aria-label={label}
      aria-pressed={isHeld}
      // A bomb shows what it would strike.
      onFocus={({ currentTarget }) => emitMatchEvent("bombDragMove", middleOf(currentTarget))}
      onClick={({ currentTarget }) => tapOn(currentTarget)}
    />
  );
}

function areDiceOut({ told }: MatchSession): boolean {
  const buttons = told.btnState.value;
  // Dice can be chosen only while no action is running and a reroll is on offer.
  return told.actionChanged.value.action === "None" && buttons.phase === "play" && buttons.reroll;
}

function findCells(match: MatchSession): BoardCell[] {
  const { told, myId, config } = match;
  const state = match.state.value;
  const { action } = told.actionChanged.value;
  if (!state) return [];
  // Targeting comes before the dice: while a power-up is being placed, only its own cells are
  // offered.
  if (action === "RepairTargeting") return getRepairableDamagedCells(state, myId);
  // A bomb is named by the top left of its four cells.
  if (action === "BombTargeting") return boardCells(config.boardSize - 1);
  // Outside targeting, the cells are those that the dice state lists as targets, and there are
  // none while the dice can't be chosen.
  return areDiceOut(match) ? told.diceState.value.targets : [];
}
