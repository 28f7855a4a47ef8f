import type { GameObjects, Scene } from "phaser";
import {
  emitMatchEvent,
  type GameSceneAction,
  type MatchEvents,
  onMatchEvent,
  type PlayButtons,
  type Point,
  type Rect,
} from "../events";
import type { MatchConfig } from "../rules/matchConfig";
import { getShipPlacements, getSunkShips } from "../rules/matchFleets";
import { type MatchGameState, type MatchPhase, serializeMatchGameState } from "../rules/matchState";
import { getScannedDetectedCells } from "../rules/powerups";
import type { FtueMatchConfig } from "../rules/scriptedMatch";
import { getShotsFiredBy, getShotsTakenBy } from "../rules/shots";
import { createPlayerTurnState } from "../rules/turnState";
import { BOARD_BASE_PX } from "./boardTextures";
import { BoardView } from "./boardView";
import type { DiceTray3 } from "./diceTray";
import { redraw, viewOf } from "./gameCanvas";
import { isTrayBeside, placeBoard, type Room } from "./room";

/** A match as it was handed over, and the tuning it is played by. */
export interface MatchSetup {
  state: MatchGameState;
  myId: number;
  opponentId: number;
  difficultyName: string;
  config: MatchConfig;
  /** Every pair of dice aims, without any being held. */
  isShotDirect: boolean;
  /** Present in a scripted match. */
  script?: FtueMatchConfig;
}

const DUSK = { color: 0x5a0000, opacity: 0.55 };
/** The sea reaches beyond the screen, for hits shake the picture. */
const OVERLAP = 40;

/**
 * What the parts of the scene share: the match, the player's turn, the boards and the dice, and the ways to tell of
 * them. Once closed it is silent, and whatever waits here waits forever.
 */
export class MatchStage {
  turn = createPlayerTurnState();
  action: GameSceneAction = "None";
  /** The player's turn is over, and the next one has not begun. */
  isPlayerDone = false;
  readonly enemyBoard: BoardView;
  readonly ownBoard: BoardView;
  private readonly sea: GameObjects.Image;
  private readonly ripples: GameObjects.TileSprite;
  /** Makes the water around the boards shine. */
  private readonly sunlight: GameObjects.Image;
  /** Falls over the sea while the opponent plays. */
  private readonly dusk: GameObjects.Image;
  /** Beside the boards, which slide away behind it. */
  private readonly panel: GameObjects.Image;
  private room!: Room;
  private readonly subscriptions: (() => void)[] = [];
  private isClosed = false;

  constructor(
    readonly scene: Scene,
    readonly match: MatchSetup,
    readonly tray: DiceTray3,
  ) {
    const { boardSize } = match.config;
    this.sea = scene.add.image(0, 0, "sea").setDepth(-1000);
    this.sunlight = scene.add.image(0, 0, "sunlight").setDepth(-999);
    this.ripples = scene.add.tileSprite(0, 0, 1, 1, "ripples").setTileScale(0.5).setDepth(-998);
    this.dusk = scene.add.image(0, 0, "__WHITE").setTint(DUSK.color).setAlpha(0).setDepth(-1);
    this.enemyBoard = new BoardView(scene, "enemy", boardSize);
    this.ownBoard = new BoardView(scene, "own", boardSize);
    this.panel = scene.add.image(0, 0, "panel").setOrigin(0).setDepth(1);
  }

  close(): void {
    this.isClosed = true;
    for (const stop of this.subscriptions) stop();
    this.tray.destroy();
  }

  layout(room: Room): void {
    const { width, height } = viewOf(this.scene);
    const { x, y, side } = placeBoard(room, this.match.config.boardSize);
    this.room = room;
    for (const board of [this.enemyBoard, this.ownBoard]) board.setHome(x, y, side / BOARD_BASE_PX);
    for (const surface of [this.sea, this.dusk]) {
      surface.setPosition(width / 2, height / 2).setDisplaySize(width + OVERLAP, height + OVERLAP);
    }
    this.sunlight
      .setPosition(x + side / 2, y + side / 2)
      .setDisplaySize(Math.max(2.6 * side, width), 2.2 * side);
    this.ripples.setPosition(width / 2, height / 2).setSize(width + OVERLAP, height + OVERLAP);
    this.panel
      .setVisible(isTrayBeside(room))
      .setPosition(room.tray.x, 0)
      .setDisplaySize(width - room.tray.x, height);
    this.tray.layout(room.tray);
    redraw(this.scene);
    this.send("tableState", { board: this.enemyBoard.getRect(), dice: this.tray.dieRects });
  }

