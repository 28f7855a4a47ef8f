import { Loc } from "../core/texts/loc";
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

const names: Record<string, string> = {
  [RESOURCE_ICONS.gem]: "premium_currency",
  [RESOURCE_ICONS.coin]: "tile_upgrade",
  [RESOURCE_ICONS.xp]: "xp",
  [RESOURCE_ICONS.swap]: "swap",
};

/** What players call the resource of a picture; nothing for another picture. */
export const resourceName = (icon: string): string =>
  names[icon] ? Loc.get("Resources", `e_resource_${names[icon]}_plural`) : "";

/** What `Picture` draws. */
export const resourceIcon = (etid: number, otherwise: keyof typeof RESOURCE_ICONS): string =>
  RESOURCE_ICONS[resourceKind(etid, otherwise)];
