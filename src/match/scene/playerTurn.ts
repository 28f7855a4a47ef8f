/*
 * Runs the player's turn as a loop: roll, hold dice to aim, fire, and either aim again or report
 * the end through onOver. Clicks from the page and taps on the board count only while the stage is
 * idle, and each longer step sets another action first, which shuts out further input until it is
 * done. The tray is the source for faces and holds; they are copied into the stage's turn, from
 * which aim, buttons and the serialized turn are worked out. Results are written to the match
 * before they are shown.
 */
import type { Time } from "phaser";
import { services } from "../../core/services";
import { ImpactStyle, NotificationType } from "../../core/sound/hapticsManager";
import { SfxId } from "../../core/sound/sfxId";
import { runtime } from "../../platform/runtime";
import { KnownETs } from "../../schema/knownTemplates";
import { gameState } from "../../simulation/gameState";
import { type Aim, aimAllDice, aimHeldDice, DICE_TO_AIM, hintDice } from "../rules/aiming";
import { pickRandom } from "../rules/chance";
import { type BoardCell, includesCell } from "../rules/fleet";
import { isTurnOver } from "../rules/matchConfig";
import { isPlayerDefeated } from "../rules/matchFleets";
import { fireShot, getCellsTargetedBy, getShotsOfTurn, recordTurn } from "../rules/shots";
import {
  createPlayerTurnState,
  getRerollCost,
  type PlayerTurnState,
  serializePlayerTurnState,
} from "../rules/turnState";
import { playCannonShot, playOutcomeBanner } from "./effects";
import type { MatchStage } from "./stage";
import type { TutorialHooks } from "./tutorialHooks";

const ROLL_SPACING_MS = 150;
const REROLL_SPACING_MS = 80;
const DENIED_STATUS_MS = 1800;
const HINT_MS = 3000;
const ROLL_SOUNDS = [SfxId.RollDice1, SfxId.RollDice2, SfxId.RollDice3];

/** How a turn of the player ended. */
export interface TurnEnd {
  /** What is still shown, and is to be seen to its end. */
  shown?: Promise<void>;
  /** The player looks at the own board already, where the opponent will shoot. */
  isOwnBoardShown?: boolean;
}

/** The player's turn: rolling, holding, firing, passing. */
export class PlayerTurn {
  /**
   * At most one of each timer is pending: whoever starts one removes the one before.
   */
  private hintTimer?: Time.TimerEvent;
  private deniedTimer?: Time.TimerEvent;

  constructor(
    private readonly stage: MatchStage,
    private readonly tutorial: TutorialHooks,
    private readonly onOver: (end: TurnEnd) => void,
  ) {
    stage.tray.onHold = () => this.onDiceHeld();
    stage.on("rollClick", () => this.roll());
    stage.on("rerollClick", () => this.reroll());
    stage.on("swapClick", () => this.swap());
    stage.on("passClick", () => this.pass());
    // Sent again only while the player may act; otherwise buttons would come back in the middle of
    // a roll or a flight.
    stage.on("refreshSwapState", () => {
      if (this.isUnderWay) this.sendButtons();
    });
    // A change of action makes the pending status line out of date, and decides anew whether a
    // hint is due.
    stage.on("actionChanged", () => {
      this.deniedTimer?.remove();
      this.restartHint();
    });
  }

  /** Begins afresh, with no dice on the table. */
  reset(): void {
    const { stage } = this;
    // The roll count is carried from turn to turn; the other values start over.
    stage.turn = createPlayerTurnState(stage.turn.rollCount);
    this.putDiceAway();
    stage.tray.releaseAll();
    stage.enemyBoard.setCandidates();
    stage.enemyBoard.setFtueAllowedCell(null);
    this.sendTurnState();
  }

