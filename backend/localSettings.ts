import { buildSettings } from "../src/core/settings/buildSettings";

/** What a deployment would set for itself. These values serve play on one machine. */
export const localSettings = {
  signingConstant: buildSettings.socialSigningConstant,
  productId: 42,
  productName: "Vennmoor",
  environmentName: "dev",
  manifestVersion: "1.0.0",
  country: "Germany",
  countryIso: "DE",
  city: "Berlin",
};
