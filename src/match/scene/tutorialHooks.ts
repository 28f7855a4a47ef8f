import { services } from "../../core/services";
import type { Rect } from "../events";
import { type BoardCell, manhattan } from "../rules/fleet";
import { findRowWithEnemyShip, getRepairableDamagedCells } from "../rules/matchFleets";
import type { ScanDirection } from "../rules/matchState";
import { type CuratedTurn, getCuratedTarget } from "../rules/scriptedMatch";
import { getShotsFiredBy, getTurnsOf } from "../rules/shots";
import type { BoardView } from "./boardView";
import type { MatchStage } from "./stage";

const ARROW_CHECK_MS = 500;
const WIGGLE_AGAIN_MS = 3000;

/** What the scene does for the tutorial: it tells what the player did, and where things lie on the canvas. */
export class TutorialHooks {
  private wiggled: { dice: string; at: number } | null = null;
  /** What the tutorial can point at, and how to find it. */
  private readonly marks = new Map<string, () => Rect>();

  constructor(private readonly stage: MatchStage) {
    this.marks.set("OpponentBoard", () => stage.enemyBoard.getRect());
    window.__ftueGetArrowSubRect = (highlight, target) => this.getArrowSubRect(highlight, target);
    if (stage.match.isShotDirect) return;
    stage.scene.time.addEvent({ delay: ARROW_CHECK_MS, loop: true, callback: () => this.wiggleArrowDice() });
  }

  close(): void {
    window.__ftueGetArrowSubRect = undefined;
  }

  // The script of the match

  /** What the script foresees for the player's current turn. */
  get curatedTurn(): CuratedTurn | undefined {
    const { script, state, opponentId } = this.stage.match;
    return script?.curatedTurns[getTurnsOf(state, opponentId).length];
  }

  private get curatedTarget(): BoardCell | undefined {
    const { turn, match } = this.stage;
    return getCuratedTarget(this.curatedTurn, turn.shotsFiredThisTurn, match.config);
  }

  // What the player did

  emit(type: string, id?: string): void {
    window.__ftueEmit?.(type, id);
  }

  /** Dice that don't lead to the target of the script don't count. */
  emitDiceHeld(): void {
    const { diceValues, diceHeld } = this.stage.turn;
    const held = diceValues.filter((_, die) => diceHeld[die]);
    if (held.length > 0 && leadsTo(held, this.curatedTarget)) this.emit("DiceHeld", String(held.length));
  }

  // Where things are

  /** After everything has moved. */
  followLayout(): void {
    for (const [key, find] of this.marks) window.__ftueUpdateRect?.(key, find());
  }

  private mark(key: string, find: () => Rect): void {
    this.marks.set(key, find);
    window.__ftueRegisterRect?.(key, find());
  }

  private unmark(key: string): void {
    this.marks.delete(key);
    window.__ftueUnregisterRect?.(key);
  }

  markDice(shown: boolean): void {
    if (shown) this.mark("DiceArea", () => this.stage.tray.getDiceRect());
    else this.unmark("DiceArea");
  }

  markTargets(): void {
    const { enemyBoard } = this.stage;
    const target = services.ftue.isScriptActive ? this.curatedTarget : undefined;
    enemyBoard.setFtueAllowedCell(target ?? null);
    this.markCell("TargetCell", enemyBoard, target);
    this.markCell("NearMissCell", enemyBoard, this.findNearMissCell());
  }

  /** Once a shot is on its way there is nothing left to point at. */
  unmarkTarget(): void {
    this.unmark("TargetCell");
  }

  markBombTarget(shown: boolean): void {
    if (shown) this.mark("BombTarget", () => this.stage.enemyBoard.getRect());
    else this.unmark("BombTarget");
  }

  /** Leads the player to the first cell that can be repaired. */
  markDamagedCell(): void {
    const { match, ownBoard } = this.stage;
    const [cell] = services.ftue.isScriptActive ? getRepairableDamagedCells(match.state, match.myId) : [];
    ownBoard.setFtueAllowedCell(cell ?? null);
    this.markCell("DamagedCell", ownBoard, cell);
  }

  /** Points at the tab that scans a row in which there is something to find. */
  markScanRow(): void {
    const row = this.scanTargetRow;
    if (row === null) return;
    this.mark("ScanRowArrow", () => {
      const { x, y, width: side } = this.stage.enemyBoard.getCellRect({ row, col: 1 });
      return { x: x - 1.1 * side, y, width: side, height: 0.8 * side };
    });
  }

  markScanResult(direction: ScanDirection, index: number): void {
    if (direction !== "row" || index !== this.scanTargetRow) return;
    const { enemyBoard, match } = this.stage;
    this.mark("ScanRow", () => {
      const first = enemyBoard.getCellRect({ row: index, col: 1 });
      return { ...first, width: match.config.boardSize * first.width };
    });
  }

  private get scanTargetRow(): number | null {
    const { script, state, myId } = this.stage.match;
    return script ? 1 : findRowWithEnemyShip(state, myId);
  }

  private markCell(key: string, board: BoardView, cell: BoardCell | undefined): void {
    if (cell) this.mark(key, () => board.getCellRect(cell));
  }

  /** The latest near miss of a scripted match, and rather one beside the cell that is to be hit next. */
  private findNearMissCell(): BoardCell | undefined {
    const { script, state, myId } = this.stage.match;
    if (!script) return undefined;
    const cells = getShotsFiredBy(state, myId)
      .filter((shot) => shot.outcome === "nearMiss")
      .map((shot) => shot.cell);
    const target = this.curatedTurn?.playerCuratedTargetCell;
    return cells.findLast((cell) => target && manhattan(cell, target) <= 1) ?? cells.at(-1);
  }

  // Dice that an arrow points at

  private getArrowSubRect(highlight: string, target: string): Rect | null {
    const die = highlight === "DiceArea" ? this.findDie(Number(target)) : -1;
    return die < 0 ? null : this.stage.toPage(this.stage.tray.getDiceRect(die));
  }

  /** The first die that shows this face; -1 when none does, or when one of them is held already. */
  private findDie(face: number): number {
    const { values, held } = this.stage.tray;
    return values.some((value, die) => value === face && held[die]) ? -1 : values.indexOf(face);
  }

  private wiggleArrowDice(): void {
    const faces = (services.ftue.activeDriver?.highlightElements ?? [])
      .filter((element) => element.name === "DiceArea")
      .flatMap((element) => element.arrowTargetKeys.map(Number));
    const dice = faces.map((face) => this.findDie(face)).filter((die) => die >= 0);
    if (dice.length === 0) {
      this.wiggled = null;
      return;
    }
    const { now } = this.stage.scene.time;
    const isSame = this.wiggled?.dice === String(dice);
    if (isSame && now - this.wiggled!.at < WIGGLE_AGAIN_MS) return;
    this.wiggled = { dice: String(dice), at: now };
    this.stage.tray.wiggle(dice);
  }
}

/** Whether the faces held so far name the row and the column of the target, or one of them. */
function leadsTo(held: readonly number[], target: BoardCell | undefined): boolean {
  if (!target) return true;
  const { row, col } = target;
  const [a, b] = held;
  return b === undefined ? a === row || a === col : (a === row && b === col) || (a === col && b === row);
}
