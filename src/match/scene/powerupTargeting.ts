/*
 * Handles the three powerups along one path: check that a use is left, take over the stage, let
 * the player choose a target, pay through a simulation command and only then change the match. A
 * refused payment gives the turn back as it was. A paid scan does so too, after showing its
 * result, while repair and bomb use up the turn and report to onOver. The stage's action tells
 * which targeting is under way, and a flag shuts out further targets during payment. Pointer
 * positions arrive in page coordinates and are converted to the canvas here.
 */
import type { Input } from "phaser";
import { services } from "../../core/services";
import { ImpactStyle, NotificationType } from "../../core/sound/hapticsManager";
import { SfxId } from "../../core/sound/sfxId";
import type { PlayerCommand } from "../../schema/generated/game_pb";
import {
  createUseBombPowerupCommand,
  createUseRepairPowerupCommand,
  createUseScanPowerupCommand,
} from "../../simulation/commands";
import { gameState } from "../../simulation/gameState";
import { setPlayerFlag } from "../../simulation/setPlayerFlag";
import type { MatchEvents, Point, Rect, ScanRect } from "../events";
import { type BoardCell, includesCell } from "../rules/fleet";
import { getDamagedCells, getRepairableDamagedCells, removeDamagedCell } from "../rules/matchFleets";
import {
  applyBomb,
  applyScan,
  bombAnchorAt,
  getPowerupCost,
  getPowerupUsesRemaining,
  POWERUPS,
  type PowerupKind,
  recordPowerupUse,
  resolveScan,
} from "../rules/powerups";
import { recordTurn } from "../rules/shots";
import { readPowerupTuning } from "../tuning";
import { playImpactBurst } from "./effects";
import type { PlayerTurn, TurnEnd } from "./playerTurn";
import type { MatchStage } from "./stage";
import type { TutorialHooks } from "./tutorialHooks";

const SCAN_SHOWN_MS = 1500;
const BOMB_SPACING_MS = 150;
/** Until the smoke has gone. */
const BOMB_SHOWN_MS = 1400;
const BOMB_INTRO = "e_ftue_bomb_intro";

/**
 * Names for the warnings in the console; the commands themselves come from the create functions.
 */
const COMMANDS: Record<PowerupKind, string> = {
  scan: "UseScanPowerup",
  repair: "UseRepairPowerup",
  bomb: "UseBombPowerup",
};

/** Scan, repair and bomb: choosing where, paying, and what comes of it. */
export class PowerupTargeting {
  /** A target is taken and being paid for: further ones don't count. */
  private isPaying = false;
  /**
   * Tells the tap that opened the bomb from a later one that gives it up. It becomes true at the
   * first release off the board.
   */
  private isBombArmed = false;

  constructor(
    private readonly stage: MatchStage,
    private readonly playerTurn: PlayerTurn,
    private readonly tutorial: TutorialHooks,
    private readonly onOver: (end: TurnEnd) => void,
  ) {
    stage.on("scanClick", () => this.enterScan());
    stage.on("scanTargetSelected", (target) => this.scan(target));
    stage.on("repairClick", () => this.enterRepair());
    stage.on("bombDragStart", (pointer) => this.aimBomb(pointer));
    stage.on("bombDragMove", (pointer) => this.showBombPreview(pointer));
    stage.on("bombDragEnd", (release) => this.releaseBomb(release));
  }

  // Using them up

  private canUse(kind: PowerupKind): boolean {
    // The uses left are counted from the match, so they hold for the player in this match. A busy
    // stage blocks all three powerups.
    const { state, myId } = this.stage.match;
    const left = getPowerupUsesRemaining(state, myId, POWERUPS[kind].feature, readPowerupTuning(kind));
    return this.stage.isIdle && left > 0;
  }

