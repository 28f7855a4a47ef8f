/*
 * Sells a single fixed product, ad-free time together with gems. The amounts on show are read from
 * the product's grants and the price from `findProduct`, so the dialog follows the content.
 * `useSale` runs the purchase and answers the request, while `useLateCloseButton` holds the cross
 * back at first.
 */
import { Loc } from "../../core/texts/loc";
import { DAY_MS, MINUTE_MS } from "../../core/timeUnits";
import { noAdsStore } from "../../live/dialogRequests";
import { GrantType } from "../../schema/generated/game_pb";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { isForever } from "../../ui/duration";
import { Picture } from "../../ui/Reward";
import { RESOURCE_ICONS } from "../../ui/resourceIcons";
import { findProduct, getProductGrants } from "../shop/products";
import styles from "./noAds.module.css";
import { useLateCloseButton } from "./useLateCloseButton";
import { useSale } from "./useSale";

const PRODUCT = "e_iap_basic_bundle_02";

/** A time without ads, and gems with it. */
export function NoAdsBundleDialog() {
  // Closing is ignored while `busy`, unlike in the dialog for limited-time offers: the request
  // stays open until the purchase has ended, and can then be answered with true.
  const { request, busy, buy, close } = useSale(noAdsStore, "NoAdsBundleDialog", "lto_dialog");
  const isOpen = request !== null;
  const showCloseButton = useLateCloseButton(isOpen);
  // If several grants share a type, the last one counts and they are not added up. A type that is
  // missing gives 0.
  const amountOf = (type: GrantType) =>
    getProductGrants(PRODUCT).findLast(({ grantType }) => grantType === type)?.grantAmount ?? 0;
  // The grant is in minutes: 43,200 of them make 30 days, which is what the text gets after
  // rounding.
  const adFreeMs = amountOf(GrantType.ExtendAdFreeGrant) * MINUTE_MS;
  // At 0 the plus sign and the gem amount are left out.
  const gems = amountOf(GrantType.ResourceGrant);
  return (
    <Dialog
      open={isOpen}
      title={Loc.get("Shop", "ads_free_title")}
      analyticsName="no_ads_bundle"
      showCloseButton={showCloseButton}
      onclose={() => busy || close()}
    >
      <div class={styles.bundle}>
        <div class={styles.pictures}>
          <img src={RESOURCE_ICONS.gem} alt="" />
          <img src="/assets/shop/AdsFree.png" alt="" />
          <img src={RESOURCE_ICONS.gem} alt="" />
        </div>
        <strong id="no-ads-time">
          {isForever(adFreeMs)
            ? Loc.get("Shop", "no_ads_forever")
            : Loc.get("Shop", "no_ads_days", { days: Math.round(adFreeMs / DAY_MS) })}
        </strong>
        {gems > 0 && (
          <>
            <span>+</span>
            <strong id="no-ads-gems" class={styles.gems}>
              <Picture src={RESOURCE_ICONS.gem} />
              {gems.toLocaleString(Loc.language)}
            </strong>
          </>
        )}
        <Button
          look="buy"
          size="large"
          haptic="heavy"
          busy={busy}
          aria-describedby="no-ads-time no-ads-gems"
          onClick={() => buy(PRODUCT)}
        >
          {findProduct(PRODUCT)?.localizedPrice ?? "---"}
        </Button>
      </div>
    </Dialog>
  );
}
