/*
 * Loads one KEY=VALUE file and answers for its keys. The getters hold nothing of their own: each
 * looks its key up in the loaded map whenever it is read, so a value read before `init` has
 * finished may differ from the same one read later.
 */
import { once } from "../once";
import { buildSettings } from "./buildSettings";
import { loadSettings, readInteger, readText, type SettingsFile } from "./settingsFile";

declare module "../services" {
  interface Services {
    gameConstants: GameConstants;
  }
}

/** Ids, names and partner keys of the build. Until `init` has run, every value is its default. */
export class GameConstants {
  /**
   * Replaced as a whole once the file is parsed, never filled bit by bit, so a reader meets either
   * no settings or all of them.
   */
  private settings: SettingsFile = new Map();
  readonly genre = "Puzzle";
  initialized = false;

  readonly init = once(() => this.load());

  private async load(): Promise<void> {
    this.settings = await loadSettings("/gameconstants.txt", "GameConstants");
    this.initialized = true;
  }

  /** The text of any key, known here or not. */
  get(key: string): string {
    return readText(this.settings, key);
  }

  get appId() {
    // 0 when the id is missing or doesn't begin with a number.
    return readInteger(this.settings, "APP_ID");
  }
  get productId() {
    return readInteger(this.settings, "PRODUCT_ID");
  }
  get companyId() {
    return readInteger(this.settings, "COMPANY_ID");
  }
  get appName() {
    return this.get("APP_NAME");
  }
  get appDisplayName() {
    return this.get("APP_DISPLAY_NAME");
  }
  get companyDisplayName() {
    return this.get("COMPANY_DISPLAY_NAME");
  }
  get iosBundleName() {
    return this.get("IOS_BUNDLE_NAME");
  }
  get androidBundleName() {
    return this.get("ANDROID_BUNDLE_NAME");
  }
  get ipaName() {
    return this.get("IPA_NAME");
  }
  get apkName() {
    return this.get("APK_NAME");
  }
  get adjustIosKey() {
    return this.get("ADJUST_IOS_KEY");
  }
  get adjustAndroidKey() {
    return this.get("ADJUST_ANDROID_KEY");
  }
  get supportEmail() {
    return this.get("SUPPORT_EMAIL");
  }
  get facebookAppId() {
    return this.get("FACEBOOK_APP_ID");
  }
  get facebookTestAppId() {
    return this.get("FACEBOOK_TEST_APP_ID");
  }
  get amplitudeApiKey() {
    return this.get("AMPLITUDE_API_KEY");
  }
  get fbClientToken() {
    return this.get("FB_CLIENT_TOKEN");
  }
  get bugsnagApiKey() {
    return this.get("BUGSNAG_API_KEY");
  }

  get isReleaseBuild() {
    // Either source is enough. The file's word counts in any case, so "TRUE" is a release, but
    // "yes" is not.
    return buildSettings.isRelease || this.get("IS_RELEASE_BUILD").toLowerCase() === "true";
  }
  get appEnvironment() {
    // In small letters, so that "Prod" still matches the "prod" which `doSimulatedAds` compares
    // with. Without a name it is "dev", and the ads are simulated.
    return readText(this.settings, "ENV_NAME", "dev").toLowerCase();
  }
  /** Only the live game shows real ads. */
  get doSimulatedAds() {
    return this.appEnvironment !== "prod";
  }
  /** Part of the saved state's name: raising it starts every player anew. */
  get gameDataVersion() {
    // A version of 0 can't be set: "0" and "abc" both give 11, while "12x" gives 12.
    return readInteger(this.settings, "GAME_DATA_VERSION", 11);
  }
}
