import { promptEvery } from "./features";
import { coins, daysWithoutAds, type Grant, gems, swaps } from "./grants";
import type { TemplateName } from "./ids";
import { gamesPlayed, opens } from "./requirements";
import type { Components, Templates } from "./templates";

/** Sold for money. The stores know an item by the end of its name; `title` is a key of the shop's texts. */
const sale = (name: TemplateName, msrpPennies: number, title: string, ...grants: Grant[]): Components => {
  const product = name.replace("e_iap_", "");
  return {
    iap: {
      msrpPennies,
      grants,
      locKeys: { title },
      nativeBindings: { IPhonePlayer: product, Android: product },
    },
  };
};

/** Cheapest first: each gives more gems for a dollar than the one before. */
export const gemPacks: [name: TemplateName, cents: number, gems: number][] = [
  ["e_iap_gems_01", 199, 100],
  ["e_iap_gems_02", 499, 280],
  ["e_iap_gems_03", 999, 600],
  ["e_iap_gems_04", 1499, 950],
  ["e_iap_gems_05", 1999, 1350],
  ["e_iap_gems_06", 2999, 2200],
];

const captainsBundle = [daysWithoutAds(90), gems(1200), coins(4000), swaps(15)];

export const purchases: Templates = {
  ...Object.fromEntries(
    gemPacks.map(([name, cents, amount]) => [name, sale(name, cents, `genericbundle${cents}`, gems(amount))]),
  ),

  e_iap_starter_pack: sale("e_iap_starter_pack", 199, "starter_bundle_01", gems(250), coins(1000), swaps(10)),
  e_iap_basic_bundle_01: sale("e_iap_basic_bundle_01", 499, "bundle_01", gems(250), coins(1000), swaps(5)),
  e_iap_basic_bundle_02: {
    ...sale("e_iap_basic_bundle_02", 999, "bundle_02", daysWithoutAds(30), gems(500)),
    // It also opens by itself, once the player has seen an ad.
    feature: opens(gamesPlayed(20)),
    adTuning: promptEvery(3 * 24, 25),
  },
  e_iap_basic_bundle_03: sale("e_iap_basic_bundle_03", 1999, "bundle_03", ...captainsBundle),
  e_iap_season_pack: sale("e_iap_season_pack", 999, "bundle_03", ...captainsBundle),

  e_iap_remove_ads_02: sale("e_iap_remove_ads_02", 499, "ad_free_30d_title", daysWithoutAds(30)),
  e_iap_remove_ads_03: sale("e_iap_remove_ads_03", 1499, "ad_free_forever_title", daysWithoutAds(36500)),
};
