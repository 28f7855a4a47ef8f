import { isProvided, services } from "../../core/services";
import type { LimitedTimeOfferComponent } from "../../schema/generated/game_pb";

/** What the offered things cost at other times, as the store writes prices; empty when nobody knows. */
export function resolveOriginalPrice(offer: LimitedTimeOfferComponent): string {
  return (
    localizedPrice(offer.normalIapEntityTemplateId) ||
    computeOriginalFromDiscount(localizedPrice(offer.iapEntityTemplateId), offer.realDiscountPercentage)
  );
}

function localizedPrice(templateId: number): string {
  const name = services.content.resolveEntityName(templateId);
  return (name && isProvided("iap") && services.iap.getProduct(name)?.localizedPrice) || "";
}

/** Raised to a whole amount. The discount is a part of 1. */
export function computeOriginalFromDiscount(price: string, discount: number): string {
  const [amountText] = price.match(/[.,]?\d([\d.,\s'’]*\d)?/) ?? [];
  if (!amountText || !(discount > 0 && discount < 1)) return "";
  const amount = parseLocalizedAmount(amountText);
  if (amount === 0) return "";
  // Stored fractions have some seven digits: what follows them would raise 10 to 11.
  const original = amount / (1 - Number(discount.toPrecision(6)));
  return price.replace(amountText, String(Math.ceil(Number(original.toFixed(4)))));
}

/** Only two digits at the end can be decimals: all other marks group the thousands. */
const parseLocalizedAmount = (text: string): number =>
  Number(text.replace(/\D/g, "")) / (/[.,]\d\d$/.test(text) ? 100 : 1);