  /** Goes on with a turn that was left in the middle. Its latest shot may be known to the match alone. */
  restore(saved: PlayerTurnState): void {
    const { state, myId } = this.stage.match;
    const latest = state.turns.at(-1);
    // The shots are counted from the match, not taken from the saved turn. If the latest turn is
    // the player's and holds two shots, the count is 2; if the opponent played last, it is 0.
    const shotsFiredThisTurn = latest?.playerId === myId ? getShotsOfTurn(latest).length : 0;
    this.stage.turn = { ...saved, shotsFiredThisTurn };
    // The tray needs the saved faces first, because layDiceOut reads the values back from it into
    // the turn.
    this.stage.tray.forceValues(saved.diceValues);
    this.layDiceOut();
    this.sendTurn();
    this.restartHint();
  }

  /** The buttons and the status line while the player may act. */
  showIdle(): void {
    this.sendButtons();
    this.stage.sendStatus(this.stage.turn.turnStarted ? this.aim().status : "tap_to_roll");
  }

  /** Puts the dice back on the table, after something else had the player's attention. */
  layDiceOut(): void {
    // Before the first roll there are no dice to show, so leaving a powerup then keeps the table
    // empty.
    if (!this.stage.turn.turnStarted) return;
    this.stage.tray.setVisible(true);
    this.stage.tray.setInteractiveEnabled(true);
    this.tutorial.markDice(true);
    this.refreshCandidates();
  }

  putDiceAway(): void {
    this.stage.tray.setInteractiveEnabled(false);
    this.stage.tray.setVisible(false);
    this.tutorial.markDice(false);
  }

  fire(cell: BoardCell, isDenied: boolean): void {
    const { turn, match } = this.stage;
    // With direct shots no dice need holding. Otherwise exactly DICE_TO_AIM must be held, and a
    // tap with fewer does nothing.
    const isAimed = match.isShotDirect || turn.diceHeld.filter(Boolean).length === DICE_TO_AIM;
    if (!this.isUnderWay || !isAimed) return;
    // A denied cell is answered with a flash and a message. A cell that was targeted before, but
    // is not denied, is passed over in silence.
    if (isDenied) this.deny(cell);
    else if (!includesCell(this.targeted, cell)) this.shoot(cell);
  }

  private get isUnderWay(): boolean {
    // Firing, rerolling, swapping and passing all ask this. It is false before the first roll and
    // while something else has the stage.
    return this.stage.isIdle && this.stage.turn.turnStarted;
  }

  private get targeted(): BoardCell[] {
    const { state, myId } = this.stage.match;
    return getCellsTargetedBy(state, myId);
  }

  private get rerollCost(): number {
    const { turn, match } = this.stage;
    // Rerolls are free throughout a scripted match.
    return match.script ? 0 : getRerollCost(turn, match.config);
  }

  // Dice

  private roll(): void {
    const { stage } = this;
    if (!stage.isIdle || stage.turn.turnStarted) return;
    // Set before the dice roll, so the turn sent to the page during the roll already counts as
    // started and can be restored.
    stage.turn.turnStarted = true;
    stage.tray.releaseAll();
    this.rollDice(ROLL_SPACING_MS, this.tutorial.curatedTurn?.playerCuratedDice);
  }

  private reroll(): void {
    if (!this.isUnderWay) return;
    // The price is read before rollAgain raises rerollsUsed, so it belongs to this reroll and not
    // to the next.
    const cost = this.rerollCost;
    const { player } = gameState;
    if (cost > 0) {
      // With a cost of 5, a balance of 5 is enough; with 4 the page is told and the dice stay as
      // they are.
      if (player.getResourceValueWithExpiring(KnownETs.PremiumCurrency) < cost) {
        this.stage.send("outOfCoins");
        return;
      }
      player.grantResource(KnownETs.PremiumCurrency, -cost);
    }
    this.rollAgain();
  }

  private swap(): void {
    const { player } = gameState;
    if (!this.isUnderWay || player.getResourceValueWithExpiring(KnownETs.Swap) < 1) return;
    // A swap costs one swap and no coins, but rollAgain still counts it among the rerolls used.
    player.grantResource(KnownETs.Swap, -1);
    this.rollAgain();
  }

  private rollAgain(): void {
    this.stage.turn.rerollsUsed++;
    // Without a curated turn the faces are undefined, and the tray is given none to show.
    this.rollDice(REROLL_SPACING_MS, this.tutorial.curatedTurn?.playerCuratedReRollDice);
  }

