/*
 * Plays the phone's part for the bridge: a table from "Plugin.method" to a function whose return
 * value becomes the answer to the page. What the phone remembers, such as preferences, secrets and
 * the store's listener, lives in the closure of one `createPhone` call, so two phones share
 * nothing. The sleepy phone wraps the same table and holds back some of its plugins.
 */
import type { NativeSide } from "./bridge";

/** What the store asks for one thing, in the player's own money. */
export const PRICE = "2,49 €";

/**
 * An Android phone with everything that the game hopes for. Purchases are approved at once. `kitTexts` is what the kits
 * have written down, each under its group and key.
 */
export function createPhone(kitTexts: Record<string, string> = {}): NativeSide {
  // The keys of `kitTexts` must look as `place` builds them: group "a" and key "b" make "a b".
  const preferences = new Map<unknown, unknown>(Object.entries(kitTexts));
  let group: unknown;
  const place = (key: unknown) => (group ? `${group} ${key}` : key);
  // Found by the full key that the page sends, so the group of the preferences has no bearing on
  // them.
  const secrets = new Map<unknown, unknown>();
  // Unset until the page calls `setListener`; a purchase before that throws, and the bridge
  // answers it as failed.
  let tellStore: (message: object) => void;
  return {
    "App.getInfo": () => ({ id: "com.example.vennmoor", name: "Vennmoor", build: "1", version: "1.0.107" }),
    "Device.getInfo": () => ({ model: "Pixel 8", manufacturer: "Google", operatingSystem: "android" }),
    "Network.getStatus": () => ({ connected: true, connectionType: "wifi" }),
    "Mute.isMuted": () => ({ value: false }),

    "Preferences.configure": ({ options }) => {
      // Holds for every later get, set and remove. What was stored under another group stays, but
      // is out of reach until that group is set again.
      group = options.group;
    },
    "Preferences.get": ({ options }) => ({ value: preferences.get(place(options.key)) ?? null }),
    "Preferences.set": ({ options }) => void preferences.set(place(options.key), options.value),
    "Preferences.remove": ({ options }) => void preferences.delete(place(options.key)),
    "SecureStorage.internalGetItem": ({ options }) => ({ data: secrets.get(options.prefixedKey) ?? null }),
    "SecureStorage.internalSetItem": ({ options }) => void secrets.set(options.prefixedKey, options.data),
    "SecureStorage.internalRemoveItem": ({ options }) => ({ success: secrets.delete(options.prefixedKey) }),

    "CapacitorHttp.request": async ({ options }) => {
      const { url, method, headers, data } = options as Record<"url" | "method" | "data", string> & {
        headers: Record<string, string>;
      };
      // The backend on this machine can't check what a store has signed.
      const body = data?.replace(/("ReceiptData":)"(?:[^"\\]|\\.)*"/, '$1"web-simulated-receipt"');
      // Sent from the test's process, so the page's cross-origin rules don't apply. A status like
      // 404 is passed on as an answer, but a body that isn't JSON throws and reaches the page as
      // an error.
      const answer = await fetch(url, { method, headers, body });
      return { status: answer.status, data: await answer.json(), headers: {}, url };
    },

    "PushNotifications.requestPermissions": () => ({ receive: "granted" }),
    "PushNotifications.checkPermissions": () => ({ receive: "granted" }),
    "PushNotifications.register": ({ fire }) => fire("registration", { value: "token" }),
    "FCM.getToken": () => ({ token: "token" }),
    "LocalNotifications.requestPermissions": () => ({ display: "granted" }),
    "LocalNotifications.checkPermissions": () => ({ display: "granted" }),
    "LocalNotifications.getPending": () => ({ notifications: [] }),

    "AdMob.requestConsentInfo": () => ({
      status: "NOT_REQUIRED",
      canRequestAds: true,
      privacyOptionsRequirementStatus: "NOT_REQUIRED",
    }),
    "AppLovinMAX.initialize": () => ({ countryCode: "DE" }),
    "Adjust.getAdid": () => "adid",
    "Adjust.getGoogleAdId": () => "google-ad-id",

    "InAppBillingPlugin.init": () => {},
    "InAppBillingPlugin.getPurchases": () => {},
    "InAppBillingPlugin.getStorefront": () => "DE",
    "InAppBillingPlugin.setListener": ({ tell }) => {
      // Kept for later, as `tell` may be called many times. The bridge also answers this call
      // itself, with nothing in it.
      tellStore = tell;
    },
    "InAppBillingPlugin.getAvailableProducts": ({ args }) =>
      (args[0] as string[]).map((productId) => ({
        productId,
        title: productId,
        description: "",
        product_type: "inapp",
        product_format: "v11.0",
        formatted_price: PRICE,
        price_amount_micros: 2_490_000,
        price_currency_code: "EUR",
      })),
    "InAppBillingPlugin.buy": ({ args }) => {
      const order = { orderId: "GPA.1", productIds: [args[0]], purchaseToken: "bought" };
      const purchase = { ...order, getPurchaseState: 1, signature: "signed", receipt: JSON.stringify(order) };
      // The purchase reaches the page through the listener, ahead of the empty answer to `buy`
      // itself.
      tellStore({ type: "purchasesUpdated", data: { purchases: [purchase] } });
    },
  };
}

/** The same phone, on which store, ads and attribution don't answer until they are woken. */
export function createSleepyPhone(): { side: NativeSide; wake(): void } {
  const kits = /^(InAppBillingPlugin|AdMob|AppLovinMAX|Adjust)\./;
  let wake = () => {};
  // The promise runs its function at once, so `wake` is already the real one when it is returned
  // below.
  const isAwake = new Promise<void>((resolve) => {
    wake = resolve;
  });
  // The whole call waits, not just its answer: a listener set during sleep is noted only on
  // waking, and calls then run in the order they came. After that they pass without delay.
  // `addListener` is handled by the bridge and never waits.
  const late = Object.entries(createPhone()).map(([method, run]): [string, NativeSide[string]] => [
    method,
    kits.test(method) ? (call) => isAwake.then(() => run(call)) : run,
  ]);
  return { side: Object.fromEntries(late), wake };
}
