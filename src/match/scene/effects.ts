/** What flies, splashes, burns and is proclaimed in a match. Every promise here ends with the effect. */

import { BlendModes, type GameObjects, Math as PhaserMath, type Scene, type Types } from "phaser";
import { services } from "../../core/services";
import { ImpactStyle } from "../../core/sound/hapticsManager";
import { SfxId } from "../../core/sound/sfxId";
import { Loc } from "../../core/texts/loc";
import { runtime } from "../../platform/runtime";
import type { Point, Rect } from "../events";
import { OUTCOME_TEXTS } from "../outcomeTexts";
import type { ShotOutcome, ShotResult } from "../rules/matchState";
import { FONT } from "./boardTextures";
import { viewOf } from "./gameCanvas";

type Particles = Types.GameObjects.Particles.ParticleEmitterConfig;

/**
 * The trail lies under its bullet, and the cannon covers the lower part of its own muzzle smoke.
 */
const DEPTH = { trail: 49, bullet: 50, burst: 55, cannon: 60, banner: 70 };

/**
 * Resolves when the tween completes. The handler is added after the spread, so an onComplete in
 * the config would be replaced.
 */
const tween = (scene: Scene, config: Types.Tweens.TweenBuilderConfig) =>
  new Promise<void>((resolve) => {
    scene.tweens.add({ ...config, onComplete: () => resolve() });
  });

// Shots

const CANNON = { width: 200, height: 220, sunk: 50 };

/** A cannon rises at the lower edge and fires at the target. Ends when the bullet lands; the cannon then sinks. */
export async function playCannonShot(
  scene: Scene,
  cannonX: number,
  target: Point,
  color: "blue" | "red",
  outcome: ShotOutcome,
): Promise<void> {
  const { height } = viewOf(scene);
  // The image hangs from its foot. In a view 800 high an upright cannon waits at 1020, with its
  // top just at the edge, and rises to 850, which keeps 50 of it below.
  const below = height + CANNON.height;
  const raised = height + CANNON.sunk;
  // The picture points up, while an angle of zero points right, hence the added quarter turn. A
  // target straight above gives -90 + 90 = 0 degrees. The angle is taken from the raised foot,
  // where the cannon will stand when it fires.
  const cannon = scene.add
    .image(cannonX, below, `${color}Cannon`)
    .setOrigin(0.5, 1)
    .setDisplaySize(CANNON.width, CANNON.height)
    .setRotation(PhaserMath.Angle.Between(cannonX, raised, target.x, target.y) + PhaserMath.PI_OVER_2)
    .setDepth(DEPTH.cannon);
  await tween(scene, { targets: cannon, y: raised, duration: 260, ease: "Cubic.easeOut" });

  // The recoil isn't awaited, so the bullet leaves while the barrel is squashed. It multiplies the
  // present scale, because the display size has already set that to something other than 1.
  scene.tweens.add({
    targets: cannon,
    scaleX: cannon.scaleX * 1.18,
    scaleY: cannon.scaleY * 0.82,
    duration: 80,
    yoyo: true,
    ease: "Sine.easeOut",
  });
  services.sounds.playSfx(SfxId.CannonShot);
  // The far end of the barrel: its length laid off from the foot along the rotation. Upright in a
  // view 800 high, that is 850 - 220 = 630.
  const muzzle = {
    x: cannonX + CANNON.height * Math.sin(cannon.rotation),
    y: raised - CANNON.height * Math.cos(cannon.rotation),
  };
  burst(scene, muzzle, "puff", MUZZLE_SMOKE, 9);
  await flyBullet(scene, muzzle, target, `${color}Bullet`);

  playImpactBurst(scene, target, outcome);
  tween(scene, { targets: cannon, y: below, duration: 220, ease: "Cubic.easeIn" }).then(() =>
    cannon.destroy(),
  );
}

async function flyBullet(scene: Scene, from: Point, to: Point, texture: string): Promise<void> {
  const bullet = scene.add
    .image(from.x, from.y, texture)
    .setDisplaySize(48, 48)
    .setRotation(PhaserMath.Angle.BetweenPoints(from, to) + PhaserMath.PI_OVER_2)
    .setDepth(DEPTH.bullet);
  // Particles are born where the bullet is and, with no speed, stay there as a fading line.
  const trail = scene.add
    .particles(0, 0, texture, {
      follow: bullet,
      frequency: 20,
      lifespan: 280,
      speed: 0,
      scale: { start: 0.18, end: 0 },
      alpha: { start: 0.8, end: 0 },
      blendMode: BlendModes.ADD,
    })
    .setDepth(DEPTH.trail);
  // The spread hands the target's x and y to the tween as end values.
  await tween(scene, { targets: bullet, ...to, scale: 0.3, duration: 420, ease: "Quad.easeIn" });
  bullet.destroy();
  trail.stop();
  // The last particle lives 280 ms, so the emitter may go after 300. Destroyed at once, it would
  // take the visible trail with it.
  scene.time.delayedCall(300, () => trail.destroy());
}

