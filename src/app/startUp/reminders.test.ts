/*
 * Checks at which local times the reminder schedulers plan their messages. Each case sets the
 * clock to a time on 10 June 2025, provides the managers the scheduler reads, runs it and compares
 * the recorded plans as plain strings of day, time and text. Together the cases show how moments
 * in the night are moved to the morning.
 */
import { expect, it, vi } from "vitest";
import { provide } from "../../core/services";
import { KnownETs } from "../../schema/knownTemplates";
import { startTestWorld } from "../../simulation/testWorld";
import { reminderSchedulers } from "./reminders";

/** What is planned on a day in June, at local time. */
async function plan(scheduler: keyof typeof reminderSchedulers, now: string, managers: object = {}) {
  const planned: string[] = [];
  startTestWorld({
    now: new Date(`2025-06-10T${now}`).getTime(),
    templates: { [KnownETs.FeatureLeagues]: {}, [KnownETs.FeatureAchievements]: {} },
  });
  // Records the plans in the order of the calls, which the expected lists rely on.
  provide("localNotifications", {
    scheduleNotificationAt: async (moment: Date, text: string) =>
      planned.push(`${moment.getDate()}. ${moment.toTimeString().slice(0, 5)} ${text}`),
  } as never);
  for (const [name, manager] of Object.entries(managers)) provide(name as never, manager as never);
  await reminderSchedulers[scheduler]();
  return planned;
}

// Only the loading screen's words are there, so each text is told by its key, and a warning.
for (const level of ["log", "warn"] as const) vi.spyOn(console, level).mockImplementation(() => {});

it("calls the player back by day", async () => {
  // Cuts off the text from its bracket on, leaving for example "11. 08:00".
  const days = (planned: string[]) => planned.map((each) => each.replace(/ \[.*/, ""));
  // Each offset lands at 06:10 and is moved to 08:00 of the same day. Thirty days after 10 June is
  // 10 July, hence the "10." at the end.
  expect(days(await plan("retention", "06:10"))).toEqual(
    ["11.", "13.", "15.", "17.", "24.", "10."].map((day) => `${day} 08:00`),
  );
  // One day later at 23:30 is too late for that day, so the reminder moves to the morning after;
  // 21:59 is still early enough to stay.
  expect(days(await plan("retention", "23:30"))[0]).toBe("12. 08:00");
  expect(days(await plan("retention", "21:59"))[0]).toBe("11. 21:59");
});

const ENDING = "[Notifications.league_ending_soon]";
const STARTING = "[Notifications.league_starting]";

// With 11 hours left at 12:00 the season ends at 23:00: the notice fits at 21:00, and the start is
// told the next morning. With 2.5 hours left at 05:00 it ends at 07:30, so a notice moved to 08:00
// would come too late and is left out.
it.each([
  ["12:00", 3, [`10. 13:00 ${ENDING}`, `10. 15:00 ${STARTING}`]],
  ["12:00", 11, [`10. 21:00 ${ENDING}`, `11. 08:00 ${STARTING}`]],
  ["05:00", 4, [`10. 08:00 ${ENDING}`, `10. 09:00 ${STARTING}`]],
  ["05:00", 2.5, [`10. 08:00 ${STARTING}`]],
  ["12:00", 0, []],
])("tells of a league season that at %s has %d hours left", async (now, hours, expected) => {
  expect(await plan("league", now, { league: { timeTillNextSeason: hours * 3600 } })).toEqual(expected);
});

it("tells of new goals when the first of today's groups ends, and never of long lists", async () => {
  // Group 4 ends first but has five goals, more than the limit of two, and group 3 has no end. Of
  // the remaining 19:00 and 15:00 the earlier one counts.
  const ends: Record<number, string | undefined> = { 1: "19:00", 2: "15:00", 3: undefined, 4: "13:00" };
  const achievements = {
    getAllGroups: () =>
      [2, 1, 2, 5].map((numAchievements, index) => ({ etid: index + 1, component: { numAchievements } })),
    getGroupCycleEndTime: (etid: number) => ends[etid] && new Date(`2025-06-10T${ends[etid]}`),
  };
  expect(await plan("achievements", "12:00", { achievements })).toEqual([
    "10. 15:00 [Notifications.daily_achievements_reset]",
  ]);
});
