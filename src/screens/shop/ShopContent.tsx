/*
 * Draws the whole shop and carries each purchase from tap to reward. Cards call back with their
 * item; the tap is reported, then the item is bought for money or for gems, and the grants that
 * come back are shown. A loading overlay covers the page while a purchase is under way. The item
 * list follows the player's changes, and the question about more gems is opened through a signal
 * shared with the gem buttons.
 */
import { useComputed, useSignal } from "@preact/signals";
import { useEffect, useRef } from "preact/hooks";
import { Log } from "../../core/log";
import { Loc } from "../../core/texts/loc";
import type { Grant } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { playerChanges } from "../../simulation/playerChanges";
import { LoadingOverlay } from "../../ui/Overlay";
import { CloseButton, PageHeader } from "../../ui/Page";
import { ResourceWidget } from "../../ui/playerWidgets";
import { showRewards } from "../../ui/showRewards";
import { loadFlatShopItems, type ShopItemVM } from "./catalogue";
import { isOutOfGems, requireShopGems } from "./GemButton";
import { LTOShopSection } from "./LTOShopSection";
import { OutOfResourcesDialog } from "./OutOfResourcesDialog";
import { buyForGems, buyForMoney, type ForMoney, reportTap, reportVisit } from "./purchases";
import styles from "./ShopContent.module.css";
import { ShopGemRvRow } from "./ShopGemRvRow";
import { ShopItemRouter } from "./shopItemCards";

/** The shop itself, be it a tab or over another page. */
export function ShopContent({ onclose }: { onclose?: () => void }) {
  // Reading playerChanges ties the list to the player, so that an item leaves the shop as soon as
  // it may not be bought again.
  const items = useComputed(() => {
    // Some things are for sale only once.
    playerChanges.value;
    return loadFlatShopItems();
  }).value;
  const isProcessing = useSignal(false);
  const list = useRef<HTMLDivElement>(null);
  // Runs once for each time the shop is opened, with the items of the first drawing, so a later
  // change of the list isn't reported as another visit.
  useEffect(() => {
    if (items.length === 0) Log.Warn("[ShopContent] no shop items loaded");
    reportVisit(items);
  }, []);

  // A purchase that fails must resolve to undefined, and then nothing is shown. It must not
  // reject, since the lines after the await would be skipped and the overlay would stay.
  const deliver = async (purchase: Promise<Grant[] | undefined>) => {
    isProcessing.value = true;
    const grants = await purchase;
    // The overlay goes before the rewards come, as showRewards is awaited and the page would
    // otherwise seem busy behind them.
    isProcessing.value = false;
    if (grants) await showRewards(grants);
  };
  const buyWithMoney = (item: ForMoney) => {
    reportTap(item, "iap");
    return deliver(buyForMoney(item));
  };
  // An item with a product name is paid for with money, any other with gems. The tap is reported
  // before the balance is checked, so it counts also when the player has too few.
  const buy = async (item: ShopItemVM) => {
    if (item.iapTemplateName) return buyWithMoney(item);
    reportTap(item, "currency");
    // When gems are lacking, this check itself opens the question, so there is nothing more to do
    // here.
    if (requireShopGems(item.coinCost)) await deliver(buyForGems(item));
  };
  // Scrolls to the first item sold for money that grants nothing but gems; a bundle with gems and
  // something else is passed over.
  const showGemPacks = () => {
    const pack = items.find(
      ({ iapTemplateName, grants }) =>
        iapTemplateName && grants.every((grant) => grant.grantSubjectId === KnownETs.PremiumCurrency),
    );
    // Without such a pack the selector matches no card, because cards without a product leave the
    // attribute out, and the list stays where it is.
    list.current
      ?.querySelector(`[data-iap-template="${pack?.iapTemplateName}"]`)
      ?.scrollIntoView({ behavior: "smooth", block: "center" });
  };

  return (
    <div class={styles.shop}>
      <div class={styles.header}>
        <PageHeader
          title={Loc.get("Shop", "page_title_shop")}
          left={
            <>
              {onclose && <CloseButton onClick={onclose} />}
              <ResourceWidget etid={KnownETs.TileUpgrade} compact />
            </>
          }
          right={<ResourceWidget etid={KnownETs.PremiumCurrency} compact />}
        />
      </div>
      {items.length === 0 ? (
        <p class={styles.opening}>{Loc.get("Shop", "loading_shop")}</p>
      ) : (
        <div ref={list} class={styles.items}>
          <ShopGemRvRow />
          <LTOShopSection onbuy={buyWithMoney} />
          {items.map((item) => (
            <ShopItemRouter key={item.itemId} item={item} onbuy={buy} />
          ))}
        </div>
      )}
      <OutOfResourcesDialog
        open={isOutOfGems}
        resourceName={Loc.get("Resources", "e_resource_premium_currency_plural")}
        onGoToShop={showGemPacks}
      />
      {isProcessing.value && <LoadingOverlay message={Loc.get("Shop", "purchase_processing")} />}
    </div>
  );
}
