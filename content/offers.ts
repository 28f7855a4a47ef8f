/*
 * Defines the limited-time offers: a starter offer with a follow-up, and a calendar of seasonal
 * ones. Both kinds pass through `offer`, which adds the shared fields, and `season` first works
 * out the dates and duration from a short row. The starter names its follow-up in
 * `startLtoOnExpire`; the follow-up has no `autoStart` of its own. Seasonal offers ask for 20
 * games, the starter for 12.
 */
import type { LimitedTimeOfferComponent } from "../src/schema/generated/game_pb";
import { id } from "./ids";
import { flagNotSet, gamesPlayed } from "./requirements";
import type { Components, Data, Templates } from "./templates";

const aDay = 24 * 3600;

/**
 * The spread comes last, so an offer can replace the shared details key or group by setting its
 * own.
 */
const offer = (lto: Data<LimitedTimeOfferComponent>): Components => ({
  lto: { detailsKey: "lto_details_generic", groupId: "offers", ...lto },
});

/** A few days of each year. */
const season = (
  [month, day, days]: [month: number, day: number, days: number],
  occasion: string,
  skinKey: string,
  [bgColor1, bgColor2, borderColor]: [string, string, string],
) =>
  offer({
    durationSeconds: days * aDay,
    startCalendarDate: { month, day },
    endCalendarDate: { month, day: day + days - 1, hour: 23 },
    autoStart: true,
    canRecur: true,
    canRecurSuccess: true,
    recurFrequencySeconds: 300 * aDay,
    requirements: { unlock: [gamesPlayed(20)] },
    iapEntityTemplateId: id("e_iap_season_pack"),
    normalIapEntityTemplateId: id("e_iap_basic_bundle_03"),
    discountKey: "lto_50_off",
    titleKey: `lto_title_${occasion}`,
    skinKey,
    theme: { bgColor1, bgColor2, borderColor },
    displayPriority: 1,
  });

/**
 * In a season's row the first day counts as one of its days: [12, 21, 6] runs from 21 to 26
 * December at hour 23, and lasts 6 * 86400 = 518400 seconds. The last day is plain addition with
 * no carry into the next month, so [12, 30, 4] would end on day 33. The recurrence of 300 days is
 * shorter than the year between two starts of the same season. Each skin key also becomes part of
 * two picture paths in pictures.ts, so a new key needs both pictures.
 */
export const offers: Templates = {
  // The first offer starts with the twelfth match. If nobody takes it, it comes back once for a day, and then never.
  e_lto_starter: offer({
    durationSeconds: 3 * aDay,
    autoStart: true,
    autoStartOnce: true,
    requirements: { unlock: [gamesPlayed(12), flagNotSet("e_lto_last_call_offered")] },
    startLtoOnExpire: id("e_lto_last_call"),
    iapEntityTemplateId: id("e_iap_starter_pack"),
    realDiscountPercentage: 0.75,
    discountKey: "lto_75_off",
    titleKey: "lto_title_generic",
    skinKey: "Summer",
    theme: { bgColor1: "#ffb347", bgColor2: "#ef6c1a", borderColor: "#f8be00" },
  }),
  e_lto_last_call: offer({
    durationSeconds: aDay,
    iapEntityTemplateId: id("e_iap_starter_pack"),
    realDiscountPercentage: 0.75,
    discountKey: "lto_75_off",
    titleKey: "lto_title_generic",
    skinKey: "Summer",
    theme: { bgColor1: "#f87171", bgColor2: "#c02626", borderColor: "#f8be00" },
  }),

  // Month, first day and number of days, within one month and without overlap.
  e_lto_new_year: season([1, 1, 4], "new_year", "NewYear", ["#3b4a9b", "#1d2357", "#f8be00"]),
  e_lto_valentines: season([2, 12, 4], "valentines", "Valentines", ["#f9a8d4", "#db2777", "#fff6e3"]),
  e_lto_st_patricks: season([3, 15, 4], "st_patricks", "StPatricks", ["#6ee7a0", "#15803d", "#f8be00"]),
  e_lto_easter: season([4, 3, 5], "easter", "Easter", ["#fde68a", "#f59e0b", "#8b5cf6"]),
  e_lto_mothers_day: season([5, 8, 5], "mothers_day", "MothersDay", ["#fbcfe8", "#ec4899", "#fff6e3"]),
  e_lto_summer: season([6, 20, 4], "summer", "Summer", ["#7dd3fc", "#0284c7", "#f8be00"]),
  e_lto_independence: season([7, 3, 3], "independence", "Independence", ["#93c5fd", "#1d4ed8", "#ef4444"]),
  e_lto_vacations: season([8, 1, 5], "vacations", "Vacations", ["#67e8f9", "#0e7490", "#fff6e3"]),
  e_lto_labor_day: season([9, 2, 4], "labor_day", "LaborDay", ["#fca5a5", "#b91c1c", "#e8f4fb"]),
  e_lto_autumn: season([9, 25, 4], "autumn", "Autumn", ["#fdba74", "#c2410c", "#f8be00"]),
  e_lto_halloween: season([10, 28, 4], "halloween", "Halloween", ["#a78bfa", "#4c1d95", "#f97316"]),
  e_lto_thanksgiving: season([11, 21, 4], "thanksgiving", "Thanksgiving", ["#fcd34d", "#b45309", "#fff6e3"]),
  e_lto_black_friday: season([11, 26, 4], "black_friday", "BlackFriday", ["#4b5563", "#111827", "#f8be00"]),
  e_lto_christmas: season([12, 21, 6], "christmas", "Christmas", ["#f87171", "#991b1b", "#22c55e"]),
  e_lto_christmas_snow: season([12, 28, 4], "christmas_snow", "ChristmasSnow", [
    "#e0f2fe",
    "#38bdf8",
    "#fff6e3",
  ]),
};
