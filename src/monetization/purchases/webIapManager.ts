/*
 * Plays a purchase through without a store: the product is looked up by template name, the backend
 * verifies a fixed receipt, and the grant is enqueued in the simulation. `init` has to run first,
 * since the map is empty until then and a purchase fails as unknown. Failures in verifying or
 * enqueueing reach the caller as a result with a reason, not as an exception.
 */
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { runtime } from "../../platform/runtime";
import { createApplyTrustedPurchaseCommand } from "../../simulation/commands";
import { type IAPManager, type IapProduct, type PurchaseResult, readCatalogue } from "./iapManager";

const TAG = "[WebIAPManager]";
const RECEIPT = "web-simulated-receipt";

/** Browsers have no store: the backend takes a simulated receipt instead of money. */
export class WebIAPManager implements IAPManager {
  private products = new Map<string, IapProduct>();
  hasCompletedLoading = false;

  async init(): Promise<boolean> {
    Log.Info(`${TAG} initializing (dev/web stub)`);
    const catalogue = readCatalogue(TAG, ["IPhonePlayer", "Android"]);
    // If two entries share a template name, the later one replaces the earlier.
    this.products = new Map(catalogue.map((product) => [product.templateName, product]));
    // Set once the map is filled; if reading the catalogue throws, it stays false.
    this.hasCompletedLoading = true;
    Log.Info(`${TAG} loaded ${catalogue.length} products (simulated)`);
    return true;
  }

  getProduct(templateName: string): IapProduct | undefined {
    return this.products.get(templateName);
  }

  getAllProducts(): IapProduct[] {
    return [...this.products.values()];
  }

  async purchaseConsumable(templateName: string): Promise<PurchaseResult> {
    const product = this.products.get(templateName);
    if (!product) return { successful: false, errorReason: `Unknown product: ${templateName}` };
    Log.Info(`${TAG} simulating purchase of ${templateName} (${product.localizedPrice})`);
    try {
      const errorReason = await this.buy(product);
      // An empty reason means success, so `buy` must never return an empty string for a failure.
      return errorReason ? { successful: false, errorReason } : { successful: true };
    } catch (error) {
      Log.Warn(`${TAG} verification error: ${error}`);
      return { successful: false, errorReason: String(error) };
    }
  }

  /** Returns why it failed, or nothing. */
  private async buy({ templateName, nativeProductId, msrpPennies }: IapProduct): Promise<string> {
    // One id serves the whole purchase: verification, command and enqueueing all get it. The
    // receipt is the same each time, so only this id tells purchases apart.
    const transactionId = `web-${runtime.now()}`;
    const { verdict, errorCode } = await services.orders.verifyPurchase(
      nativeProductId,
      RECEIPT,
      templateName,
      msrpPennies,
      transactionId,
    );
    if (verdict !== "valid") return `Verification failed: errorCode=${errorCode}`;
    Log.Info(`${TAG} purchase verified for ${templateName}`);
    const etid = services.content.resolveEntityId(templateName) ?? 0;
    const command = createApplyTrustedPurchaseCommand(etid, RECEIPT, transactionId);
    // The simulation's error message is passed on as the answer, and an empty one counts as a
    // successful purchase.
    return (await services.simulation.enqueue(command, transactionId)).errorMessage;
  }

  async recoverPurchases(): Promise<boolean> {
    Log.Info(`${TAG} restore purchases — no-op on web`);
    return true;
  }
}
