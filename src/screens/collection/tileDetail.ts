import { batch, signal } from "@preact/signals";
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

/** The dice that the player looks at closely. */
export const shownTile = signal<TileDetail | null>(null);

/** How far the celebration of an upgrade is: the die grows, its new level is named, the player may go on. */
export const celebration = signal<"growing" | "named" | "over" | null>(null);

let goOn = () => {};
export const endCelebration = () => goOn();

export function openTile({ etid, name, owned }: TileCard): void {
  shownTile.value = buildTileDetail(etid) ?? null;
  if (!shownTile.value) return;
  Stats.Count(StatsAction.tile_dialog_viewed, { [StatsProp.tile_name]: name, [StatsProp.owned]: owned });
}

export function closeTile(): void {
  shownTile.value = null;
}

function lookAgain(): void {
  const { etid } = shownTile.peek() ?? {};
  if (etid !== undefined) shownTile.value = buildTileDetail(etid) ?? null;
}

export async function equipTile({ etid }: TileDetail): Promise<void> {
  await services.simulation.enqueue(createEquipTileCommand(etid));
  lookAgain();
}

export const canAffordUpgrade = ({ upgradeCost }: TileDetail) =>
  gameState.player.getResourceValueWithExpiring(KnownETs.TileUpgrade) >= upgradeCost;

export async function upgradeTile({ etid, name, upgradeCost }: TileDetail): Promise<void> {
  const { successful, PlayerCommandResultInternal: result } = await services.simulation.enqueue(
    createBuyOrUpgradeTileCommand(etid),
  );
  if (!successful) return;
  Stats.Count(StatsAction.tile_upgraded, { [StatsProp.tile_name]: name, [StatsProp.cost]: upgradeCost });
  scoreAchievements(AchievementScoreActionType.UpgradeTile).catch(() => {});
  await celebrate();
  const increase = result.case === "buyOrUpgradeTileResult" ? result.value.collectionLevelIncrease : 0;
  if (increase > 0) await showCollectionLevelDialog("tile_upgrade", increase);
}

async function celebrate(): Promise<void> {
  celebration.value = "growing";
  await pause(GROWING_MS);
  batch(() => {
    lookAgain();
    celebration.value = "named";
  });
  playSfx(SfxId.ButtonClick);
  await pause(NAMED_MS);
  celebration.value = "over";
  await new Promise<void>((resolve) => {
    goOn = resolve;
  });
  celebration.value = null;
}
