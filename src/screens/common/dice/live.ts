/*
 * Renders a slowly turning die into a page element and lets the caller change its upgrade effects
 * while it runs. The loop starts at once and the model loads in the background; a level set before
 * it arrives is kept and applied then. If loading fails, the canvas stays without a die. The loop,
 * the loading and the returned handle share their state through the closure.
 */
import { AmbientLight, Group, PerspectiveCamera, Scene, WebGLRenderer } from "three";
import { runtime } from "../../../platform/runtime";
import { type DiceLook, loadDice, releaseModel } from "./model";
import { lightFrom } from "./still";
import { addUpgradeEffects, type UpgradeEffects } from "./upgradeEffects";

/**
 * 0.008 radians per frame at 60 frames a second, about 13 seconds a turn. Counting by time keeps
 * the speed the same on faster displays.
 */
const TURN_PER_MS = 0.008 / (1000 / 60);
const EFFECTS = { bandWidth: 0.4, starHeight: 0.1 };
/** For players who asked for less movement: the glow, which stands still. */
const CALM_LEVEL = 2;

export interface LiveDice {
  setUpgradeLevel(level: number): void;
  destroy(): void;
}

/** A turning die with a graphics context of its own, which lives until `destroy`. */
export function showLiveDice(box: HTMLElement, modelUrl: string, size: number, look: DiceLook): LiveDice {
  const renderer = new WebGLRenderer({ alpha: true, antialias: true });
  renderer.setPixelRatio(Math.min(devicePixelRatio, 3));
  renderer.setSize(size, size);
  box.append(renderer.domElement);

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
    // With less movement asked for, level 3 shows the effects of level 2.
    const shown = calm ? Math.min(level, CALM_LEVEL) : level;
    if (model) effects = addUpgradeEffects(shown, model, die, die, renderer, EFFECTS);
  }

  let last = runtime.monotonic();
  renderer.setAnimationLoop(() => {
    const now = runtime.monotonic();
    if (!calm) die.rotation.y += (now - last) * TURN_PER_MS;
    last = now;
    effects?.animate(now);
    renderer.render(scene, camera);
  });

  loadDice(modelUrl, look, renderer.capabilities.getMaxAnisotropy()).then(
    (loaded) => {
      // The model may arrive after `destroy`, when the scene is no longer drawn.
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
      renderer.setAnimationLoop(null);
      effects?.remove();
      releaseModel(die);
      renderer.dispose();
      // Gives the context back at once instead of at garbage collection, as browsers allow only a
      // limited number.
      renderer.forceContextLoss();
      renderer.domElement.remove();
    },
  };
}
