import { Log } from "../../core/log";
import { pause } from "../../core/pause";
import { services } from "../../core/services";
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import type { StoreTransaction } from "../../platform/purchaseKit";
import { gameState } from "../../simulation/gameState";
import { givePurchase } from "./boughtHere";
import { beginIapAttempt, updateIapAttempt } from "./lastIapAttempt";
import { describeOrder, type IapOrder, type OrderBook } from "./orderBook";
import type { PhoneStore } from "./phoneStores";

const FIRST_WAIT_MS = 5000;

/**
 * Hands out what the player has paid for. The store delivers it at any later time, also in another run, and again at
 * every start until it is told that the matter is settled: then it forgets that anything was paid.
 */
export class StoreDeliveries {
  private readonly inHand = new Set<string>();

  constructor(
    private readonly store: PhoneStore,
    private readonly orders: OrderBook,
  ) {}

  /** What can't be settled now is tried again, ever more rarely: the player has paid and waits. */
  async accept(read: () => Promise<StoreTransaction>): Promise<void> {
    for (let wait = FIRST_WAIT_MS; !(await this.deliver(await read())); wait *= 2) await pause(wait);
  }

  /** Answers whether this delivery is over. */
  private async deliver(transaction: StoreTransaction): Promise<boolean> {
    const { id } = transaction;
    if (this.inHand.has(id)) return true;
    this.inHand.add(id);
    try {
      if (!(await this.settle(transaction))) return false;
      // The store forgets what is finished: by then the player's own state must remember it.
      if (!(await services.simulation.forceSaveNow())) throw new Error("the player could not be saved");
      await transaction.finish();
      return true;
    } catch (error) {
      Log.Warn(`${this.store.tag} transaction ${id} stays open: ${error}`);
      return false;
    } finally {
      this.inHand.delete(id);
    }
  }

  /** Answers whether the player has what they paid for, or will never get it. */
  private async settle(transaction: StoreTransaction): Promise<boolean> {
    const { id, productId } = transaction;
    if (gameState.player.hasReceived(id)) return true;
    const order = this.orders.find(productId);
    if (!order) {
      const problem = productId
        ? `no product found for native ID: ${productId}`
        : "approved transaction has no product ID";
      Log.Warn(`${this.store.tag} ${problem}`);
      return false;
    }
    try {
      const receipt = this.store.buildReceipt(transaction);
      const { successful, refused } = await this.verify(transaction, receipt, order);
      const isSettled = successful ? await this.grant(id, receipt, order) : refused && receipt !== "";
      if (isSettled) this.orders.remove(order);
      return isSettled;
    } catch (error) {
      const message = error instanceof Error ? error.message : String(error);
      Log.Warn(`${this.store.tag} verification error: ${error}`);
      updateIapAttempt({ outcome: `error: ${message}` });
      countFailure(id, order, { [StatsProp.tx_error_message]: message });
      return false;
    }
  }

  private async verify(transaction: StoreTransaction, receipt: string, order: IapOrder) {
    const { tag, key, describeReceipt, recordsAttempts, logLevel, describeVerified } = this.store;
    const { id } = transaction;
    const { templateName, nativeProductId, msrpPennies } = order.product;
    Log.Info(`${tag} built receipt for ${id}: len=${receipt.length} ${describeReceipt(transaction)}`);
    if (recordsAttempts) {
      beginIapAttempt({
        at: services.time.now.toISOString(),
        platform: key,
        product: templateName,
        receiptLen: receipt.length,
        txId: id,
        outcome: "verifying",
      });
    }
    const result = await services.orders.verifyPurchase(
      nativeProductId,
      receipt,
      templateName,
      msrpPennies,
      id,
    );
    const { successful, errorCode } = result;
    updateIapAttempt({
      verifySuccessful: successful,
      verifyErrorCode: errorCode,
      outcome: successful ? "verified" : "verify failed",
    });
    if (successful) {
      Log[logLevel](`${tag} ${describeVerified(templateName, id)}`);
    } else {
      Log.Warn(`${tag} receipt verification failed: errorCode=${errorCode}`);
      countFailure(id, order, {
        [StatsProp.tx_error]: String(errorCode),
        [StatsProp.tx_error_message]: "receipt verification failed",
      });
    }
    return result;
  }

  private async grant(transactionId: string, receipt: string, order: IapOrder): Promise<boolean> {
    const { tag, logLevel } = this.store;
    const { templateName } = order.product;
    const grantEtid = services.content.resolveEntityId(templateName) ?? 0;
    if (grantEtid <= 0) {
      Log.Error(`${tag} VERIFIED but no etid for "${templateName}" — grant NOT enqueued`);
      updateIapAttempt({ outcome: "verified but no etid — grant NOT enqueued" });
      return false;
    }
    Log[logLevel](`${tag} enqueuing grant for ${templateName} (etid=${grantEtid})`);
    const { successful, errorMessage } = await givePurchase(grantEtid, receipt, transactionId);
    if (!successful) throw new Error(errorMessage);
    updateIapAttempt({ granted: true, grantEtid, outcome: "granted" });
    reportRevenue(transactionId, order);
    return true;
  }
}

const countFailure = (transactionId: string, order: IapOrder, reason: Record<string, string>) =>
  Stats.Count(StatsAction.iap_transaction_failed, {
    ...describeOrder(order),
    [StatsProp.tx_id]: transactionId,
    ...reason,
  });

function reportRevenue(transactionId: string, order: IapOrder): void {
  const { nativeProductId, msrpPennies } = order.product;
  const dollars = msrpPennies / 100;
  Stats.Count(StatsAction.iap_transaction_completed, {
    ...describeOrder(order),
    [StatsProp.tx_id]: transactionId,
  });
  if (services.analyticsReady) services.analytics.logRevenue(nativeProductId, dollars, 1);
  services.adjust.trackRevenue("purchase", dollars, "USD", transactionId);
}
