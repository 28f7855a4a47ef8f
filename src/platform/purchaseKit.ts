/** What the Cordova plugin `cordova-plugin-purchase` puts on the page of a phone build: the parts in use here. */
interface PurchaseGlobals {
  CdvPurchase?: {
    store: {
      readonly products: KitProduct[];
      register(products: { id: string; type: string; platform: StorePlatform }[]): void;
      when(): { approved(listener: (transaction: KitTransaction) => void): void };
      initialize(
        platforms: { platform: StorePlatform; options: { needAppReceipt: boolean } }[],
      ): Promise<KitError[]>;
      getAdapter(platform: StorePlatform): { bridge: AppStoreBridge } | undefined;
      get(productId: string, platform: StorePlatform): KitProduct | undefined;
      order(offer: object): Promise<KitError | undefined>;
      restorePurchases(): Promise<KitError | undefined>;
    };
  };
}

export type StorePlatform = "ios-appstore" | "android-playstore";

interface KitError {
  code: number;
  message?: string;
}

interface KitProduct {
  /** As the store writes it, in the player's own currency. */
  pricing?: { price: string; currency?: string };
  getOffer(): object | undefined;
}

interface AppStoreBridge {
  loadReceipts(loaded: (receipt: { appStoreReceipt: string | null }) => void, failed: () => void): void;
}

interface KitTransaction {
  transactionId?: string;
  products: { id: string }[];
  /** Of Google Play. */
  nativePurchase?: { orderId?: string; receipt?: string; signature?: string };
  finish(): Promise<void>;
}

/** Something that the player has paid for. */
export interface StoreTransaction {
  productId: string;
  id: string;
  orderId: string;
  /** The store's proof. It may have none yet. */
  readReceipt(): Promise<string>;
  /** Of the receipt, where it is apart. */
  signature: string;
  /** Until then the store delivers it at every start. */
  finish(): Promise<void>;
}

const page = globalThis as PurchaseGlobals;

function describeTransaction(transaction: KitTransaction): StoreTransaction {
  const { transactionId, products, nativePurchase } = transaction;
  const orderId = nativePurchase?.orderId ?? "";
  return {
    productId: products[0]?.id ?? "",
    id: transactionId || orderId,
    orderId,
    readReceipt: async () => nativePurchase?.receipt ?? readAppStoreReceipt(),
    signature: nativePurchase?.signature ?? "",
    finish: () => transaction.finish(),
  };
}

/** One for everything that was bought there. The kit's own copy is from the start of the app, without the news. */
const readAppStoreReceipt = (): Promise<string> =>
  new Promise((resolve) => {
    const appStore = page.CdvPurchase!.store.getAdapter("ios-appstore");
    if (!appStore) return resolve("");
    appStore.bridge.loadReceipts(
      ({ appStoreReceipt }) => resolve(appStoreReceipt ?? ""),
      () => resolve(""),
    );
  });

/** The phone's own store. Only phone builds have it. */
export const purchaseKit = {
  isAvailable: () => page.CdvPurchase !== undefined,
  /** Fails when the store offers nothing at all. */
  async start(
    platform: StorePlatform,
    productIds: string[],
    onApproved: (transaction: StoreTransaction) => void,
  ): Promise<void> {
    const { store } = page.CdvPurchase!;
    store.register(productIds.map((id) => ({ id, type: "consumable", platform })));
    store.when().approved((transaction) => onApproved(describeTransaction(transaction)));
    // The app itself would count as a purchase too.
    const [error] = await store.initialize([{ platform, options: { needAppReceipt: false } }]);
    if (error && store.products.length === 0) throw new Error(describeError(error));
  },
  getProduct: (platform: StorePlatform, id: string) => page.CdvPurchase!.store.get(id, platform),
  /** Returns why not, or nothing when the order stands. */
  order: (offer: object) => page.CdvPurchase!.store.order(offer),
  async restore(): Promise<void> {
    const error = await page.CdvPurchase!.store.restorePurchases();
    if (error) throw new Error(describeError(error));
  },
};

export const describeError = ({ message, code }: KitError): string => message || `Error code: ${code}`;
