/** What all matches share, since a phone takes long to make it: the engine with its pictures, and the dice. */

import type { Game } from "phaser";
import { once } from "../../core/once";
import { pause } from "../../core/pause";
import { services } from "../../core/services";
import { gameState } from "../../simulation/gameState";
import { getDiceRendering } from "../../ui/dice/diceRendering";
import { loadDice } from "../../ui/dice/model";
import { drawBoards, FONT } from "./boardTextures";
import { DICE_MODEL, DiceLayer, type DiceSkin } from "./diceLayer";
import { showScene, startEngine, viewOf } from "./gameCanvas";
import { GameScene } from "./gameScene";
import { defaultRoom, type Room, TRAY_HEIGHT } from "./room";
import { addPictures, drawEffectTextures, fetchPictures } from "./textures";

export interface Table {
  game: Game;
  dice: DiceLayer;
}

let latest: Promise<unknown> = Promise.resolve();

/**
 * Lays the table for a match in this room. Whoever comes later waits for those before, and then only for what has
 * changed since: the player's dice, or the size of the boards. Between the steps the page can answer a tap.
 */
export function layTable(room?: Room): Promise<Table> {
  const table = latest.catch(() => {}).then(() => lay(room));
  latest = table;
  return table;
}

async function lay(givenRoom?: Room): Promise<Table> {
  const [game] = await Promise.all([
    startEngine(),
    fetchPictures(),
    loadDice(DICE_MODEL, {}, 1),
    // Where it can't be had another one stands in.
    document.fonts.load(`800 20px ${FONT}`).catch(() => {}),
  ]);
  const room = givenRoom ?? defaultRoom(viewOf(game));
  const dice = await makeDice(game, room);
  await addPictures(game);
  drawEffectTextures(game);
  await drawBoards(game, room);
  await dice.wear(readDiceSkin());
  return { game, dice };
}

const makeDice = once(async (game: Game, { tray }: Room) => {
  await pause(0);
  return new DiceLayer(game, tray.height / TRAY_HEIGHT);
});

/** Of the dice that the player has chosen. */
function readDiceSkin(): DiceSkin {
  const { equippedTileEtid = 0, tileStates = {} } = gameState.player.cosmeticsState ?? {};
  const template = services.content.getTemplateById(equippedTileEtid);
  const rendering = template && getDiceRendering(template);
  return {
    textureUrl: rendering?.textureUrl,
    bodyColor: rendering?.diceBodyColor,
    dotsColor: rendering?.diceDotsColor,
    upgradeLevel: tileStates[equippedTileEtid]?.level ?? 0,
  };
}

/** The match as the page around it handles it. Everything else passes through the match events. */
export interface MatchCanvas {
  /** Whenever what lies over the canvas leaves another room to boards and dice. */
  setRoom(room: Room): void;
  /** Stops clock, movement and input; the picture stays. */
  setPaused(paused: boolean): void;
  /** For developers: ends the match as if the player had never missed. */
  winPerfectly(): void;
  /** Ends everything that is still under way, without another event. */
  destroy(): void;
}

/** Puts the match that was handed over on the table, in this element. The opponent waits until the two have met. */
export function mountGameScene(
  { game, dice }: Table,
  container: HTMLElement,
  room?: Room,
  met?: Promise<void>,
): MatchCanvas {
  const scene = new GameScene(dice, room, met);
  const leave = showScene(game, scene, container);
  return {
    setRoom: (room) => scene.setRoom(room),
    setPaused: (paused) => scene.setPaused(paused),
    winPerfectly: () => scene.winPerfectly(),
    destroy() {
      scene.close();
      leave();
    },
  };
}
