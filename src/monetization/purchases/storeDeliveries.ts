/*
 * Carries a paid transaction through receipt, verification, grant, save and finish, and repeats
 * the passage until nothing is left to try in this run. `accept` keeps one loop per transaction
 * id, `deliver` makes a single pass, and `settle` decides how that pass ends. The loops share the
 * promise `woken`, which `tryAgain` resolves to cut their waits short. The order matters: `finish`
 * comes after a successful save, so a failure before it leaves the transaction with the store.
 */
import { Log } from "../../core/log";
import { within } from "../../core/pause";
import { services } from "../../core/services";
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import type { StoreTransaction } from "../../platform/purchaseKit";
import { createApplyTrustedPurchaseCommand } from "../../simulation/commands";
import { isNoted } from "../../simulation/debts";
import { gameState } from "../../simulation/gameState";
import { beginIapAttempt, updateIapAttempt } from "./lastIapAttempt";
import { describeOrder, type IapOrder, type OrderBook } from "./orderBook";
import type { PhoneStore } from "./phoneStores";

/**
 * The wait doubles from the first value up to the longest: 5, 10, 20, 40, 80, 160 and then 300
 * seconds, since 320 is cut to the limit.
 */
const FIRST_WAIT_MS = 5000;
const LONGEST_WAIT_MS = 300_000;

/** Later it may go better; what is stuck needs another start. */
type Outcome = "settled" | "later" | "stuck";

/**
 * Hands out what the player has paid for. The store delivers it at any later time, also in another run, and again at
 * every start until it is told that the matter is settled: then it forgets that anything was paid.
 */
export class StoreDeliveries {
  /** All that isn't settled, by id, as the store delivered it last. */
  private readonly open = new Map<string, StoreTransaction>();
  /**
   * Ids stay here even after their loop has ended, so a redelivery in the same run adds no second
   * failure.
   */
  private readonly countedFailures = new Set<string>();
  /**
   * Starts as a no-op because the constructor's `tryAgain` calls it before there is a promise to
   * resolve. That call also replaces the resolved `woken` below with a pending one.
   */
  private wake = () => {};
  private woken = Promise.resolve();

  constructor(
    private readonly store: PhoneStore,
    private readonly orders: OrderBook,
  ) {
    this.tryAgain();
  }

  /** What can't be settled now is tried again, ever more rarely: the player has paid and waits. */
  async accept(transaction: StoreTransaction): Promise<void> {
    const { id } = transaction;
    const isAwaited = this.open.has(id);
    this.open.set(id, transaction);
    // A loop for this id is already running, so the newer transaction is only stored and the waits
    // are ended. This call returns without waiting for the settlement.
    if (isAwaited) return this.tryAgain();
    for (let wait = FIRST_WAIT_MS; ; wait = Math.min(2 * wait, LONGEST_WAIT_MS)) {
      // Taken before the attempt: a `tryAgain` during `deliver` resolves this very promise, and
      // the wait below then ends early. Read afterwards, it would be the new promise and the call
      // would be missed.
      const { woken } = this;
      // Read from the map on each pass, because a redelivery may have replaced the transaction
      // during the wait. The entry exists until the loop has ended.
      if (await this.deliver(this.open.get(id)!)) break;
      await within(wait, woken);
    }
    this.open.delete(id);
  }

  /** Now is a good moment for all that waits. */
  tryAgain(): void {
    // Resolves the old promise before replacing it. The executor runs at once, so `wake` belongs
    // to the new promise by the time this method returns.
    this.wake();
    this.woken = new Promise((resolve) => {
      this.wake = resolve;
    });
  }

  /** Answers whether there is nothing left to try in this run. */
  private async deliver(transaction: StoreTransaction): Promise<boolean> {
    const { id } = transaction;
    try {
      const outcome = await this.settle(transaction);
      // "stuck" gives true, which ends the loop without `finish`, so the store keeps the
      // transaction for another start. "later" gives false and leads to the next wait.
      if (outcome !== "settled") return outcome === "stuck";
      // The store forgets what is finished: by then the player's own state must remember it.
      if (!(await services.simulation.forceSaveNow())) throw new Error("the player could not be saved");
      await transaction.finish();
      return true;
    } catch (error) {
      Log.Warn(`${this.store.tag} transaction ${id} stays open: ${error}`);
      return false;
    }
  }

