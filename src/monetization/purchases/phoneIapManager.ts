/*
 * Connects the game's catalogue to the phone's store and places orders there. An order that
 * succeeds here grants nothing yet: the store reports the paid transaction through the callback
 * given at start, and the deliveries take it from there. Manager and deliveries share one order
 * book, which tells them which template was ordered under a store id. init() must have published
 * the products before anything can be bought.
 */
import { effect, signal } from "@preact/signals";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import { describeError, purchaseKit } from "../../platform/purchaseKit";
import { type IAPManager, type IapProduct, type PurchaseResult, readCatalogue } from "./iapManager";
import { describeOrder, OrderBook } from "./orderBook";
import type { PhoneStore } from "./phoneStores";
import { StoreDeliveries } from "./storeDeliveries";

const refuse = (errorReason: string): PurchaseResult => ({ successful: false, errorReason });

/** Sells through a phone's own store. */
export class PhoneIAPManager implements IAPManager {
  private readonly orders = new OrderBook();
  /** Empty while the store is not there. */
  private readonly products = signal<ReadonlyMap<string, IapProduct>>(new Map());
  private readonly deliveries: StoreDeliveries;
  hasCompletedLoading = false;

  constructor(private readonly store: PhoneStore) {
    this.deliveries = new StoreDeliveries(store, this.orders);
  }

  async init(): Promise<boolean> {
    const { tag, platform, key, products, getBundleName } = this.store;
    Log.Info(`${tag} initializing`);
    if (!purchaseKit.isAvailable()) {
      Log.Warn(`${tag} the store is not available`);
      return false;
    }
    const catalogue = readCatalogue(tag, [key], `${getBundleName()}.`);
    // Filled before the store starts, because the store may deliver older transactions during the
    // start and the order book looks their products up here.
    this.orders.catalogue = catalogue;
    if (catalogue.length === 0) {
      Log.Warn(`${tag} no ${products} found in content`);
      this.hasCompletedLoading = true;
      return true;
    }
    // Several templates can be bound to one store id, which is registered once.
    const ids = [...new Set(catalogue.map(({ nativeProductId }) => nativeProductId))];
    // Runs at once and again whenever the online state it reads changes, so waiting deliveries are
    // retried when the network returns.
    effect(() => {
      if (services.network.isOnline) this.deliveries.tryAgain();
    });
    try {
      await purchaseKit.start(platform, ids, (transaction) => this.deliveries.accept(transaction));
    } catch (error) {
      Log.Warn(`${tag} store initialization failed: ${error}`);
      this.hasCompletedLoading = true;
      return false;
    }
    Log.Info(`${tag} registered ${ids.length} products with store`);
    // These are the same objects that the order book holds, so its entries get the store's prices
    // too. Where the store names none, the list price in USD stays.
    for (const product of catalogue) {
      const { price, currency } = purchaseKit.getProduct(platform, product.nativeProductId)?.pricing ?? {};
      if (price) product.localizedPrice = price;
      if (currency) product.localCurrency = currency;
    }
    // Published only after the prices are filled in: whoever watches the signal isn't told of
    // later changes inside a product.
    this.products.value = new Map(catalogue.map((product) => [product.templateName, product]));
    this.hasCompletedLoading = true;
    Log.Info(`${tag} loaded ${catalogue.length} products`);
    return true;
  }

  getProduct(templateName: string): IapProduct | undefined {
    return this.products.value.get(templateName);
  }

  getAllProducts(): IapProduct[] {
    return [...this.products.value.values()];
  }

  async purchaseConsumable(templateName: string, trigger = "purchase"): Promise<PurchaseResult> {
    const { tag, platform } = this.store;
    const product = this.products.value.get(templateName);
    if (!product) {
      Stats.Count(StatsAction.iap_transaction_failed_no_mapping, {
        [StatsProp.entity_template_name]: templateName,
        [StatsProp.trigger]: trigger,
      });
      return refuse(`Unknown product: ${templateName}`);
    }
    if (!purchaseKit.isAvailable()) return refuse("Store not available");
    Log.Info(`${tag} purchasing ${product.nativeProductId}`);
    const offered = purchaseKit.getProduct(platform, product.nativeProductId);
    if (!offered) return refuse("Product not found in store");
    const offer = offered.getOffer();
    if (!offer) return refuse("No offer available");

    const order = { product, trigger };
    // Placed before the store is asked, since the approval may arrive while the order is still
    // being awaited, and it needs the right template and trigger.
    this.orders.place(order);
    Stats.Count(StatsAction.iap_transaction_initiated, describeOrder(order));
    const error = await purchaseKit.order(offer);
    if (!error) return { successful: true };
    const reason = describeError(error);
    Log.Warn(`${tag} purchase failed: ${reason}`);
    // Otherwise a later delivery of this product would be credited to the failed order's trigger.
    this.orders.remove(order);
    // Stores don't sell again what still waits to be handed out.
    this.deliveries.tryAgain();
    Stats.Count(StatsAction.iap_transaction_failed, {
      ...describeOrder(order),
      [StatsProp.tx_error]: String(error.code),
      [StatsProp.tx_error_message]: reason,
    });
    return refuse(reason);
  }

  /**
   * True means that the restore request went through, not that something was delivered. Deliveries
   * already waiting are retried first, even if the restore then fails.
   */
  async recoverPurchases(): Promise<boolean> {
    if (!purchaseKit.isAvailable()) return false;
    this.deliveries.tryAgain();
    try {
      await purchaseKit.restore();
      return true;
    } catch (error) {
      Log.Warn(`${this.store.tag} restore failed: ${error}`);
      return false;
    }
  }
}
