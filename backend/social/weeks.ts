import { DAY } from "../world";

/** Seasons and events run by the week, from Monday 00:00 UTC. All times are Unix seconds. */
export const FIRST_MONDAY = 1_704_067_200;
export const WEEK = 7 * DAY;

export const weekAt = (time: number): number => Math.floor((time - FIRST_MONDAY) / WEEK);
export const startOfWeek = (week: number): number => FIRST_MONDAY + week * WEEK;
