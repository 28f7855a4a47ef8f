import { Loc } from "../core/texts/loc";
import { DAY_MS } from "../core/timeUnits";

const units = [
  ["timer_days_short", "numDays", 86_400],
  ["timer_hours_short", "numHours", 3_600],
  ["timer_minutes_short", "numMinutes", 60],
  ["timer_seconds_short", "numSeconds", 1],
] as const;

/** The largest units of a duration that are not zero, as in "1d 5m". */
export function formatTime(ms: number, maxParts = 2): string {
  if (ms <= 0) return "";
  let seconds = Math.floor(ms / 1000);
  const parts: string[] = [];
  for (const [key, parameter, length] of units) {
    const value = Math.floor(seconds / length);
    seconds %= length;
    if (value > 0 && parts.length < maxParts) parts.push(Loc.get("Time", key, { [parameter]: value }));
  }
  return parts.join(" ") || Loc.get("Time", "timer_seconds_short", { numSeconds: 0 });
}

/** Nobody counts down so many years. */
export const isForever = (ms: number) => ms > 1000 * DAY_MS;

/** As in "2d 20h 5m", and "0s" once it is over. */
export const formatTimeLeft = (ms: number) => formatTime(Math.max(ms, 1), 3);

/** Minutes and seconds, as in "180:05". */
export function formatCountdownShort(ms: number): string {
  if (ms <= 0) return "";
  const seconds = Math.floor(ms / 1000);
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, "0")}`;
}

/** For waits of hours, as in "11:59:50" or "0:59". */
export function formatClock(ms: number): string {
  if (ms <= 0) return "";
  const seconds = Math.ceil(ms / 1000);
  const [h, m, s] = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60];
  const twoDigits = (value: number) => String(value).padStart(2, "0");
  return h > 0 ? `${h}:${twoDigits(m)}:${twoDigits(s)}` : `${m}:${twoDigits(s)}`;
}
