const NOTIF_MIN_HOUR = 8;
const NOTIF_MAX_HOUR = 22;

/** Moves a reminder that would come at night to the next morning. */
export function nextWindowMomentAtOrAfter(moment: Date): Date {
  const hour = moment.getHours();
  if (hour >= NOTIF_MIN_HOUR && hour < NOTIF_MAX_HOUR) return moment;
  const morning = new Date(moment);
  if (hour >= NOTIF_MAX_HOUR) morning.setDate(morning.getDate() + 1);
  morning.setHours(NOTIF_MIN_HOUR, 0, 0, 0);
  return morning;
}