  private async rollDice(spacingMs: number, faces?: readonly number[]): Promise<void> {
    const { stage } = this;
    stage.turn.rollCount++;
    stage.setAction("Rolling");
    stage.tray.setInteractiveEnabled(false);
    stage.enemyBoard.setCandidates();
    services.sounds.playSfx(pickRandom(ROLL_SOUNDS, runtime.random)!);
    // The roll is started but not awaited, so the faces can be read while the dice are still
    // moving.
    const landed = stage.tray.roll(spacingMs, faces);
    // What the dice will show is paid for already.
    stage.turn.diceValues = stage.tray.values;
    // Sent before the dice land: the serialized turn then holds the new faces and counts even if
    // the match is left in mid-roll.
    this.sendTurnState();
    await landed;

    stage.setAction("None");
    services.haptics.notification(NotificationType.Success);
    this.tutorial.emit("RollComplete");
    this.aimAgain();
  }

  private onDiceHeld(): void {
    // The player has moved on from the denied shot, so its timer must not replace the status set
    // below.
    this.deniedTimer?.remove();
    this.refreshCandidates();
    this.sendTurn();
    this.stage.sendStatus(this.aim().status);
    this.restartHint();
    this.tutorial.emitDiceHeld();
  }

  // Aiming

  private aim(): Aim {
    const { turn, match } = this.stage;
    // Direct shots aim with all dice; otherwise only the held ones count.
    const aimWith = match.isShotDirect ? aimAllDice : aimHeldDice;
    return aimWith(turn, this.targeted, match.config.boardSize);
  }

  private refreshCandidates(): void {
    const { turn, tray, enemyBoard } = this.stage;
    // aim reads the turn, not the tray, so both copies must be made before it is called. For the
    // same reason sendTurn comes after this method, not before.
    turn.diceValues = tray.values;
    turn.diceHeld = tray.held;
    const { cells, areTargets, denied } = this.aim();
    enemyBoard.setCandidates(cells, { showTargets: areTargets, denied });
    this.tutorial.markTargets();
  }

  /** The dice lie ready, and everybody is told. */
  private aimAgain(): void {
    this.layDiceOut();
    this.sendTurn();
    this.showIdle();
  }

  private deny(cell: BoardCell): void {
    const { stage } = this;
    stage.enemyBoard.flashCell(cell, "denied");
    services.haptics.notification(NotificationType.Error);
    // The dice are let go before the candidates are worked out, so the board returns to what no
    // held dice allow.
    stage.tray.releaseAll();
    this.refreshCandidates();
    this.sendTurn();
    this.restartHint();
    stage.sendStatus("shot_already_taken");
    this.deniedTimer?.remove();
    // The status is worked out when the timer fires, so it fits the dice as they lie then.
    this.deniedTimer = stage.scene.time.delayedCall(DENIED_STATUS_MS, () =>
      stage.sendStatus(this.aim().status),
    );
  }

  // The end of a turn

