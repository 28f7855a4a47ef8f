import {
  AdditiveBlending,
  AmbientLight,
  BackSide,
  CanvasTexture,
  Group,
  type Material,
  MeshBasicMaterial,
  PerspectiveCamera,
  Scene,
  ShaderMaterial,
  Sprite,
  SpriteMaterial,
  Vector2,
  WebGLRenderer,
} from "three";
import { runtime } from "../../../platform/runtime";
import { type DiceLook, loadDice, meshesOf } from "./model";
import { lightFrom } from "./still";

const GLOW_SHELLS = [
  { scale: 1.025, opacity: 0.3 },
  { scale: 1.06, opacity: 0.2 },
  { scale: 1.1, opacity: 0.12 },
  { scale: 1.15, opacity: 0.06 },
];
const SHIMMER = { periodMs: 3600, activeMs: 2000, opacity: 0.55 };
const SPARKLE = { everyMs: 220, secondMs: 90, lifeMs: 1200, rise: 1.2 };
const TURN_PER_MS = 0.008 / (1000 / 60);

export interface LiveDice {
  /** From 2 the die glows, from 3 light sweeps over it, from 4 it sparkles. */
  setUpgradeLevel(level: number): void;
  destroy(): void;
}

interface Effect {
  animate?(now: number): void;
  remove(): void;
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
  const born = runtime.monotonic();
  let model: Group | null = null;
  const die = new Group();
  die.rotation.set(0.4, 0.6, 0.15);
  scene.add(die);

  let destroyed = false;
  let level = 0;
  const running = new Map<number, Effect>();
  const effects: Record<number, (model: Group) => Effect> = {
    2: (model) => glow(die, model),
    3: (model) => shimmer(die, model, renderer, born),
    4: () => sparkles(die),
  };

  function applyLevel(): void {
    for (const [from, start] of Object.entries(effects)) {
      const key = Number(from);
      const wanted = model !== null && level >= key && (key === 2 || !calm);
      if (wanted && !running.has(key)) running.set(key, start(model!));
      if (wanted) continue;
      running.get(key)?.remove();
      running.delete(key);
    }
  }

  let last = born;
  renderer.setAnimationLoop(() => {
    const now = runtime.monotonic();
    if (!calm) die.rotation.y += (now - last) * TURN_PER_MS;
    last = now;
    for (const effect of running.values()) effect.animate?.(now);
    renderer.render(scene, camera);
  });

  loadDice(modelUrl, look, renderer.capabilities.getMaxAnisotropy()).then(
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
      renderer.setAnimationLoop(null);
      for (const effect of running.values()) effect.remove();
      renderer.dispose();
      renderer.forceContextLoss();
      renderer.domElement.remove();
    },
  };
}

/** The model's shape in another material. Its pips stay out: larger than they are, they would pierce the die. */
function coat(model: Group, material: Material): Group {
  const copy = model.clone();
  for (const mesh of meshesOf(copy)) {
    if ((mesh.material as Material).name === "Dots") mesh.removeFromParent();
    else mesh.material = material;
  }
  return copy;
}

function glow(die: Group, model: Group): Effect {
  const shells = GLOW_SHELLS.map(({ scale, opacity }) => {
    const material = new MeshBasicMaterial({
      color: "white",
      transparent: true,
      opacity,
      blending: AdditiveBlending,
      depthWrite: false,
      side: BackSide,
    });
    const shell = new Group().add(coat(model, material));
    shell.scale.setScalar(scale);
    die.add(shell);
    return { shell, material };
  });
  return {
    remove() {
      for (const { shell, material } of shells) {
        die.remove(shell);
        material.dispose();
      }
    },
  };
}

