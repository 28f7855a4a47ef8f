import { Log } from "../../core/log";
import { provide, services } from "../../core/services";
import { AnalyticsManager } from "../../monetization/analytics/analyticsManager";
import { ComplianceManager } from "../../monetization/consent/complianceManager";
import { createIAPManager } from "../../monetization/purchases/createIapManager";
import { OrderManager } from "../../monetization/purchases/orderManager";
import { FpsTracker } from "./fpsTracker";

export function initAnalytics(): void {
  const analytics = new AnalyticsManager();
  provide("analytics", analytics);
  analytics.init(services.gameConstants.amplitudeApiKey);
  // How smoothly the start itself is drawn counts too.
  new FpsTracker().start();
  analytics.loadInstrumentationConfig(services.discovery.instrumentsConfig);
}

export async function initCompliance(): Promise<void> {
  provide("compliance", new ComplianceManager());
  await services.compliance.init();
  Log.Info("[ServiceLocator] ComplianceManager initialized");
  const { adjustIosKey, adjustAndroidKey } = services.gameConstants;
  services.adjust.init(adjustIosKey, adjustAndroidKey);
}

/** The lobby doesn't wait for the store, which may take as long as it likes: the shop fills itself. */
export function initPurchases(): void {
  provide("orders", new OrderManager());
  provide("iap", createIAPManager());
  const { iap } = services;
  Log.Info("[ServiceLocator] IAPManager registered");
  iap.init().then(
    (isReady) => {
      if (isReady) Log.Info(`[IAPInit] IAP ready — ${iap.getAllProducts().length} products loaded`);
      else Log.Warn("[IAPInit] IAP initialization failed (purchases will be unavailable)");
    },
    (error) => Log.Warn(`[IAPInit] IAP initialization threw: ${error}`),
  );
}

/** Nor does it wait for the ad network. */
export function initAdMediation(): void {
  services.adMediation.init().catch((error) => Log.Warn(`[AdMediation] initialization threw: ${error}`));
}
