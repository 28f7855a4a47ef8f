import { Scene } from "phaser";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { ImpactStyle } from "../../core/sound/hapticsManager";
import { runtime } from "../../platform/runtime";
import { getDiceRendering } from "../../screens/common/dice/diceRendering";
import { type MatchEvents, takeHandedOver } from "../events";
import { DEFAULT_BOT_DIFFICULTY } from "../rules/bot";
import { autoPlaceFleet, getShipCells } from "../rules/fleet";
import { commitFleet, getShipPlacements, isPlayerDefeated } from "../rules/matchFleets";
import { createMatchGameState } from "../rules/matchState";
import { fireShot, isOpponentDue } from "../rules/shots";
import { readIsShotDirect, readMatchConfig } from "../tuning";
import { FONT } from "./boardTextures";
import { DiceLayer, type DiceSkin } from "./diceLayer";
import { DiceTray3 } from "./diceTray";
import { playOpponentTurn } from "./opponentTurn";
import { PlayerTurn, type TurnEnd } from "./playerTurn";
import { PowerupTargeting } from "./powerupTargeting";
import { type MatchSetup, MatchStage } from "./stage";
import { drawEffectTextures, loadPictures } from "./textures";
import { TutorialHooks } from "./tutorialHooks";

/** The match on its canvas, from the first fleet to the last shot. Here the turns follow one another. */
export class GameScene extends Scene {
  private stage?: MatchStage;
  private tutorial!: TutorialHooks;
  private playerTurn!: PlayerTurn;
  private scoreboardBottom?: number;
  private isClosed = false;

  constructor() {
    super("GameScene");
  }

  preload(): void {
    loadPictures(this);
  }

  async create(): Promise<void> {
    const layer = DiceLayer.create(this, readDiceSkin());
    await document.fonts.load(`800 20px ${FONT}`);
    const dice = await layer;
    if (this.isClosed) {
      dice.destroy();
      return;
    }
    drawEffectTextures(this);
    const stage = new MatchStage(this, takeMatch(), new DiceTray3(this, dice));
    this.stage = stage;
    this.tutorial = new TutorialHooks(stage);
    const onOver = (end: TurnEnd) => this.endPlayerTurn(end);
    const playerTurn = new PlayerTurn(stage, this.tutorial, onOver);
    this.playerTurn = playerTurn;
    const powerups = new PowerupTargeting(stage, playerTurn, this.tutorial, onOver);
    stage.enemyBoard.onCellTap = (cell, isDenied, pointer) => {
      if (stage.action === "BombTargeting") powerups.pressBoard(pointer);
      else playerTurn.fire(cell, isDenied);
    };
    stage.ownBoard.onCellTap = (cell) => powerups.repair(cell);
    stage.on("commitFleetClick", (fleet) => this.startPlay(fleet));
    this.scale.on("resize", () => this.layout());
    this.layout();
    dice.warmUp();
    this.open();
  }

  // As the page handles it

  setScoreboardBottom(y: number): void {
    this.scoreboardBottom = y;
    this.layout();
  }

  setPaused(paused: boolean): void {
    this.input.enabled = !paused;
    if (paused) this.scene.pause();
    else this.scene.resume();
  }

  close(): void {
    this.isClosed = true;
    this.stage?.close();
    this.tutorial?.close();
  }

  /** Plays the match again so that every shot of the player hit, and ends it. */
  winPerfectly(): void {
    if (!this.stage) return;
    const { state, myId, opponentId, config } = this.stage.match;
    if (state.phase === "play") {
      state.turns = state.turns.filter((turn) => turn.playerId !== myId);
      state.players.find((player) => player.playerId === opponentId)!.damagedCells = [];
      for (const cell of getShipPlacements(state, opponentId).flatMap(getShipCells)) {
        fireShot(
          state,
          myId,
          cell,
          { ...config, shotsPerTurn: 1, chainShotsOnHit: false },
          services.time.nowMs,
        );
      }
      this.stage.setPhase("gameOver");
    }
    this.stage.send("playerTurnComplete", { gameOver: true });
    this.stage.setAction("GameOver");
  }

  private layout(): void {
    if (!this.stage) return;
    this.cameras.main.setOrigin(0).setZoom(1 / this.scale.zoom);
    this.stage.layout(this.scoreboardBottom);
    this.tutorial.markOpponentBoard();
  }

  // The course of the match

