/*
 * Draws a square grid as a stack of picture layers inside one container and turns presses on it
 * into cell taps. Callers push state in: shots leave an outcome on each cell, candidate lists and
 * targeting flags are kept as fields, and a repaint derives the tints and repair marks from them.
 * The same lists decide which taps get through. Rows and columns count from 1, and sizes are in
 * board units until the container's scale and position turn them into screen pixels. Scans must be
 * rendered after shots, because they read the outcomes that shots left.
 */
import { Display, type GameObjects, type Input, type Scene } from "phaser";
import { services } from "../../core/services";
import { SfxId } from "../../core/sound/sfxId";
import type { Point, Rect } from "../events";
import {
  type BoardCell,
  boardCells,
  cellsEqual,
  getShipCells,
  includesCell,
  isInBounds,
  type MatchShipPlacement,
} from "../rules/fleet";
import type { ShotOutcome, ShotResult } from "../rules/matchState";
import { isValidBombAnchor } from "../rules/powerups";
import { BOARD_BASE_PX, frameCorner } from "./boardTextures";
import { setOnFire, sparkle } from "./effects";
import { redraw, viewOf } from "./gameCanvas";

const SLIDE_MS = 320;

interface CellView extends BoardCell {
  water: GameObjects.Image;
  outcome?: ShotOutcome;
  flash?: ShotOutcome | "denied";
}

/** From back to front. */
const LAYERS = [
  "frame",
  "water",
  "light",
  "targets",
  "ships",
  "burns",
  "hits",
  "nearMisses",
  "misses",
  "flags",
  "fires",
  "bomb",
  "repairs",
  "sparkles",
] as const;
type Layer = (typeof LAYERS)[number];

/**
 * Also the colour of a hit on the own board, so there the water stays as it was and the burn and
 * cross alone mark the hit.
 */
const CALM = 0x6ca6d0;
/** The water of a cell, by what a shot did there. */
const WATER = {
  enemy: { impact: 0x1c2436, nearMiss: 0xb1d3ec, miss: 0xb1d3ec },
  own: { impact: CALM, nearMiss: 0x5084ad, miss: 0x5084ad },
};
const FLASH = { denied: 0xff6633, impact: 0xff3333, nearMiss: 0xffde85, miss: 0xffffff };
const DIMMED = 0.55;

/** One of the two grids. It keeps no match of its own: it is told what to show after every change. */
export class BoardView {
  private readonly root: GameObjects.Container;
  private readonly layers: Record<Layer, GameObjects.Container>;
  private readonly cells: CellView[];
  private readonly cellSize: number;
  private home: Point = { x: 0, y: 0 };
  private candidates: readonly BoardCell[] = [];
  private denied: readonly BoardCell[] = [];
  private repairTargeting = false;
  private bombTargeting = false;
  private ftueAllowedCell: BoardCell | null = null;

  /** `isDenied` tells of a cell that was shot at before. */
  onCellTap: (cell: BoardCell, isDenied: boolean, pointer: Input.Pointer) => void = () => {};

  constructor(
    private readonly scene: Scene,
    private readonly mode: "enemy" | "own",
    private readonly boardSize: number,
  ) {
    this.cellSize = BOARD_BASE_PX / boardSize;

    const surface = scene.add.zone(0, 0, BOARD_BASE_PX, BOARD_BASE_PX).setOrigin(0).setInteractive();
    surface.on("pointerdown", (pointer: Input.Pointer) => this.tap(pointer));
    const layers = LAYERS.map((layer) => [layer, scene.add.container()] as const);
    this.layers = Object.fromEntries(layers) as typeof this.layers;
    // `Object.values` keeps the order in which the keys were added, so `LAYERS` sets what covers
    // what. The surface comes first and lies behind the pictures.
    this.root = scene.add.container(0, 0, [surface, ...Object.values(this.layers)]).setVisible(false);

    const corner = frameCorner(this.cellSize);
    this.layers.frame.add(scene.add.image(corner, corner, `frame-${mode}`).setOrigin(0));
    this.layers.light.add(scene.add.image(0, 0, "waterLight").setOrigin(0));
    this.cells = boardCells(boardSize).map((cell) => ({ ...cell, water: this.put("water", cell, "cell") }));
    this.paint();
  }

