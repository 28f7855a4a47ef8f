/*
 * Asks the discovery service for the app's details, catalog and configuration, and keeps the
 * answer for the rest of the program. `init` leads to `load`, which stores what `discover`
 * returns; `discover` builds the query, sends it and lets `read` copy the JSON into a fresh
 * result. A failed request is logged and doesn't reject: the result then has `loadedSuccessfully`
 * false. The getters read the kept answer and give empty values until `load` is done. Calling
 * `discover` directly returns a result without touching the kept one.
 */
import { runtime } from "../platform/runtime";
import { Log } from "./log";
import { once } from "./once";
import { twice } from "./pause";
import { isJson, type Json, safeBool, safeDict, safeString } from "./records";
import { getServiceUrl, hasAnswered, nativeRequest } from "./transport";

/**
 * Merges `discovery` into the `Services` type declared elsewhere. It exists for the type checker
 * alone and creates nothing at run time.
 */
declare module "./services" {
  interface Services {
    discovery: DiscoveryManager;
  }
}

export interface GeoIpInformation {
  ip?: string;
  country?: string;
  countryIso?: string;
  city?: string;
}

/** Manifest versions by app version, as pairs or as an object. */
type VersionTable = [appVersion: string, manifestVersion: string][] | Record<string, string>;

export interface PlatformContentConfiguration {
  manifestVersionMapMap?: VersionTable | null;
  manifestVersionMap?: VersionTable | null;
  defaultManifestVersion?: string;
}

/**
 * The index signature has to admit texts because `cdnUrl` falls under it too. Whoever looks up a
 * platform must therefore rule out a string as well as undefined.
 */
export interface AppConfiguration {
  cdnUrl?: string;
  /** Each platform's configuration, under one of several names. */
  [platform: string]: PlatformContentConfiguration | string | undefined;
}

export interface AppDetails {
  productId?: number | string;
  environmentName?: string;
  appConfiguration?: AppConfiguration;
}

/**
 * A member left out counts as true, so `{}` asks for everything; only an explicit false drops a
 * part.
 */
export interface DiscoveryOptions {
  fullCatalog?: boolean;
  includeInstruments?: boolean;
  includeAds?: boolean;
  includeAdsPlatform?: boolean;
  includeMOTDs?: boolean;
  includeXPromos?: boolean;
  includeRC?: boolean;
}

/** No start waits longer. */
const LONGEST_WAIT_MS = 15_000;

/**
 * A function and not a constant, so that each result owns its maps; shared ones would mix the
 * catalogs of separate calls. The casts widen the nulls, because `DiscoveryResult` is derived from
 * this object.
 */
const emptyResult = () => ({
  loadedSuccessfully: false,
  appDetails: null as AppDetails | null,
  productDetails: null as unknown,
  geoIpInformation: null as GeoIpInformation | null,
  catalog: new Map<number, unknown>(),
  catalogSizeLoaded: 0,
  currentTimeNano: "",
  isGeoRestricted: false,
  instrumentsConfig: "",
  adsConfig: "",
  adsPlatformConfig: "",
  motdsConfig: "",
  xPromosConfig: "",
  universalGameConfig: "",
  remoteConfig: new Map<string, unknown>(),
  experiments: new Map<string, unknown>(),
});

export type DiscoveryResult = ReturnType<typeof emptyResult>;

/** Members that are texts, with their keys in the answer. */
const texts = [
  ["currentTimeNano", "currentTimeNano"],
  ["instrumentsConfig", "instrumentsConfiguration"],
  ["adsConfig", "adsConfiguration"],
  ["adsPlatformConfig", "adsPlatformConfiguration"],
  ["motdsConfig", "motdsConfiguration"],
  ["xPromosConfig", "xPromosConfiguration"],
  ["universalGameConfig", "universalGameConfig"],
] as const;

/**
 * Both the query and `onlyTheTime` are built from this table, so an option added here reaches
 * both. The names don't always match: `fullCatalog` is sent as `IncludeCatalog`.
 */
const included: [option: keyof DiscoveryOptions, parameter: string][] = [
  ["fullCatalog", "IncludeCatalog"],
  ["includeInstruments", "IncludeInstruments"],
  ["includeAds", "IncludeAds"],
  ["includeAdsPlatform", "IncludeAdsPlatform"],
  ["includeMOTDs", "IncludeMOTDs"],
  ["includeXPromos", "IncludeXPromos"],
  ["includeRC", "IncludeRC"],
];

/** For whoever asks what time it is. */
export const onlyTheTime: DiscoveryOptions = Object.fromEntries(included.map(([option]) => [option, false]));

/** Where everything is and how it is set today: asked once at each start. */
export class DiscoveryManager {
  /**
   * Starts as an empty result, so the getters need no null check before `load` has finished.
   */
  private answer = emptyResult();
  /** By `runtime.monotonic`. Since then the server's time has gone on. */
  answeredAt = 0;
  initialized = false;