  private async settle(transaction: StoreTransaction): Promise<Outcome> {
    if (services.simulation.stopped) return "stuck";
    const { tag, buildReceipt, describeReceipt } = this.store;
    const { id } = transaction;
    // An id the player already has skips verification and grant and goes straight to save and
    // finish. This is what keeps a repeated delivery from being granted twice.
    if (gameState.player.hasReceived(id)) return "settled";
    const order = this.findOrder(transaction);
    if (!order) return "stuck";
    try {
      const proof = await transaction.readReceipt();
      const receipt = buildReceipt(transaction, proof);
      Log.Info(
        `${tag} built receipt for ${id}: len=${receipt.length} ${describeReceipt(transaction, proof)}`,
      );
      const verdict = await this.verify(id, receipt, order);
      // Who had no receipt to show yet was not refused for good.
      if (verdict === "unknown" || (verdict === "refused" && !receipt)) return "later";
      // A refusal with a non-empty receipt passes this line without a grant and is settled, while
      // one with an empty receipt has already returned "later". A failed grant returns before the
      // order is removed, so the order stays in the book.
      if (verdict === "valid" && !(await this.grant(id, receipt, order))) return "stuck";
      this.orders.remove(order);
      return "settled";
    } catch (error) {
      const message = error instanceof Error ? error.message : String(error);
      Log.Warn(`${tag} verification error: ${error}`);
      updateIapAttempt({ outcome: `error: ${message}` });
      this.countFailure(id, order, { [StatsProp.tx_error_message]: message });
      return "later";
    }
  }

  private findOrder({ productId }: StoreTransaction): IapOrder | undefined {
    const order = this.orders.find(productId);
    if (!order) {
      const problem = productId
        ? `no product found for native ID: ${productId}`
        : "approved transaction has no product ID";
      Log.Warn(`${this.store.tag} ${problem}`);
    }
    return order;
  }

  private async verify(id: string, receipt: string, order: IapOrder) {
    const { tag, key, recordsAttempts, logLevel, describeVerified } = this.store;
    const { templateName, nativeProductId, msrpPennies } = order.product;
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
    const { verdict, errorCode } = await services.orders.verifyPurchase(
      nativeProductId,
      receipt,
      templateName,
      msrpPennies,
      id,
    );
    // Any verdict but "valid" is logged and counted as a failure, even "unknown", which `settle`
    // tries again.
    const isValid = verdict === "valid";
    updateIapAttempt({
      verifySuccessful: isValid,
      verifyErrorCode: errorCode,
      outcome: isValid ? "verified" : "verify failed",
    });
    if (isValid) {
      Log[logLevel](`${tag} ${describeVerified(templateName, id)}`);
    } else {
      Log.Warn(`${tag} receipt verification failed: errorCode=${errorCode}`);
      this.countFailure(id, order, {
        [StatsProp.tx_error]: String(errorCode),
        [StatsProp.tx_error_message]: "receipt verification failed",
      });
    }
    return verdict;
  }

  private async grant(transactionId: string, receipt: string, order: IapOrder): Promise<boolean> {
    const { tag, logLevel } = this.store;
    const { templateName } = order.product;
    // An unresolved name becomes 0 and fails the same check as a zero or negative id. The false
    // answer makes the transaction "stuck", so it is not finished.
    const grantEtid = services.content.resolveEntityId(templateName) ?? 0;
    if (grantEtid <= 0) {
      Log.Error(`${tag} VERIFIED but no etid for "${templateName}" — grant NOT enqueued`);
      updateIapAttempt({ outcome: "verified but no etid — grant NOT enqueued" });
      return false;
    }
    // Stands before the enqueueing and is skipped for an id that is already noted, so that a
    // repeated grant doesn't report the same money again.
    if (!isNoted(transactionId)) reportRevenue(transactionId, order);
    Log[logLevel](`${tag} enqueuing grant for ${templateName} (etid=${grantEtid})`);
    const command = createApplyTrustedPurchaseCommand(grantEtid, receipt, transactionId);
    const { successful, errorMessage } = await services.simulation.enqueue(command, transactionId);
    if (successful) updateIapAttempt({ granted: true, grantEtid, outcome: "granted" });
    else updateIapAttempt({ outcome: `error: ${errorMessage}` });
    return successful;
  }

  /** Once, however often it is tried. */
  private countFailure(id: string, order: IapOrder, reason: Record<string, string>): void {
    // The first reason wins: if a refusal was counted, a later exception for the same id is not.
    if (this.countedFailures.has(id)) return;
    this.countedFailures.add(id);
    Stats.Count(StatsAction.iap_transaction_failed, {
      ...describeOrder(order),
      [StatsProp.tx_id]: id,
      ...reason,
    });
  }
}

function reportRevenue(transactionId: string, order: IapOrder): void {
  const { nativeProductId, msrpPennies } = order.product;
  // The amount comes from the product's list price, not from the transaction: 499 pennies are
  // reported as 4.99 dollars.
  const dollars = msrpPennies / 100;
  Stats.Count(StatsAction.iap_transaction_completed, {
    ...describeOrder(order),
    [StatsProp.tx_id]: transactionId,
  });
  if (services.analyticsReady) services.analytics.logRevenue(nativeProductId, dollars, 1);
  services.adjust.trackRevenue("purchase", dollars, "USD", transactionId);
}
