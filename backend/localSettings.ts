/**
 * What a deployment would set for itself. These values serve play on one machine; the local build of the
 * game carries the same signing constant.
 */
export const localSettings = {
  signingConstant: "5d0c7e1b94fa4c2f8a63e7d1b0295c6e",
  productId: 42,
  productName: "Vennmoor",
  environmentName: "dev",
  manifestVersion: "1.0.0",
  country: "Germany",
  countryIso: "DE",
  city: "Berlin",
};
