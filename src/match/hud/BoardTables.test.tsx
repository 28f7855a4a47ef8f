// @vitest-environment happy-dom
import { render, screen, within } from "@testing-library/preact";
import { expect, it } from "vitest";
import { Loc } from "../../core/texts/loc";
import { GamePageContext } from "../page/matchSession";
import { startTestSession } from "../page/testSession";
import { removeDamagedCell } from "../rules/matchFleets";
import { applyScan, resolveScan } from "../rules/powerups";
import { fireShot } from "../rules/shots";
import { BOT, config, ME, startMatch } from "../rules/testMatch";
import { BoardTables } from "./BoardTables";

// The expected strings below are loaded texts, so loading has to end before anything renders.
await Loc.load();

it("tells of each cell what its player can see there", () => {
  const { match } = startTestSession();
  const state = startMatch();
  const fire = (shooter: number, row: number, col: number) =>
    fireShot(state, shooter, { row, col }, config, 0);
  fire(ME, 4, 1);
  fire(ME, 5, 1);
  fire(ME, 6, 1);
  fire(ME, 3, 6);
  // The row scanned holds a cell already shot at, column 1, and one that isn't, column 2: the
  // first has to read "Hit!", the second as detected.
  applyScan(state, ME, resolveScan(state, ME, "row", 4));
  fire(BOT, 2, 1);
  fire(BOT, 2, 2);
  fire(BOT, 3, 1);
  // The hit on row 2, column 2 is repaired, so that cell must lose its "Hit!" while column 1
  // beside it keeps its own.
  removeDamagedCell(state, ME, { row: 2, col: 2 });
  // The calls above change the state in place, which a signal wouldn't notice, so it is handed
  // over when they are done.
  match.state.value = state;
  render(
    <GamePageContext.Provider value={match}>
      <BoardTables />
    </GamePageContext.Provider>,
  );
  // Six cells are joined by five bars, so an untouched row reads "|||||".
  const read = (name: string) => {
    const rows = within(screen.getByRole("table", { name })).getAllByRole("row");
    return rows.map((row) => [...row.children].map((cell) => cell.textContent).join("|"));
  };

  expect(read("ENEMY FLEET")).toEqual([
    "|||||",
    "|||||",
    "|||||Miss!",
    "Hit!|OBJECT DETECTED!||||",
    "Near miss!|||||",
    "Ship size 1: Hit!|||||",
  ]);
  expect(read("YOUR FLEET")).toEqual([
    "Ship size 4|Ship size 4|Ship size 4|Ship size 4||",
    "Ship size 3: Hit!|Ship size 3|Ship size 3|||",
    "Near miss!|||||",
    "Ship size 2|Ship size 2||||",
    "|||||",
    "Ship size 1|||||",
  ]);
});