  // Where it lies

  /** The corner at which the board rests; a board under way goes on to there. */
  setHome(x: number, y: number, scale: number): void {
    this.home = { x, y };
    this.root.setScale(scale);
    // A running slide fixed its end point when it started. It goes on to that, and its
    // `onComplete` then sets the board on the new home.
    if (!this.scene.tweens.isTweening(this.root)) this.root.setPosition(x, y);
  }

  /** Ends when the board has arrived; never, when another slide overtakes this one. */
  slide(way: "in" | "out", side: "left" | "right"): Promise<void> {
    const { scene, root } = this;
    const offScreen = (side === "left" ? -1 : 1) * viewOf(scene).width;
    // Both are offsets from home. Going out starts from where the board is now, so a slide in can
    // be turned round without a jump: with home at 20, the board at -380 and a view 800 wide,
    // leaving to the left runs from -400 to -800.
    const [from, to] = way === "in" ? [offScreen, 0] : [root.x - this.home.x, offScreen];
    // A killed tween skips `onComplete`, so an overtaken slide out can't hide the board that is
    // now coming in.
    scene.tweens.killTweensOf(root);
    this.setVisible(true);
    return new Promise((resolve) => {
      scene.tweens.add({
        targets: root,
        x: { from: this.home.x + from, to: this.home.x + to },
        y: this.home.y,
        duration: SLIDE_MS,
        ease: "Sine.easeInOut",
        onComplete: () => {
          // After a slide out, too, the board is put back at home, so that `screenToCell`, which
          // reads `root`, agrees with `getCellWorldPosition`, which reads `home`.
          root.setPosition(this.home.x, this.home.y);
          if (way === "out") this.setVisible(false);
          resolve();
        },
      });
    });
  }

  private setVisible(visible: boolean): void {
    this.root.setVisible(visible);
    // Fires that nobody sees don't burn.
    for (const fire of this.layers.fires.list) fire.setActive(visible);
    redraw(this.scene);
  }

  /** Side of a cell on the screen. */
  getCellSize(): number {
    return this.cellSize * this.root.scale;
  }

  /** The middle of a cell on the screen, once the board is at rest. */
  getCellWorldPosition(cell: BoardCell): Point {
    const { x, y } = this.middleOf(cell);
    return { x: this.home.x + x * this.root.scale, y: this.home.y + y * this.root.scale };
  }

  getCellRect(cell: BoardCell): Rect {
    const side = this.getCellSize();
    const { x, y } = this.getCellWorldPosition(cell);
    return { x: x - side / 2, y: y - side / 2, width: side, height: side };
  }

  getRect(): Rect {
    const side = BOARD_BASE_PX * this.root.scale;
    return { ...this.home, width: side, height: side };
  }

  /**
   * Measures from where the board is now, even halfway through a slide, and gives null outside the
   * grid. With a side of 40 and the board at 100, an x of 185 is 2.125 cells in, so column 3; a
   * point right on a border belongs to the cell after it.
   */
  screenToCell({ x, y }: Point): BoardCell | null {
    const side = this.getCellSize();
    const cell = {
      row: Math.floor((y - this.root.y) / side) + 1,
      col: Math.floor((x - this.root.x) / side) + 1,
    };
    return isInBounds(cell, this.boardSize) ? cell : null;
  }

  // What it shows

  /** Lights cells up among the others; with none, all are alike. */
  setCandidates(
    cells: readonly BoardCell[] = [],
    { showTargets = false, denied = [] as readonly BoardCell[] } = {},
  ): void {
    // These lists also gate the taps in `takesTaps`. With both empty the whole board is lit, yet
    // outside bomb targeting no tap gets through.
    this.candidates = cells;
    this.denied = denied;
    this.fill("targets", showTargets ? cells : [], "target", 0.85);
    this.paint();
  }

