import { DAY_MS } from "../core/timeUnits";

const weekdays = ["sunday", "monday", "tuesday", "wednesday", "thursday", "friday", "saturday"];

/** One to seven days. Nothing for what is no weekday's English name. */
export function timeUntilWeekday(name: string, time: Date): number | undefined {
  const weekday = weekdays.indexOf(name.toLowerCase());
  if (weekday < 0) return undefined;
  return ((weekday - time.getUTCDay() + 7) % 7 || 7) * DAY_MS;
}
