// What matches use of the engine. Builds take it in place of the whole, for which a phone would need twice as long.

import "phaser/src/cameras/2d/CameraManager.js";
import "phaser/src/events/EventEmitter.js";
import "phaser/src/gameobjects/DisplayList.js";
import "phaser/src/gameobjects/UpdateList.js";
import "phaser/src/gameobjects/container/ContainerFactory.js";
import "phaser/src/gameobjects/image/ImageFactory.js";
import "phaser/src/gameobjects/particles/ParticleEmitterFactory.js";
import "phaser/src/gameobjects/text/TextFactory.js";
import "phaser/src/gameobjects/tilesprite/TileSpriteFactory.js";
import "phaser/src/gameobjects/zone/ZoneFactory.js";
import "phaser/src/input/InputPlugin.js";
import "phaser/src/scene/ScenePlugin.js";
import "phaser/src/time/Clock.js";
import "phaser/src/tweens/TweenManager.js";
import { AUTO } from "phaser/src/const.js";
import Events from "phaser/src/core/events/index.js";
import GetColor from "phaser/src/display/color/GetColor.js";
import IntegerToColor from "phaser/src/display/color/IntegerToColor.js";
import ParticleEmitter from "phaser/src/gameobjects/particles/ParticleEmitter.js";
import Between from "phaser/src/math/angle/Between.js";
import BetweenPoints from "phaser/src/math/angle/BetweenPoints.js";
import { PI_OVER_2 } from "phaser/src/math/const.js";
import { NO_CENTER } from "phaser/src/scale/const/CENTER_CONST.js";
import { NONE } from "phaser/src/scale/const/SCALE_MODE_CONST.js";

export { default as Game } from "phaser/src/core/Game.js";
export { default as BlendModes } from "phaser/src/renderer/BlendModes.js";
export { default as Scene } from "phaser/src/scene/Scene.js";
/**
 * The factories need no export: the imports without a name above register them with the engine,
 * which is how scene.add gets its image, text and particles.
 */
export { AUTO };
/**
 * These objects rebuild the engine's namespaces with just the members listed. Code that uses
 * another one must have it added here, or it finds undefined in a build that takes this module.
 */
export const Core = { Events };
export const Display = { Color: { GetColor, IntegerToColor } };
/**
 * The canvas compares active objects with this class to see whether particles still move, so it
 * must be the very class that the factory makes.
 */
export const GameObjects = { Particles: { ParticleEmitter } };
// biome-ignore lint/suspicious/noShadowRestrictedNames: the engine's own name
export const Math = { Angle: { Between, BetweenPoints }, PI_OVER_2 };
/**
 * Both are read when the game is created: the page sizes and places the canvas, not the engine.
 */
export const Scale = { NONE, NO_CENTER };