/**
 * Angles are in degrees with 270 pointing up, so this fans out 40 to either side. The negative
 * gravity keeps the smoke rising.
 */
const SMOKE: Particles = {
  lifespan: { min: 600, max: 900 },
  speed: { min: 40, max: 130 },
  angle: { min: 230, max: 310 },
  gravityY: -60,
  scale: { start: 0.6, end: 1.4 },
  alpha: { start: 0.7, end: 0 },
  tint: [0x4a4a4a, 0x6b6b6b, 0x2c2c2c],
};
/**
 * Gravity pulls the drops back: one thrown straight up at 220 turns after 220 / 380, about 0.58
 * seconds.
 */
const SPRAY: Particles = {
  lifespan: { min: 500, max: 800 },
  speed: { min: 80, max: 220 },
  angle: { min: 200, max: 340 },
  gravityY: 380,
  scale: { start: 0.45, end: 0.05 },
  alpha: { start: 0.9, end: 0 },
  tint: [0x9ed6ff, 0xcfe7ff, 0x5fa9d8],
};

/** Blazes up for a moment under the smoke of a hit. */
const BLAST: Particles = {
  lifespan: { min: 180, max: 340 },
  speed: { min: 30, max: 190 },
  scale: { start: 1.5, end: 0.2 },
  alpha: { start: 0.9, end: 0 },
  tint: [0xffe08a, 0xffa53d, 0xff5a2e],
  blendMode: BlendModes.ADD,
};
const MUZZLE_SMOKE: Particles = {
  lifespan: { min: 300, max: 600 },
  speed: { min: 20, max: 110 },
  angle: { min: 220, max: 320 },
  scale: { start: 0.7, end: 2 },
  alpha: { start: 0.55, end: 0 },
  tint: [0xffffff, 0xd8e2ea],
};

/**
 * Any outcome other than an impact lands in water, so a near miss splashes just like a miss.
 */
export function playImpactBurst(scene: Scene, place: Point, outcome: ShotOutcome): void {
  if (outcome === "impact") {
    burst(scene, place, "puff", SMOKE, 18);
    burst(scene, place, "puff", BLAST, 10);
    scene.cameras.main.shake(140, 0.003);
    return;
  }
  burst(scene, place, "drop", SPRAY, 24);
  const ripple = scene.add.image(place.x, place.y, "ring").setScale(0.1).setDepth(DEPTH.burst);
  tween(scene, { targets: ripple, scale: 1.3, alpha: 0, duration: 600, ease: "Cubic.easeOut" }).then(() =>
    ripple.destroy(),
  );
}

function burst(scene: Scene, { x, y }: Point, texture: string, config: Particles, count: number): void {
  // Created silent, so that the particles come in one go from explode. The 1200 ms must outlast
  // the longest lifespan passed in, which is now the 900 of the smoke.
  const emitter = scene.add.particles(x, y, texture, { ...config, emitting: false }).setDepth(DEPTH.burst);
  emitter.explode(count);
  scene.time.delayedCall(1200, () => emitter.destroy());
}

// On a board

/** Flames and smoke over the cells of a sunk ship. */
export function setOnFire(scene: Scene, places: readonly Point[], cellSize: number) {
  // Needs at least one place. The cells share one emitter, so its interval shrinks with their
  // number: 160 ms over four cells makes a puff every 40 ms, about one per cell in 160. A positive
  // height lifts the source above the middle of the cell.
  const burn = (height: number, everyMs: number, config: Particles) =>
    scene.add.particles(0, -height * cellSize, "puff", {
      ...config,
      frequency: everyMs / places.length,
      // Each look at the board kindles it anew, and nobody is to see it go out.
      advance: 800,
      emitZone: {
        type: "random",
        source: {
          // Picks a cell, then a spot across its width: with cells of 40, up to 9 to the left or
          // right. The result is written into the point that the engine hands over.
          getRandomPoint(point) {
            const { x, y } = places[Math.floor(runtime.random() * places.length)]!;
            point.x = x + (runtime.random() - 0.5) * 0.45 * cellSize;
            point.y = y;
          },
        },
      },
    });
  // Smoke comes first, so the flames are drawn over it. Both emitters go to the caller, as nothing
  // here stops or destroys them.
  return [
    burn(0.15, 160, {
      lifespan: { min: 500, max: 800 },
      speed: { min: 20, max: 55 },
      angle: { min: 250, max: 290 },
      gravityY: -55,
      scale: { start: 0.4, end: 1 },
      alpha: { start: 0.55, end: 0 },
      tint: [0x2c2c2c, 0x4a4a4a, 0x1a1a1a],
    }),
    burn(-0.1, 40, {
      lifespan: { min: 350, max: 600 },
      speed: { min: 30, max: 80 },
      angle: { min: 255, max: 285 },
      gravityY: -60,
      scale: { start: 0.55, end: 0.08 },
      alpha: { start: 0.95, end: 0.5 },
      color: [0xffe27a, 0xffb02e, 0xff6a1a, 0xc92a12],
    }),
  ];
}

