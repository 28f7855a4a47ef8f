import { Scene } from "phaser";
import { services } from "../../core/services";
import { getDiceRendering } from "../../ui/dice/diceRendering";
import { takeHandedOver } from "../events";
import { DEFAULT_BOT_DIFFICULTY } from "../rules/bot";
import { createMatchGameState } from "../rules/matchState";
import { readIsShotDirect, readMatchConfig } from "../tuning";
import { FONT } from "./boardTextures";
import { DiceLayer, type DiceSkin } from "./diceLayer";
import { DiceTray3 } from "./diceTray";
import { MatchCourse } from "./matchCourse";
import type { Room } from "./room";
import { type MatchSetup, MatchStage } from "./stage";
import { drawEffectTextures, loadPictures } from "./textures";

/** Loads what a match needs, takes it over from the page, and lets it run. */
export class GameScene extends Scene {
  private course?: MatchCourse;
  private room?: Room;
  private isClosed = false;

  constructor(private readonly onFailure?: (error: unknown) => void) {
    super("GameScene");
  }

  preload(): void {
    loadPictures(this);
  }

  create(): Promise<void> {
    return this.open().catch(this.onFailure);
  }

  private async open(): Promise<void> {
    const [dice] = await Promise.all([
      DiceLayer.create(this, readDiceSkin()),
      document.fonts.load(`800 20px ${FONT}`),
    ]);
    if (this.isClosed) {
      dice.destroy();
      return;
    }
    drawEffectTextures(this);
    this.course = new MatchCourse(new MatchStage(this, takeMatch(), new DiceTray3(this, dice)));
    this.scale.on("resize", () => this.layout());
    this.layout();
    dice.warmUp();
    this.course.open(takeHandedOver("__playerTurnState"));
  }

  setRoom(room: Room): void {
    this.room = room;
    this.layout();
  }

  setPaused(paused: boolean): void {
    this.input.enabled = !paused;
    if (paused) this.scene.pause();
    else this.scene.resume();
  }

  winPerfectly(): void {
    this.course?.winPerfectly();
  }

  close(): void {
    this.isClosed = true;
    this.course?.close();
  }

  private layout(): void {
    this.cameras.main.setOrigin(0).setZoom(1 / this.scale.zoom);
    this.course?.layout(this.room);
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
  const rendering = template && getDiceRendering(template);
  return {
    textureUrl: rendering?.textureUrl,
    bodyColor: rendering?.diceBodyColor,
    dotsColor: rendering?.diceDotsColor,
    upgradeLevel: tileStates[equippedTileEtid]?.level ?? 0,
  };
}
