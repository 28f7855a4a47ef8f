/*
 * Brings up what the game needs from its build files and the backend: settings, crash reports,
 * discovery, manifest and content. The steps return nothing and pass their results on through the
 * shared `services`, so their order matters. `bootstrap` fills the environment and game constants
 * that the later steps read, `discover` fetches the app details that both loaders need, and
 * `loadManifest` provides the manifest that names the content version. A step that can't do its
 * work throws.
 */
import { ApplicationVersion } from "../../core/applicationVersion";
import { ContentManager } from "../../core/content/contentManager";
import { forgetManifest, ManifestManager } from "../../core/content/manifestManager";
import type { AppConfiguration } from "../../core/discoveryManager";
import { Log } from "../../core/log";
import { provide, services } from "../../core/services";
import { buildSettings } from "../../core/settings/buildSettings";
import { Loc } from "../../core/texts/loc";
import { device } from "../../platform/device";
import { statusBar } from "../../platform/statusBar";

/** Fails without a network, whatever else is going on. */
export async function checkConnectivity(): Promise<void> {
  await services.network.init();
  if (!services.network.isOnline) throw new Error("offline");
}

/** Reads what this build is, and the words in which it speaks. */
export async function bootstrap(): Promise<void> {
  // Neither awaited nor allowed to fail the start: the game can run with the bar showing.
  statusBar.hide().catch(() => {});
  Log.init({ logglyToken: buildSettings.logToken, logglyTag: buildSettings.logTag });
  Log.setMetadata("Device_Platform", device.platform);
  Log.setMetadata("Device_Model", device.userAgent);
  Log.Info("[ServiceLocator] logging initialized");

  const { environment, gameConstants } = services;
  // These don't need one another, so they load side by side, and one failure fails the step. All
  // that follows reads the environment or the constants and has to stay below.
  await Promise.all([environment.init(), gameConstants.init(), Loc.load()]);
  // The backend would take the player for a new one, of another game.
  if (!gameConstants.appId) throw new Error("gameconstants.txt is missing");
  Log.setMetadata("AppId", String(environment.appId));
  Log.setMetadata("Application_Version", environment.version);
  services.time.isReleaseBuild = gameConstants.isReleaseBuild;
}

/**
 * Needs `bootstrap` to have finished, for the release stage, the version and the language all come
 * from there.
 */
export async function configureCrashReports(): Promise<void> {
  const releaseStage = services.gameConstants.isReleaseBuild ? "production" : "dev";
  await services.bugsnag.configure({
    releaseStage,
    appVersion: services.environment.version,
    // The log learns of its reporters only through these callbacks, so it needs no knowledge of
    // the crash reporter itself.
    registerErrorReporter: (reporter) => Log.registerErrorReporter(reporter),
    registerBreadcrumbReporter: (reporter) => Log.registerBreadcrumbReporter(reporter),
  });
  services.bugsnag.setLocale(Loc.language);
  Log.Info(`[ServiceLocator] BugsnagManager configured — releaseStage=${releaseStage}`);
}

export async function discover(): Promise<void> {
  const { discovery } = services;
  await discovery.init(services.gameConstants.appId);
  // The place is optional. Where only part of it is known, the missing fields are reported as
  // empty strings.
  if (discovery.geoIp) {
    const { ip = "", country = "", city = "" } = discovery.geoIp;
    Log.setMetadata("IP", ip);
    Log.setMetadata("Country", country);
    Log.setMetadata("City", city);
    services.bugsnag.setGeoMetadata(country, ip, city);
  }
  Log.setMetadata("Application_Environment", discovery.appDetails?.environmentName ?? "");
  // Without a server time the start goes on with a warning. A time of zero counts as none.
  if (discovery.currentTimeNano) services.time.synchronize(discovery.currentTimeNano, discovery.answeredAt);
  else Log.Warn("[ServiceLocator] no server time in discovery response");
}

/**
 * Each call provides a new manager, so trying the step again doesn't build on a half-loaded one.
 */
export async function loadManifest(): Promise<void> {
  const { configuration, environmentName } = contentSource("Cannot load manifest", " from discovery");
  provide("manifest", new ManifestManager());
  const { manifest, environment } = services;
  await manifest.init(configuration, ApplicationVersion.parse(environment.version), environmentName);
  Log.setMetadata("Manifest_Version", manifest.loadedVersion?.toVersionString() ?? "");
  Log.setMetadata("Content_Version", manifest.getRequiredVersion("ContentSet") ?? "");
}

export async function loadContent(): Promise<void> {
  const { configuration, environmentName } = contentSource("Cannot load content");
  provide("content", new ContentManager());
  // A missing version and a failed download both end in the catch, which drops the manifest and
  // still lets the step fail. The source is looked up outside, so missing discovery details leave
  // the manifest alone.
  try {
    const version = services.manifest.getRequiredVersion("ContentSet");
    if (!version) throw new Error("Manifest does not contain a ContentSet version entry");
    await services.content.initFromCdn(configuration, environmentName, version);
  } catch (error) {
    forgetManifest(); // it may be what is wrong
    throw error;
  }
}

/** Where discovery says that the game's content lies. */
function contentSource(
  failure: string,
  source = "",
): { configuration: AppConfiguration; environmentName: string } {
  // Only the configuration is required; a missing environment name becomes an empty string. With
  // both texts given, the error reads "Cannot load manifest: appDetails or appConfiguration
  // missing from discovery".
  const { appConfiguration: configuration, environmentName = "" } = services.discovery.appDetails ?? {};
  if (!configuration) throw new Error(`${failure}: appDetails or appConfiguration missing${source}`);
  return { configuration, environmentName };
}