  setRepairTargeting(on: boolean): void {
    this.repairTargeting = on;
    this.paint();
  }

  /**
   * While on, `takesTaps` skips the checks of board and candidates, so a cell that is no candidate
   * can be tapped. Nothing is repainted, as the flag changes no colour.
   */
  setBombTargeting(on: boolean): void {
    this.bombTargeting = on;
  }

  /** While the tutorial allows one cell, taps on the others only remind of it. */
  setFtueAllowedCell(cell: BoardCell | null): void {
    this.ftueAllowedCell = cell;
  }

  renderShips(ships: readonly MatchShipPlacement[]): void {
    this.layers.ships.removeAll(true);
    for (const { size, row, col, orientation } of ships) {
      const isHorizontal = orientation === "horizontal";
      // `row` and `col` name the top or left end, and the middle lies half of the remaining cells
      // further on. A horizontal ship of 4 at column 2 has its middle 1.5 further, at 3.5, and so
      // covers columns 2 to 5.
      const reach = (size - 1) / 2;
      const middle = isHorizontal ? { row, col: col + reach } : { row: row + reach, col };
      this.put("ships", middle, `ship${size - 1}`)
        .setDisplaySize(this.cellSize - 4, size * this.cellSize - 4)
        .setAngle(isHorizontal ? 90 : 0);
    }
  }

  renderShots(shots: readonly ShotResult[]): void {
    for (const cell of this.cells) {
      // The latest shot at a cell wins. A cell without one gets undefined, so a shorter list also
      // takes old marks away.
      cell.outcome = shots.findLast((shot) => cellsEqual(shot.cell, cell))?.outcome;
    }
    const cellsWith = (outcome: ShotOutcome) => this.cells.filter((cell) => cell.outcome === outcome);
    this.fill("burns", cellsWith("impact"), "burn", 1);
    this.fill("hits", cellsWith("impact"), this.mode === "enemy" ? "crossBlue" : "crossRed", 0.8);
    this.fill("nearMisses", cellsWith("nearMiss"), "nearMiss");
    this.fill("misses", cellsWith("miss"), "miss");
    this.paint();
  }

  /** Flags what scans have found. A cell that was shot at since needs no flag. */
  renderScans(cells: readonly BoardCell[]): void {
    const shot = this.cells.filter((cell) => cell.outcome);
    this.fill(
      "flags",
      cells.filter((cell) => !includesCell(shot, cell)),
      "flagDetected",
      0.75,
    );
  }

  renderShipFx(burning: readonly MatchShipPlacement[]): void {
    this.layers.fires.removeAll(true);
    const places = burning.flatMap(getShipCells).map((cell) => this.middleOf(cell));
    if (places.length > 0) this.layers.fires.add(setOnFire(this.scene, places, this.cellSize));
    // Applies the present visibility to the new fires too, so that on a hidden board they start
    // inactive.
    this.setVisible(this.root.visible);
  }

  /** Shows which four cells a bomb would strike. */
  setBombPreview(anchor: BoardCell | null): void {
    this.layers.bomb.removeAll(true);
    if (anchor && isValidBombAnchor(anchor.row, anchor.col, this.boardSize)) {
      // The anchor is the upper left of the four cells, so half a cell further is the corner they
      // share. For row 3, column 5 the frame of two cells spans rows 3 to 4 and columns 5 to 6.
      this.put("bomb", { row: anchor.row + 0.5, col: anchor.col + 0.5 }, "bombFrame", 2);
    }
    redraw(this.scene);
  }