  /** Goes on where the match stands. */
  private open(): void {
    const stage = this.stage!;
    const { state, myId, opponentId, config } = stage.match;
    const saved = takeHandedOver("__playerTurnState");
    const turnStarted = saved?.turnStarted ?? false;
    const isWon = isPlayerDefeated(state, opponentId);
    const isOver = isWon || isOpponentDue(state, myId, config, turnStarted);
    if (turnStarted && !isOver) this.playerTurn.restore(saved!);
    else this.playerTurn.reset();

    if (state.phase === "play") {
      this.showPlay();
    } else {
      stage.action = state.phase === "setup" ? "Setup" : "GameOver";
      stage.send("btnState", { phase: state.phase, opponent: false });
      if (state.phase === "setup") stage.sendStatus("start_battle");
    }
    stage.sendMatchState();
    stage.send("matchPhaseChanged", { phase: state.phase });
    stage.send("gameReady");

    // The match may have been left while a last shot was still in the air.
    if (state.phase !== "play") return;
    if (isWon) this.endPlayerTurn({});
    else if (isPlayerDefeated(state, myId)) this.endOpponentTurn();
    else if (isOver) this.letOpponentPlay();
  }

  private startPlay({ placements }: MatchEvents["commitFleetClick"]): void {
    const stage = this.stage!;
    const { state, myId, opponentId, config, script } = stage.match;
    if (state.phase !== "setup") return;
    if (!commitFleet(state, myId, placements, config)) {
      Log.Warn("[GameScene] commitFleet rejected — invalid layout");
      return;
    }
    stage.send("fleetDeployed", { placements });
    this.tutorial.emit("FleetDeployed");
    if (!script || !commitFleet(state, opponentId, script.opponentFtueMatchShipLayout, config)) {
      commitFleet(state, opponentId, autoPlaceFleet(config, runtime.random), config);
    }
    stage.action = "None";
    stage.setPhase("play");
    this.playerTurn.reset();
    this.showPlay();
    this.startPlayerTurn();
  }

  private showPlay(): void {
    const stage = this.stage!;
    stage.refreshPlayerBoard();
    stage.refreshOpponentBoard();
    stage.enemyBoard.slide("in", "right");
    stage.send("activeBoardChanged", { board: "opponent" });
    this.playerTurn.showIdle();
  }

  private startPlayerTurn(): void {
    this.tutorial.emit("PlayerTurnStarted");
    this.stage!.send("playerTurnStarted");
    services.haptics.impact(ImpactStyle.Light);
  }

  /** The turn is submitted; then the bot plays, unless its fleet is sunk. */
  private async endPlayerTurn({ shown, isOwnBoardShown }: TurnEnd): Promise<void> {
    const stage = this.stage!;
    const isWon = isPlayerDefeated(stage.match.state, stage.match.opponentId);
    const submitted = stage.next("turnProgressDone");
    stage.isPlayerDone = true;
    if (isWon) {
      stage.setPhase("gameOver");
    } else {
      this.playerTurn.reset();
      if (stage.action === "SubmittingTurn") stage.setAction("None");
    }
    stage.send("playerTurnComplete", { gameOver: isWon });
    await Promise.all([submitted, shown]);
    if (isWon) stage.setAction("GameOver");
    else this.letOpponentPlay(isOwnBoardShown);
  }

  private async letOpponentPlay(isOwnBoardShown?: boolean): Promise<void> {
    await playOpponentTurn(this.stage!, isOwnBoardShown);
    this.endOpponentTurn();
  }

  private endOpponentTurn(): void {
    const stage = this.stage!;
    const { state, myId } = stage.match;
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
    this.playerTurn.reset();
    this.playerTurn.showIdle();
    this.startPlayerTurn();
  }
}

function takeMatch(): MatchSetup {
  const handed = takeHandedOver("__matchGameState");
  const { myId, opponentId } = takeHandedOver("__matchPlayerIds") ?? { myId: 0, opponentId: 1 };
  const difficulty = takeHandedOver("__botDifficultyEtid") ?? DEFAULT_BOT_DIFFICULTY;
  const matchId = takeHandedOver("__matchId") ?? "";
  const state = handed?.phase ? handed : createMatchGameState(matchId, myId, opponentId, difficulty);
  return {
    state,
    myId,
    opponentId,
    difficultyName: state.botDifficultyEtid ?? difficulty,
    config: readMatchConfig(),
    isShotDirect: readIsShotDirect(),
    script: takeHandedOver("__ftueMatchConfig"),
  };
}

/** Of the dice that the player has chosen. */
function readDiceSkin(): DiceSkin {
  const { equippedTileEtid = 0, tileStates = {} } = services.gameState.player.cosmeticsState ?? {};
  const template = services.content.getTemplateById(equippedTileEtid);
  const { textureUrl, diceBodyColor, diceDotsColor } = template ? getDiceRendering(template) : NO_SKIN;
  return {
    textureUrl,
    bodyColor: diceBodyColor,
    dotsColor: diceDotsColor,
    upgradeLevel: tileStates[equippedTileEtid]?.level ?? 0,
  };
}

const NO_SKIN = { textureUrl: "", diceBodyColor: "", diceDotsColor: "" };
