/*
 * Builds the light effects of an upgraded die and returns one handle that animates and removes
 * them together. Glow and shimmer are copies of the model in other materials, hung on the turning
 * body; stars are sprites hung on `place`. The effects have no clock of their own, so the caller
 * passes a growing time for every frame. It must call `remove` before building them for another
 * level, or old and new would add up.
 */
import {
  AdditiveBlending,
  BackSide,
  CanvasTexture,
  Group,
  type Material,
  MeshBasicMaterial,
  type Object3D,
  ShaderMaterial,
  Sprite,
  SpriteMaterial,
  Vector2,
} from "three";
import { runtime } from "../../platform/runtime";
import { meshesOf } from "./model";

/**
 * The light of the shells adds up: close to the die's edge all four give up to 0.68, at the
 * outermost rim 0.06 is left.
 */
const GLOW_SHELLS = [
  { scale: 1.025, opacity: 0.3 },
  { scale: 1.06, opacity: 0.2 },
  { scale: 1.1, opacity: 0.12 },
  { scale: 1.15, opacity: 0.06 },
];
const SHIMMER = { periodMs: 3600, activeMs: 2000, opacity: 0.55 };
const STAR = { everyMs: 220, secondMs: 90, lifeMs: 1200, rise: 1.2 };

interface EffectOptions {
  /** Of the light that sweeps over the die, as a share of the picture. */
  bandWidth: number;
  /** How far above the die's middle the stars appear. */
  starHeight: number;
}

/** What the die is drawn on, such as a renderer. */
interface Frame {
  /**
   * In device pixels. A live die answers with the size of its own picture, as the renderer it
   * shares may be larger.
   */
  getDrawingBufferSize(target: Vector2): Vector2;
}

export interface UpgradeEffects {
  /** Whether there is anything to animate. */
  readonly isMoving: boolean;
  /** Takes the time in milliseconds, and whether the die lies still: only then it shimmers and sparkles. */
  animate(now: number, resting?: boolean): void;
  remove(): void;
}

interface Effect {
  /**
   * Left out by an effect that stands still, such as the glow.
   */
  animate?(now: number, resting: boolean): void;
  remove(): void;
}

/**
 * What shows the level of an upgraded die: from 2 it glows, from 3 light sweeps over it, from 4 it sparkles.
 * `body` is what turns with the die, `place` what only moves with it.
 */
export function addUpgradeEffects(
  level: number,
  model: Group,
  body: Object3D,
  place: Object3D,
  frame: Frame,
  options: EffectOptions,
): UpgradeEffects {
  const effects: Effect[] = [];
  if (level >= 2) effects.push(glow(body, model));
  if (level >= 3) effects.push(shimmer(body, model, frame, options.bandWidth));
  if (level >= 4) effects.push(sparkles(place, options.starHeight));
  return {
    isMoving: level >= 3,
    animate(now, resting = true) {
      for (const effect of effects) effect.animate?.(now, resting);
    },
    remove() {
      for (const effect of effects) effect.remove();
    },
  };
}

/** The model's shape in another material. */
function coat(model: Group, material: Material): Group {
  // The clone has its own meshes but shares their geometry with the model. So a new material here
  // doesn't touch the die, and removing an effect must not dispose of the geometry.
  const copy = model.clone();
  for (const mesh of meshesOf(copy)) {
    mesh.castShadow = false;
    mesh.material = material;
  }
  return copy;
}

/** Pips that are larger than the die's own would pierce it. */
function withoutPips(model: Group): Group {
  const copy = model.clone();
  // The meshes are gathered in a list first, so taking some out doesn't disturb the walk through
  // the tree.
  for (const mesh of meshesOf(copy)) {
    if ((mesh.material as Material).name === "Dots") mesh.removeFromParent();
  }
  return copy;
}

