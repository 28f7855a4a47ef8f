/*
 * Finds out from the platform's consent service whether ads may be requested, and opens its form
 * where that is not yet settled. Two signals carry the outcome: the latest information, and
 * whether the first check has ended. Answers of the platform reach the first signal through one
 * method that lets followForm finish before it publishes them; the web shortcut and a refusal
 * write to it directly. Callers either wait for the check or read the signals as they stand. The
 * rest reopens the form, reports the outcome to analytics and serves developers.
 */
import { signal } from "@preact/signals";
import { Log } from "../../core/log";
import { once } from "../../core/once";
import { within } from "../../core/pause";
import { services } from "../../core/services";
import { StatsAction, StatsProp } from "../../core/stats/stats";
import { type ConsentInformation, consentPlatform } from "../../platform/consentPlatform";
import { device } from "../../platform/device";
import { followForm } from "./formAnswers";
import {
  getAdditionalConsentData,
  getIABInt,
  getIABString,
  getTransparencyAndConsentData,
  IAB_KEY_CMP_SDK_ID,
  IAB_KEY_CMP_SDK_VERSION,
  IAB_KEY_GDPR_APPLIES,
  IAB_KEY_POLICY_VERSION,
  IAB_KEY_PUBLISHER_COUNTRY_CODE,
  IAB_KEY_PURPOSE_ONE_TREATMENT,
  IAB_KEY_USE_NON_STANDARD_TEXTS,
  setIABInt,
} from "./iabConsent";

declare module "../../core/services" {
  interface Services {
    compliance: ComplianceManager;
  }
}

export const CanRequestAdsState = { True: "True", False: "False", Uninitialized: "Uninitialized" } as const;
export type CanRequestAdsState = keyof typeof CanRequestAdsState;

interface ConsentResult {
  canShowAds: boolean;
  detailString: string;
}

/** The id by which the industry knows Google's consent platform. */
const GOOGLE_CMP_SDK_ID = 300;

/** The game starts without ads where the platform takes longer to say whether a form is due. */
const PATIENCE_MS = 5000;

/** Whose consent it is: in the lists, in events, and for developers. */
const parties = [
  { list: "vendor", stat: "vendor", label: "vendor" },
  { list: "purpose", stat: "purpose", label: "purpose" },
  { list: "publisher", stat: "publisher", label: "publisher" },
  { list: "publisherCustomPurposes", stat: "publisher_custom_purposes", label: "publisher custom" },
] as const;

/**
 * Asks the player where the law wants it, and knows whether ads may be requested: after a refusal too. What they answered
 * is kept by `followForm`. Only phones have a consent platform; elsewhere nobody is asked.
 */
export class ComplianceManager {
  /**
   * Always replaced by a new object and never changed in place, since a signal tells its readers
   * only of a new value. It begins with ads refused.
   */
  private readonly information = signal<ConsentInformation>({
    canRequestAds: false,
    status: "UNKNOWN",
    privacyOptionsRequirementStatus: "UNKNOWN",
  });
  /**
   * Turns true after a failed check as well, so that "no" can be told from "not known yet".
   */
  private readonly checked = signal(false);
  /**
   * Set just before a required form is opened, so it stays true even when the form then fails.
   */
  didRequestInSession = false;
  /** While the player reads the consent form, no time-out may run. */
  isFormOpen = false;

  readonly init = once(() => this.check());

  private async check(): Promise<void> {
    if (!device.isNative) {
      Log.Info("[ComplianceManager] web platform — skipping UMP, ads permitted");
      const status = "NOT_REQUIRED";
      // The second status matters too: with NOT_REQUIRED the button for privacy settings stays
      // hidden.
      this.information.value = { canRequestAds: true, status, privacyOptionsRequirementStatus: status };
    } else {
      try {
        const { canShowAds } = await this.getCMPConsent();
        Log.Info(`[ComplianceManager] init complete — canShowAds=${canShowAds}`);
      } catch (error) {
        Log.Error(`[ComplianceManager] init failed: ${error}`);
        // A time-out and a failed request both end here. The refusal holds until newer information
        // is accepted, which may be the answer to the very request that took too long.
        this.refuseAds();
      }
    }
    // Those who wait for the answer obey the player's own switches too.
    await services.preferences.init();
    this.checked.value = true;
  }

  async canRequestAds(): Promise<boolean> {
    // This can last as long as the player reads the form. Code that can't wait has
    // canRequestAdsImmediate.
    await this.init();
    return this.information.value.canRequestAds;
  }

  canRequestAdsImmediate(): CanRequestAdsState {
    // A "yes" counts even while the check is still running. A "no" is believed only afterwards,
    // because the signal starts with false.
    if (this.information.value.canRequestAds) return CanRequestAdsState.True;
    return this.checked.value ? CanRequestAdsState.False : CanRequestAdsState.Uninitialized;
  }

