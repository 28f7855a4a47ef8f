import type { EngagementModComponent } from "../schema/generated/game_pb";

/** The factor for a player who completed that many turns on each of the recent days; the last day stands last. */
export function engagementFactor(
  component: EngagementModComponent,
  recentDaysTurns: readonly number[],
): number | undefined {
  const { calcMethod } = component;
  let average = 0;
  if (calcMethod.case === "dailyTurnsAvg" && recentDaysTurns.length >= (calcMethod.value.minDays || 1)) {
    const days = recentDaysTurns.slice(-calcMethod.value.avgDays);
    average = Math.floor(days.reduce((sum, turns) => sum + turns, 0) / days.length);
  }
  return factorAt(component, average);
}

export const factorAt = ({ modValues }: EngagementModComponent, average: number): number | undefined =>
  modValues.find(
    ({ minThreshold, maxThreshold }) =>
      average >= minThreshold && (maxThreshold <= 0 || average <= maxThreshold),
  )?.value;