/** Five little stars on a mended cell. */
export async function sparkle(
  scene: Scene,
  layer: GameObjects.Container,
  middle: Point,
  cellSize: number,
): Promise<void> {
  const somewhere = () => (runtime.random() * 2 - 1) * 0.3 * cellSize;
  await Promise.all(
    [0, 1, 2, 3, 4].map(async (i) => {
      // Once in the layer, the star is placed relative to it, so the middle must be given in the
      // layer's own coordinates.
      const star = scene.add.image(middle.x + somewhere(), middle.y + somewhere(), "sparkle");
      star.setScale(0).setAlpha(0);
      layer.add(star);
      // Stars start one after another: the fifth waits 240 to 310 ms, so all are gone after at
      // most 790. Their full scale lies between 0.31 and 0.56.
      await tween(scene, {
        targets: star,
        scale: (2.5 + 2 * runtime.random()) / 8,
        alpha: 1,
        delay: i * 60 + 70 * runtime.random(),
        duration: 200,
        ease: "Cubic.easeOut",
      });
      await tween(scene, { targets: star, scale: 0, alpha: 0, duration: 280, ease: "Cubic.easeIn" });
      star.destroy();
    }),
  );
}

// Banners

const BANNERS = {
  sunk: { key: OUTCOME_TEXTS.sunk, color: "#ff4242" },
  impact: { key: OUTCOME_TEXTS.impact, color: "#ff4242" },
  nearMiss: { key: OUTCOME_TEXTS.nearMiss, color: "#ffc83d" },
  miss: { key: OUTCOME_TEXTS.miss, color: "#e8efff" },
  passed: { key: "opponent_passed", color: "#e8efff" },
};

/** Comes a moment after the shot, which has its own work to do: a phone takes long to write so large. */
export async function playOutcomeBanner(
  scene: Scene,
  place: Rect,
  { outcome, shipSizeDestroyed }: Pick<ShotResult, "outcome" | "shipSizeDestroyed">,
): Promise<void> {
  // Waits on the clock of the scene, so the delay stands still while the game sleeps.
  await new Promise((resolve) => scene.time.delayedCall(500, resolve));
  // A destroyed ship outranks the outcome of the shot, which would merely say that it hit.
  await playBanner(scene, place, shipSizeDestroyed ? "sunk" : outcome, { fontSize: 56, stay: 280 });
}

export function playPassBanner(scene: Scene, place: Rect): Promise<void> {
  services.haptics.impact(ImpactStyle.Light);
  return playBanner(scene, place, "passed", { fontSize: 52, stay: 800 });
}

async function playBanner(
  scene: Scene,
  place: Rect,
  kind: keyof typeof BANNERS,
  { fontSize, stay }: { fontSize: number; stay: number },
): Promise<void> {
  const { ratio } = viewOf(scene);
  const { key, color } = BANNERS[kind];
  const banner = scene.add
    .text(place.x + place.width / 2, place.y + place.height / 2, Loc.get("Game", key), {
      fontFamily: FONT,
      fontStyle: "1000",
      fontSize,
      color,
      stroke: "#000",
      strokeThickness: 7,
      shadow: { offsetY: 4, blur: 10, color: "#000", stroke: true, fill: true },
      padding: { x: 10, y: 10 },
      resolution: ratio,
    })
    .setOrigin(0.5)
    .setAlpha(0)
    .setDepth(DEPTH.banner);
  // Long words in some languages would run off a phone.
  const fit = Math.min(1, (place.width - 16) / (1.1 * banner.width));
  // The fit is for the largest size, 1.1. A text 400 wide in a place of 360 gets 344 / 440 = 0.78
  // and so settles at 344, leaving 8 on each side. Back.Out swings a little past that for a
  // moment.
  await tween(scene, {
    targets: banner.setScale(0.2 * fit),
    scale: 1.1 * fit,
    alpha: 1,
    duration: 220,
    ease: "Back.Out",
  });
  // The delay is the time the words stay readable before they shrink and fade.
  await tween(scene, {
    targets: banner,
    scale: 0.7 * fit,
    alpha: 0,
    delay: stay,
    duration: 320,
    ease: "Cubic.In",
  });
  banner.destroy();
}