  shouldShowPrivacySettingsButton(): boolean {
    return this.information.value.privacyOptionsRequirementStatus === "REQUIRED";
  }

  /** Lets the player change their mind. */
  async onPrivacySettingsClicked(): Promise<boolean> {
    if (!device.isNative) {
      Log.Warn("[ComplianceManager] privacy options form is not available on web");
      return true;
    }
    try {
      await consentPlatform.showPrivacyOptions();
      // What they answered holds at once, however long the new information takes.
      await this.accept(this.information.value, true);
      // Should this fail, the answer accepted just above stays in force, and the method still
      // returns what the signal holds.
      await this.requestInformation();
      await this.fireConsentAnalytics(StatsAction.cmp_privacy_settings_result, this.describeConsent());
    } catch (error) {
      Log.Error(`[ComplianceManager] failed to show privacy options: ${error}`);
    }
    return this.information.value.canRequestAds;
  }

  /** Asks the player where the platform has no valid answer of theirs. */
  async getCMPConsent(): Promise<ConsentResult> {
    const answer = this.requestInformation({ tagForUnderAgeOfConsent: false });
    const information = await within(PATIENCE_MS, answer);
    // Nothing came within the 5000 ms. The throw ends this run before a form is opened, and when
    // init began it, check turns the error into a refusal.
    if (!information) throw new Error("no answer");
    // Neither a form nor a result event follows when ads may already be requested.
    if (information.canRequestAds) return this.describeConsent();
    // The form is tried below whatever the status is, so this marks only the sessions in which the
    // platform called for it.
    if (information.status === "REQUIRED") this.didRequestInSession = true;
    const result = await this.showForm();
    await this.fireConsentAnalytics(StatsAction.cmp_consent_result, result);
    return result;
  }

  /** A late answer counts too. */
  private async requestInformation(
    ...options: Parameters<typeof consentPlatform.requestInformation>
  ): Promise<ConsentInformation> {
    return this.accept(await consentPlatform.requestInformation(...options));
  }

  /** The platform lets ads be requested whatever the player answered, so their answers are heard first. */
  private async accept(information: ConsentInformation, wasFormShown = false): Promise<ConsentInformation> {
    // If followForm fails, the signal is not written and the former information stands. With
    // NOT_REQUIRED there is no answer to wait for.
    if (information.status !== "NOT_REQUIRED") await followForm(wasFormShown);
    this.information.value = information;
    return information;
  }

  private async showForm(): Promise<ConsentResult> {
    this.isFormOpen = true;
    try {
      await this.accept(await consentPlatform.showForm(), true);
      return this.describeConsent();
    } catch (error) {
      const detailString = `form error: ${error}`;
      Log.Error(`[ComplianceManager] failed to show consent form: ${detailString}`);
      this.refuseAds();
      // The failure becomes a result instead of an error, so getCMPConsent still reports it, with
      // the text of the error as the detail.
      return { canShowAds: false, detailString };
    } finally {
      // Runs after success and failure alike; left true, the flag would go on holding back
      // time-outs.
      this.isFormOpen = false;
    }
  }

  private describeConsent(): ConsentResult {
    const { canRequestAds } = this.information.value;
    return {
      canShowAds: canRequestAds,
      detailString: canRequestAds ? "CanRequestAds" : "CannotRequestAds",
    };
  }

  private refuseAds(): void {
    // Only the permission changes. Both statuses stay as the platform last gave them, so the
    // privacy button does not vanish after a failure.
    this.information.value = { ...this.information.value, canRequestAds: false };
  }

