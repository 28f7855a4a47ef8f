/*
 * Adds the deltas of a command to the player's statistics and lets sunk ships fill the current
 * chest. The chest result is not part of the handler's return value; it is stored under the
 * command's header, from which turnProgressChestResultOf reads it after the command has run. An
 * unlocked chest is also reported as a milestone and counted in Stats.
 */
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import type { PlayerCommandHeader, PlayerCommandResult } from "../../schema/generated/game_pb";
import type { CommandHandler } from "../commandHandler";
import { reportTurnChestUnlocked } from "../milestones";
import { handleTurnProgressChest, type TurnProgressChestResult } from "../turnProgressChest";

/**
 * Keyed by the header object itself, so a copy of the header finds nothing; the map doesn't keep a
 * header alive.
 */
const chestResults = new WeakMap<PlayerCommandHeader, TurnProgressChestResult>();

/** What a command that sank ships did for the chests of the day, if anything. */
export const turnProgressChestResultOf = ({ forCommand }: PlayerCommandResult) =>
  forCommand && chestResults.get(forCommand);

/** Counts the player's feats. Ships they sink fill the chests of the day. */
export const incrementKorvaneStats: CommandHandler<"incrementKorvaneStats"> = (
  deltas,
  { player, header },
) => {
  const stats = player.playerStats;
  stats.shipsSunkSize1 += deltas.shipsSunkSize1Delta;
  stats.shipsSunkSize2 += deltas.shipsSunkSize2Delta;
  stats.shipsSunkSize3 += deltas.shipsSunkSize3Delta;
  stats.shipsSunkSize4 += deltas.shipsSunkSize4Delta;
  stats.shipsScanned += deltas.shipsScannedDelta;
  stats.perfectMatchCount += deltas.perfectMatchCountDelta;
  stats.pyrrhicVictoryCount += deltas.pyrrhicVictoryCountDelta;
  stats.firstStrikeCount += deltas.firstStrikeCountDelta;
  // An empty method leaves the last one in place.
  if (deltas.lastDeployMethodSet) stats.lastDeployMethod = deltas.lastDeployMethodSet;

  // A fleet has one ship of each size.
  const shipsSunk = [
    deltas.shipsSunkSize1Delta,
    deltas.shipsSunkSize2Delta,
    deltas.shipsSunkSize3Delta,
    deltas.shipsSunkSize4Delta,
  ].filter((delta) => delta !== 0).length;
  // Each size with a nonzero delta counts as one ship, whatever the delta; feats without a sinking
  // leave the chests untouched.
  const result = shipsSunk > 0 ? handleTurnProgressChest(player, shipsSunk) : undefined;
  if (result && header) chestResults.set(header, result);
  if (result?.chestUnlocked) {
    reportTurnChestUnlocked(player, result.chestType);
    Stats.Count(StatsAction.turn_chest_opened, { [StatsProp.chest_type]: result.chestType });
  }
};
