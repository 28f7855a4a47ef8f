import { shuffled } from "../../core/shuffled";
import type { AchievementGroupComponent } from "../../schema/generated/game_pb";
import type { AchievementInfo } from "./achievementRecords";

/** One round of a group, in seconds since 1970: first the player can score, then the group rests. */
interface Cycle {
  start: number;
  restsFrom: number;
  /** Here the next one begins. */
  end: number;
}

/** None before the first cycle, and for groups that never run. */
export function getCycle(group: AchievementGroupComponent, seconds: number): Cycle | undefined {
  const { groupDuration, groupCooldown } = group;
  const elapsed = seconds - getEffectiveStartTimestamp(group);
  if (groupDuration <= 0 || elapsed < 0) return undefined;
  const length = groupDuration + groupCooldown;
  const start = seconds - (elapsed % length);
  return { start, restsFrom: start + groupDuration, end: start + length };
}

/** When the first cycle begins. A calendar date means midnight at the player's. */
function getEffectiveStartTimestamp({
  altStartTime: date,
  startTimestamp,
}: AchievementGroupComponent): number {
  if (!date) return Number(startTimestamp);
  return new Date(date.year, date.month - 1, date.day).getTime() / 1000;
}

/**
 * Those that the group always has, filled up with others: such as the player hasn't had yet, or not of late, as long
 * as there are enough of them. `timesSeen` counts the cycles in which they had them.
 */
export function chooseMembers(
  { numAchievements, allowRepeats, minRepeatCount }: AchievementGroupComponent,
  members: readonly AchievementInfo[],
  timesSeen: Readonly<Record<number, number>>,
): AchievementInfo[] {
  const required = members.filter(({ component }) => component.requiredInGroup);
  const optional = members.filter(({ component }) => !component.requiredInGroup);
  const missing = Math.max(0, numAchievements - required.length);
  const mayReturn = (times: number) =>
    allowRepeats && (minRepeatCount <= 0 || Object.keys(timesSeen).length - times >= minRepeatCount);
  const fresh = optional.filter(({ etid }) => !timesSeen[etid] || mayReturn(timesSeen[etid]));
  const pool = fresh.length >= missing ? fresh : optional;
  return [...required, ...shuffled(pool).slice(0, missing)];
}
