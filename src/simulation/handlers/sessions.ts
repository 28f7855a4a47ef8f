/*
 * Starts play sessions and banks their time. Both handlers share the player's session time, which
 * marks the point up to which play has been counted.
 */
import { Log } from "../../core/log";
import { services } from "../../core/services";
import type { CommandHandler } from "../commandHandler";

export const startSession: CommandHandler<"startSession"> = (_, { player, currentTime }) => {
  const count = ++player.playerHistory.sessionCount;
  Log.Info(`[StartSession] Starting session #${count}`);
  player.setSessionTime(currentTime);
  player.flushAndSortExpiringWallet(currentTime);
  if (services.analyticsReady) services.analytics.refreshLtvUserProperties();
};

/** Adds the time played since the last bank, in whole seconds. */
export const bankSessionTime: CommandHandler<"bankSessionTime"> = (_, { player, currentTime }) => {
  const since = player.getSessionTime();
  if (!since) return;
  const seconds = Math.floor((currentTime.getTime() - since.getTime()) / 1000);
  // The session time stays as it is, so counting resumes once the clock has passed it again.
  if (currentTime < since) {
    Log.Error("[BankSessionTime] Player session time was in the future");
    return;
  }
  player.proto.sessionSeconds += BigInt(seconds);
  // Moving the mark keeps seconds from being banked twice. The fraction is dropped: 90.7 seconds
  // bank as 90.
  player.setSessionTime(currentTime);
  Log.Info(`[BankSessionTime] Banked ${seconds}s — total played is ${player.sessionSeconds}s`);
};