function glow(die: Object3D, model: Group): Effect {
  const bare = withoutPips(model);
  const shells = GLOW_SHELLS.map(({ scale, opacity }) => {
    // With `BackSide` just the far faces are drawn, and the die hides them except for a rim around
    // it. Front faces would cover the die with a white film. Without depth writing the shells
    // don't hide one another.
    const material = new MeshBasicMaterial({
      color: "white",
      transparent: true,
      opacity,
      blending: AdditiveBlending,
      depthWrite: false,
      side: BackSide,
    });
    // The copy already carries the scale and position that centred the model. Scaling a group
    // around it lets the shell grow from the die's middle and leaves those untouched.
    const shell = new Group().add(coat(bare, material));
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
    uniform float bandWidth;
    uniform vec2 canvas;
    void main() {
      vec2 place = gl_FragCoord.xy / canvas;
      float distance = abs(place.x + place.y - (3.0 * t - 0.5));
      gl_FragColor = vec4(1.0, 1.0, 1.0, opacity * (1.0 - smoothstep(0.0, bandWidth, distance)));
    }`,
};

function shimmer(die: Object3D, model: Group, frame: Frame, bandWidth: number): Effect {
  const uniforms = {
    t: { value: 0 },
    opacity: { value: 0 },
    bandWidth: { value: bandWidth },
    canvas: { value: new Vector2() },
  };
  // The copy lies exactly on the die's own faces. The polygon offset draws it slightly nearer,
  // without which the two would flicker through each other.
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
  let born: number | undefined;
  return {
    animate(now, resting) {
      // Time counts from the first frame, so the first sweep starts at its beginning however late
      // that frame comes.
      born ??= now;
      // A round takes 3600 ms and the sweep its first 2000, so t runs up to 1.8 and the band is
      // dark from 1 on. After 900 ms t is 0.45, and the middle of the band lies where x + y =
      // 0.85.
      const t = ((now - born) % SHIMMER.periodMs) / SHIMMER.activeMs;
      uniforms.t.value = t;
      uniforms.opacity.value = resting ? SHIMMER.opacity * envelope(t) : 0;
      frame.getDrawingBufferSize(uniforms.canvas.value);
    },
    remove() {
      die.remove(copy);
      material.dispose();
    },
  };
}

/**
 * Brightness over one sweep: it rises until 0.15, holds until 0.7 and fades to nothing at 1. At
 * 0.85 it is a half.
 */
function envelope(t: number): number {
  if (t >= 1) return 0;
  if (t < 0.15) return t / 0.15;
  return t < 0.7 ? 1 : 1 - (t - 0.7) / 0.3;
}

function sparkles(die: Object3D, height: number): Effect {
  const map = drawStar();
  // The stars in sight, with the time at which each was born.
  const alive = new Map<Sprite, number>();
  // Faded stars wait here to be used again, which saves making a sprite and a material for every
  // birth.
  const spent: Sprite[] = [];
  let next: number | undefined;
  let isSecond = false;

  function createStar(): Sprite {
    return new Sprite(
      new SpriteMaterial({
        map,
        transparent: true,
        opacity: 0,
        blending: AdditiveBlending,
        depthWrite: false,
      }),
    );
  }
  function spawn(now: number): void {
    const star = spent.pop() ?? createStar();
    const angle = runtime.random() * 2 * Math.PI;
    const radius = 0.4 + runtime.random() * 0.3;
    star.position.set(radius * Math.cos(angle), height, radius * Math.sin(angle));
    star.scale.setScalar(0.12 + runtime.random() * 0.12);
    die.add(star);
    alive.set(star, now);
  }
  function drop(star: Sprite): void {
    die.remove(star);
    alive.delete(star);
    spent.push(star);
  }

  return {
    animate(now, resting) {
      // Catches up with all beats since the last frame. Stars come in pairs: with the first at 0
      // ms, the next are due at 90, 220 and 310.
      for (next ??= now; next <= now; isSecond = !isSecond) {
        // Beats missed by 220 ms or more pass without a star, so after a long pause two appear at
        // most, not a whole cloud. The beat also goes on while the die isn't resting.
        if (resting && now - next < STAR.everyMs) spawn(now);
        next += isSecond ? STAR.everyMs - STAR.secondMs : STAR.secondMs;
      }
      for (const [star, born] of alive) {
        // At 600 ms t is 0.5: the star is at its brightest and has risen by 0.6. It is invisible
        // again when it is dropped, and a map allows that removal during the loop.
        const t = (now - born) / STAR.lifeMs;
        star.position.y = height + STAR.rise * t;
        star.material.opacity = Math.sin(Math.PI * Math.min(1, t));
        if (t >= 1) drop(star);
      }
    },
    remove() {
      // Dropping the living stars puts them among the spent, so the next loop reaches every
      // material. The picture they share goes last, once.
      for (const star of [...alive.keys()]) drop(star);
      for (const star of spent) star.material.dispose();
      map.dispose();
    },
  };
}

function drawStar(): CanvasTexture {
  const canvas = document.createElement("canvas");
  canvas.width = canvas.height = 64;
  const texture = new CanvasTexture(canvas);
  // Kept as a function because the star may have to be painted again on the same canvas.
  const paint = () => {
    const pen = canvas.getContext("2d")!;
    const shine = pen.createRadialGradient(32, 32, 0, 32, 32, 28);
    shine.addColorStop(0, "rgb(255 255 255)");
    shine.addColorStop(0.5, "rgb(255 255 255 / 0.75)");
    shine.addColorStop(1, "rgb(255 255 255 / 0)");
    pen.fillStyle = shine;
    for (let corner = 0; corner < 8; corner++) {
      // Eight corners, alternately 28 and 6 from the middle, make a star with four points. The
      // first is at the top, at (32, 4).
      const radius = corner % 2 === 0 ? 28 : 6;
      const angle = (corner / 4) * Math.PI - Math.PI / 2;
      pen.lineTo(32 + radius * Math.cos(angle), 32 + radius * Math.sin(angle));
    }
    pen.fill();
    // Without this the graphics card would keep the earlier picture after a repaint.
    texture.needsUpdate = true;
  };
  paint();
  // It comes back empty when the browser's graphics process has died.
  canvas.oncontextrestored = paint;
  return texture;
}
