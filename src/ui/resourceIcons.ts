import { KnownETs } from "../schema/knownTemplates";

export const RESOURCE_ICONS = {
  gem: "/assets/currency/GemIcon.png",
  coin: "/assets/currency/CoinIcon.png",
  xp: "/assets/currency/XPIcon.png",
  swap: "/assets/currency/SwapIcon.png",
  present: "🎁",
};

const kinds: Record<number, "gem" | "coin" | "xp" | "swap"> = {
  [KnownETs.PremiumCurrency]: "gem",
  [KnownETs.TileUpgrade]: "coin",
  [KnownETs.Xp]: "xp",
  [KnownETs.Swap]: "swap",
};

/** Each screen says what it shows for a resource without a picture of its own. */
export const resourceKind = <Other extends keyof typeof RESOURCE_ICONS>(etid: number, otherwise: Other) =>
  kinds[etid] ?? otherwise;

/** What `Picture` draws. */
export const resourceIcon = (etid: number, otherwise: keyof typeof RESOURCE_ICONS): string =>
  RESOURCE_ICONS[resourceKind(etid, otherwise)];