  // Listening and waiting

  on<Name extends keyof MatchEvents>(name: Name, listener: (detail: MatchEvents[Name]) => void): void {
    this.subscriptions.push(onMatchEvent(name, listener));
  }

  next(name: keyof MatchEvents): Promise<void> {
    return new Promise((resolve) => {
      const stop = onMatchEvent(name, () => {
        stop();
        resolve();
      });
      this.subscriptions.push(stop);
    });
  }

  /** By the clock of the scene, which stands still while the match is paused. */
  wait(ms: number): Promise<void> {
    return new Promise((resolve) => {
      this.scene.time.delayedCall(ms, resolve);
    });
  }

  /** The outcome of something outside the match, if there still is a match then. */
  whileOpen<T>(outcome: Promise<T>): Promise<T> {
    return new Promise((resolve, reject) => {
      outcome.then(
        (value) => this.isClosed || resolve(value),
        (error) => this.isClosed || reject(error),
      );
    });
  }

  // Telling

  readonly send: typeof emitMatchEvent = (name, ...detail) => {
    if (!this.isClosed) emitMatchEvent(name, ...detail);
  };

  setAction(action: GameSceneAction): void {
    this.action = action;
    this.send("actionChanged", { action, canLeave: action === "None" });
  }

  /** The player may act. */
  get isIdle(): boolean {
    return this.match.state.phase === "play" && this.action === "None" && !this.isPlayerDone;
  }

  sendMatchState(): void {
    this.send("matchStateChanged", { serialized: serializeMatchGameState(this.match.state) });
  }

  setPhase(phase: MatchPhase): void {
    this.match.state.phase = phase;
    this.sendMatchState();
    this.send("matchPhaseChanged", { phase });
  }

  /** Nothing can be pressed. `opponent` tells that the player has to watch. */
  sendNoButtons({ opponent }: Pick<PlayButtons, "opponent">): void {
    this.send("btnState", { phase: "play", roll: false, reroll: false, pass: false, cost: 0, opponent });
  }

  /** A key of the sheet "Game"; without one the line is empty. */
  sendStatus(key?: string): void {
    this.send("statusText", { key });
  }

  /** Where what is proclaimed stands, over the boards. */
  get bannerPlace(): Rect {
    const { x, width } = this.room.boards;
    return { x, y: 0, width, height: viewOf(this.scene).height };
  }

  /** Cannons rise below their target, or below the dice where these lie beside the board. */
  findCannonX(target: Point): number {
    const { tray } = this.room;
    return isTrayBeside(this.room) ? tray.x + tray.width / 2 : target.x;
  }

  // The canvas on the page

  get canvasPlace(): DOMRect {
    return this.scene.game.canvas.getBoundingClientRect();
  }

  toPage({ x, y, ...size }: Rect): Rect {
    const { left, top } = this.canvasPlace;
    return { x: x + left, y: y + top, ...size };
  }

  // Boards

  /** Brings one board in and the other out. Ends when it has arrived. */
  switchTo(board: "enemy" | "own"): Promise<void> {
    if (board === "enemy") {
      this.ownBoard.slide("out", "left");
      return this.enemyBoard.slide("in", "right");
    }
    this.enemyBoard.slide("out", "right");
    return this.ownBoard.slide("in", "left");
  }

  setDusk(falls: boolean): void {
    this.scene.tweens.killTweensOf(this.dusk);
    this.scene.tweens.add({ targets: this.dusk, alpha: falls ? DUSK.opacity : 0, duration: 320 });
  }

  /** Of the enemy's fleet only what the player has sunk or found. */
  refreshOpponentBoard(): void {
    const { state, myId, opponentId } = this.match;
    const sunk = getSunkShips(state, opponentId);
    this.enemyBoard.renderShips(sunk);
    this.enemyBoard.renderShots(getShotsFiredBy(state, myId));
    this.enemyBoard.renderScans(getScannedDetectedCells(state, myId));
    this.enemyBoard.renderShipFx(sunk);
  }

  refreshPlayerBoard(): void {
    const { state, myId } = this.match;
    this.ownBoard.renderShips(getShipPlacements(state, myId));
    this.ownBoard.renderShots(getShotsTakenBy(state, myId));
    this.ownBoard.renderShipFx(getSunkShips(state, myId));
  }
}
