/*
 * A die here is two nested groups: the outer one carries position, hop, size and the sideways
 * shake, while the inner one turns to bring a face on top. Rolling and shaking are counters run by
 * the tween manager that the caller passes in, and their updates write straight into these groups.
 * When a roll completes, the die is laid flat at its home with its face up, and the promise of the
 * roll resolves. Changes of pose, tint or visibility end in the callback given at construction,
 * which tells the owner to draw again.
 */
import type { Tweens } from "phaser";
import { Euler, Group, type MeshStandardMaterial, type WebGLRenderer } from "three";
import { runtime } from "../../platform/runtime";
import { meshesOf, releaseModel } from "../../ui/dice/model";
import { addUpgradeEffects, type UpgradeEffects } from "../../ui/dice/upgradeEffects";
import { randomWhole } from "../rules/chance";

const SIZE = 0.75;
const REST_HEIGHT = 0.5;
const ROLL_MS = 500;
const HELD_TINT = 0x332200;
const TURN = 2 * Math.PI;
const QUARTER = TURN / 4;

/** How the model lies when a face is on top. */
const DIE_FACE_ROTATIONS: Record<number, [x: number, y: number, z: number]> = {
  1: [-QUARTER, 0, 0],
  2: [0, 0, -QUARTER],
  3: [2 * QUARTER, 0, 0],
  4: [0, 0, 0],
  5: [0, 0, QUARTER],
  6: [QUARTER, 0, 0],
};

const randomFace = () => randomWhole(1, 6, runtime.random);

/** One die on the table. The clock of a match moves it, and so stops it. */
export class Die3D {
  face = randomFace();
  held = false;
  /** What moves with the die, without turning. */
  readonly place = new Group();
  private readonly body = new Group();
  private readonly effects: UpgradeEffects;
  private homeX = 0;
  private homeZ = 0;
  private rolling = false;
  private wiggling?: Tweens.Tween;

  constructor(
    skin: Group,
    upgradeLevel: number,
    renderer: WebGLRenderer,
    /** Called after every change of the picture. */
    private readonly changed: () => void,
  ) {
    // A clone in three.js shares its materials with the source. They are copied here so that the
    // tint of a held die doesn't colour others with the same skin.
    const model = skin.clone();
    for (const mesh of meshesOf(model)) {
      mesh.material = (mesh.material as MeshStandardMaterial).clone();
      mesh.castShadow = true;
    }
    const sized = new Group().add(model);
    sized.scale.setScalar(SIZE);
    this.body.add(sized);
    this.place.add(this.body);
    this.effects = addUpgradeEffects(upgradeLevel, model, sized, this.place, renderer, {
      bandWidth: 0.15,
      starHeight: 0,
    });
    this.place.visible = false;
    // Already calls the callback, so the owner's function runs before the constructor has
    // returned.
    this.lie();
  }

  setHome(x: number, z: number): void {
    this.homeX = x;
    this.homeZ = z;
    // During a roll the next update reads the new home by itself.
    if (!this.rolling) this.lie();
  }

  setVisible(visible: boolean): void {
    this.place.visible = visible;
    this.changed();
  }

  setHeld(held: boolean): void {
    this.held = held;
    for (const { material } of meshesOf(this.body)) {
      (material as MeshStandardMaterial).emissive?.setHex(held ? HELD_TINT : 0);
    }
    this.changed();
  }

  /** Shows a face at once. */
  forceValue(face: number): void {
    if (!DIE_FACE_ROTATIONS[face]) return;
    this.face = face;
    this.lie();
  }

  /** Ends when the die has landed. A held die stays as it is. */
  roll(tweens: Tweens.TweenManager, delay: number, face = randomFace()): Promise<void> {
    // Resolves at once, so a caller can wait for all dice together, held ones included.
    if (this.held || this.rolling) return Promise.resolve();
    this.stopWiggling();
    this.rolling = true;
    this.face = face;
    const start = [0, 0, 0].map(() => TURN * runtime.random());
    const end = DIE_FACE_ROTATIONS[face]!.map(
      (angle, axis) => angle + TURN * ([2, 2, 1][axis]! + [3, 2, 2][axis]! * runtime.random()),
    );
    const tumble = (t: number) => {
      // Zero at both ends and 1 halfway: at t = 0.5 the die is at height 2.5, 2 further back and
      // 1.3 times as large.
      const hop = Math.sin(Math.PI * t);
      this.place.visible = true;
      this.place.position.set(this.homeX, REST_HEIGHT + 2 * hop, this.homeZ - 2 * hop);
      this.place.scale.setScalar(1 + 0.3 * hop);
      this.turnTo(start.map((angle, axis) => angle + (end[axis]! - angle) * t));
    };
    return new Promise((resolve) => {
      tweens.addCounter({
        from: 0,
        to: 1,
        duration: ROLL_MS,
        delay,
        onUpdate: (tween) => tumble(tween.getValue()!),
        onComplete: () => {
          this.rolling = false;
          this.lie();
          resolve();
        },
      });
    });
  }

  /** A short shake that asks for attention. */
  wiggle(tweens: Tweens.TweenManager): void {
    if (this.held || this.rolling) return;
    this.stopWiggling();
    this.wiggling = tweens.addCounter({
      from: 0,
      to: 1,
      duration: 600,
      onUpdate: (tween) => {
        const t = tween.getValue()!;
        // Three swings that fade out, within 15 degrees. At t = 1/12 the sine is 1, which gives
        // 11/12 of 15, or 13.75 degrees.
        this.place.rotation.y = (Math.sin(3 * TURN * t) * (1 - t) * Math.PI) / 12;
        this.changed();
      },
    });
  }

  /** Brings the effects of an upgraded die forward in time. */
  animate(now: number): void {
    if (!this.place.visible || !this.effects.isMoving) return;
    this.effects.animate(now, !this.rolling);
    this.changed();
  }

  /** As it lies before a match. Whatever moved it has ended. */
  putAway(): void {
    // A roll that was cut off never reached its onComplete. Left set, the flag would make the next
    // roll return at once.
    this.rolling = false;
    this.stopWiggling();
    this.setHeld(false);
    this.setVisible(false);
    this.lie();
  }

  destroy(): void {
    this.effects.remove();
    releaseModel(this.place);
    this.place.removeFromParent();
  }

  private stopWiggling(): void {
    // Removing the tween leaves the group at its last angle, so that is set back by hand.
    this.wiggling?.remove();
    this.place.rotation.y = 0;
  }

  private lie(): void {
    this.place.position.set(this.homeX, REST_HEIGHT, this.homeZ);
    this.place.scale.setScalar(1);
    this.turnTo(DIE_FACE_ROTATIONS[this.face]!);
  }

  private turnTo([x, y, z]: readonly number[]): void {
    this.body.rotation.copy(new Euler(x, y, z));
    this.changed();
  }
}
