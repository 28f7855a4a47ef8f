import { Scene, type Time } from "phaser";
import { pause } from "../../core/pause";
import { services } from "../../core/services";
import { getDiceRendering } from "../../ui/dice/diceRendering";
import { loadDice } from "../../ui/dice/model";
import { takeHandedOver } from "../events";
import { DEFAULT_BOT_DIFFICULTY } from "../rules/bot";
import { createMatchGameState } from "../rules/matchState";
import { readIsShotDirect, readMatchConfig } from "../tuning";
import { boardDrawings, FONT } from "./boardTextures";
import { BOARD_BASE_PX } from "./boardView";
import { DICE_MODEL, DiceLayer, type DiceSkin } from "./diceLayer";
import { DiceTray3 } from "./diceTray";
import { redraw, viewOf } from "./gameCanvas";
import { MatchCourse } from "./matchCourse";
import { defaultRoom, placeBoard, type Room } from "./room";
import { type MatchSetup, MatchStage } from "./stage";
import { addPictures, drawEffectTextures, fetchPictures } from "./textures";

/** A window that is dragged larger has its new size when this long nothing has changed. */
const SETTLED_MS = 300;
/** Of a board's pictures, in pixels for one of its units: on the largest screens they would take too much memory. */
const MAX_DENSITY = 4;

/** Loads what a match needs, takes it over from the page, and lets it run. */
export class GameScene extends Scene {
  private course?: MatchCourse;
  private room?: Room;
  private sharpening?: Time.TimerEvent;
  private isClosed = false;

  constructor(private readonly onFailure?: (error: unknown) => void) {
    super("GameScene");
  }

  create(): Promise<void> {
    return this.open().catch(this.onFailure);
  }

  private async open(): Promise<void> {
    const [dice] = await Promise.all([DiceLayer.create(this, readDiceSkin()), this.drawPictures()]);
    // The page would stand still until the driver has all pictures.
    await dice.driverIsIdle();
    if (this.isClosed) {
      dice.destroy();
      return;
    }
    this.course = new MatchCourse(new MatchStage(this, takeMatch(), new DiceTray3(this, dice)));
    this.scale.on("resize", () => this.layout());
    this.layout();
    dice.begin();
    this.course.open(takeHandedOver("__playerTurnState"));
  }

  private async drawPictures(): Promise<void> {
    await Promise.all([fetchPictures(), document.fonts.load(`800 20px ${FONT}`)]);
    if (this.isClosed) return;
    await addPictures(this, () => this.isClosed);
    if (this.isClosed) return;
    drawEffectTextures(this);
    await this.drawBoards();
  }

  /** As sharp as the boards are large. */
  private async drawBoards(): Promise<void> {
    const { boardSize } = readMatchConfig();
    const { width, height, ratio } = viewOf(this);
    const { side } = placeBoard(this.room ?? defaultRoom(width, height), boardSize);
    const density = Math.min(MAX_DENSITY, (ratio * side) / BOARD_BASE_PX);
    for (const draw of boardDrawings(this, boardSize, BOARD_BASE_PX / boardSize, density)) {
      await pause(0);
      if (this.isClosed) return;
      draw();
    }
    redraw(this);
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
    if (!this.course) return;
    this.course.layout(this.room);
    this.sharpening?.remove();
    this.sharpening = this.time.delayedCall(SETTLED_MS, () => this.drawBoards());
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

export const fetchDice = () => loadDice(DICE_MODEL, readDiceSkin(), 1);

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
