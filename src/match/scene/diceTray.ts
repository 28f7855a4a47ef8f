/*
 * Surrounds the dice that `DiceLayer` draws with a background, a tap zone for each die and a check
 * mark for each held one. Faces and holds live in the dice themselves: the getters read them anew,
 * and a tap changes a die first and then updates the marks. Zones and marks are built from the
 * dice the layer has at construction and share their index. `layout` must run before the
 * rectangles mean anything, and `destroy` takes the marks and the dice canvas off the page.
 */
import type { GameObjects, Scene } from "phaser";
import { services } from "../../core/services";
import { SfxId } from "../../core/sound/sfxId";
import type { Rect } from "../events";
import { DICE_TO_AIM } from "../rules/aiming";
import { DIE_SPACING_PX, type DiceLayer } from "./diceLayer";
import { viewOf } from "./gameCanvas";
import { TRAY_HEIGHT } from "./room";

const DIE_PX = 60;
const CHECK_PX = 26;
/** Around a die, for whoever points at it. */
const MARGIN = 15;

/** The tray with its dice, of which the player may hold as many as it takes to aim. */
export class DiceTray3 {
  private readonly background: GameObjects.TileSprite;
  private readonly zones: GameObjects.Zone[];
  private readonly checkMarks: HTMLImageElement[];
  private interactive = false;
  /** Of the dice: they grow with their tray. */
  private scale = 1;
  onHold: () => void = () => {};

  constructor(
    private readonly scene: Scene,
    private readonly layer: DiceLayer,
  ) {
    this.background = scene.add.tileSprite(0, 0, 1, 1, "letterTrayBackground").setOrigin(0).setDepth(2);
    this.zones = layer.dice.map((_, i) => {
      const zone = scene.add.zone(0, 0, DIE_PX, DIE_PX).setInteractive();
      return zone.on("pointerdown", () => this.tap(i));
    });
    this.checkMarks = layer.dice.map(() => {
      const mark = new Image(CHECK_PX, CHECK_PX);
      mark.src = "/assets/korvane/CheckIcon.png";
      mark.alt = "";
      mark.style.cssText =
        "position: absolute; z-index: var(--layer-dice); pointer-events: none; translate: 4px -7px; filter: drop-shadow(0 2px 2px rgb(0 0 0 / 0.4))";
      return mark;
    });
    // Page elements, because the dice canvas covers the scene. At the same z-index the later
    // element lies on top, and `showOver` puts the canvas right after the game's, so before these.
    scene.game.canvas.parentElement!.append(...this.checkMarks);
    layer.showOver(scene);
    this.showCheckMarks();
  }

  layout({ x, y, width, height }: Rect): void {
    const middle = x + width / 2;
    const scale = height / TRAY_HEIGHT;
    this.scale = scale;
    // Past a notch it goes on to the edge of the screen.
    this.background
      .setPosition(x, y)
      .setSize(viewOf(this.scene).width - x, height)
      .setTileScale(0.5 * scale);
    this.layer.moveTo(middle, y + 45 * scale, scale);
    this.zones.forEach((zone, i) => {
      zone.setPosition(middle + (i - 1) * DIE_SPACING_PX * scale, y + 38 * scale).setScale(scale);
      const { style } = this.checkMarks[i]!;
      // CSS scales around the middle, so half the unscaled size is right at every scale. With the
      // zone at 272 and a scale of 1 the left edge is 272 + 24 - 13 = 283, before `translate`
      // shifts it.
      style.left = `${zone.x + 24 * scale - CHECK_PX / 2}px`;
      style.top = `${zone.y - 24 * scale - CHECK_PX / 2}px`;
      style.scale = String(scale);
    });
  }

  get values(): number[] {
    return this.layer.dice.map((die) => die.face);
  }

  get held(): boolean[] {
    return this.layer.dice.map((die) => die.held);
  }

  /** What takes the taps on each die, in pixels of the scene. */
  get dieRects(): Rect[] {
    const side = DIE_PX * this.scale;
    return this.zones.map(({ x, y }) => ({ x: x - side / 2, y: y - side / 2, width: side, height: side }));
  }

  /** Around the dice, or around one of them, in pixels of the scene. */
  getDiceRect(die?: number): Rect {
    const { x, width: side } = this.dieRects[die ?? 0]!;
    // The outer dice lie two spacings apart: at a scale of 1 that is 144 + 60 = 204, and 234 with
    // both margins.
    const width = die === undefined ? 2 * DIE_SPACING_PX * this.scale + side : side;
    return { x: x - MARGIN, y: this.background.y, width: width + 2 * MARGIN, height: side + 2 * MARGIN };
  }

  setInteractiveEnabled(enabled: boolean): void {
    this.interactive = enabled;
  }

  /** Rolls the dice that are not held, one after the other. Faces that are not given are left to chance. */
  async roll(spacingMs: number, faces: readonly number[] = []): Promise<void> {
    // The index below counts the free dice alone, and `faces` must be in that order. With the
    // first die held, a spacing of 100 and faces 4 and 6, the second die gets 0 and 4, the third
    // 100 and 6.
    const free = this.layer.dice.filter((die) => !die.held);
    await Promise.all(free.map((die, i) => die.roll(this.scene.tweens, i * spacingMs, faces[i])));
  }

  wiggle(dice: readonly number[]): void {
    for (const die of dice) this.layer.dice[die]!.wiggle(this.scene.tweens);
  }

  /**
   * Unlike in `roll`, the values go by place in the tray, held dice included, so one is needed for
   * each die.
   */
  forceValues(values: readonly number[]): void {
    this.layer.dice.forEach((die, i) => {
      die.forceValue(values[i]!);
    });
  }

  releaseAll(): void {
    for (const die of this.layer.dice) die.setHeld(false);
    this.showCheckMarks();
  }

  setVisible(visible: boolean): void {
    for (const die of this.layer.dice) die.setVisible(visible);
    this.showCheckMarks(visible);
  }

  destroy(): void {
    for (const mark of this.checkMarks) mark.remove();
    this.layer.hide();
  }

  private tap(index: number): void {
    const tutorial = services.ftue.activeDriver;
    if (!this.interactive || (tutorial?.isActive && !tutorial.highlightKeys.includes("DiceArea"))) return;
    const die = this.layer.dice[index]!;
    const isFull = this.held.filter(Boolean).length >= DICE_TO_AIM;
    // A refused tap sounds like a release, so this comes before the return.
    services.sounds.playSfx(die.held || isFull ? SfxId.PopupClose : SfxId.LetterAppear);
    if (!die.held && isFull) return;
    die.setHeld(!die.held);
    services.haptics.selectionChanged();
    this.showCheckMarks();
    this.onHold();
  }

  private showCheckMarks(visible = true): void {
    this.checkMarks.forEach((mark, i) => {
      mark.style.visibility = visible && this.layer.dice[i]!.held ? "visible" : "hidden";
    });
  }
}
