import { AUTO, type Game, GameObjects, Game as PhaserGame, Scale, Scene } from "phaser";
import { once } from "../../core/once";
import { pause } from "../../core/pause";
import { graphics } from "../../platform/graphics";
import { runtime } from "../../platform/runtime";

const MAX_PIXEL_RATIO = 2;

/** Sent by whatever changes the picture without moving. */
const REDRAW = "redraw";

export const redraw = ({ game }: Pick<Scene, "game">) => game.events.emit(REDRAW);

const pixelRatio = () => Math.min(devicePixelRatio || 1, MAX_PIXEL_RATIO);

/** Stands in for pictures that couldn't be had. */
const NOTHING = "data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==";

/** The engine and its canvas serve all matches: a phone takes long to make another graphics context, and has few. */
export const startEngine = once(async () => {
  await graphics.wakeDriver();
  const game = new PhaserGame({
    type: AUTO,
    parent: null,
    transparent: true,
    banner: false,
    autoFocus: false,
    disableContextMenu: true,
    audio: { noAudio: true },
    images: { missing: NOTHING },
    input: { activePointers: 8, keyboard: false },
    // With more textures at a time, each new number of them would stop the picture for another shader.
    // A match draws some hundred things at a time; room for the usual sixteen thousand takes long to make.
    render: { antialiasGL: false, maxTextures: 1, batchSize: 1024, skipUnreadyShaders: true },
    scale: { mode: Scale.NONE, autoCenter: Scale.NO_CENTER, expandParent: false, ...measureAhead() },
  });
  // A finger that drags a bomb would scroll the page instead.
  game.canvas.style.touchAction = "none";
  drawWhenNeeded(game);
  await new Promise((resolve) => game.events.once("ready", resolve));
  game.loop.sleep();
  await rehearse(game);
  return game;
});

/** Draws where nobody sees it until the graphics driver is prepared, for which a first picture would wait. */
async function rehearse(game: Game): Promise<void> {
  const scene = game.scene.add("rehearsal", new Scene("rehearsal"), true)!;
  scene.add.image(0, 0, "__WHITE");
  scene.add.tileSprite(0, 0, 1, 1, "__WHITE");
  do {
    await pause(10);
    game.step(runtime.monotonic(), 0);
  } while (isDriverPreparing(game));
  game.scene.remove("rehearsal");
}

const isDriverPreparing = ({ renderer }: Game) =>
  "glProgramWrappers" in renderer && renderer.glProgramWrappers.some(({ compiling }) => compiling);

/** Fills the container with this scene, until the answer is called. */
export function showScene(game: Game, scene: Scene, container: HTMLElement): () => void {
  const fill = () => {
    const { zoom, width, height } = measure(container);
    if (zoom !== game.scale.zoom) game.scale.setZoom(zoom);
    if (width !== game.scale.width || height !== game.scale.height) game.scale.resize(width, height);
  };
  // The page may have moved since the last touch.
  const locate = () => game.scale.updateBounds();
  const observer = new ResizeObserver(fill);
  container.append(game.canvas);
  fill();
  // Of a canvas that was on no page it knows no place.
  game.scale.refresh();
  container.addEventListener("pointerdown", locate, { capture: true });
  observer.observe(container);
  game.loop.wake();
  game.scene.add("", scene, true);
  return () => {
    observer.disconnect();
    container.removeEventListener("pointerdown", locate, { capture: true });
    game.loop.sleep();
    game.canvas.remove();
    // The engine may be in the middle of a step.
    queueMicrotask(() => game.scene.remove(scene.scene.key));
  };
}

/** In the pixels of the device. The zoom brings the canvas back to the size of its container. */
function measure(container: HTMLElement) {
  const ratio = pixelRatio();
  return {
    width: Math.round((container.clientWidth || 1) * ratio),
    height: Math.round((container.clientHeight || 1) * ratio),
    zoom: 1 / ratio,
  };
}

/** As a match will find it on this window. */
function measureAhead() {
  const place = document.createElement("div");
  place.style.cssText = "position: fixed; inset: var(--safe-top) 0 var(--safe-bottom)";
  document.body.append(place);
  const size = measure(place);
  place.remove();
  return size;
}

export interface View {
  /** In the pixels of the page, in which the scene reckons. */
  width: number;
  height: number;
  /** Pixels of the device for each of them. */
  ratio: number;
}

export function viewOf({ scale }: Pick<Game, "scale">): View {
  return { width: scale.width * scale.zoom, height: scale.height * scale.zoom, ratio: 1 / scale.zoom };
}

/** Clock and input go on all the time. Frames are drawn only while something moves or has changed. */
function drawWhenNeeded(game: Game): void {
  let changed = true;
  const noteChange = () => {
    changed = true;
  };
  game.events.on(REDRAW, noteChange).on("visible", noteChange);
  game.scale.on("resize", noteChange);
  // Phones take the graphics context away from a page in the background.
  game.renderer.on("restorewebgl", noteChange);
  const stepAndDraw = game.step.bind(game);
  game.step = (time, delta) => {
    if (!changed && !game.scene.getScenes(true).some(isMoving)) {
      game.headlessStep(time, delta);
      return;
    }
    stepAndDraw(time, delta);
    // What the driver isn't prepared for is missing in the picture.
    changed = isDriverPreparing(game);
  };
}

/** Particles move by themselves, but for those that nobody sees: they are not active. */
const isMoving = ({ tweens, sys }: Scene) =>
  tweens.getTweens().length > 0 ||
  sys.updateList
    .getActive()
    .some((each) => each.active && each instanceof GameObjects.Particles.ParticleEmitter);