  readonly init = once((appId: number) => this.load(appId));

  private async load(appId: number): Promise<void> {
    this.answer = await this.discover(appId);
    // Taken as soon as the answer is there, since the time that passes from here on has to be
    // added to `currentTimeNano`. It is set after a failed call too.
    this.answeredAt = runtime.monotonic();
    this.initialized = true;
    if (this.answer.loadedSuccessfully) {
      Log.Info(`[DiscoveryManager] initialized — catalog size: ${this.answer.catalogSizeLoaded}`);
    } else {
      Log.Warn("[DiscoveryManager] initialized but discovery call failed");
    }
  }

  /**
   * Null means that `load` hasn't finished. A failed call gives a result as well, so callers must
   * look at `loadedSuccessfully`.
   */
  get result(): DiscoveryResult | null {
    return this.initialized ? this.answer : null;
  }
  get appDetails() {
    return this.answer.appDetails;
  }
  get geoIp() {
    return this.answer.geoIpInformation;
  }
  get currentTimeNano() {
    return this.answer.currentTimeNano;
  }
  get instrumentsConfig() {
    return this.answer.instrumentsConfig;
  }
  get adsConfig() {
    return this.answer.adsConfig;
  }
  get adsPlatformConfig() {
    return this.answer.adsPlatformConfig;
  }
  get motdsConfig() {
    return this.answer.motdsConfig;
  }
  get xPromosConfig() {
    return this.answer.xPromosConfig;
  }
  get universalGameConfig() {
    return this.answer.universalGameConfig;
  }
  get isGeoRestricted() {
    return this.answer.isGeoRestricted;
  }
  get remoteConfig() {
    return this.answer.remoteConfig;
  }
  get experiments() {
    return this.answer.experiments;
  }
  get currentProduct() {
    return this.answer.productDetails;
  }

  /**
   * Null for an unknown product, and for every product while nothing is loaded.
   */
  getProductById(id: number): unknown {
    return this.answer.catalog.get(id) ?? null;
  }

  async discover(appId: number, options: DiscoveryOptions = {}): Promise<DiscoveryResult> {
    const result = emptyResult();
    const query = new URLSearchParams({ Action: "Discover", AppId: String(appId) });
    // An option set to false is left out of the query, not sent as "false". `onlyTheTime` thus
    // sends none of these parameters, though `IncludeUGC` still goes along.
    for (const [option, parameter] of included) if (options[option] ?? true) query.set(parameter, "true");
    query.set("IncludeUGC", "true");
    Log.Info(`[DiscoveryManager] discovering appId=${appId}...`);
    try {
      const { status, ok, data } = await twice(
        () => nativeRequest(`${getServiceUrl("discovery")}?${query}`, { timeoutMs: LONGEST_WAIT_MS }),
        hasAnswered,
      );
      if (!ok) {
        Log.Warn(`[DiscoveryManager] HTTP ${status} from discovery API`);
        return result;
      }
      // Thrown to reach the catch below, so an empty answer ends like a broken connection: logged,
      // with the flag still false.
      if (!data) throw new Error("empty answer");
      read(isJson(data) ? data : {}, result);
      // Set last: if `read` throws halfway, the result doesn't pass for a complete one.
      result.loadedSuccessfully = true;
    } catch (error) {
      Log.Warn(`[DiscoveryManager] discovery failed: ${error}`);
    }
    return result;
  }
}

/**
 * Fills the result in place. The catalog has to come before `productDetails`, which is looked up
 * in it, and before the size, which counts it.
 */
function read(answer: Json, result: DiscoveryResult): void {
  for (const [member, key] of texts) result[member] = safeString(answer, key);
  result.appDetails = safeDict(answer, "appDetails");
  result.geoIpInformation = safeDict(answer, "geoIpInformation");
  result.isGeoRestricted = safeBool(answer, "isGeoRestricted");
  result.remoteConfig = new Map(Object.entries(safeDict(answer, "remoteConfig") ?? {}));
  result.experiments = new Map(Object.entries(safeDict(answer, "experiments") ?? {}));
  const products = safeDict(safeDict(answer, "fullCatalog") ?? {}, "products") ?? {};
  // Object keys are texts, while `getProductById` looks up numbers: "12" is stored under 12.
  for (const [id, product] of Object.entries(products)) result.catalog.set(Number(id), product);
  // `productId` may come as 12 or "12", and both find product 12. Without app details the lookup
  // is for NaN, which finds nothing here, so the result is null.
  result.productDetails = result.catalog.get(Number(result.appDetails?.productId)) ?? null;
  result.catalogSizeLoaded = result.catalog.size;
}
