/*
 * Tests buying from the order to the grant, with the real managers and only the edges replaced. On
 * a phone, a fake store delivers transactions and a mocked HTTP layer plays the orders service; in
 * the browser, purchases go to a test backend. Most checks compare two things: the player's gems,
 * and the transactions that the store still holds as unfinished. Together they show that a paid
 * purchase is neither lost nor given twice. Each replacement registers its own undo, which runs
 * after the test.
 */
import { create } from "@bufbuild/protobuf";
import { effect, signal } from "@preact/signals";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { type Guest, TestBackend } from "../../../backend/testBackend";
import { provide, services } from "../../core/services";
import { buildSettings } from "../../core/settings/buildSettings";
import { device } from "../../platform/device";
import { http } from "../../platform/http";
import { replaceService } from "../../platform/replaceService";
import { webStorage } from "../../platform/webStorage";
import { GrantType, PlayerSchema } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { gameState } from "../../simulation/gameState";
import { startTestGame } from "../../simulation/handlers/testGame";
import { Player } from "../../simulation/player";
import { SimulationManager } from "../../simulation/simulationManager";
import { createIAPManager } from "./createIapManager";
import type { IAPManager } from "./iapManager";
import { getLastIapAttempt } from "./lastIapAttempt";
import { OrderManager } from "./orderManager";

const GEMS = KnownETs.PremiumCurrency;
const PACK = KnownETs.IapBasicBundle02;
const PACK_NAME = "e_iap_basic_bundle_02";
/**
 * The bundle name, a dot and the binding "pack". Templates PACK and 2 share this id, so only the
 * order tells which of them was bought.
 */
const PACK_ID = "com.example.game.pack";

