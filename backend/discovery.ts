import { localSettings as settings } from "./localSettings";
import type { Service } from "./service";
import type { World } from "./world";

/** Experiments and remote settings stay empty: the game has a default for each. */
export function discoveryService(world: World): Service {
  const platform = {
    manifestVersionMapMap: [[settings.manifestVersion, settings.manifestVersion]],
    defaultManifestVersion: settings.manifestVersion,
  };
  return ({ origin }) => ({
    currentTimeNano: String(BigInt(Math.floor(world.now())) * 1_000_000n),
    isGeoRestricted: false,
    geoIpInformation: {
      ip: "127.0.0.1",
      country: settings.country,
      countryIso: settings.countryIso,
      city: settings.city,
    },
    appDetails: {
      productId: settings.productId,
      environmentName: settings.environmentName,
      appConfiguration: { cdnUrl: origin, ios: platform, android: platform },
    },
    fullCatalog: { products: { [settings.productId]: { name: settings.productName } } },
    instrumentsConfiguration: "",
    adsConfiguration: "",
    adsPlatformConfiguration: "",
    motdsConfiguration: "",
    xPromosConfiguration: "",
    universalGameConfig: JSON.stringify({
      UGC_IttUnlockSeconds: 86_400,
      // An ad comes after the first turn of a visit. Three or four matches have no second one.
      UGC_IttFrequencySeconds: 1800,
      UGC_RvUnlockSeconds: 0,
      UGC_BannerUnlockSeconds: 600,
    }),
    remoteConfig: {},
    experiments: {},
  });
}
