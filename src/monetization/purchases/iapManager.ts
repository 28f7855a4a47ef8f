import { Log } from "../../core/log";
import { services } from "../../core/services";
import type { IAPComponent } from "../../schema/generated/game_pb";

declare module "../../core/services" {
  interface Services {
    iap: IAPManager;
  }
}

export interface IapProduct {
  templateName: string;
  iapComponent: IAPComponent;
  /** As the store knows it. */
  nativeProductId: string;
  /** With its currency, as the store writes it for this player. */
  localizedPrice: string;
  localCurrency: string;
  msrpPennies: number;
}

export interface PurchaseResult {
  successful: boolean;
  errorReason?: string;
}

/** Sells what the game offers for money, through the store of the device. */
export interface IAPManager {
  readonly hasCompletedLoading: boolean;
  /** Answers whether there is a store. */
  init(): Promise<boolean>;
  /**
   * In phones it succeeds as soon as the order is placed; the player gets what they paid for when the store has
   * approved the order and the backend has verified it. `trigger` tells where the order was given.
   */
  purchaseConsumable(templateName: string, trigger?: string): Promise<PurchaseResult>;
  getProduct(templateName: string): IapProduct | undefined;
  getAllProducts(): IapProduct[];
  /** Lets the store deliver once more what it still owes the player. */
  recoverPurchases(): Promise<boolean>;
}

/** Everything for sale, at its list price. A product is known by its binding to the first of the platforms. */
export function readCatalogue(tag: string, platformKeys: string[], idPrefix = ""): IapProduct[] {
  const templates = services.content.getTemplatesByTag("IAP");
  Log.Info(`${tag} found ${templates.length} IAP templates`);
  const products: IapProduct[] = [];
  for (const { entityTemplateId, components } of templates) {
    const { iap } = components;
    const binding = platformKeys.map((key) => iap?.nativeBindings[key]).find(Boolean);
    if (!iap || !binding) continue;
    products.push({
      templateName: entityTemplateId,
      iapComponent: iap,
      nativeProductId: idPrefix + binding,
      localizedPrice: formatPrice(iap.msrpPennies),
      localCurrency: "USD",
      msrpPennies: iap.msrpPennies,
    });
  }
  return products;
}

/** A list price, where no store has said its own. */
export const formatPrice = (cents: number): string => `$${(cents / 100).toFixed(2)}`;