  flashCell(target: BoardCell, kind: ShotOutcome | "denied"): void {
    const cell = this.cells.find((each) => cellsEqual(each, target));
    if (!cell) return;
    if (kind !== "denied") {
      services.sounds.playSfx(kind === "impact" ? SfxId.CannonHit : SfxId.CannonMiss);
    }
    cell.flash = kind;
    this.paint();
    // Otherwise the `onComplete` of an earlier flash on this cell would end the new one too soon.
    this.scene.tweens.killTweensOf(cell.water);
    this.scene.tweens.add({
      targets: cell.water,
      alpha: { from: 1, to: 0.4 },
      duration: 200,
      yoyo: true,
      onComplete: () => {
        cell.flash = undefined;
        cell.water.setAlpha(1);
        this.paint();
      },
    });
  }

  playRepairSparkles(cell: BoardCell): Promise<void> {
    // Makes a new array, as the old one may still be the caller's. Once the last candidate is
    // gone, `paint` no longer dims anything.
    this.candidates = this.candidates.filter((other) => !cellsEqual(other, cell));
    this.paint();
    return sparkle(this.scene, this.layers.sparkles, this.middleOf(cell), this.cellSize);
  }

  // Taps

  private tap(pointer: Input.Pointer): void {
    const cell = this.screenToCell({ x: pointer.worldX, y: pointer.worldY });
    if (!cell || !this.takesTaps(cell)) return;
    services.haptics.selectionChanged();
    this.onCellTap(cell, includesCell(this.denied, cell), pointer);
  }

  private takesTaps(cell: BoardCell): boolean {
    if (window.__ftueBoardClicksBlocked && services.ftue.isScriptActive) return false;
    if (!this.bombTargeting) {
      if (this.mode === "own" && !this.repairTargeting) return false;
      if (!includesCell(this.candidates, cell) && !includesCell(this.denied, cell)) return false;
    }
    // Comes after the candidate check, so a cell that takes no taps anyway brings no reminder.
    if (this.ftueAllowedCell && !cellsEqual(this.ftueAllowedCell, cell)) {
      window.__ftueNudgeArrow?.();
      return false;
    }
    return true;
  }

  // Drawing

  private paint(): void {
    const isAiming = this.candidates.length > 0;
    for (const cell of this.cells) {
      const isLit = !isAiming || includesCell(this.candidates, cell) || includesCell(this.denied, cell);
      cell.water.setTint(shade(this.colorOf(cell), isLit ? 1 : DIMMED));
    }
    this.fill("repairs", this.repairTargeting ? this.candidates : [], "repairFrame");
    for (const { row, col } of this.repairTargeting ? this.candidates : []) {
      this.put("repairs", { row: row + 0.4, col: col + 0.4 }, "repairIcon", 0.4);
    }
    redraw(this.scene);
  }

  private colorOf({ flash, outcome }: CellView): number {
    if (flash) return FLASH[flash];
    return outcome ? WATER[this.mode][outcome] : CALM;
  }

  private fill(layer: Layer, cells: readonly BoardCell[], texture: string, share?: number): void {
    this.layers[layer].removeAll(true);
    for (const cell of cells) this.put(layer, cell, texture, share);
  }

  /** A picture in the middle of a cell, as large as a share of it. */
  private put(layer: Layer, cell: BoardCell, texture: string, share?: number): GameObjects.Image {
    const { x, y } = this.middleOf(cell);
    const size = share === undefined ? this.cellSize - 1 : share * this.cellSize;
    const image = this.scene.add.image(x, y, texture).setDisplaySize(size, size);
    this.layers[layer].add(image);
    return image;
  }

  /**
   * Column 1 has its middle at half a cell. Fractions work too, which ships, the bomb frame and
   * the repair icons rely on.
   */
  private middleOf({ row, col }: BoardCell): Point {
    return { x: (col - 0.5) * this.cellSize, y: (row - 0.5) * this.cellSize };
  }
}

/**
 * Scales each channel alike; `GetColor` drops the fractions. `CALM` is 108, 166, 208 and at 0.55
 * becomes 59, 91, 114.
 */
function shade(color: number, light: number): number {
  const { red, green, blue } = Display.Color.IntegerToColor(color);
  return Display.Color.GetColor(red * light, green * light, blue * light);
}
