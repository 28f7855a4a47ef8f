import { Core, type Game, type Scene } from "phaser";
import {
  AmbientLight,
  BackSide,
  FrontSide,
  Group,
  Mesh,
  MeshDepthMaterial,
  type MeshStandardMaterial,
  type Object3D,
  OrthographicCamera,
  PlaneGeometry,
  ShadowMaterial,
  WebGLRenderer,
  WebGLRenderTarget,
  Scene as World,
} from "three";
import { pause } from "../../core/pause";
import { type DiceLook, loadDice, meshesOf } from "../../ui/dice/model";
import { lightFrom } from "../../ui/dice/still";
import { DICE_COUNT } from "../rules/turnState";
import { Die3D } from "./die3D";
import { viewOf } from "./gameCanvas";

export interface DiceSkin extends DiceLook {
  upgradeLevel: number;
}

export const DICE_MODEL = "/assets/dice-skins/dice.glb";

/** Pixels of the page for one unit of the world in which the dice lie. */
const PIXELS_PER_WORLD_UNIT = 80;
export const DIE_SPACING_PX = 72;

/** What of the screen the dice reach, around the middle one: they hop upwards. */
const REACH = { side: 180, above: 250, below: 60 };
const AREA = { width: 2 * REACH.side, height: REACH.above + REACH.below };

const SHADOW_REACH = 2.5;

/**
 * The dice, on a canvas of their own above the 2D scene. One renderer draws them all, once something changed. It serves
 * all matches.
 */
export class DiceLayer {
  dice: readonly Die3D[] = [];
  private readonly renderer = new WebGLRenderer({ alpha: true, antialias: true });
  private readonly world = new World();
  private readonly camera = new OrthographicCamera();
  private readonly sun = lightFrom(2, 0, 30, -3);
  /** Catches the shadows of the dice. */
  private readonly tray = new Mesh(
    new PlaneGeometry(20, 100 / PIXELS_PER_WORLD_UNIT),
    new ShadowMaterial({ opacity: 0.3 }),
  );
  private scene?: Scene;
  private changed = true;
  private look = "";

  constructor(
    private readonly game: Game,
    scale: number,
  ) {
    // Once there is more for the graphics driver to do, the page would wait for it.
    this.resize(scale);
    const { renderer, world, camera, sun, tray } = this;
    const canvas = renderer.domElement;
    canvas.style.cssText = "position: absolute; z-index: var(--layer-dice); pointer-events: none";
    canvas.addEventListener("webglcontextrestored", this.noteChange);
    camera.position.set(0, 50, 6);
    camera.up.set(0, 0, -1);
    camera.lookAt(0, 0, 0);
    renderer.shadowMap.enabled = true;
    // Asking for them would wait for the driver.
    renderer.debug.checkShaderErrors = import.meta.env.DEV;
    sun.castShadow = true;
    sun.shadow.mapSize.set(512, 512);
    sun.shadow.radius = 4;
    Object.assign(sun.shadow.camera, {
      near: 1,
      far: 60,
      left: -SHADOW_REACH,
      right: SHADOW_REACH,
      top: SHADOW_REACH,
      bottom: -SHADOW_REACH,
    });
    tray.rotation.x = -Math.PI / 2;
    tray.position.y = -0.01;
    tray.receiveShadow = true;
    world.add(new AmbientLight("white", 0.7), lightFrom(1, 0, 20, -3), lightFrom(1.2, 0, 5, -20));
    world.add(sun, sun.target, tray);
  }

  /**
   * Brings the dice of this skin, unless they lie there already or a match is played with others, and lets the graphics
   * driver prepare for them.
   */
  async wear(skin: DiceSkin): Promise<void> {
    const look = JSON.stringify(skin);
    if (look === this.look || this.scene) return;
    await this.driverIsIdle();
    const { renderer, world } = this;
    const model = await loadDice(DICE_MODEL, skin, renderer.capabilities.getMaxAnisotropy());
    await pause(0);
    this.look = "";
    for (const die of this.dice) die.destroy();
    this.dice = Array.from(
      { length: DICE_COUNT },
      () => new Die3D(model, skin.upgradeLevel, renderer, this.noteChange),
    );
    world.add(...this.dice.map((die) => die.place));
    await pause(0);
    await this.compile(model);
    await this.driverIsIdle();
    // A picture that didn't come is asked for again by the next match.
    const isWhole =
      !skin.textureUrl || meshesOf(model).some(({ material }) => "map" in material && material.map);
    if (isWhole) this.look = look;
  }