  async fireConsentAnalytics(action: string, { canShowAds, detailString }: ConsentResult): Promise<void> {
    const [choices, additional] = await Promise.all([
      getTransparencyAndConsentData(),
      getAdditionalConsentData(),
    ]);
    const props: Record<string, string | number | boolean> = {
      [StatsProp.can_show_ads]: canShowAds,
      [StatsProp.details]: detailString,
    };
    // Sums over the four parties. The additional ids count as consents but not as interests: 10
    // vendors, 8 purposes, 2 publisher entries, no custom ones and 5 additional ids make 25
    // consents.
    let consents = 0;
    let interests = 0;
    // Without stored choices there is nothing to loop over: the counts by party are left out,
    // while both totals are still sent. It is also what makes the exclamation marks below hold.
    for (const { list, stat } of choices ? parties : []) {
      const agreed = choices![`${list}ConsentIDs`].length;
      const notObjected = choices![`${list}LegitimateInterestIDs`].length;
      // The party's stat and the ending together pick the entry of StatsProp, as in
      // publisher_custom_purposes_consent_count. A new party needs both of its names there.
      props[StatsProp[`${stat}_consent_count`]] = agreed;
      props[StatsProp[`${stat}_legitimate_interest_count`]] = notObjected;
      consents += agreed;
      interests += notObjected;
    }
    if (additional) {
      props[StatsProp.user_consented_ids_count] = additional.userConsentedIds.length;
      props[StatsProp.disclosed_ids_count] = additional.disclosedIds.length;
      consents += additional.userConsentedIds.length;
    }
    props[StatsProp.total_consent_count] = consents;
    props[StatsProp.total_legitimate_interest_count] = interests;
    // The event and the user properties are dropped here, not kept for later. The consent itself
    // is not affected.
    if (!services.analyticsReady) {
      Log.Warn("[ComplianceManager] analytics not available yet for CMP event");
      return;
    }
    const { canRequestAds, status, privacyOptionsRequirementStatus } = this.information.value;
    services.analytics.count(action, props);
    services.analytics.setCMPUserProperties(
      canRequestAds,
      status,
      privacyOptionsRequirementStatus,
      consents,
      interests,
    );
  }

  /** What developers want to know. */
  async getDebugString(): Promise<string> {
    if (!device.isNative) return "CMP: web platform — native UMP not available";
    // Results are matched to names by position alone, so an entry added to one list must go to the
    // same place in the other.
    const [sdkId, sdkVersion, policy, gdpr, purposeOne, ownTexts, country, choices, additional] =
      await Promise.all([
        getIABInt(IAB_KEY_CMP_SDK_ID),
        getIABInt(IAB_KEY_CMP_SDK_VERSION),
        getIABInt(IAB_KEY_POLICY_VERSION),
        getIABInt(IAB_KEY_GDPR_APPLIES),
        getIABInt(IAB_KEY_PURPOSE_ONE_TREATMENT),
        getIABInt(IAB_KEY_USE_NON_STANDARD_TEXTS),
        getIABString(IAB_KEY_PUBLISHER_COUNTRY_CODE),
        getTransparencyAndConsentData(),
        getAdditionalConsentData(),
      ]);
    const { status, privacyOptionsRequirementStatus } = this.information.value;
    const lines = [
      `CMP SDK ID: ${sdkId} Ver: ${sdkVersion} Policy Ver: ${policy}`,
      `Consent Status: ${status}`,
      `Privacy Options: ${privacyOptionsRequirementStatus}`,
      `Can Request Ads: ${this.canRequestAdsImmediate()}`,
      `GDPR Applies: ${gdpr}`,
      `Publisher CC: ${country ?? ""}`,
      `Purpose One Treatment: ${purposeOne}`,
      `Use Non-Standard Texts: ${ownTexts}`,
    ];
    // As in the analytics event, the lines by party are missing when no choices are stored.
    for (const { list, label } of choices ? parties : []) {
      const interests = choices![`${list}LegitimateInterestIDs`].length;
      lines.push(`${label} consents: ${choices![`${list}ConsentIDs`].length} legit-ints: ${interests}`);
    }
    if (additional) {
      lines.push(
        `AC version: ${additional.version}`,
        `AC user consented IDs: ${additional.userConsentedIds.length}`,
        `AC disclosed IDs: ${additional.disclosedIds.length}`,
      );
    }
    return lines.map((line) => `${line}\n`).join("");
  }

  // For developers

  async debugResetCMP(): Promise<void> {
    if (!this.canDebug("debugResetCMP")) return;
    await consentPlatform.reset();
    Log.Info("[ComplianceManager] CMP reset");
  }

  async debugOverrideGDPRApplies(applies: boolean): Promise<void> {
    if (!this.canDebug("debugOverrideGDPRApplies")) return;
    // The flag is stored as a whole number: true becomes 1, false 0.
    await setIABInt(IAB_KEY_GDPR_APPLIES, Number(applies));
    await setIABInt(IAB_KEY_CMP_SDK_ID, GOOGLE_CMP_SDK_ID);
    Log.Info(`[ComplianceManager] GDPR applies override: ${applies}`);
  }

  async debugShowCmpForExistingUser(): Promise<boolean> {
    if (!this.canDebug("debugShowCmpForExistingUser")) return true;
    // The platform must forget the earlier answer first, or getCMPConsent could return at once
    // without a form.
    await consentPlatform.reset();
    return (await this.getCMPConsent()).canShowAds;
  }

  /**
   * Warns and answers in one step, so each debug method can leave before it touches a platform
   * that isn't there.
   */
  private canDebug(operation: string): boolean {
    if (!device.isNative) Log.Warn(`[ComplianceManager] ${operation} is a no-op on web`);
    return device.isNative;
  }
}
