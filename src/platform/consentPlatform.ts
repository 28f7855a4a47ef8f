import { registerPlugin } from "@capacitor/core";

export interface ConsentInformation {
  /** "REQUIRED" asks for the form. */
  status: string;
  canRequestAds: boolean;
  /** "REQUIRED" asks for a way back to the form. */
  privacyOptionsRequirementStatus: string;
}

interface AdMobPlugin {
  requestConsentInfo(options?: { tagForUnderAgeOfConsent: boolean }): Promise<ConsentInformation>;
  showConsentForm(): Promise<ConsentInformation>;
  showPrivacyOptionsForm(): Promise<void>;
  resetConsentInfo(): Promise<void>;
}

/** The phone's side is `@capacitor-community/admob`, of which the game uses nothing else. */
const plugin = registerPlugin<AdMobPlugin>("AdMob");

/** Google's consent platform. Only phones are asked. */
export const consentPlatform = {
  requestInformation: (options?: { tagForUnderAgeOfConsent: boolean }) => plugin.requestConsentInfo(options),
  showForm: () => plugin.showConsentForm(),
  showPrivacyOptions: () => plugin.showPrivacyOptionsForm(),
  reset: () => plugin.resetConsentInfo(),
};