  /** Whoever asks the graphics driver for anything while it is at work makes the page stand still. */
  private async driverIsIdle(): Promise<void> {
    const gl = this.renderer.getContext() as WebGL2RenderingContext;
    const fence = gl.fenceSync(gl.SYNC_GPU_COMMANDS_COMPLETE, 0);
    gl.flush();
    while (fence && gl.getSyncParameter(fence, gl.SYNC_STATUS) === gl.UNSIGNALED) await pause(10);
  }

  /** From now on the dice lie over this scene. */
  showOver(scene: Scene): void {
    this.scene = scene;
    this.game.canvas.after(this.renderer.domElement);
    this.game.events.on(Core.Events.POST_RENDER, this.draw);
  }

  hide(): void {
    this.game.events.off(Core.Events.POST_RENDER, this.draw);
    this.renderer.domElement.remove();
    this.scene = undefined;
    for (const die of this.dice) die.putAway();
  }

  /** The canvas then is empty until the dice are drawn again. */
  private resize(scale: number): void {
    const pixels = scale * viewOf(this.game).ratio;
    const width = Math.round(AREA.width * pixels);
    if (width === this.renderer.domElement.width) return;
    this.renderer.setSize(width, Math.round(AREA.height * pixels), false);
  }

  /** Puts the middle die here, in pixels of the page, and the others beside it. */
  moveTo(x: number, y: number, scale: number): void {
    this.resize(scale);
    const { width, height } = viewOf(this.game);
    const left = x - scale * REACH.side;
    const top = y - scale * REACH.above;
    Object.assign(this.renderer.domElement.style, {
      left: `${left}px`,
      top: `${top}px`,
      width: `${scale * AREA.width}px`,
      height: `${scale * AREA.height}px`,
    });

    const unit = scale * PIXELS_PER_WORLD_UNIT;
    const toWorldX = (px: number) => (px - width / 2) / unit;
    const toWorldZ = (px: number) => (px - height / 2) / unit;
    this.camera.left = toWorldX(left);
    this.camera.right = toWorldX(left + scale * AREA.width);
    this.camera.top = -toWorldZ(top);
    this.camera.bottom = -toWorldZ(top + scale * AREA.height);
    this.camera.updateProjectionMatrix();

    const z = toWorldZ(y);
    this.dice.forEach((die, i) => {
      die.setHome(toWorldX(x + (i - 1) * scale * DIE_SPACING_PX), z);
    });
    this.tray.position.z = toWorldZ(y + 5 * scale);
    this.sun.position.set(toWorldX(x), 30, z - 3);
    this.sun.target.position.set(toWorldX(x), 0, z);
    this.noteChange();
  }

  /** The first picture would wait for the graphics driver. So it gets its work before, and the page goes on. */
  private async compile(model: Group): Promise<void> {
    const { renderer, world, camera } = this;
    const isParallel = renderer.extensions.has("KHR_parallel_shader_compile");
    const compile = (what: Object3D) =>
      isParallel ? renderer.compileAsync(what, camera, world) : renderer.compile(what, camera, world);
    for (const die of this.dice) die.setVisible(true);
    for (const what of [this.dice[0]!.place, this.tray]) {
      await compile(what);
      await pause(0);
    }
    // Shadows are drawn with materials of the renderer's own, which it leaves out.
    const shadows = new Group();
    for (const { geometry, material } of meshesOf(model)) {
      const { map, side } = material as MeshStandardMaterial;
      const shadow = new MeshDepthMaterial({ map, side: side === FrontSide ? BackSide : side });
      shadows.add(new Mesh(geometry, shadow));
    }
    const target = new WebGLRenderTarget(1, 1);
    renderer.setRenderTarget(target);
    const compiled = compile(shadows);
    renderer.setRenderTarget(null);
    await compiled;
    await pause(0);
    // Once where nobody sees it.
    renderer.render(world, camera);
    for (const die of this.dice) die.setVisible(false);
    for (const mesh of meshesOf(shadows)) (mesh.material as MeshDepthMaterial).dispose();
    target.dispose();
  }

  private readonly noteChange = () => {
    this.changed = true;
  };

  private readonly draw = () => {
    for (const die of this.dice) die.animate(this.scene!.time.now);
    if (!this.changed) return;
    this.changed = false;
    this.renderer.render(this.world, this.camera);
  };
}
