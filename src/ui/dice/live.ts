import { AmbientLight, Group, PerspectiveCamera, Scene, type Vector2, WebGLRenderer } from "three";
import { runtime } from "../../platform/runtime";
import { type DiceLook, loadDice, releaseModel } from "./model";
import { lightFrom } from "./still";
import { addUpgradeEffects, type UpgradeEffects } from "./upgradeEffects";

const TURN_PER_MS = 0.008 / (1000 / 60);
const EFFECTS = { bandWidth: 0.4, starHeight: 0.1 };
const ANISOTROPY = 16;
/** For players who asked for less movement: the glow, which stands still. */
const CALM_LEVEL = 2;

export interface LiveDice {
  setUpgradeLevel(level: number): void;
  destroy(): void;
}

interface Picture {
  size: number;
  drawWith(renderer: WebGLRenderer, now: number): void;
}

// All turning dice are drawn on one graphics context, one after the other, and copied from there to where they are
// shown. It is given back as soon as none of them is in sight.
const inSight = new Set<Picture>();
let shared: WebGLRenderer | null = null;

function show(picture: Picture): void {
  inSight.add(picture);
  if (!shared) {
    shared = new WebGLRenderer({ alpha: true, antialias: true });
    shared.setPixelRatio(pixelRatio());
    // Copies of it stay empty after the browser's graphics process has died, until it gets a new size.
    shared.domElement.addEventListener("webglcontextrestored", resize);
    shared.setAnimationLoop(() => {
      const now = runtime.monotonic();
      for (const each of inSight) each.drawWith(shared!, now);
    });
  }
  resize();
}

function resize(): void {
  const largest = Math.max(...[...inSight].map(({ size }) => size));
  shared?.setSize(largest, largest);
}

function hide(picture: Picture): void {
  inSight.delete(picture);
  if (!shared || inSight.size > 0) return;
  shared.setAnimationLoop(null);
  shared.dispose();
  shared.forceContextLoss();
  shared = null;
}

const pixelRatio = () => Math.min(devicePixelRatio, 3);

/** A turning die, which lives until `destroy`. */
export function showLiveDice(box: HTMLElement, modelUrl: string, size: number, look: DiceLook): LiveDice {
  const canvas = document.createElement("canvas");
  const pixels = Math.floor(size * pixelRatio());
  canvas.width = canvas.height = pixels;
  canvas.style.width = canvas.style.height = `${size}px`;
  const pen = canvas.getContext("2d")!;
  box.append(canvas);

  const camera = new PerspectiveCamera(30, 1, 0.1, 100);
  camera.position.set(2.2, 2.2, 2.2);
  camera.lookAt(0, 0, 0);
  const scene = new Scene().add(new AmbientLight("white", 1.2));
  scene.add(lightFrom(2, 3, 5, 4), lightFrom(0.6, -2, 1, -2));

  const calm = matchMedia("(prefers-reduced-motion: reduce)").matches;
  let model: Group | null = null;
  const die = new Group();
  die.rotation.set(0.4, 0.6, 0.15);
  scene.add(die);

  let destroyed = false;
  let level = 0;
  let effects: UpgradeEffects | undefined;

  function applyLevel(): void {
    effects?.remove();
    const shown = calm ? Math.min(level, CALM_LEVEL) : level;
    const frame = { getDrawingBufferSize: (target: Vector2) => target.set(pixels, pixels) };
    if (model) effects = addUpgradeEffects(shown, model, die, die, frame, EFFECTS);
  }

  let last = runtime.monotonic();
  const picture: Picture = {
    size,
    drawWith(renderer, now) {
      if (!calm) die.rotation.y += (now - last) * TURN_PER_MS;
      last = now;
      effects?.animate(now);
      renderer.setViewport(0, 0, size, size);
      renderer.render(scene, camera);
      const { domElement } = renderer;
      // Forgotten when the browser's graphics process dies.
      pen.globalCompositeOperation = "copy";
      pen.drawImage(domElement, 0, domElement.height - pixels, pixels, pixels, 0, 0, pixels, pixels);
    },
  };
  const sight = new IntersectionObserver((changes) => {
    if (changes.at(-1)!.isIntersecting) show(picture);
    else hide(picture);
  });
  sight.observe(canvas);

  loadDice(modelUrl, look, ANISOTROPY).then(
    (loaded) => {
      if (destroyed) return;
      model = loaded;
      die.add(loaded);
      applyLevel();
    },
    () => {},
  );

  return {
    setUpgradeLevel(next) {
      level = next;
      applyLevel();
    },
    destroy() {
      destroyed = true;
      sight.disconnect();
      effects?.remove();
      releaseModel(die);
      hide(picture);
      canvas.remove();
    },
  };
}
