/*
 * Joins a request store to the shop for dialogs that sell. A new request plays the opening sound
 * and haptics, `buy` runs one purchase under `busy`, and the request is answered with true after
 * the rewards or with false by `close`.
 */
import { useEffect } from "preact/hooks";
import { Log } from "../../core/log";
import type { RequestStore } from "../../core/requestStore";
import { SfxId } from "../../core/sound/sfxId";
import { impact, playSfx } from "../../ui/pressFeedback";
import { showRewards } from "../../ui/showRewards";
import { useBusy } from "../../ui/useBusy";
import { useDialogRequest } from "../../ui/useDialogRequest";
import { buyProduct } from "../shop/products";

/** A dialog that sells something for money, and answers whether the player bought. */
export function useSale<Request extends object>(
  store: RequestStore<Request, boolean>,
  seller: string,
  trigger: string,
) {
  const { request, answer } = useDialogRequest(store);
  const { busy, run } = useBusy();
  useEffect(() => {
    if (!request) return;
    playSfx(SfxId.ChestAppear);
    impact("medium");
  }, [request]);
  return {
    request,
    busy,
    buy: (templateName: string, offerEtid?: number) =>
      run(async () => {
        // An error is logged and leaves no grants, so the dialog stays open for another try.
        const grants = await buyProduct(templateName, trigger, seller, offerEtid).catch((error) =>
          Log.Warn(`[${seller}] purchase error: ${error}`),
        );
        // `showRewards` is called whether or not the request is still open, so a purchase that
        // outlasts its dialog still shows what it brought.
        if (grants) answer(showRewards(grants).then(() => true));
      }),
    close: () => answer(false),
  };
}
