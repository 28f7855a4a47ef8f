import { requireGame } from "./accounts";
import { Refusal, type Service, serviceOf, textOf } from "./service";
import type { World } from "./world";

/**
 * Only the simulated purchases of the browser build. Receipts of real stores cannot be checked here, and the game hears
 * just that: such a purchase stays open.
 */
export function ordersService(world: World): Service {
  return serviceOf({
    VerifyPurchase(body) {
      requireGame(world, body);
      if (textOf(body, "ReceiptData") !== "web-simulated-receipt") throw new Refusal();
      return { ReceiptContents: textOf(body, "ContentId"), ReceiptSignature: textOf(body, "TransactionId") };
    },
  });
}
