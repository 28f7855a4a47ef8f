/*
 * Picks the IAP manager by platform: the two phones share one class and differ in the store passed
 * in, and anything else sells through the web.
 */
import { device } from "../../platform/device";
import type { IAPManager } from "./iapManager";
import { PhoneIAPManager } from "./phoneIapManager";
import { appStore, googlePlay } from "./phoneStores";
import { WebIAPManager } from "./webIapManager";

/** For the store of this device. */
export function createIAPManager(): IAPManager {
  if (device.platform === "ios") return new PhoneIAPManager(appStore);
  if (device.platform === "android") return new PhoneIAPManager(googlePlay);
  return new WebIAPManager();
}