  /** Has effect only when the command succeeds; then the use is recorded. */
  private async pay(
    kind: PowerupKind,
    createCommand: (matchId: string, costEtid: string, costAmount: number) => PlayerCommand,
  ): Promise<boolean> {
    const { state, myId } = this.stage.match;
    const { feature, firstUseFlag } = POWERUPS[kind];
    // Read before the flag is set further down, because the first use may have a price of its own.
    const isFirstUse = !gameState.player.checkFlag(firstUseFlag);
    const { costEtid, costAmount } = getPowerupCost(readPowerupTuning(kind), isFirstUse);
    // Set before the first await, so a second tap in the same moment already finds it and is
    // dropped.
    this.isPaying = true;
    try {
      const command = createCommand(state.matchId, costEtid, costAmount);
      const result = await this.stage.whileOpen(services.simulation.enqueue(command));
      if (!result.successful) {
        // A refusal and a thrown error come out alike: a warning, false, and nothing recorded.
        console.warn(`[GameScene] ${COMMANDS[kind]} rejected:`, result.errorMessage);
        return false;
      }
    } catch (error) {
      console.warn(`[GameScene] ${COMMANDS[kind]} error:`, error);
      return false;
    } finally {
      // Cleared on every way out, including the early returns; left standing, it would block every
      // later target.
      this.isPaying = false;
    }
    // Reached only after success, so a failed command uses up neither a use nor the first-use
    // price.
    recordPowerupUse(state, myId, feature);
    if (isFirstUse) {
      setPlayerFlag(firstUseFlag);
      this.stage.send("playerFlagsChanged");
    }
    return true;
  }

  private begin(action: "ScanTargeting" | "RepairTargeting" | "BombTargeting"): void {
    // The action changes first, which takes the turn out of play; then the marks, dice and buttons
    // that belonged to it are switched off.
    this.stage.setAction(action);
    this.stage.enemyBoard.setCandidates();
    this.stage.tray.setInteractiveEnabled(false);
    this.stage.sendNoButtons({ opponent: false });
    this.stage.sendStatus();
  }

  /** Back to the player's turn as it was. */
  private end(): void {
    this.stage.setAction("None");
    // layDiceOut does nothing if the player had not rolled yet, and showIdle then offers the roll
    // button again.
    this.playerTurn.layDiceOut();
    this.playerTurn.showIdle();
  }

  // Scan

  private enterScan(): void {
    if (!this.canUse("scan")) return;
    this.begin("ScanTargeting");
    this.showScanTargets();
    this.tutorial.markScanRow();
  }

  private showScanTargets(): void {
    this.stage.send("scanState", { active: true, ...this.computeScanTargetRects() });
  }

  /** After the boards have moved. */
  followLayout(): void {
    // The page draws the scan targets itself from coordinates sent to it, so they must be sent
    // again when the boards move.
    if (this.stage.action === "ScanTargeting") this.showScanTargets();
  }

  private async scan({ direction, index }: MatchEvents["scanTargetSelected"]): Promise<void> {
    const { stage } = this;
    const { state, myId } = stage.match;
    // The target comes from the page, so direction and index are checked before anything is paid.
    const isTarget = (direction === "row" || direction === "col") && Number.isFinite(index);
    if (stage.action !== "ScanTargeting" || this.isPaying || !isTarget) return;
    // The callback passes on match id, price type and amount as pay supplies them, then adds the
    // chosen line.
    const isPaid = await this.pay("scan", (...cost) =>
      createUseScanPowerupCommand(...cost, direction, index),
    );
    if (isPaid) {
      const result = resolveScan(state, myId, direction, index);
      // The result is worked out first and then written to the match; the board is redrawn from
      // that.
      applyScan(state, myId, result);
      stage.refreshOpponentBoard();
      stage.sendMatchState();
      services.haptics.notification(NotificationType.Success);
      services.sounds.playSfx(SfxId.PopupOpen);
      stage.send("scanResult", { detectedCount: result.detectedCells.length });
      this.tutorial.markScanResult(direction, index);
      // The dice are usable again while the result still shows, but the buttons stay off until the
      // wait is over.
      stage.setAction("None");
      this.playerTurn.layDiceOut();
      await stage.wait(SCAN_SHOWN_MS);
    }
    stage.send("scanState", { active: false });
    // If unpaid, the action is still ScanTargeting and the turn is given back. If paid, the player
    // may have fired during the wait; buttons return only if the stage is idle.
    if (stage.action === "ScanTargeting") this.end();
    else if (stage.isIdle) this.playerTurn.showIdle();
  }

