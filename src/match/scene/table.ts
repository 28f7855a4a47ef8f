/** What all matches share, since a phone takes long to make it: the engine with its pictures, and the dice. */

import type { Game } from "phaser";
import { once } from "../../core/once";
import { pause } from "../../core/pause";
import { services } from "../../core/services";
import { getDiceRendering } from "../../ui/dice/diceRendering";
import { loadDice } from "../../ui/dice/model";
import { readMatchConfig } from "../tuning";
import { boardDrawings, FONT } from "./boardTextures";
import { BOARD_BASE_PX } from "./boardView";
import { DICE_MODEL, DiceLayer, type DiceSkin } from "./diceLayer";
import { startEngine, viewOf } from "./gameCanvas";
import { defaultRoom, placeBoard, type Room, TRAY_HEIGHT } from "./room";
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
    document.fonts.load(`800 20px ${FONT}`),
  ]);
  const room = givenRoom ?? defaultRoom(viewOf(game));
  const dice = await makeDice(game);
  dice.resize(room.tray.height / TRAY_HEIGHT);
  await addPictures(game);
  drawEffectTextures(game);
  await drawBoards(game, room);
  await dice.wear(readDiceSkin());
  return { game, dice };
}

const makeDice = once(async (game: Game) => new DiceLayer(game));

/** Of a board's pictures, in pixels for one of its units: on the largest screens they would take too much memory. */
const MAX_DENSITY = 4;

/** As sharp as the boards are large. */
export async function drawBoards(game: Game, room: Room): Promise<void> {
  const { boardSize } = readMatchConfig();
  const { side } = placeBoard(room, boardSize);
  const density = Math.min(MAX_DENSITY, (viewOf(game).ratio * side) / BOARD_BASE_PX);
  for (const draw of boardDrawings(game, boardSize, BOARD_BASE_PX / boardSize, density)) {
    await pause(0);
    draw();
  }
}

/** Of the dice that the player has chosen. */
function readDiceSkin(): DiceSkin {
  const { equippedTileEtid = 0, tileStates = {} } = services.gameState.player.cosmeticsState ?? {};
  const template = services.content.getTemplateById(equippedTileEtid);
  const rendering = template && getDiceRendering(template);
  return {
    textureUrl: rendering?.textureUrl,
    bodyColor: rendering?.diceBodyColor,
    dotsColor: rendering?.diceDotsColor,
    upgradeLevel: tileStates[equippedTileEtid]?.level ?? 0,
  };
}
