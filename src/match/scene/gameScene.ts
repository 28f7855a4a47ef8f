/*
 * Gives one match its Phaser scene. On create it takes what the page handed over, or defaults
 * where nothing was left, and builds the stage and the course around it. It lays them out once
 * before the course opens, so the boards have their places when play is shown. Resizes and new
 * rooms run through the same layout handler, which places things at once and puts off drawing the
 * board textures until the size has settled.
 */
import { Scene, type Time } from "phaser";
import { takeHandedOver } from "../events";
import { DEFAULT_BOT_DIFFICULTY } from "../rules/bot";
import { createMatchGameState } from "../rules/matchState";
import { readIsShotDirect, readMatchConfig } from "../tuning";
import { drawBoards } from "./boardTextures";
import type { DiceLayer } from "./diceLayer";
import { DiceTray3 } from "./diceTray";
import { redraw, viewOf } from "./gameCanvas";
import { MatchCourse } from "./matchCourse";
import { defaultRoom, type Room } from "./room";
import { type MatchSetup, MatchStage } from "./stage";

/** A window that is dragged larger has its new size when this long nothing has changed. */
const SETTLED_MS = 300;

/** Takes a match over from the page, and lets it run. */
export class GameScene extends Scene {
  private course!: MatchCourse;
  private sharpening?: Time.TimerEvent;

  constructor(
    private readonly dice: DiceLayer,
    private room?: Room,
    private readonly met = Promise.resolve(),
  ) {
    super("GameScene");
  }

  create(): void {
    this.course = new MatchCourse(new MatchStage(this, takeMatch(), new DiceTray3(this, this.dice)));
    this.scale.on("resize", this.layout);
    this.layout();
    this.course.open(takeHandedOver("__playerTurnState"), this.met);
  }

  setRoom(room: Room): void {
    // Compares by reference: an equal room built anew is laid out again, while one changed in
    // place is not.
    if (room === this.room) return;
    this.room = room;
    this.layout();
  }

  setPaused(paused: boolean): void {
    this.input.enabled = !paused;
    if (paused) this.scene.pause();
    else this.scene.resume();
  }

  winPerfectly(): void {
    this.course.winPerfectly();
  }

  close(): void {
    this.scale.off("resize", this.layout);
    this.course.close();
  }

  /**
   * Being an arrow field, it keeps its scene as `this` and is the same function for on and off;
   * otherwise close could not unsubscribe it.
   */
  private readonly layout = () => {
    // The camera cancels the scale manager's zoom: at 0.5 it zooms by 2. Origin 0 anchors that at
    // the top left.
    this.cameras.main.setOrigin(0).setZoom(1 / this.scale.zoom);
    const room = this.room ?? defaultRoom(viewOf(this));
    this.course.layout(room);
    // A drag fires many resizes; dropping the pending timer leaves one drawing, for the last room.
    this.sharpening?.remove();
    this.sharpening = this.time.delayedCall(SETTLED_MS, async () => {
      await drawBoards(this.game, room);
      redraw(this);
    });
  };
}

function takeMatch(): MatchSetup {
  const handed = takeHandedOver("__matchGameState");
  const { myId, opponentId } = takeHandedOver("__matchPlayerIds") ?? { myId: 0, opponentId: 1 };
  const difficulty = takeHandedOver("__botDifficultyEtid") ?? DEFAULT_BOT_DIFFICULTY;
  const matchId = takeHandedOver("__matchId") ?? "";
  // Whatever was handed over without a phase counts as no match, and a new one is created.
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