  /** In page coordinates: a tab at the end of each row and column, and a strip over each. */
  private computeScanTargetRects() {
    const { enemyBoard, match } = this.stage;
    const side = enemyBoard.getCellSize();
    const { x, y, width } = this.stage.toPage(enemyBoard.getRect());
    // With cells of 40, a tab is 25 long and 20 thick and keeps 4 away from the board.
    const [length, thickness, gap] = [0.625 * side, 0.5 * side, 0.1 * side];
    // The index counts from 1 while the offset counts from 0: with cells of 40, index 3 lies 80
    // from the edge.
    const each = (rect: (offset: number) => Rect): ScanRect[] =>
      Array.from({ length: match.config.boardSize }, (_, i) => ({ index: i + 1, ...rect(i * side) }));
    // Centres the tab on its line. For cells of 40 it is 10, so on a board at x 100, y 200 the
    // first column's tab starts at x 110, y 171.
    const inset = (side - thickness) / 2;
    return {
      colRects: each((at) => ({ x: x + at + inset, y: y - gap - length, width: thickness, height: length })),
      colStripRects: each((at) => ({ x: x + at, y, width: side, height: width })),
      rowRects: each((at) => ({ x: x - gap - length, y: y + at + inset, width: length, height: thickness })),
      rowStripRects: each((at) => ({ x, y: y + at, width, height: side })),
    };
  }

  // Repair

  private async enterRepair(): Promise<void> {
    const { stage } = this;
    const { state, myId } = stage.match;
    // With nothing to mend the mode is not entered, so the player can't be stuck without a target.
    if (!this.canUse("repair") || getRepairableDamagedCells(state, myId).length === 0) return;
    this.begin("RepairTargeting");
    stage.refreshPlayerBoard();
    stage.ownBoard.setRepairTargeting(true);
    // Sunk cells take taps too, so that the player is told why they can't be mended.
    const repairable = getRepairableDamagedCells(state, myId);
    stage.ownBoard.setCandidates(repairable, { denied: getDamagedCells(state, myId) });
    services.sounds.playSfx(SfxId.Shuffle);
    // Hides the dice, which begin had only made untouchable, as the own board now takes the view.
    this.playerTurn.putDiceAway();
    stage.send("repairState", { active: true });
    stage.send("activeBoardChanged", { board: "player" });
    // The tutorial marks its cell only after the board has slid into place.
    await stage.switchTo("own");
    this.tutorial.markDamagedCell();
  }

  async repair(cell: BoardCell): Promise<void> {
    const { stage } = this;
    const { state, myId } = stage.match;
    if (stage.action !== "RepairTargeting" || this.isPaying) return;
    // Three cases: an undamaged cell is ignored, a damaged cell of a sunk ship is answered with a
    // reason, and only a repairable one goes on to payment.
    if (!includesCell(getDamagedCells(state, myId), cell)) return;
    if (!includesCell(getRepairableDamagedCells(state, myId), cell)) {
      stage.send("repairBlocked", { reason: "sunk" });
      return;
    }
    const isPaid = await this.pay("repair", (...cost) =>
      createUseRepairPowerupCommand(...cost, cell.row, cell.col),
    );
    if (isPaid) {
      removeDamagedCell(state, myId, cell);
      stage.send("repairResult", cell);
      stage.refreshPlayerBoard();
      services.haptics.notification(NotificationType.Success);
      services.sounds.playSfx(SfxId.PopupOpenWhoosh);
      // A repair takes the place of a shot: it is recorded as an empty turn, and the turn ends
      // below.
      recordTurn(state, myId, null, services.time.nowMs);
      stage.sendMatchState();
      // Keeps the stage busy while the sparkles play, so nothing else can start before the
      // hand-over.
      stage.setAction("PassingTurn");
      this.tutorial.emit("RepairUsed");
      await stage.ownBoard.playRepairSparkles(cell);
    }
    // Cleaning up is the same whether paid or not; only afterwards do the ways part.
    stage.ownBoard.setRepairTargeting(false);
    stage.ownBoard.setCandidates();
    stage.ownBoard.setFtueAllowedCell(null);
    stage.send("repairState", { active: false });
    if (isPaid) {
      // The board is left in view, and the opponent's turn is told so, because the bot shoots
      // there next.
      this.onOver({ isOwnBoardShown: true });
      return;
    }
    stage.switchTo("enemy");
    stage.send("activeBoardChanged", { board: "opponent" });
    this.end();
  }

  // Bomb

  /** A press on the board while it waits for a bomb. */
  pressBoard(pointer: Input.Pointer): void {
    // Turns the press into page coordinates, as the drag events expect: a canvas at left 50 and a
    // press at 120 give 170. findBombAnchor takes the offset off again.
    const { left, top } = this.stage.canvasPlace;
    this.stage.send("bombDragStart", {
      x: left + pointer.worldX,
      y: top + pointer.worldY,
      pointerId: pointer.id,
      fromButton: false,
    });
  }

