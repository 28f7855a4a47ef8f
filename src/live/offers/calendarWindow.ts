import type { Date as CalendarDate, LimitedTimeOfferComponent } from "../../schema/generated/game_pb";

type CalendarWindow = Pick<LimitedTimeOfferComponent, "startCalendarDate" | "endCalendarDate">;

/** By the player's own calendar. A window without years comes back each year, and may reach over New Year's. */
export function isWithinCalendarWindow(
  { startCalendarDate, endCalendarDate }: CalendarWindow,
  now: Date,
): boolean {
  const start = momentOf(startCalendarDate, now);
  const end = momentOf(endCalendarDate, now);
  if (!start || !end || start <= end) return (!start || now >= start) && (!end || now <= end);
  return now >= start ? now <= yearsAfter(end, 1) : now <= end && now >= yearsAfter(start, -1);
}

function yearsAfter(date: Date, years: number): Date {
  const moved = new Date(date);
  moved.setFullYear(date.getFullYear() + years);
  return moved;
}

/** A date without month and day is none. */
function momentOf(date: CalendarDate | undefined, now: Date): Date | undefined {
  if (!date || (date.month <= 0 && date.day <= 0)) return undefined;
  const { year, month, day, hour, minute, second } = date;
  return new Date(year || now.getFullYear(), (month || 1) - 1, day || 1, hour, minute, second);
}
