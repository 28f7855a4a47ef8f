/*
 * Asks Capacitor once, while the module loads, where the app runs; adapters pick their native or
 * browser side by it.
 */
import { Capacitor } from "@capacitor/core";

export type PlatformName = "ios" | "android" | "web";

export const device = {
  platform: Capacitor.getPlatform() as PlatformName,
  isNative: Capacitor.isNativePlatform(),
  userAgent: globalThis.navigator?.userAgent ?? "",
  language: globalThis.navigator?.language ?? "en",
};
