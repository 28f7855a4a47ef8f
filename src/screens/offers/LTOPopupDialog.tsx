/*
 * Shows one limited-time offer with its contents, countdown and price, and sells it through
 * `useSale`. The request in `ltoStore` opens the dialog and supplies its colours and picture;
 * `Offer` draws the inside and passes the product's name and the offer's id back to `buy`. Once
 * the time is up the offer stays visible, but can no longer be bought.
 */
import { useEffect, useId } from "preact/hooks";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { Stats, StatsAction } from "../../core/stats/stats";
import { Loc } from "../../core/texts/loc";
import { ltoStore } from "../../live/dialogRequests";
import type { LimitedTimeOffer } from "../../live/offers/ltoManager";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { gameNow } from "../../ui/gameClock";
import { Badge } from "../../ui/marks";
import { TimerBadge } from "../../ui/TimerBadge";
import { findProduct, getProductGrants } from "../shop/products";
import { ShopBundleSlot } from "../shop/ShopBundleSlot";
import styles from "./LTOPopupDialog.module.css";
import { useSale } from "./useSale";

/**
 * An empty key comes back as it is, without a lookup. The title needs this while no offer is open.
 */
const text = (key: string) => key && Loc.get("Shop", key);

/** One offer, for as long as it runs. */
export function LTOPopupDialog() {
  // `close` is passed on without a look at `busy`, so the player may leave during a purchase. The
  // purchase runs on, and its rewards are still shown.
  const { request, busy, buy, close } = useSale(ltoStore, "LTOPopupDialog", "lto_dialog");
  const offer = request?.ltoInfo;
  // One view per offer, not per render: the clock and `busy` cause renders that must not count.
  useEffect(() => {
    if (!offer) return;
    Stats.Count(StatsAction.lto_view);
    services.adjust.trackEvent("see_offer");
  }, [offer]);
  return (
    <Dialog
      open={offer !== undefined}
      title={text(offer?.ltoComponent.titleKey ?? "")}
      cardClass={styles.card}
      cardStyle={
        offer && {
          "--from": offer.bgColor1,
          "--to": offer.bgColor2,
          "--picture": `url("/assets/LTO/pop_up/${offer.skinKey}.png")`,
          borderColor: offer.borderColor,
        }
      }
      onclose={close}
    >
      {offer && <Offer offer={offer} busy={busy} onbuy={buy} />}
    </Dialog>
  );
}

interface OfferProps {
  offer: LimitedTimeOffer;
  busy: boolean;
  /**
   * The offer's id goes along with the product because two offers may sell the same product, and
   * the right one has to be marked as bought.
   */
  onbuy: (templateName: string, offerEtid: number) => unknown;
}

/**
 * A component of its own, so that the clock renders only this part again and not the dialog around
 * it.
 */
function Offer({ offer, busy, onbuy }: OfferProps) {
  const { ltoComponent, iapEtid, originalPriceLabel } = offer;
  // Empty when the id has no name in the content. The button then writes a warning instead of
  // starting a purchase.
  const templateName = services.content.resolveEntityName(iapEtid) ?? "";
  const until = offer.expiresOn.getTime();
  // The end itself already counts as over: an offer that ends at 60,000 is sold at 59,999 and no
  // longer at 60,000.
  const isOver = gameNow.value >= until;
  // Ties the buy button to the list of contents, so that a screen reader tells what the price is
  // for.
  const id = useId();
  return (
    <div class={styles.offer}>
      <strong>{text(ltoComponent.discountKey)}</strong>
      <p>{text(ltoComponent.detailsKey)}</p>
      <div id={id} class={styles.contents}>
        {getProductGrants(templateName).map((grant, index) => (
          <ShopBundleSlot key={index} grant={grant} />
        ))}
      </div>
      {isOver ? <Badge tone="plain">{text("lto_expired")}</Badge> : <TimerBadge until={until} />}
      <div class={styles.price}>
        {originalPriceLabel && <s>{originalPriceLabel}</s>}
        <Button
          look="buy"
          aria-describedby={id}
          size="large"
          haptic="heavy"
          busy={busy}
          disabled={isOver}
          onClick={() =>
            templateName
              ? onbuy(templateName, offer.etid)
              : Log.Warn("[LTOPopupDialog] Could not resolve IAP template name")
          }
        >
          {findProduct(templateName)?.localizedPrice ?? "---"}
        </Button>
      </div>
      <small>{text("lto_one_time_offer")}</small>
    </div>
  );
}
