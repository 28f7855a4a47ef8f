import { AUTO, type Game, GameObjects, Game as PhaserGame, Scale, type Scene } from "phaser";

const MAX_PIXEL_RATIO = 2;

/** Sent by whatever changes the picture without moving. */
const REDRAW = "redraw";

export const redraw = (scene: Scene) => scene.game.events.emit(REDRAW);

const pixelRatio = () => Math.min(devicePixelRatio || 1, MAX_PIXEL_RATIO);

/** A canvas that fills the container at the device's density, with one scene on it. */
export function createGameCanvas(container: HTMLElement, scene: Scene): Promise<Game> {
  const game = new PhaserGame({
    type: AUTO,
    parent: container,
    transparent: true,
    banner: false,
    autoFocus: false,
    disableContextMenu: true,
    audio: { noAudio: true },
    input: { activePointers: 8, keyboard: false },
    // With more textures at a time, each new number of them would stop the picture for another shader.
    // A match draws some hundred things at a time; room for the usual sixteen thousand takes long to make.
    render: { antialiasGL: false, maxTextures: 1, batchSize: 1024 },
    scale: { mode: Scale.NONE, autoCenter: Scale.NO_CENTER, expandParent: false, ...measure(container) },
    scene,
  });
  const observer = new ResizeObserver(() => {
    const { zoom, width, height } = measure(container);
    if (zoom !== game.scale.zoom) game.scale.setZoom(zoom);
    if (width !== game.scale.width || height !== game.scale.height) game.scale.resize(width, height);
  });
  // The page may have moved since the last touch.
  const locate = () => game.scale.updateBounds();
  return new Promise((resolve) => {
    game.events.once("ready", () => {
      // A finger that drags a bomb would scroll the page instead.
      game.canvas.style.touchAction = "none";
      drawWhenNeeded(game);
      observer.observe(container);
      container.addEventListener("pointerdown", locate, { capture: true });
      resolve(game);
    });
    game.events.once("destroy", () => {
      observer.disconnect();
      container.removeEventListener("pointerdown", locate, { capture: true });
      releaseContext(game);
    });
  });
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

export interface View {
  /** In the pixels of the page, in which the scene reckons. */
  width: number;
  height: number;
  /** Pixels of the device for each of them. */
  ratio: number;
}

export function viewOf({ scale }: Scene): View {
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
    changed = false;
    stepAndDraw(time, delta);
  };
}

/** Particles move by themselves, but for those that nobody sees: they are not active. */
const isMoving = ({ tweens, sys }: Scene) =>
  tweens.getTweens().length > 0 ||
  sys.updateList
    .getActive()
    .some((each) => each.active && each instanceof GameObjects.Particles.ParticleEmitter);

/** Phones have few graphics contexts, and a destroyed game keeps its own until somebody collects it. */
function releaseContext({ renderer }: Game): void {
  const context = "gl" in renderer && renderer.gl;
  if (context) queueMicrotask(() => context.getExtension("WEBGL_lose_context")?.loseContext());
}
