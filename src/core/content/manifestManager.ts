/*
 * Finds out which manifest this app version needs, gets it, and answers which version of each
 * asset belongs to it. init picks the platform's configuration, derives the version, and takes the
 * manifest from local storage if that holds the same version, or else from the CDN. The getters
 * read the map that init fills, so they find nothing before it is done.
 */
import { base64Decode, base64Encode } from "@bufbuild/protobuf/wire";
import { webStorage } from "../../platform/webStorage";
import { fromBytes } from "../../schema/forms";
import { type AssetManifest, AssetManifestSchema } from "../../schema/generated/manifest_pb";
import { ApplicationVersion } from "../applicationVersion";
import type { AppConfiguration, PlatformContentConfiguration } from "../discoveryManager";
import { Log } from "../log";
import { assetAddress, assetPlatform, downloadAsset } from "./assetArchive";

declare module "../services" {
  interface Services {
    manifest: ManifestManager;
  }
}

export interface AssetDetails {
  version: string;
  bytes: number;
}

const CACHE = "manifest_cache";
/**
 * Kept beside the content, so that a copy for another version is turned down without being
 * decoded.
 */
const CACHE_VERSION = "manifest_cache_version";

/** The names under which a configuration may stand, the first one found counts. */
const configurationNames = {
  ios: ["ios", "iOS", "IOS", "IPhonePlayer"],
  android: ["android", "Android", "AndroidPlayer"],
};

/** Knows which version of each downloadable asset this build needs. */
export class ManifestManager {
  private readonly assets = new Map<string, AssetDetails>();
  requiredVersion: ApplicationVersion | null = null;
  loadedVersion: ApplicationVersion | null = null;
  initialized = false;

  async init(
    appConfiguration: AppConfiguration,
    appVersion: ApplicationVersion,
    environmentName: string,
  ): Promise<void> {
    const platform = assetPlatform();
    const configuration = configurationNames[platform].map((name) => appConfiguration[name]).find(Boolean);
    if (!configuration) throw new Error(`No ${platform} configuration in GlobalConfiguration`);
    const required = deriveRequiredVersion(configuration as PlatformContentConfiguration, appVersion);
    const version = required.toVersionString();
    // Set before the download, while loadedVersion follows only when the manifest is there. After
    // a first init that failed on the way, the one is set and the other still null.
    this.requiredVersion = required;
    Log.Info(`[ManifestManager] required version: ${version}`);

    const manifest =
      readCache(version) ??
      (await download(assetAddress(appConfiguration, environmentName, "Manifest", version), version));
    for (const [path, details] of Object.entries(manifest.contents)) {
      // One leading slash is dropped, so "/ContentSet" in the manifest is found as "ContentSet".
      this.assets.set(path.replace(/^\//, ""), { version: details.version, bytes: Number(details.bytes) });
    }
    this.loadedVersion = required;
    this.initialized = true;
    Log.Info(`[ManifestManager] ready — ${this.assetCount} assets`);
  }

  get assetCount(): number {
    return this.assets.size;
  }

  getRequiredVersion(path: string): string | undefined {
    return this.assets.get(path)?.version;
  }

  getVersionDetails(path: string): AssetDetails | undefined {
    return this.assets.get(path);
  }
}

/** The manifest of the newest app version that is not newer than this one. */
export function deriveRequiredVersion(
  { manifestVersionMapMap, manifestVersionMap, defaultManifestVersion }: PlatformContentConfiguration,
  appVersion: ApplicationVersion,
): ApplicationVersion {
  let best: { key: ApplicationVersion; value: string } | undefined;
  // The first table counts whenever it is there, even if it is empty; the two are never merged.
  for (const [text, value] of pairsOf(manifestVersionMapMap ?? manifestVersionMap)) {
    const key = ApplicationVersion.parse(text);
    // An invalid key would compare as 0.0.0 and so match every app, hence the check of isValid.
    if (!key.isValid || !appVersion.isAtLeast(key)) continue;
    // For app 1.0.107 and the keys 1.0.0, 1.0.100 and 1.1.0, the second replaces the first and the
    // third was already skipped as too new. Of equal keys the first stays.
    if (!best || key.isAfter(best.key)) best = { key, value };
  }
  // A match settles it: if its value can't be parsed, the result is 0.0.0 and the default isn't
  // tried.
  if (best) return ApplicationVersion.parse(best.value);
  if (!defaultManifestVersion) Log.Warn("[ManifestManager] no manifest version map match and no default");
  return ApplicationVersion.parse(defaultManifestVersion || "0.0.0");
}

const pairsOf = (table: PlatformContentConfiguration["manifestVersionMap"]) =>
  Array.isArray(table) ? table : Object.entries(table ?? {});

async function download(address: string, version: string): Promise<AssetManifest> {
  Log.Info(`[ManifestManager] downloading manifest from ${address}`);
  const bytes = await downloadAsset(address, "Manifest", version);
  // Decoded before it is stored, so bytes that aren't a manifest never get into the cache.
  const manifest = fromBytes(AssetManifestSchema, bytes);
  // The version is written only once the content is accepted, and readCache wants both. A refusal
  // costs only the cache; this start goes on with the manifest it has.
  if (!webStorage.set(CACHE, base64Encode(bytes)) || !webStorage.set(CACHE_VERSION, version)) {
    Log.Warn("[ManifestManager] failed to cache manifest to localStorage: refused");
  }
  Log.Info(`[ManifestManager] downloaded and cached manifest (${bytes.length} bytes)`);
  return manifest;
}

function readCache(required: string): AssetManifest | null {
  const content = webStorage.get(CACHE);
  const stored = webStorage.get(CACHE_VERSION);
  if (!content || !stored) {
    Log.Info("[ManifestManager] no cached manifest");
    return null;
  }
  try {
    // The texts must be equal, so a newer copy is replaced just like an older one.
    if (stored === required) {
      const manifest = fromBytes(AssetManifestSchema, base64Decode(content));
      Log.Info("[ManifestManager] loaded manifest from cache");
      return manifest;
    }
    Log.Info(`[ManifestManager] cached version ${stored} != required ${required}, re-downloading`);
  } catch (error) {
    Log.Warn(`[ManifestManager] failed to load cached manifest: ${error}`);
  }
  // Reached by a copy of another version and by one that can't be decoded. Both keys go, and null
  // makes init download.
  forgetManifest();
  return null;
}

/** The next start fetches it anew. */
export function forgetManifest(): void {
  webStorage.remove(CACHE);
  webStorage.remove(CACHE_VERSION);
}
