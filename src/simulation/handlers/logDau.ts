/*
 * Closes the previous day and opens a new one: the old day's turns go into recentDaysTurnsPlayed,
 * the daily counter returns to zero, and the login is reported with the turns of the last seven
 * recorded days.
 */
import { Log } from "../../core/log";
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import { KnownETs } from "../../schema/knownTemplates";
import type { CommandHandler } from "../commandHandler";
import { reportDailyLogin } from "../milestones";

const MOST_RECENT_DAYS = 30;

/** A new day on which the player plays. */
export const logDau: CommandHandler<"logDau"> = ({ dauIndex }, { player }) => {
  Log.Info(`[LogDAU] Set dau index to ${dauIndex}`);
  const { proto } = player;
  const recentDays = proto.recentDaysTurnsPlayed;
  // The first day has no earlier one to record.
  if (proto.dauCount > 0) recentDays.push(proto.dailyTurnsCompleted);
  // With 31 entries the oldest is removed; a negative number removes none.
  recentDays.splice(0, recentDays.length - MOST_RECENT_DAYS);
  proto.dailyTurnsCompleted = 0;
  proto.dauDate = dauIndex;
  proto.dauCount++;
  const turnsLastWeek = recentDays.slice(-7).reduce((sum, turns) => sum + turns, 0);
  reportDailyLogin(proto.dauCount, turnsLastWeek);
  Stats.Count(StatsAction.dau, {
    [StatsProp.coins]: player.getWalletBalance(KnownETs.TileUpgrade),
    [StatsProp.premium_currency]: player.getWalletBalance(KnownETs.PremiumCurrency),
  });
};
