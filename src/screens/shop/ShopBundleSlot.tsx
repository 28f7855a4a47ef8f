/*
 * Draws one grant as a picture with a label below it, and adds how long it lasts if it is of a
 * kind that expires. The label is worked out from the grant's type and amounts unless the caller
 * gives one.
 */
import { Loc } from "../../core/texts/loc";
import { type Grant, GrantType } from "../../schema/generated/game_pb";
import { formatTime } from "../../ui/duration";
import { resourceIcon, resourceName } from "../../ui/resourceIcons";
import styles from "./ShopBundleSlot.module.css";

/**
 * Counted in minutes, as the amount of an ad-free grant is; a day is 1440.
 */
const HOUR = 60;
const DAY = 24 * HOUR;

interface ShopBundleSlotProps {
  grant: Grant;
  /** In place of the usual words for how much it is. */
  label?: string;
}

/** One of the things in a bundle. */
export function ShopBundleSlot({ grant, label = amountLabel(grant) }: ShopBundleSlotProps) {
  const { grantType, expiringSeconds } = grant;
  // Other kinds of grant show no duration even if they carry one, and zero seconds shows none
  // either.
  const isShortLived =
    expiringSeconds > 0 &&
    (grantType === GrantType.ExpiringResourceGrant || grantType === GrantType.DiscountedResourceGrant);
  return (
    <span class={styles.slot}>
      <img src={grantPicture(grant)} alt={resourceName(grantPicture(grant))} />
      <b>{label}</b>
      {isShortLived && <small>{formatTime(expiringSeconds * 1000, 1)}</small>}
    </span>
  );
}

/**
 * The ad-free picture wins over an icon set on the grant. An empty icon path counts as none and
 * falls back to the resource's icon.
 */
export const grantPicture = ({ grantType, grantSubjectId, overrideIcon }: Grant): string =>
  grantType === GrantType.ExtendAdFreeGrant
    ? "/assets/shop/AdsFree.png"
    : overrideIcon?.path || resourceIcon(grantSubjectId, "gem");

/**
 * A random grant shows its range, such as ×5–10. An amount of zero gives no text, rather than ×0.
 */
function amountLabel({ grantType, grantAmount, minAmount, maxAmount }: Grant): string {
  if (grantType === GrantType.RandomResourceGrant) return `×${minAmount}–${maxAmount}`;
  if (grantType === GrantType.ExtendAdFreeGrant) return adFreeLabel(grantAmount);
  return grantAmount > 0 ? `×${grantAmount}` : "";
}

/**
 * Takes the largest unit that fits and rounds down: 2880 minutes are 2 days, 1500 are 1 day, 90
 * are 1 hour and 45 stay minutes.
 */
function adFreeLabel(minutes: number): string {
  if (minutes >= DAY) return Loc.get("Shop", "ad_free_days", { days: Math.floor(minutes / DAY) });
  if (minutes >= HOUR) return Loc.get("Shop", "ad_free_hours", { hours: Math.floor(minutes / HOUR) });
  return Loc.get("Shop", "ad_free_minutes", { minutes });
}