/** A slanted band of light that crosses the picture while t goes from 0 to 1. */
const shimmerShaders = {
  vertexShader: "void main() { gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0); }",
  fragmentShader: `
    uniform float t;
    uniform float opacity;
    uniform vec2 canvas;
    void main() {
      vec2 place = gl_FragCoord.xy / canvas;
      float distance = abs(place.x + place.y - (3.0 * t - 0.5));
      gl_FragColor = vec4(1.0, 1.0, 1.0, opacity * (1.0 - smoothstep(0.0, 0.4, distance)));
    }`,
};

function shimmer(die: Group, model: Group, renderer: WebGLRenderer, born: number): Effect {
  const uniforms = { t: { value: 0 }, opacity: { value: 0 }, canvas: { value: new Vector2() } };
  const material = new ShaderMaterial({
    ...shimmerShaders,
    uniforms,
    transparent: true,
    blending: AdditiveBlending,
    depthWrite: false,
    polygonOffset: true,
    polygonOffsetFactor: -1,
    polygonOffsetUnits: -1,
  });
  const copy = coat(model, material);
  die.add(copy);
  return {
    animate(now) {
      const t = ((now - born) % SHIMMER.periodMs) / SHIMMER.activeMs;
      uniforms.t.value = t;
      uniforms.opacity.value = SHIMMER.opacity * envelope(t);
      renderer.getDrawingBufferSize(uniforms.canvas.value);
    },
    remove() {
      die.remove(copy);
      material.dispose();
    },
  };
}

function envelope(t: number): number {
  if (t >= 1) return 0;
  if (t < 0.15) return t / 0.15;
  return t < 0.7 ? 1 : 1 - (t - 0.7) / 0.3;
}

function sparkles(die: Group): Effect {
  const map = drawStar();
  const alive = new Map<Sprite, number>();
  let second: ReturnType<typeof setTimeout>;

  function spawn(): void {
    const material = new SpriteMaterial({
      map,
      transparent: true,
      opacity: 0,
      blending: AdditiveBlending,
      depthWrite: false,
    });
    const sparkle = new Sprite(material);
    const angle = runtime.random() * 2 * Math.PI;
    const radius = 0.4 + runtime.random() * 0.3;
    sparkle.position.set(radius * Math.cos(angle), 0.1, radius * Math.sin(angle));
    sparkle.scale.setScalar(0.12 + runtime.random() * 0.12);
    die.add(sparkle);
    alive.set(sparkle, runtime.monotonic());
  }
  function drop(sparkle: Sprite): void {
    die.remove(sparkle);
    sparkle.material.dispose();
    alive.delete(sparkle);
  }

  const timer = setInterval(() => {
    spawn();
    second = setTimeout(spawn, SPARKLE.secondMs);
  }, SPARKLE.everyMs);
  return {
    animate(now) {
      for (const [sparkle, born] of alive) {
        const t = (now - born) / SPARKLE.lifeMs;
        if (t >= 1) drop(sparkle);
        sparkle.position.y = 0.1 + SPARKLE.rise * t;
        sparkle.material.opacity = Math.sin(Math.PI * t);
      }
    },
    remove() {
      clearInterval(timer);
      clearTimeout(second);
      for (const sparkle of [...alive.keys()]) drop(sparkle);
      map.dispose();
    },
  };
}

function drawStar(): CanvasTexture {
  const canvas = document.createElement("canvas");
  canvas.width = canvas.height = 64;
  const pen = canvas.getContext("2d")!;
  const shine = pen.createRadialGradient(32, 32, 0, 32, 32, 28);
  shine.addColorStop(0, "rgb(255 255 255)");
  shine.addColorStop(0.5, "rgb(255 255 255 / 0.75)");
  shine.addColorStop(1, "rgb(255 255 255 / 0)");
  pen.fillStyle = shine;
  for (let corner = 0; corner < 8; corner++) {
    const radius = corner % 2 === 0 ? 28 : 6;
    const angle = (corner / 4) * Math.PI - Math.PI / 2;
    pen.lineTo(32 + radius * Math.cos(angle), 32 + radius * Math.sin(angle));
  }
  pen.fill();
  return new CanvasTexture(canvas);
}
