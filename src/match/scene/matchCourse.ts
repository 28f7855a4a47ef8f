/*
 * Decides who plays next and when the match is over. Opening either resumes a running match or
 * shows the setup, where committing a fleet starts play; from then on endPlayerTurn and
 * endOpponentTurn hand over to each other until one fleet is sunk. The player's turn and the
 * powerups report their end through one shared callback, so both lead into the same hand-over.
 * Match state, current action and boards live in the stage, which all the helpers share, and the
 * action held there decides which taps and clicks count.
 */
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { ImpactStyle } from "../../core/sound/hapticsManager";
import { runtime } from "../../platform/runtime";
import type { MatchEvents } from "../events";
import { autoPlaceFleet, getShipCells } from "../rules/fleet";
import { commitFleet, getShipPlacements, isPlayerDefeated } from "../rules/matchFleets";
import { getPlayer } from "../rules/matchState";
import { fireShot, isOpponentDue } from "../rules/shots";
import type { PlayerTurnState } from "../rules/turnState";
import { playOpponentTurn } from "./opponentTurn";
import { PlayerTurn, type TurnEnd } from "./playerTurn";
import { PowerupTargeting } from "./powerupTargeting";
import type { Room } from "./room";
import type { MatchStage } from "./stage";
import { TutorialHooks } from "./tutorialHooks";

/** How a match goes, from the first fleet to the last ship: here the turns follow one another. */
export class MatchCourse {
  private readonly tutorial: TutorialHooks;
  private readonly playerTurn: PlayerTurn;
  private readonly powerups: PowerupTargeting;

  constructor(private readonly stage: MatchStage) {
    const onOver = (end: TurnEnd) => this.endPlayerTurn(end);
    this.tutorial = new TutorialHooks(stage);
    // The powerups are given the player's turn, because they put its dice away and lay them out
    // again; so it has to be built first.
    this.playerTurn = new PlayerTurn(stage, this.tutorial, onOver);
    this.powerups = new PowerupTargeting(stage, this.playerTurn, this.tutorial, onOver);
    // One handler serves both modes: while a bomb is being aimed a press on the enemy board starts
    // a drag, otherwise it is a shot. Taps on the own board go straight to repair, which ignores
    // them outside its own mode.
    stage.enemyBoard.onCellTap = (cell, isDenied, pointer) => {
      if (stage.action === "BombTargeting") this.powerups.pressBoard(pointer);
      else this.playerTurn.fire(cell, isDenied);
    };
    stage.ownBoard.onCellTap = (cell) => this.powerups.repair(cell);
    stage.on("commitFleetClick", (fleet) => this.startPlay(fleet));
    // Phones give the little ticks of a selection only between its start and its end.
    services.haptics.selectionStart();
  }

  layout(room: Room): void {
    this.stage.layout(room);
    this.tutorial.followLayout();
    this.powerups.followLayout();
  }

  close(): void {
    services.haptics.selectionEnd();
    this.tutorial.close();
    this.stage.close();
  }

  /** Goes on where the match stands, with the player's turn as they left it, once the two have met. */
  async open(saved: PlayerTurnState | undefined, met: Promise<void>): Promise<void> {
    const { stage } = this;
    const { state, myId, opponentId, config } = stage.match;
    const turnStarted = saved?.turnStarted ?? false;
    const isWon = isPlayerDefeated(state, opponentId);
    const isLost = isPlayerDefeated(state, myId);
    // A saved turn alone does not prove that the player may go on: a sunk fleet on either side, or
    // an opponent who is due, overrules it. Without a saved turn, turnStarted counts as false.
    const isTurnOver = isWon || isLost || isOpponentDue(state, myId, config, turnStarted);
    // Only a turn with dice already rolled is worth restoring. One not yet started, or already
    // over, begins afresh.
    if (saved && turnStarted && !isTurnOver) this.playerTurn.restore(saved);
    else this.playerTurn.reset();

    if (state.phase === "play") {
      this.showBoards();
      stage.isPlayerDone = isTurnOver;
      if (isTurnOver) stage.sendNoButtons({ opponent: true });
      else this.playerTurn.showIdle();
    } else {
      stage.action = state.phase === "setup" ? "Setup" : "GameOver";
      stage.send("btnState", { phase: state.phase, opponent: false });
      if (state.phase === "setup") stage.sendStatus("start_battle");
    }
    stage.setPhase(state.phase);
    stage.send("gameReady");

    // The match may have been left while a last shot was in the air.
    if (state.phase !== "play" || !isTurnOver) return;
    // The boards and the ready signal have gone out by now, but the hand-over waits until the
    // introduction is done. A won match runs through endPlayerTurn, so the page gets the same
    // events as after a winning shot.
    await stage.whileOpen(met);
    if (isWon) this.endPlayerTurn({});
    else if (isLost) this.endOpponentTurn();
    else this.letOpponentPlay();
  }