const undo: (() => void)[] = [];
afterEach(() => {
  // The newest replacement is undone first, so when a test replaces the same service twice, the
  // original comes back last. splice(0) also empties the list for the next test.
  for (const restore of undo.splice(0).reverse()) restore();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

/**
 * Shared by all tests in this file, so a test that sets it to false must set it back.
 */
const isOnline = signal(true);

/**
 * Starts a game with three products: PACK is bound to both phones, template 2 only to Android, and
 * template 3 to nothing, so it is not for sale. Each grants 100 gems for 499 cents.
 */
function startShop(platform: typeof device.platform, userAccount: object = {}) {
  undo.push(replaceService(device, { platform, isNative: platform !== "web" }));
  const grants = [{ grantType: GrantType.ResourceGrant, grantSubjectId: GEMS, grantAmount: 100 }];
  const iap = (nativeBindings: Record<string, string>) => ({
    iap: { msrpPennies: 499, grants, nativeBindings },
  });
  // Only the revenue calls are spies, since the tests count how often money is reported.
  const adjust = { trackRevenue: vi.fn(), trackEvent: () => {}, trackEventOnce: () => {} };
  const analytics = { count: () => {}, logRevenue: vi.fn() };
  const game = startTestGame(
    {
      templates: {
        [GEMS]: { resource: {} },
        [PACK]: iap({ Android: "pack", IPhonePlayer: "pack" }),
        2: iap({ Android: "pack" }),
        3: iap({}),
      },
      tags: { IAP: [PACK, 2, 3] },
    },
    {
      userAccount: { deviceId: "device", gameSessionToken: "game", userSessionToken: "user", ...userAccount },
      gameConstants: { appId: 417, iosBundleName: "com.example.game", androidBundleName: "com.example.game" },
      environment: { version: "1.0.0" },
      orders: new OrderManager(),
      network: {
        // A getter, so that an effect reading it subscribes to the signal; a copied value would
        // never change.
        get isOnline() {
          return isOnline.value;
        },
      },
      adjust,
      analytics,
    },
  );
  // Saving succeeds at once unless a test replaces this again.
  services.simulation.forceSaveNow = async () => true;
  return { ...game, adjust, analytics, gems: () => game.player.getWalletBalance(GEMS) };
}

/** Stands for the store of a phone: it delivers what was paid for until the game has finished it. */
class TestStore {
  /**
   * What has been paid for but not finished. An entry is delivered again on each round until
   * finish() removes it.
   */
  readonly unfinished: { transactionId: string; products: { id: string }[] }[] = [];
  private deliver: (transaction: object) => void = () => {};
  products = [{}];
  errors: object[] = [];
  refusal?: object;
  knownId = PACK_ID;
  /**
   * The Android proof, merged into each delivery. The App Store tests empty it and use
   * appStoreReceipt instead.
   */
  proof: object = { nativePurchase: { orderId: "order-1", receipt: "{}", signature: "signed" } };
  appStoreReceipt: string | null = "before the purchase";

  readonly register = vi.fn();
  when = () => ({
    approved: (listener: (transaction: object) => void) => {
      this.deliver = listener;
    },
  });
  get = (id: string) =>
    id === this.knownId
      ? { pricing: { price: "4,99 €", currency: "EUR" }, getOffer: () => ({ id }) }
      : undefined;
  /**
   * Hands over a copy of the store's fields as they are now, so a changed appStoreReceipt is seen
   * on the next load.
   */
  getAdapter = () => ({
    bridge: { loadReceipts: (loaded: (receipt: object) => void) => loaded({ ...this }) },
  });
  /**
   * Undefined means that the order was accepted. Nothing is delivered here: a test calls approve()
   * when the payment is to go through.
   */
  order = async () => this.refusal;
  restorePurchases = async () => this.deliverAll();
  async initialize() {
    // Leftover transactions arrive while the game is still waiting for the store to start.
    this.deliverAll();
    return this.errors;
  }

  approve(transactionId: string, id = PACK_ID): void {
    this.unfinished.push({ transactionId, products: [{ id }] });
    this.deliverAll();
  }

  deliverAll(): undefined {
    // Each round builds new transaction objects with the proof of the moment, so a retry may carry
    // other data than the first delivery.
    for (const transaction of this.unfinished) {
      this.deliver({
        ...transaction,
        ...this.proof,
        finish: async () => void this.unfinished.splice(this.unfinished.indexOf(transaction), 1),
      });
    }
  }
}

describe("on a phone", () => {
  const verified = {
    Successful: true,
    ErrorCode: 0,
    ReceiptContents: "contents",
    ReceiptSignature: "signature",
  };
  let store: TestStore;
  let iap: IAPManager;
  let verify: ReturnType<typeof vi.fn<(body: Record<string, unknown>) => unknown>>;
  let shop: ReturnType<typeof startShop>;

  // Lets pending promise chains run out. It needs real timers: under fake ones this timeout would
  // not fire by itself.
  const settle = () => new Promise((resolve) => setTimeout(resolve));
  // Reads the current shop, so it also works after a test has started another one.
  const countedOf = (action: string) =>
    shop.counted.filter(([name]) => name === action).map(([, properties]) => properties);

  beforeEach(async () => {
    // A fresh storage for each test, which still outlives a restart of the simulation within one.
    const stored = new Map<string, string>();
    undo.push(
      replaceService(webStorage, {
        get: (key) => stored.get(key) ?? null,
        set: (key, value) => Boolean(stored.set(key, value)),
      }),
    );
    store = new TestStore();
    vi.stubGlobal("CdvPurchase", { store });
    verify = vi.fn(() => verified);
    undo.push(
      replaceService(http, {
        request: async ({ data }) => {
          const answer = await verify(JSON.parse(data!));
          // A number stands for a bare HTTP status such as 503; anything else is the body of a
          // 200. A rejected promise passes through as a network failure.
          return typeof answer === "number" ? { status: answer, data: "" } : { status: 200, data: answer };
        },
      }),
    );
    shop = startShop("android");
    iap = createIAPManager();
  });

  // Runs outside the nested group because the game must not be initialized yet. Both orders are
  // delivered twice before the start, yet bring 100 gems each, once.
  test("what arrives before the game has started waits for it, and is given once however often it comes", async () => {
    store.approve("order-1");
    store.approve("order-2");
    await iap.init();
    store.deliverAll();
    await settle();
    expect([shop.gems(), store.unfinished.length]).toEqual([0, 2]);
    services.initialized = true;
    await settle();
    expect([shop.gems(), store.unfinished.length]).toEqual([200, 0]);

    // The store offers a purchase that the player already has. It is finished without another
    // grant, and the count of two below shows that the service isn't asked again.
    store.approve("order-1");
    await settle();
    expect([shop.gems(), store.unfinished.length]).toEqual([200, 0]);
    expect(verify).toHaveBeenCalledTimes(2);
  });

  describe("in the running game", () => {
    // It can't be undone, so what concerns the start comes first.
    beforeEach(() => {
      services.initialized = true;
    });

    test("the store's price is shown, and its approval brings what was ordered", async () => {
      const prices: (string | undefined)[] = [];
      // The effect runs once before init and once when the products are published. Exactly two
      // entries prove that the list price is never shown in between.
      const stop = effect(() => void prices.push(iap.getProduct("template_2")?.localizedPrice));
      expect(await iap.init()).toBe(true);
      stop();
      expect(prices).toEqual([undefined, "4,99 €"]);
      const product = { id: PACK_ID, type: "consumable", platform: "android-playstore" };
      // Two templates are bound to this id, but the store hears of it once.
      expect(store.register).toHaveBeenCalledExactlyOnceWith([product]);
      expect(iap.getProduct("template_2")).toMatchObject({ localizedPrice: "4,99 €", localCurrency: "EUR" });
      expect(await iap.purchaseConsumable("template_2", "shop")).toEqual({ successful: true });
      // The accepted order alone brings nothing; the gems come with the approval.
      expect(shop.gems()).toBe(0);
      store.approve("order-1");
      await settle();
      // ContentId must be template_2, the one ordered. Looked up by store id alone, PACK would be
      // found first, as it precedes it in the catalogue.
      expect(verify).toHaveBeenCalledExactlyOnceWith({
        DeviceId: "device",
        Platform: "Android",
        AppId: 417,
        GameSessionToken: "game",
        UserSessionToken: "user",
        AppVersion: "1.0.0",
        DeviceModel: "",
        NativeSkuId: PACK_ID,
        ContentId: "template_2",
        MsrpPennies: 499,
        MetaData: "",
        ReceiptData:
          '{"Store":"GooglePlay","TransactionID":"order-1","Payload":"{\\"json\\":\\"{}\\",\\"signature\\":\\"signed\\"}"}',
        TransactionId: "order-1",
      });
      expect([shop.gems(), store.unfinished]).toEqual([100, []]);
      expect(countedOf("iap_transaction_completed")).toEqual([
        {
          entity_template_name: "template_2",
          trigger: "shop",
          msrp: 4.99,
          product_id: PACK_ID,
          local_price: "4,99 €",
          local_currency: "EUR",
          tx_id: "order-1",
        },
      ]);
      expect(shop.analytics.logRevenue).toHaveBeenCalledExactlyOnceWith(PACK_ID, 4.99, 1);
      // Revenue is reported as the list price, 499 / 100 in USD, although the player saw a price
      // in euros.
      expect(shop.adjust.trackRevenue).toHaveBeenCalledExactlyOnceWith("purchase", 4.99, "USD", "order-1");
      expect(getLastIapAttempt()).toMatchObject({ txId: "order-1", outcome: "granted", serverStatus: 200 });
    });

    // Each answer leaves the receipt unjudged. Code 1001 marks a call that got no usable reply,
    // and 1003 a reply that lacks the receipt's contents or signature.
    test.each([
      ["the service is out of order", () => 503, "1001"],
      ["its answer is cut short", () => ({ Successful: true, ReceiptContents: "contents" }), "1003"],
      ["it can't tell", () => ({ Successful: false, ErrorCode: 1000 }), "1003"],
      ["it doesn't say why not", () => ({ Successful: false }), "1003"],
      ["its answer makes no sense", () => ({ Successful: false, ErrorCode: 0 }), "1003"],
      ["the network is gone", () => Promise.reject(new Error("offline")), "1001"],
    ])("nothing that was paid for gets lost while %s", async (_, answer, tx_error) => {
      await iap.init();
      await iap.purchaseConsumable("template_2", "shop");
      verify.mockImplementation(answer);
      store.approve("order-1");
      await settle();
      // Not granted, but still held by the store, which is what makes the recovery below possible.
      expect([shop.gems(), store.unfinished.length]).toEqual([0, 1]);
      expect(countedOf("iap_transaction_failed")).toMatchObject([{ tx_error, tx_id: "order-1" }]);

      verify.mockReturnValue(verified);
      expect(await iap.recoverPurchases()).toBe(true);
      await settle();
      // Recovery both retries what waits and makes the store deliver again; 100 rather than 200
      // gems shows that the two don't add up.
      expect([shop.gems(), store.unfinished.length]).toEqual([100, 0]);
      // The failed check leaves the order in the book, so the retry still knows which template was
      // meant.
      expect(verify.mock.lastCall![0].ContentId).toBe("template_2");
    });

    test("what nobody can judge yet is tried again, ever more rarely, with the receipt of then", async () => {
      // Comes before the shop starts, so that the retry timers set later are fake too.
      vi.useFakeTimers();
      shop = startShop("ios");
      iap = createIAPManager();
      await iap.init();
      const isNew = ({ ReceiptData }: Record<string, unknown>) => String(ReceiptData).includes("with it");
      // Without a receipt even a refusal isn't the last word.
      verify.mockImplementation((body) => (isNew(body) ? verified : { Successful: false, ErrorCode: 7 }));
      // With no proof and no App Store receipt, the service is sent an empty ReceiptData.
      Object.assign(store, { proof: {}, appStoreReceipt: null });
      store.approve("apple-1");
      // Repeated deliveries of one transaction must not each start their own series of tries.
      for (let again = 0; again < 5; again++) store.deliverAll();
      // One hour passes. Between 11 and 19 calls show that the tries go on but are spaced out, and
      // the failure is counted only for the first.
      await vi.advanceTimersByTimeAsync(3_600_000);
      expect([shop.gems(), store.unfinished.length]).toEqual([0, 1]);
      expect(verify.mock.calls.length).toBeGreaterThan(10);
      expect(verify.mock.calls.length).toBeLessThan(20);
      expect(countedOf("iap_transaction_failed")).toHaveLength(1);

      store.appStoreReceipt = "with it";
      // Five minutes must be enough for the next try, which loads the receipt anew and finds it.
      await vi.advanceTimersByTimeAsync(300_000);
      expect([shop.gems(), store.unfinished]).toEqual([100, []]);
      expect(countedOf("iap_transaction_completed")).toHaveLength(1);
    });

    test("a network that comes back brings what was paid for, unless the player is elsewhere", async () => {
      await iap.init();
      verify.mockRejectedValue(new Error("offline"));
      store.approve("order-1");
      // Goes offline first, because only a change of the signal makes the manager's effect run
      // again.
      isOnline.value = false;
      await settle();
      verify.mockReset().mockReturnValue(verified);
      // This alone must bring the purchase: the store delivers nothing anew here.
      isOnline.value = true;
      await settle();
      expect([shop.gems(), store.unfinished]).toEqual([100, []]);
      // With the simulation stopped, the new transaction is neither verified nor finished. The
      // single verify call is the one for order-1, counted since the reset.
      vi.spyOn(services.simulation, "stopped", "get").mockReturnValue("elsewhere");
      store.approve("order-2");
      await settle();
      expect([verify.mock.calls.length, store.unfinished.length]).toEqual([1, 1]);
    });

    test.each([false, true])(
      "what another device saved the player without comes back once, and brings revenue once (the store still has it: %s)",
      async (isHeld) => {
        await iap.init();
        store.approve("order-1");
        await settle();
        // The same id but an empty wallet, as if another device had saved the player without the
        // purchase. The id has to match, because the record of what was bought here is stored
        // under it.
        const foreign = new Player(create(PlayerSchema, { id: BigInt(shop.player.id) }));
        gameState.player = foreign;
        if (isHeld) store.approve("order-1");
        await settle();
        // Two starts: the first has to bring the purchase back, and the second must not bring it
        // again.
        for (let start = 0; start < 2; start++) {
          provide("simulation", new SimulationManager());
          await services.simulation.init();
          await settle();
          services.simulation.abandonAndStop();
        }
        expect([foreign.getWalletBalance(GEMS), foreign.getIAPPurchaseCount()]).toEqual([100, 1]);
        // The one report is from the original purchase; giving it again adds none.
        expect(shop.analytics.logRevenue).toHaveBeenCalledOnce();
      },
    );

    test("what the player has got is settled once they are saved with it", async () => {
      await iap.init();
      // The grant succeeds but the save fails, so the transaction stays open. The redelivery adds
      // no second 100 gems, and it is finished only after a save that works.
      services.simulation.forceSaveNow = async () => false;
      store.approve("order-1");
      await settle();
      store.deliverAll();
      await settle();
      expect([shop.gems(), store.unfinished.length]).toEqual([100, 1]);
      services.simulation.forceSaveNow = async () => true;
      store.deliverAll();
      await settle();
      expect([shop.gems(), store.unfinished.length]).toEqual([100, 0]);
    });

    test("a receipt that the service refuses is settled without a grant", async () => {
      await iap.init();
      // Code 7 is a clear refusal, and here a receipt was sent. So the transaction is finished,
      // unlike in the test where the receipt was missing.
      verify.mockReturnValue({ Successful: false, ErrorCode: 7 });
      store.approve("forged");
      await settle();
      expect([shop.gems(), store.unfinished]).toEqual([0, []]);
      expect(getLastIapAttempt()).toMatchObject({
        serverErrorCode: 7,
        outcome: "verify failed",
        granted: false,
      });
    });

    test.each([
      ["receipt", '{"Store":"AppleAppStore","TransactionID":"apple-1","Payload":"receipt"}'],
      [null, ""],
    ])("the App Store's %s is what the service judges", async (appStoreReceipt, ReceiptData) => {
      startShop("ios");
      iap = createIAPManager();
      await iap.init();
      // Changed after init, so the expected ReceiptData also shows that the receipt is loaded at
      // delivery and not kept from the start.
      Object.assign(store, { proof: {}, appStoreReceipt });
      store.approve("apple-1");
      await settle();
      expect(verify.mock.lastCall![0]).toMatchObject({ Platform: "IPhonePlayer", ReceiptData });
    });

    test("what the game doesn't know stays with the store", async () => {
      await iap.init();
      // No product in the catalogue has this id, so there is nothing to verify it as. It must not
      // be finished either, or the store would stop delivering it.
      store.approve("order-1", "com.example.game.newer");
      await settle();
      expect([verify.mock.calls.length, store.unfinished.length]).toEqual([0, 1]);
    });

    test("an order that the store refuses is over, and says why", async () => {
      await iap.init();
      store.refusal = { code: 6777006 };
      const errorReason = "Error code: 6777006";
      expect(await iap.purchaseConsumable(PACK_NAME, "shop")).toEqual({ successful: false, errorReason });
      expect(countedOf("iap_transaction_failed")).toMatchObject([
        { trigger: "shop", tx_error: "6777006", tx_error_message: errorReason },
      ]);
      // The store no longer knows the product while the game still lists it, hence an error other
      // than "Unknown product".
      store.knownId = "";
      expect(await iap.purchaseConsumable(PACK_NAME)).toMatchObject({
        errorReason: "Product not found in store",
      });
    });

    // A missing store ends init before loading is marked complete; a closed one fails during the
    // start, which does complete it. Either way no products are published, so each purchase is
    // refused as unknown.
    test.each([
      ["missing", () => vi.stubGlobal("CdvPurchase", undefined), false],
      ["closed", () => Object.assign(store, { products: [], errors: [{ code: 1 }] }), true],
    ])("a store that is %s sells nothing", async (_, change, hasCompletedLoading) => {
      change();
      expect(await iap.init()).toBe(false);
      expect(iap.hasCompletedLoading).toBe(hasCompletedLoading);
      expect(await iap.purchaseConsumable(PACK_NAME)).toMatchObject({
        errorReason: `Unknown product: ${PACK_NAME}`,
      });
    });
  });
});

describe("in a browser", () => {
  const world = new TestBackend();
  let guest: Guest;
  beforeEach(async () => {
    await world.start();
    services.initialized = true;
    // Undone in reverse, so the endpoint is restored before the backend closes.
    undo.push(() => world.close(), replaceService(buildSettings, { baseEndpoint: world.origin }));
    guest = await world.newGuest();
  });

  test("the backend verifies a purchase, and the player has it when the shop hears of it", async () => {
    // The backend doesn't know this token, so the first purchase must fail.
    const account = { gameSessionToken: "of the start" };
    const { gems } = startShop("web", account);
    const iap = createIAPManager();
    await iap.init();
    expect(iap.getAllProducts().map(({ templateName }) => templateName)).toEqual([PACK_NAME, "template_2"]);
    // In the browser the binding gets no bundle prefix, and the price is the list price: 499 cents
    // become $4.99.
    expect(iap.getProduct(PACK_NAME)).toMatchObject({ nativeProductId: "pack", localizedPrice: "$4.99" });
    expect(await iap.purchaseConsumable(PACK_NAME)).toEqual({
      successful: false,
      errorReason: "Verification failed: errorCode=1003",
    });
    // Swapped while the manager lives on: the second purchase succeeds only if the token is read
    // anew for each one.
    Object.assign(services.userAccount, { gameSessionToken: guest.gameToken });
    expect(await iap.purchaseConsumable(PACK_NAME)).toEqual({ successful: true });
    // Checked without waiting: on the web a successful answer means that the grant is already
    // there. The total of 100 also shows that the failed attempt gave nothing.
    expect(gems()).toBe(100);
    expect(await iap.purchaseConsumable("template_3")).toMatchObject({
      errorReason: "Unknown product: template_3",
    });
  });
});
