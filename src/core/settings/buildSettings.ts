/**
 * What a build is told from outside, by environment variables that begin with VITE_. The values here serve
 * local play, for the game and for its local backend alike; none belongs to a real service.
 */
const given: Record<string, string | undefined> = import.meta.env ?? globalThis.process?.env ?? {};

export const buildSettings = {
  /** Made by `vite build --mode release`. */
  isRelease: given.MODE === "release",
  /** Empty: the backend is on the page's own address. Given without a scheme, it is reached by https. */
  baseEndpoint: given.VITE_BASE_ENDPOINT ?? "",
  logHost: given.VITE_LOG_HOST ?? "logs.example.com",
  /** Empty: nothing is shipped. */
  logToken: given.VITE_LOG_TOKEN ?? "",
  logTag: given.VITE_LOG_TAG ?? "vennmoor",
  /** Shared with the social service, which checks it on every request. */
  socialSigningConstant: given.VITE_SOCIAL_SIGNING_CONSTANT ?? "5d0c7e1b94fa4c2f8a63e7d1b0295c6e",
  savePassPhrase: given.VITE_SAVE_PASS_PHRASE ?? "fedcba9876543210fedcba9876543210",
  saveSalt: given.VITE_SAVE_SALT ?? "local-harbour",
  termsAddress: given.VITE_TERMS_ADDRESS ?? "https://example.com/terms",
  privacyAddress: given.VITE_PRIVACY_ADDRESS ?? "https://example.com/privacy",
  offerWallHost: given.VITE_OFFER_WALL_HOST ?? "offers.example.com",
  clockOffsetKey: "vennmoor_time_offset",
};

/** An address given with its scheme is used as it is; without one, https. A path is to follow: no slash at its end. */
export function withScheme(address: string): string {
  const place = address.replace(/\/+$/, "");
  return /^[a-z]+:\/\//i.test(place) ? place : `https://${place}`;
}