  private aimBomb(pointer: Point): void {
    const { stage } = this;
    // Every press comes through here, on the button or on the board. Only the first enters the
    // mode; later ones just move the preview.
    if (stage.action !== "BombTargeting") {
      if (!this.canUse("bomb")) return;
      this.isBombArmed = false;
      this.begin("BombTargeting");
      stage.enemyBoard.setBombTargeting(true);
      this.tutorial.markBombTarget(true);
      services.sounds.playSfx(SfxId.Shuffle);
      services.haptics.impact(ImpactStyle.Light);
      stage.send("bombState", { active: true });
    }
    this.showBombPreview(pointer);
  }

  private showBombPreview(pointer: Point): void {
    // The preview stands still during payment, so it keeps showing the place being paid for.
    if (this.stage.action !== "BombTargeting" || this.isPaying) return;
    this.stage.enemyBoard.setBombPreview(this.findBombAnchor(pointer));
  }

  private findBombAnchor({ x, y }: Point): BoardCell | null {
    const { left, top } = this.stage.canvasPlace;
    const cell = this.stage.enemyBoard.screenToCell({ x: x - left, y: y - top });
    // Off the board there is no cell and so no anchor, which clears the preview and makes a
    // release count as a miss.
    return cell && bombAnchorAt(cell, this.stage.match.config.boardSize);
  }

  /** On the board it drops the bomb. Elsewhere it lets the player aim anew; a second tap on the button gives up. */
  private releaseBomb({ wasTap, fromButton, ...pointer }: MatchEvents["bombDragEnd"]): void {
    if (this.stage.action !== "BombTargeting" || this.isPaying) return;
    const anchor = this.findBombAnchor(pointer);
    if (anchor) {
      this.dropBomb(anchor);
      return;
    }
    this.stage.enemyBoard.setBombPreview(null);
    const isIntroduced = services.ftue.isRunning(BOMB_INTRO);
    // The first tap on the button opens the mode, and its release arms; the second tap then
    // leaves. A drag that ends off the board never leaves, nor does any tap while the introduction
    // runs.
    if (wasTap && fromButton && this.isBombArmed && !isIntroduced) this.leaveBomb();
    else this.isBombArmed = true;
  }

  private async dropBomb({ row, col }: BoardCell): Promise<void> {
    const { stage } = this;
    const { state, myId } = stage.match;
    // The anchor stays fixed while this waits, because releases and previews are ignored during
    // payment.
    if (!(await this.pay("bomb", (...cost) => createUseBombPowerupCommand(...cost, row, col)))) {
      this.leaveBomb();
      return;
    }
    // All shots are written to the match at once and only then shown one by one, so leaving in
    // between loses none.
    const bombShots = applyBomb(state, myId, row, col, services.time.nowMs);
    stage.send("bombResult", { anchorRow: row, anchorCol: col, bombShots });
    stage.sendMatchState();
    services.haptics.impact(ImpactStyle.Heavy);
    services.sounds.playSfx(SfxId.PopupOpenWhoosh);
    this.tutorial.emit("BombUsed");
    // The aiming marks go before the impacts are shown.
    this.clearBomb();
    stage.setAction("SubmittingTurn");
    this.playerTurn.putDiceAway();
    stage.sendNoButtons({ opponent: true });
    stage.sendStatus();

    for (const { cell, outcome, shipSizeDestroyed } of bombShots) {
      stage.enemyBoard.flashCell(cell, outcome);
      playImpactBurst(stage.scene, stage.enemyBoard.getCellWorldPosition(cell), outcome);
      if (outcome === "impact") services.haptics.impact(ImpactStyle.Heavy);
      if (shipSizeDestroyed) services.haptics.notification(NotificationType.Success);
      // Spaces the impacts: four shots spread over 600 ms, counting the pause after the last.
      await stage.wait(BOMB_SPACING_MS);
    }
    stage.refreshOpponentBoard();
    // A bomb ends the turn whatever it hits; unlike after a shot, isTurnOver is not asked. The
    // smoke is handed over as still shown, so the turn can be submitted meanwhile.
    this.onOver({ shown: stage.wait(BOMB_SHOWN_MS).then(() => stage.send("shotSeen")) });
  }

  private leaveBomb(): void {
    // The marks go first, then end gives the dice and buttons back.
    this.clearBomb();
    this.end();
  }

  private clearBomb(): void {
    const { stage } = this;
    stage.enemyBoard.setBombPreview(null);
    stage.enemyBoard.setBombTargeting(false);
    this.tutorial.markBombTarget(false);
    stage.send("bombState", { active: false });
  }
}
