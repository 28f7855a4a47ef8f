/*
 * Opens a deluxe wheel over the whole screen while `iapPrizeWheelStore` holds a request.
 * `OneSpinWheel` runs the spin and delivers the prize, then answers the request with true; closing
 * the wheel by hand answers false. The request is the key, so a new one gets a new wheel.
 */
import { Log } from "../../core/log";
import { Loc } from "../../core/texts/loc";
import { iapPrizeWheelStore } from "../../live/dialogRequests";
import { FullScreenOverlay } from "../../ui/Overlay";
import { useDialogRequest } from "../../ui/useDialogRequest";
import styles from "./IapPrizeWheelDialog.module.css";
import { OneSpinWheel } from "./OneSpinWheel";

/** The wheel for players who pay. No product stands behind it yet, so the spin is a gift. */
export function IapPrizeWheelDialog() {
  const { request, answer } = useDialogRequest(iapPrizeWheelStore);
  const title = Loc.get("PlatformGame", "prize_wheel_iap_title");
  return (
    <FullScreenOverlay open={request !== null} label={title} class={styles.ground}>
      {request && (
        <OneSpinWheel
          key={request}
          etid={request.etid}
          title={title}
          variant="deluxe"
          look="buy"
          pay={async () => {
            // `OneSpinWheel` remembers a true answer, so a spin that fails and is tried again
            // doesn't come back here.
            Log.Info("[IapPrizeWheelDialog] IAP purchase flow — placeholder");
            return true;
          }}
          onclose={answer}
        >
          {Loc.get("PlatformGame", "prize_wheel_purchase_spin")}
        </OneSpinWheel>
      )}
    </FullScreenOverlay>
  );
}
