/*
 * Turns the state of the match into two tables of words, one cell of text for each cell of a
 * board, and only while the match is in play. BoardTables decides what the player may know, and
 * BoardTable words it without asking whose board it is. The enemy's table is given sunk ships
 * only, so a ship still afloat shows through hits and scans but never by its size. Reading the
 * state's signal while rendering makes the tables follow each new state.
 */
import { useContext } from "preact/hooks";
import { Loc } from "../../core/texts/loc";
import { OUTCOME_TEXTS } from "../outcomeTexts";
import { GamePageContext } from "../page/matchSession";
import {
  type BoardCell,
  cellsEqual,
  getShipCells,
  includesCell,
  type MatchShipPlacement,
} from "../rules/fleet";
import { getShipPlacements, getSunkShips } from "../rules/matchFleets";
import { getOpponentOf, type ShotResult } from "../rules/matchState";
import { getScannedDetectedCells } from "../rules/powerups";
import { getShotsFiredBy, getShotsTakenBy } from "../rules/shots";

const text = (key: string, params?: Record<string, number>) => Loc.get("Game", key, params);

/** What the canvas shows of both boards: screen readers go from cell to cell as eyes do. */
export function BoardTables() {
  const { state, myId } = useContext(GamePageContext);
  const match = state.value;
  if (match?.phase !== "play") return null;
  return (
    <div class="unseen">
      <BoardTable
        label="enemy_fleet"
        ships={getSunkShips(match, getOpponentOf(match, myId)!.playerId)}
        shots={getShotsFiredBy(match, myId)}
        found={getScannedDetectedCells(match, myId)}
      />
      <BoardTable
        label="your_fleet"
        ships={getShipPlacements(match, myId)}
        shots={getShotsTakenBy(match, myId)}
      />
    </div>
  );
}

interface BoardTableProps {
  label: string;
  ships: readonly MatchShipPlacement[];
  shots: readonly ShotResult[];
  /** By scans. */
  found?: readonly BoardCell[];
}

function BoardTable({ label, ships, shots, found = [] }: BoardTableProps) {
  const { boardSize } = useContext(GamePageContext).config;
  // Rows and columns count from 1: a boardSize of 6 gives 1 to 6.
  const numbers = Array.from({ length: boardSize }, (_, index) => index + 1);
  const describe = (cell: BoardCell) => {
    const ship = ships.find((each) => includesCell(getShipCells(each), cell));
    // If a cell has been shot at more than once, the latest shot counts.
    const shot = shots.findLast((each) => cellsEqual(each.cell, cell));
    // A shot tells more than a scan, so the find is no longer mentioned once the cell has been
    // shot at.
    const isFlagged = !shot && includesCell(found, cell);
    // Parts that don't apply are undefined or false and get filtered out before joining: a sunk
    // ship of size 1 reads "Ship size 1: Hit!", and a cell with nothing known stays empty.
    return [
      ship && text("ship_size", { size: ship.size }),
      shot && text(OUTCOME_TEXTS[shot.outcome]),
      isFlagged && text("scan_object_detected"),
    ];
  };
  return (
    <table>
      <caption>{text(label)}</caption>
      {numbers.map((row) => (
        <tr key={row}>
          {numbers.map((col) => (
            <td key={col}>{describe({ row, col }).filter(Boolean).join(": ")}</td>
          ))}
        </tr>
      ))}
    </table>
  );
}
