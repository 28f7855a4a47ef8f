/*
 * Holds the one die that is open in close-up and runs its actions. `shownTile` is the shared
 * state: opening fills it, closing empties it, and after a command it is built anew from the
 * player's state. An upgrade sends its command, goes through the celebration in timed steps, and
 * then asks for the collection level ladder. After each pause the celebration is checked again,
 * since the player may have left meanwhile.
 */
import { signal } from "@preact/signals";
import { whenTrue } from "../../core/once";
import { pause } from "../../core/pause";
import { services } from "../../core/services";
import { SfxId } from "../../core/sound/sfxId";
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import { showCollectionLevelDialog } from "../../live/dialogRequests";
import { AchievementScoreActionType } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { createBuyOrUpgradeTileCommand, createEquipTileCommand } from "../../simulation/commands";
import { gameState } from "../../simulation/gameState";
import { scoreAchievements } from "../../simulation/progression/scoreAchievements";
import { playSfx } from "../../ui/pressFeedback";
import { buildTileDetail, type TileCard, type TileDetail } from "./tileSets";

const GROWING_MS = 500;
const NAMED_MS = 2000;

interface ShownTile extends TileDetail {
  /** How far the celebration of an upgrade is: the die grows, its new level is named, the player may go on. */
  celebration?: "growing" | "named" | "over";
}

/** The dice that the player looks at closely. */
export const shownTile = signal<ShownTile | null>(null);

/**
 * Builds the detail from the etid alone; the card's name and ownership go only into the
 * statistics. An etid without a tile leaves nothing shown and counts nothing.
 */
export function openTile({ etid, name, owned }: TileCard): void {
  shownTile.value = buildTileDetail(etid) ?? null;
  if (!shownTile.value) return;
  Stats.Count(StatsAction.tile_dialog_viewed, { [StatsProp.tile_name]: name, [StatsProp.owned]: owned });
}

export function closeTile(): void {
  shownTile.value = null;
}

const isShown = (etid: number) => shownTile.peek()?.etid === etid;

/**
 * Builds the open die again from the player's current state. Without an argument the celebration
 * is dropped, which is how `endCelebration` ends it.
 */
function lookAgain(celebration?: ShownTile["celebration"]): void {
  const shown = shownTile.peek();
  const detail = shown && buildTileDetail(shown.etid);
  shownTile.value = detail ? { ...detail, celebration } : null;
}

export async function equipTile({ etid }: TileDetail): Promise<void> {
  await services.simulation.enqueue(createEquipTileCommand(etid));
  lookAgain();
}

export const canAffordUpgrade = ({ upgradeCost }: TileDetail) =>
  gameState.player.getResourceValueWithExpiring(KnownETs.TileUpgrade) >= upgradeCost;

export async function upgradeTile(tile: TileDetail): Promise<void> {
  const { etid, name, upgradeCost } = tile;
  const { successful, PlayerCommandResultInternal: result } = await services.simulation.enqueue(
    createBuyOrUpgradeTileCommand(etid),
  );
  if (!successful) return;
  Stats.Count(StatsAction.tile_upgraded, { [StatsProp.tile_name]: name, [StatsProp.cost]: upgradeCost });
  // Not awaited, and a rejection is swallowed, so scoring can't hold up or break the celebration.
  scoreAchievements(AchievementScoreActionType.UpgradeTile).catch(() => {});
  await celebrate(tile);
  const increase = result.case === "buyOrUpgradeTileResult" ? result.value.collectionLevelIncrease : 0;
  // A player who has closed the die or opened another during the celebration isn't shown the
  // ladder.
  if (increase > 0 && isShown(etid)) await showCollectionLevelDialog("tile_upgrade", increase);
}

/** Ends when the player goes on, or with the look at the dice. */
async function celebrate(tile: TileDetail): Promise<void> {
  const isCelebrated = () => shownTile.value?.celebration !== undefined;
  if (!isShown(tile.etid)) return;
  // `tile` dates from before the command, so the old level stays in view while the die grows;
  // `lookAgain` then brings the new one.
  shownTile.value = { ...tile, celebration: "growing" };
  await pause(GROWING_MS);
  if (!isCelebrated()) return;
  lookAgain("named");
  playSfx(SfxId.ButtonClick);
  await pause(NAMED_MS);
  if (!isCelebrated()) return;
  lookAgain("over");
  await whenTrue(() => !isCelebrated());
}

export const endCelebration = () => lookAgain();
