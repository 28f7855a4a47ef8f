import { Log } from "../../core/log";
import { provide, services } from "../../core/services";
import { AnalyticsManager } from "../../monetization/analytics/analyticsManager";
import { ComplianceManager } from "../../monetization/consent/complianceManager";
import { createIAPManager } from "../../monetization/purchases/createIapManager";
import { OrderManager } from "../../monetization/purchases/orderManager";

export function initAnalytics(): void {
  const analytics = new AnalyticsManager();
  provide("analytics", analytics);
  analytics.init(services.gameConstants.amplitudeApiKey);
  analytics.loadInstrumentationConfig(services.discovery.instrumentsConfig);
}

export async function initCompliance(): Promise<void> {
  provide("compliance", new ComplianceManager());
  await services.compliance.init();
  Log.Info("[ServiceLocator] ComplianceManager initialized");
}

export async function initPurchases(): Promise<void> {
  Log.Info("[IAPInit] starting IAP initialization");
  provide("orders", new OrderManager());
  provide("iap", createIAPManager());
  const { iap } = services;
  Log.Info("[ServiceLocator] IAPManager registered");
  if (await iap.init()) Log.Info(`[IAPInit] IAP ready — ${iap.getAllProducts().length} products loaded`);
  else Log.Warn("[IAPInit] IAP initialization failed (purchases will be unavailable)");
}

export const initAdMediation = () => services.adMediation.init();