  private startPlay({ placements }: MatchEvents["commitFleetClick"]): void {
    const { stage } = this;
    const { state, myId, opponentId, config, script } = stage.match;
    // A second commit finds another phase and is ignored, so fleets can't be replaced during play.
    if (state.phase !== "setup") return;
    // A rejected layout leaves the phase at setup, and the player can commit another one.
    if (!commitFleet(state, myId, placements, config)) {
      Log.Warn("[GameScene] commitFleet rejected — invalid layout");
      return;
    }
    stage.send("fleetDeployed", { placements });
    this.tutorial.emit("FleetDeployed");
    // A script's fleet is tried first. Without a script, or when its layout is rejected, the
    // opponent gets a random one, so play does not depend on the script being valid.
    if (!script || !commitFleet(state, opponentId, script.opponentFtueMatchShipLayout, config)) {
      commitFleet(state, opponentId, autoPlaceFleet(config, runtime.random), config);
    }
    stage.action = "None";
    stage.setPhase("play");
    // The turn is reset before the buttons are sent, since showIdle reads turnStarted: false gives
    // the roll button and "tap_to_roll".
    this.playerTurn.reset();
    this.showBoards();
    this.playerTurn.showIdle();
    this.startPlayerTurn();
  }

  private showBoards(): void {
    this.stage.refreshPlayerBoard();
    this.stage.refreshOpponentBoard();
    this.stage.enemyBoard.slide("in", "right");
    this.stage.send("activeBoardChanged", { board: "opponent" });
  }

  private startPlayerTurn(): void {
    this.tutorial.emit("PlayerTurnStarted");
    this.stage.send("playerTurnStarted");
    services.haptics.impact(ImpactStyle.Light);
  }

  /** The turn is submitted; then the bot plays, unless its fleet is sunk. */
  private async endPlayerTurn({ shown, isOwnBoardShown }: TurnEnd): Promise<void> {
    const { stage } = this;
    const isWon = isPlayerDefeated(stage.match.state, stage.match.opponentId);
    // Listening starts before playerTurnComplete is sent. An answer given at once would otherwise
    // be missed, and the wait below would not end.
    const submitted = stage.next("turnProgressDone");
    stage.isPlayerDone = true;
    if (isWon) {
      stage.setPhase("gameOver");
    } else {
      this.playerTurn.reset();
      stage.sendNoButtons({ opponent: true });
      stage.sendStatus();
      // Shots and bombs go back to None here. After a pass or a repair the action stays
      // PassingTurn until the opponent's turn sets its own.
      if (stage.action === "SubmittingTurn") stage.setAction("None");
    }
    stage.send("playerTurnComplete", { gameOver: isWon });
    // Both must be over: the page's progress display and whatever banner or smoke is still shown.
    // After a pass there is nothing shown, and undefined counts as done at once.
    await Promise.all([submitted, shown]);
    if (isWon) stage.setAction("GameOver");
    else this.letOpponentPlay(isOwnBoardShown);
  }

  private async letOpponentPlay(isOwnBoardShown?: boolean): Promise<void> {
    await playOpponentTurn(this.stage, isOwnBoardShown);
    this.endOpponentTurn();
  }

  private endOpponentTurn(): void {
    const { stage } = this;
    const { state, myId } = stage.match;
    // The match may have ended while the bot was playing, for instance through winPerfectly; its
    // end has then been announced already.
    if (state.phase !== "play") return;
    if (isPlayerDefeated(state, myId)) {
      stage.setPhase("gameOver");
      stage.send("opponentTurnComplete", { gameOver: true });
      stage.setAction("GameOver");
      return;
    }
    stage.setDusk(false);
    stage.switchTo("enemy");
    stage.send("activeBoardChanged", { board: "opponent" });
    stage.refreshOpponentBoard();
    stage.isPlayerDone = false;
    stage.setAction("None");
    stage.send("opponentTurnComplete", { gameOver: false });
    // Reset comes before showIdle and the start signal, so the new turn shows a roll button and no
    // dice of the last one.
    this.playerTurn.reset();
    this.playerTurn.showIdle();
    this.startPlayerTurn();
  }

  /** Plays the match again, so that every shot of the player hit, and ends it. */
  winPerfectly(): void {
    const { stage } = this;
    const { state, myId, opponentId, config } = stage.match;
    if (state.phase === "play") {
      const oneShot = { ...config, shotsPerTurn: 1, chainShotsOnHit: false };
      // The player's own turns and the opponent's damage are cleared first, so that the replayed
      // shots alone make up the player's record. The opponent's turns stay.
      state.turns = state.turns.filter((turn) => turn.playerId !== myId);
      getPlayer(state, opponentId)!.damagedCells = [];
      // The targets are the cells of the opponent's ships, so none can miss: ships of 3 and 2
      // cells take five shots.
      for (const cell of getShipPlacements(state, opponentId).flatMap(getShipCells)) {
        fireShot(state, myId, cell, oneShot, services.time.nowMs);
      }
      stage.setPhase("gameOver");
    }
    stage.send("playerTurnComplete", { gameOver: true });
    stage.setAction("GameOver");
  }
}
