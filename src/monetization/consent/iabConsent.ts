/*
 * Reads the consent texts and numbers that the platform's kit stores, and turns them into lists of
 * ids. Single reads go through one helper that gives null off a native device and on failure
 * alike, so callers can't tell a missing value from an unreadable one. The lists of digits and the
 * additional consent string are parsed separately, and malformed ids are dropped instead of
 * failing the whole text.
 */
import { Log } from "../../core/log";
import { device } from "../../platform/device";
import { keyValueStore } from "../../platform/keyValueStore";
import { kitTexts } from "../../platform/kitTexts";

// The consent platform writes the player's choices down in the form that the advertising industry agreed on.

export const IAB_KEY_CMP_SDK_ID = "IABTCF_CmpSdkID";
export const IAB_KEY_CMP_SDK_VERSION = "IABTCF_CmpSdkVersion";
export const IAB_KEY_POLICY_VERSION = "IABTCF_PolicyVersion";
export const IAB_KEY_GDPR_APPLIES = "IABTCF_gdprApplies";
export const IAB_KEY_PURPOSE_ONE_TREATMENT = "IABTCF_PurposeOneTreatment";
export const IAB_KEY_USE_NON_STANDARD_TEXTS = "IABTCF_UseNonStandardTexts";
export const IAB_KEY_PUBLISHER_COUNTRY_CODE = "IABTCF_PublisherCC";
export const IAB_KEY_PURPOSE_CONSENTS = "IABTCF_PurposeConsents";
const IAB_KEY_AC_STRING = "IABTCF_AddtlConsent";

/** Texts with one digit for each id: 1 where the player agreed. */
const idLists = {
  vendorConsentIDs: "IABTCF_VendorConsents",
  vendorLegitimateInterestIDs: "IABTCF_VendorLegitimateInterests",
  purposeConsentIDs: IAB_KEY_PURPOSE_CONSENTS,
  purposeLegitimateInterestIDs: "IABTCF_PurposeLegitimateInterests",
  publisherConsentIDs: "IABTCF_PublisherConsent",
  publisherLegitimateInterestIDs: "IABTCF_PublisherLegitimateInterests",
  publisherCustomPurposesConsentIDs: "IABTCF_PublisherCustomPurposesConsents",
  publisherCustomPurposesLegitimateInterestIDs: "IABTCF_PublisherCustomPurposesLegitimateInterests",
};

/**
 * Derived from the keys above, so a new entry there appears in the type and in the result without
 * further changes.
 */
type TransparencyAndConsentData = Record<keyof typeof idLists, number[]>;

interface AdditionalConsentData {
  version: number;
  userConsentedIds: number[];
  disclosedIds: number[];
}

export const getIABString = (key: string): Promise<string | null> => read("string", kitTexts, key);

/** -1 where developers set no number. Android ends an app that asks for the platform's own as a text. */
export async function getIABInt(key: string): Promise<number> {
  // A missing value becomes NaN and then -1, so a stored -1 looks the same as none. A stored "0"
  // stays 0.
  const value = Number.parseInt((await read("int", keyValueStore, key)) ?? "", 10);
  return Number.isNaN(value) ? -1 : value;
}

async function read(kind: string, store: Pick<typeof kitTexts, "get">, key: string): Promise<string | null> {
  if (!device.isNative) return null;
  try {
    // The await keeps a rejection inside this try; returning the bare promise would let it pass
    // the catch.
    return await store.get(key);
  } catch (error) {
    Log.Error(`[IABUtils] failed to fetch IAB ${kind}, key: ${key} — ${error}`);
    return null;
  }
}

/**
 * Never rejects because of the store: a failed write is only logged, and the caller does not learn
 * of it.
 */
export async function setIABInt(key: string, value: number): Promise<void> {
  if (!device.isNative) {
    Log.Warn("[IABUtils] setIABInt is a no-op on web");
    return;
  }
  try {
    await keyValueStore.set(key, String(value));
  } catch (error) {
    Log.Error(`[IABUtils] failed to set IAB int, key: ${key} value: ${value} — ${error}`);
  }
}

/** Ids count from 1. */
const getTCStringIDs = (bits: string | null): number[] =>
  [...(bits ?? "")].flatMap((bit, index) => (bit === "1" ? [index + 1] : []));

/** Null where there is no consent platform. */
export async function getTransparencyAndConsentData(): Promise<TransparencyAndConsentData | null> {
  if (!device.isNative) return null;
  // All reads start together. A text "0110001" becomes [2, 3, 7], and a missing one becomes an
  // empty list, not null.
  const lists = Object.entries(idLists).map(async ([name, key]) => [
    name,
    getTCStringIDs(await getIABString(key)),
  ]);
  return Object.fromEntries(await Promise.all(lists));
}

export const getAdditionalConsentData = async (): Promise<AdditionalConsentData | null> =>
  parseAdditionalConsentString(await getIABString(IAB_KEY_AC_STRING));

/** Reads texts like "2~1.35.41~dv.9.21": a version, the ids that the player agreed to, and those they were shown. */
export function parseAdditionalConsentString(text: string | null): AdditionalConsentData | null {
  if (!text) return null;
  // split gives at least one piece, so head exists; the other two may be absent, and anything
  // after a third "~" is ignored.
  const [head, consented = "", disclosed = ""] = text.split("~");
  const version = Number.parseInt(head!, 10);
  if (Number.isNaN(version)) {
    Log.Error(`[IABUtils] AC string version is not a number: ${text}`);
    return null;
  }
  return {
    version,
    userConsentedIds: numbersOf(consented.split(".")),
    disclosedIds: disclosed ? parseDisclosedIds(disclosed, text) : [],
  };
}

/**
 * The full text is passed along only for the log.
 */
function parseDisclosedIds(disclosed: string, text: string): number[] {
  const [prefix, ...ids] = disclosed.split(".");
  // Only warns: the prefix is still right, so the next line returns an empty list.
  if (disclosed === "dv.") Log.Warn(`[IABUtils] AC string Disclosed IDs has 'dv.' but no ids after: ${text}`);
  if (prefix === "dv") return numbersOf(ids);
  Log.Error(`[IABUtils] AC string Disclosed IDs format is incorrect: ${text}`);
  return [];
}

/**
 * Empty pieces must go before the conversion, since Number("") is 0 and would pass as an id:
 * "1.x..35" gives [1, 35].
 */
const numbersOf = (pieces: string[]) =>
  pieces
    .filter(Boolean)
    .map(Number)
    .filter((id) => !Number.isNaN(id));
