/*
 * Lets the player choose between two ad-free products, each with its own price and buy button.
 * Both go through the same `useSale`, so one request gets one answer, whichever product is bought.
 * Closing answers false, but is ignored while a purchase runs.
 */
import { Loc } from "../../core/texts/loc";
import { noAdsChoiceStore } from "../../live/dialogRequests";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { Icon, type IconName } from "../../ui/icons";
import { findProduct } from "../shop/products";
import styles from "./noAds.module.css";
import { useLateCloseButton } from "./useLateCloseButton";
import { useSale } from "./useSale";

/**
 * The label states the duration by itself and is not derived from the product's grants, so a
 * change of product needs a look at its label too. The template name also serves as the element id
 * that describes the button.
 */
const choices: [templateName: string, icon: IconName, label: string][] = [
  ["e_iap_remove_ads_02", "calendar", "remove_ads_choice_30_days"],
  ["e_iap_remove_ads_03", "infinity", "remove_ads_choice_forever"],
];

const text = (key: string) => Loc.get("Shop", key);

/** No ads for a month, or never again. */
export function NoAdsChoicePromptDialog() {
  // One `busy` serves both buttons: while one product is being bought, the other shows as busy
  // too.
  const { request, busy, buy, close } = useSale(noAdsChoiceStore, "NoAdsChoicePromptDialog", "no_ads_choice");
  const isOpen = request !== null;
  const showCloseButton = useLateCloseButton(isOpen);
  return (
    <Dialog
      open={isOpen}
      title={text("remove_ads_choice_title")}
      analyticsName="no_ads_choice"
      showCloseButton={showCloseButton}
      onclose={() => busy || close()}
    >
      <p>{text("remove_ads_choice_subtitle")}</p>
      <img class={styles.sign} src="/assets/shop/AdsFree.png" alt="" />
      <div class={styles.choices}>
        {choices.map(([templateName, icon, label]) => (
          <div key={templateName}>
            <Icon name={icon} size={48} />
            <b id={templateName}>{text(label)}</b>
            <Button
              look="buy"
              haptic="heavy"
              busy={busy}
              aria-describedby={templateName}
              onClick={() => buy(templateName)}
            >
              {findProduct(templateName)?.localizedPrice ?? "---"}
            </Button>
          </div>
        ))}
      </div>
      <p class={styles.note}>{text("remove_ads_choice_optional_rv")}</p>
    </Dialog>
  );
}