  private async shoot(cell: BoardCell): Promise<void> {
    const { stage } = this;
    const { state, myId, opponentId, config } = stage.match;
    // This comes before anything else, so a second tap during the flight finds the stage busy and
    // fires nothing.
    stage.setAction("SubmittingTurn");
    stage.enemyBoard.setCandidates();
    // The shot is decided and stored before it flies. A match left in mid-air keeps it, and open
    // carries on from there.
    const shot = fireShot(state, myId, cell, config, services.time.nowMs);
    stage.turn.shotsFiredThisTurn++;
    stage.sendMatchState();
    services.sounds.playSfx(SfxId.PopupOpenWhoosh);
    this.putDiceAway();
    this.tutorial.unmarkTarget();
    stage.sendNoButtons({ opponent: true });
    stage.sendStatus();
    const target = stage.enemyBoard.getCellWorldPosition(cell);
    await playCannonShot(stage.scene, stage.findCannonX(target), target, "blue", shot.outcome);

    const banner = playOutcomeBanner(stage.scene, stage.bannerPlace, shot);
    stage.refreshOpponentBoard();
    stage.enemyBoard.flashCell(cell, shot.outcome);
    stage.send("shotResolved", { attackerId: myId, ...shot });
    services.haptics.impact(shot.outcome === "impact" ? ImpactStyle.Heavy : ImpactStyle.Light);
    if (shot.shipSizeDestroyed) services.haptics.notification(NotificationType.Success);
    // One promise covers the banner and the two signals after it, so whoever waits for it knows
    // that the shot has been seen.
    const shown = banner.then(() => {
      stage.send("shotSeen");
      this.tutorial.emit("ShotTaken");
    });

    // A sunk fleet ends the turn even with shots left. The banner is handed over, not awaited, so
    // the end of the turn can be submitted while it still shows.
    if (isPlayerDefeated(state, opponentId) || isTurnOver(config, shot, stage.turn.shotsFiredThisTurn)) {
      this.onOver({ shown });
      return;
    }
    await shown;
    stage.tray.releaseAll();
    this.aimAgain();
    // The action is released last: until the dice lie ready and the page knows them, taps and
    // clicks stay shut out.
    stage.setAction("None");
  }

  private pass(): void {
    const { stage } = this;
    if (!this.isUnderWay) return;
    stage.setAction("PassingTurn");
    const { state, myId } = stage.match;
    // A pass is recorded only if nothing was fired. After one shot the turn stands in the match
    // already, and an empty entry would add another.
    if (stage.turn.shotsFiredThisTurn === 0) recordTurn(state, myId, null, services.time.nowMs);
    stage.sendMatchState();
    this.onOver({});
  }

  // Telling

  private sendButtons(): void {
    const { turnStarted } = this.stage.turn;
    const { player } = gameState;
    // When no swap is about to expire there is no date, and swapExpiry goes out as undefined.
    const expiring = player.getExpiringResourceValue(KnownETs.Swap, services.time.now);
    this.stage.send("btnState", {
      phase: "play",
      roll: !turnStarted,
      reroll: turnStarted,
      pass: turnStarted,
      cost: turnStarted ? this.rerollCost : 0,
      opponent: false,
      swaps: player.getResourceValueWithExpiring(KnownETs.Swap),
      swapExpiry: expiring.lastExpiration?.getTime(),
    });
  }

  private sendTurn(): void {
    const { diceValues, diceHeld } = this.stage.turn;
    // Cells that are mere candidates are not sent as targets: the list is then empty.
    const { cells, areTargets } = this.aim();
    this.sendTurnState();
    this.stage.send("diceState", {
      values: diceValues,
      held: diceHeld,
      targets: areTargets ? cells : [],
    });
  }

  private sendTurnState(): void {
    this.stage.send("playerTurnStateChanged", { serialized: serializePlayerTurnState(this.stage.turn) });
  }

  // A hint for a player who hesitates

  private get needsHint(): boolean {
    const { turn, match } = this.stage;
    const held = turn.diceHeld.filter(Boolean).length;
    // Direct shots need no holding, and a running tutorial script gives its own guidance, so
    // neither gets hints.
    return !match.isShotDirect && this.isUnderWay && held < DICE_TO_AIM && !services.ftue.isScriptActive;
  }

  private restartHint(): void {
    this.hintTimer?.remove();
    if (!this.needsHint) return;
    // The hint repeats every three seconds while it is needed. The need is checked again when the
    // timer fires, because no restart accompanies every change that can end it.
    this.hintTimer = this.stage.scene.time.delayedCall(HINT_MS, () => {
      if (this.needsHint) this.giveHint();
      this.restartHint();
    });
  }

  private giveHint(): void {
    const { turn, tray, match } = this.stage;
    // If no dice are worth holding, the page is asked to point at a button instead: reroll while
    // that is free, otherwise pass.
    const dice = hintDice(turn, this.targeted, match.config.boardSize);
    if (dice.length > 0) tray.wiggle(dice);
    else this.stage.send("wiggleHint", { target: this.rerollCost === 0 ? "reroll" : "pass" });
  }
}
