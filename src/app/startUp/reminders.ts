import { nextWindowMomentAtOrAfter } from "../../core/notifications/daytimeWindow";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { DAY_MS, HOUR_MS } from "../../core/timeUnits";
import { KnownETs } from "../../schema/knownTemplates";
import { isFeatureOpen } from "../../simulation/featureGate";

/** After so many days without the player. */
const OFFSETS_DAYS = [1, 3, 5, 7, 14, 30];
const ENDING_LEAD_MS = 2 * HOUR_MS;
/** Larger groups are lists of tasks, and nobody is called back for those. */
const MAX_DAILY_GOALS = 2;

/** What the phone reminds the player of while they are away, in the order in which it is planned. */
export const reminderSchedulers = {
  async retention(): Promise<void> {
    const { nowMs } = services.time;
    for (const days of OFFSETS_DAYS) await remind(nowMs + days * DAY_MS, `retention_${days}d`);
  },

  async achievements(): Promise<void> {
    if (!isFeatureOpen(KnownETs.FeatureAchievements)) return;
    const { achievements } = services;
    const ends = achievements
      .getAllGroups()
      .filter(({ component }) => component.numAchievements <= MAX_DAILY_GOALS)
      .flatMap(({ etid }) => achievements.getGroupCycleEndTime(etid)?.getTime() ?? []);
    if (ends.length > 0) await remind(Math.min(...ends), "daily_achievements_reset");
  },

  async league(): Promise<void> {
    const secondsLeft = services.league.timeTillNextSeason;
    if (!isFeatureOpen(KnownETs.FeatureLeagues) || secondsLeft <= 0) return;
    const seasonEnd = services.time.nowMs + secondsLeft * 1000;
    const notice = nextWindowMomentAtOrAfter(new Date(seasonEnd - ENDING_LEAD_MS));
    if (notice.getTime() < seasonEnd) await remind(notice.getTime(), "league_ending_soon");
    await remind(seasonEnd, "league_starting");
  },

  "duel-journey": () => services.duelJourney.scheduleLocalNotifs(),
};

const remind = (time: number, text: string) =>
  services.localNotifications.scheduleNotificationAt(
    nextWindowMomentAtOrAfter(new Date(time)),
    Loc.get("Notifications", text),
  );
