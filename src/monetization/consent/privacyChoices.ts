import { isProvided, services } from "../../core/services";
import { CanRequestAdsState } from "./complianceManager";

// What may leave the device, by everything that the player has said. Read inside an effect, the answers follow
// them: the switches of the privacy settings (known once the preferences have loaded), the consent form, and the
// tracking question of iOS.

/** Who could not be asked has agreed to nothing. */
const wasAsked = (): boolean =>
  isProvided("compliance") && services.compliance.canRequestAdsImmediate() === CanRequestAdsState.True;

export const areAnalyticsAllowed = (): boolean =>
  wasAsked() && !services.preferences.GetBool("AnalyticsOptOut", false);

/** For services that learn nothing but what they are told. */
export async function reportIfAllowed(report: () => void): Promise<void> {
  await services.compliance.init();
  if (areAnalyticsAllowed()) report();
}

export const isAdPersonalizationAllowed = (): boolean =>
  wasAsked() && !services.preferences.GetBool("PersonalizedAdsOptOut", false);

interface AdConsent {
  hasUserConsent: boolean;
  doNotSell: boolean;
}

/** What ad partners are to be told; null before the player was asked. */
export function getAdConsent(): AdConsent | null {
  const answer = isProvided("compliance") && services.compliance.canRequestAdsImmediate();
  if (!answer || answer === CanRequestAdsState.Uninitialized) return null;
  const consented = isAdPersonalizationAllowed();
  const mayTrack = ["authorized", "not_applicable"].includes(services.idfa.status);
  return { hasUserConsent: consented && mayTrack, doNotSell: !consented };
}
