/*
 * Draws a card for each limited-time offer that the offer service calls active, and hands the
 * tapped one to the caller to be bought. The offer's entity id leads to a template name, and that
 * name leads to both the store product with its price and the grants to show. The list is built
 * anew whenever the game clock moves, so an offer goes once the service no longer lists it.
 */
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import type { LimitedTimeOffer } from "../../live/offers/ltoManager";
import { type Grant, GrantType } from "../../schema/generated/game_pb";
import { Button } from "../../ui/Button";
import { gameNow } from "../../ui/gameClock";
import { TimerBadge } from "../../ui/TimerBadge";
import { grantLabel } from "../rewards/grantLabel";
import styles from "./LTOShopSection.module.css";
import { findProduct, getProductGrants } from "./products";
import type { ForMoney } from "./purchases";
import { ShopBundleSlot } from "./ShopBundleSlot";

/**
 * The purchase handed over carries the offer's own id besides the product, so the buyer can tell
 * it from an ordinary shop item.
 */
interface LTOShopSectionProps {
  onbuy: (offer: ForMoney) => unknown;
}

/** The offers that run now. */
export function LTOShopSection({ onbuy }: LTOShopSectionProps) {
  // The value is not used: reading it subscribes the component to the clock, and without that an
  // expired offer would stay until something else redrew the shop.
  gameNow.value;
  return (
    <>
      {services.lto.getActiveLtosForShop().map((offer) => (
        <OfferCard key={offer.etid} offer={offer} onbuy={onbuy} />
      ))}
    </>
  );
}

const isAdFree = ({ grantType }: Grant) => grantType === GrantType.ExtendAdFreeGrant;

/**
 * Grants that spare the player ads come first and the others keep their order: gems, ad-free,
 * chest becomes ad-free, gems, chest. The sort works on a copy, so the product's own list stays as
 * it was.
 */
function OfferCard({ offer, onbuy }: LTOShopSectionProps & { offer: LimitedTimeOffer }) {
  const {
    etid: offerEtid,
    templateName,
    ltoComponent,
    skinKey,
    expiresOn,
    iapEtid,
    originalPriceLabel,
  } = offer;
  // An id without a name becomes an empty string. If no product is found, the card still shows,
  // with "---" for a price and 0 pennies in the purchase.
  const iapTemplateName = services.content.resolveEntityName(iapEtid) ?? "";
  const product = findProduct(iapTemplateName);
  return (
    <Button
      look="plain"
      buys
      haptic="medium"
      class={styles.offer}
      style={{
        background: `linear-gradient(${offer.bgColor1}, ${offer.bgColor2})`,
        "--edge": offer.borderColor,
      }}
      onClick={() =>
        onbuy({
          itemId: templateName,
          iapTemplateName,
          pricePennies: product?.msrpPennies ?? 0,
          offerEtid,
        })
      }
    >
      <img src={`/assets/shop/LTO/${skinKey}.png`} alt="" width={84} height={84} />
      <span class={styles.occasion}>
        <b>{Loc.get("Shop", ltoComponent.titleKey)}</b>
        <span>
          <TimerBadge until={expiresOn.getTime()} />
          <small>{Loc.get("Shop", "lto_one_time_offer")}</small>
        </span>
      </span>
      <span class={styles.grants}>
        {getProductGrants(iapTemplateName)
          .toSorted((a, b) => Number(isAdFree(b)) - Number(isAdFree(a)))
          .map((grant, index) => (
            <ShopBundleSlot
              key={index}
              grant={grant}
              label={isAdFree(grant) ? `${Loc.get("IAP", "lto_no_ads")} · ${grantLabel(grant)}` : undefined}
            />
          ))}
      </span>
      <span class={styles.price}>
        {originalPriceLabel && <s>{originalPriceLabel}</s>}
        <b>{product?.localizedPrice ?? "---"}</b>
      </span>
    </Button>
  );
}
