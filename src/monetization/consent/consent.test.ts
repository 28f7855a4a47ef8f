/*
 * Runs the consent manager, the tracking manager and the answers derived from them against
 * replaced platform services. Each test gets new managers, provided as services, and an empty
 * in-memory record of stored texts; it picks a platform with startOn before the first init, then
 * puts in the kit functions it needs. Control goes from init or onPrivacySettingsClicked into
 * those functions, and the outcome is read back through canRequestAdsImmediate,
 * areAnalyticsAllowed, getAdConsent and the calls that the analytics mock recorded. Tests about
 * timeouts switch to fake timers before they call init, so that its waiting runs on the test's
 * clock.
 */
import { effect } from "@preact/signals";
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from "vitest";
import { pause } from "../../core/pause";
import { Preferences } from "../../core/preferences";
import { provide, withdraw } from "../../core/services";
import { attributionKit } from "../../platform/attributionKit";
import { type ConsentInformation, consentPlatform } from "../../platform/consentPlatform";
import { device } from "../../platform/device";
import { keyValueStore } from "../../platform/keyValueStore";
import { kitTexts } from "../../platform/kitTexts";
import { replaceService } from "../../platform/replaceService";
import { ComplianceManager } from "./complianceManager";
import { parseAdditionalConsentString } from "./iabConsent";
import { attIntToStatus, IdfaManager, idfaStatusToInt, registerSoftPromptToggle } from "./idfaManager";
import { areAnalyticsAllowed, getAdConsent } from "./privacyChoices";

/**
 * Holds what replaceService returned, for afterEach to call. startOn adds to it in the middle of a
 * test.
 */
const undo: (() => void)[] = [];
/**
 * The replaced stores read this variable at each call and not an object they captured, so a test
 * may assign a whole new record. Number store and text store share it.
 */
let stored: Record<string, string>;
let compliance: ComplianceManager;
let idfa: IdfaManager;
let preferences: Preferences;
/**
 * Made once for all tests, so its recorded calls outlive a test until beforeEach clears them.
 */
const analytics = { count: vi.fn(), setCMPUserProperties: vi.fn() };

const information = (canRequestAds: boolean, status = "REQUIRED"): ConsentInformation => ({
  canRequestAds,
  status,
  privacyOptionsRequirementStatus: "REQUIRED",
});

/**
 * isNative has to follow the platform: the readers of the consent texts return null without asking
 * the store when it is false.
 */
function startOn(platform: typeof device.platform) {
  undo.push(replaceService(device, { platform, isNative: platform !== "web" }));
}

beforeEach(() => {
  stored = {};
  // The mocks of analytics and of the tracking toggle are shared between tests, and exact call
  // counts are expected of both.
  vi.clearAllMocks();
  undo.push(
    replaceService(keyValueStore, {
      get: async (key) => stored[key] ?? null,
      set: async (key, text) => {
        stored[key] = text;
      },
    }),
    replaceService(kitTexts, { get: async (key) => stored[key] ?? null }),
    replaceService(consentPlatform, {}),
    replaceService(attributionKit, {}),
  );
  preferences = new Preferences();
  compliance = new ComplianceManager();
  idfa = new IdfaManager();
  provide("preferences", preferences);
  provide("compliance", compliance);
  provide("idfa", idfa);
  provide("analytics", analytics as never);
});
afterEach(() => {
  // splice(0) hands over the entries and empties the list in one step, so no restorer runs a
  // second time after the next test.
  for (const restore of undo.splice(0)) restore();
  withdraw("preferences", "compliance", "idfa", "analytics");
});

describe("consent to ads", () => {
  test("is given in a browser, and no question is asked", async () => {
    startOn("web");
    await compliance.init();
    expect(compliance.canRequestAdsImmediate()).toBe("True");
    expect(compliance.shouldShowPrivacySettingsButton()).toBe(false);
    expect(analytics.count).not.toHaveBeenCalled();
  });

  test("that is still valid spares the player the form", async () => {
    startOn("android");
    consentPlatform.requestInformation = async () => information(true, "OBTAINED");
    consentPlatform.showForm = vi.fn();
    // Not awaited yet, so that the state before the platform's answer can be seen.
    const first = compliance.init();
    expect(compliance.canRequestAdsImmediate()).toBe("Uninitialized");
    // Compares identity: a second caller joins the run under way. An async function would return a
    // new promise at each call and fail here.
    expect(compliance.init()).toBe(first);
    await first;
    expect(compliance.canRequestAdsImmediate()).toBe("True");
    expect(consentPlatform.showForm).not.toHaveBeenCalled();
    expect(analytics.count).not.toHaveBeenCalled();
  });

  test("is asked for in a form, and what the player chose is counted", async () => {
    startOn("android");
    // Digits count from 1, so the vendors are 2, 3 and 7, the purposes 1 and 2, the legitimate
    // interests 1 and 3. The last text agrees to ids 1 and 35 and discloses 9. The expected 7
    // equals 3 vendors + 2 purposes + 2 additional ids.
    stored = {
      IABTCF_VendorConsents: "0110001",
      IABTCF_PurposeConsents: "11",
      IABTCF_PurposeLegitimateInterests: "101",
      IABTCF_AddtlConsent: "2~1.35~dv.9",
    };
    // Ads may not be requested yet, which is what brings up the form; its own answer then replaces
    // this one.
    consentPlatform.requestInformation = async () => information(false);
    consentPlatform.showForm = async () => {
      // Checked in here because the flag is true only while the form is up; after init it must be
      // false again.
      expect(compliance.isFormOpen).toBe(true);
      return information(true, "OBTAINED");
    };
    await compliance.init();
    expect(compliance.isFormOpen).toBe(false);
    expect(analytics.count).toHaveBeenCalledExactlyOnceWith(
      "cmp_consent_result",
      expect.objectContaining({
        can_show_ads: true,
        details: "CanRequestAds",
        vendor_consent_count: 3,
        user_consented_ids_count: 2,
        disclosed_ids_count: 1,
        total_consent_count: 7,
        total_legitimate_interest_count: 2,
      }),
    );
    expect(analytics.setCMPUserProperties).toHaveBeenCalledWith(true, "OBTAINED", "REQUIRED", 7, 2);
  });

  describe("is what the player said last", () => {
    // One digit for each purpose. followForm looks at the 1st, 3rd and 4th for personalized ads
    // and at the 1st alone for analytics.
    const NO = "0000000000";
    const YES = "1111111111";
    // The default matters: a switch that was never set counts as not refused.
    const isOff = (refusal: string) => preferences.GetBool(refusal, false);
    // Writes where the replaced kitTexts reads, as the real form would leave its answers behind.
    const answerForm = async (answers: string) => {
      stored.IABTCF_PurposeConsents = answers;
    };

    beforeEach(async () => {
      startOn("android");
      // On Android this sets the status to "not_applicable", which getAdConsent accepts. Left at
      // "not_determined", hasUserConsent would stay false whatever the form said.
      await idfa.init();
      // Ads may be requested only once an answer is stored, so the first init shows the form
      // unless the test has stored an answer before.
      consentPlatform.requestInformation = async () =>
        information("IABTCF_PurposeConsents" in stored, "OBTAINED");
      consentPlatform.showForm = async () => {
        await answerForm(NO);
        return information(true, "OBTAINED");
      };
    });

    test("in the form, though ads may be requested after a refusal too", async () => {
      const allowed: boolean[] = [];
      // The effect runs at once and again at each change, so the list holds every answer in
      // between. A single true, between the platform's permission and the reading of the refusal,
      // would fail the test.
      onTestFinished(effect(() => void allowed.push(areAnalyticsAllowed())));
      await compliance.init();
      expect(compliance.canRequestAdsImmediate()).toBe("True");
      expect(getAdConsent()).toEqual({ hasUserConsent: false, doNotSell: true });
      expect(allowed).not.toContain(true);
    });

    test("in the form, in the settings, and in the form again", async () => {
      await compliance.init();
      // The player overrules the form in the settings; the next form must overrule this in turn.
      preferences.SetBool("AnalyticsOptOut", false);
      expect(areAnalyticsAllowed()).toBe(true);
      consentPlatform.showPrivacyOptions = () => answerForm(NO);
      await compliance.onPrivacySettingsClicked();
      expect(areAnalyticsAllowed()).toBe(false);
      consentPlatform.showPrivacyOptions = () => answerForm(YES);
      await compliance.onPrivacySettingsClicked();
      expect([areAnalyticsAllowed(), getAdConsent()?.hasUserConsent]).toEqual([true, true]);
    });

    test("also when the game ended before it heard the form, and when it starts anew", async () => {
      // Purpose 1 is agreed to, 3 and 4 are not: analytics stay on, while personalized ads need
      // all three and go off. No form is shown in this run, yet the answers count because they
      // were never heard.
      await answerForm("1000000000");
      await compliance.init();
      expect([isOff("AnalyticsOptOut"), isOff("PersonalizedAdsOptOut")]).toEqual([false, true]);
      // Both switches are now the opposite of the stored answers. The new manager finds the same
      // text it has already heard and must leave them alone.
      preferences.SetBool("AnalyticsOptOut", true);
      preferences.SetBool("PersonalizedAdsOptOut", false);
      await new ComplianceManager().init();
      expect([isOff("AnalyticsOptOut"), isOff("PersonalizedAdsOptOut")]).toEqual([true, false]);
    });
  });

  // The last column lists the details that analytics should receive: a question that never reached
  // the form counts nothing.
  test.each([
    ["the platform can't be reached", { requestInformation: () => Promise.reject(new Error("offline")) }, []],
    ["the platform never answers", { requestInformation: () => new Promise(() => {}) }, []],
    [
      "the form does not show",
      {
        requestInformation: async () => information(false),
        showForm: () => Promise.reject(new Error("no form")),
      },
      ["form error: Error: no form"],
    ],
  ])("is not assumed when %s", async (_, platform, counted) => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    startOn("ios");
    Object.assign(consentPlatform, platform);
    const ready = compliance.init();
    // With fake timers a platform that never answers would leave the await below hanging; five
    // seconds are enough for init to give up.
    await vi.advanceTimersByTimeAsync(5000);
    await ready;
    // "False" and not "Uninitialized": getAdConsent would turn the latter into null, but this into
    // a refusal.
    expect(compliance.canRequestAdsImmediate()).toBe("False");
    expect(areAnalyticsAllowed()).toBe(false);
    expect(analytics.count.mock.calls.map(([, props]) => props.details)).toEqual(counted);
  });

  test("on a slow line is what the player said, however late the platform tells", async () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    startOn("android");
    // Returns a function to stand in for requestInformation, whose answer takes 20 seconds and so
    // outlasts the five that init waits.
    const tellSlowly = (canRequestAds: boolean) => async () => {
      await pause(20_000);
      return information(canRequestAds);
    };
    consentPlatform.requestInformation = tellSlowly(true);
    const ready = compliance.init();
    await vi.advanceTimersByTimeAsync(5000);
    await ready;
    expect(compliance.canRequestAdsImmediate()).toBe("False");
    // 5 + 15 seconds make the 20 after which the answer arrives. It still counts, though init has
    // long returned.
    await vi.advanceTimersByTimeAsync(15_000);
    expect(compliance.canRequestAdsImmediate()).toBe("True");

    consentPlatform.showPrivacyOptions = async () => {};
    consentPlatform.requestInformation = tellSlowly(false);
    const changed = compliance.onPrivacySettingsClicked();
    // The state was "True" before the click; the call resolves to what the platform says after the
    // full 20 seconds.
    await vi.advanceTimersByTimeAsync(20_000);
    expect(await changed).toBe(false);
  });

  test("is told to whoever follows it, as soon as the player changes their mind", async () => {
    startOn("android");
    await idfa.init();
    consentPlatform.requestInformation = async () => information(true);
    // No purpose answers are stored in this test, so no form turns a switch; the first changes
    // come from canRequestAds alone.
    consentPlatform.showPrivacyOptions = async () => {};
    const heard: unknown[] = [];
    const stop = effect(() => void heard.push(getAdConsent()));
    await compliance.init();
    consentPlatform.requestInformation = async () => information(false);
    expect(await compliance.onPrivacySettingsClicked()).toBe(false);
    consentPlatform.requestInformation = async () => information(true);
    await compliance.onPrivacySettingsClicked();
    // This switch causes the last "no" in the list. The form that then fails adds neither a change
    // nor a count, and the click still returns true, since ads may be requested as before.
    preferences.SetBool("PersonalizedAdsOptOut", true);
    consentPlatform.showPrivacyOptions = () => Promise.reject(new Error("no form"));
    expect(await compliance.onPrivacySettingsClicked()).toBe(true);
    stop();
    const yes = { hasUserConsent: true, doNotSell: false };
    const no = { hasUserConsent: false, doNotSell: true };
    // getAdConsent builds a new object each time, so !== drops only repeated nulls. Two equal
    // consents in a row would both stay and fail the comparison.
    expect(heard.filter((consent, index) => consent !== heard[index - 1])).toEqual([null, yes, no, yes, no]);
    expect(analytics.count.mock.calls.map(([action, props]) => [action, props.can_show_ads])).toEqual([
      ["cmp_privacy_settings_result", false],
      ["cmp_privacy_settings_result", true],
    ]);
  });
});

test.each([
  ["2~1.35.41.101~dv.9.21.81", [2, [1, 35, 41, 101], [9, 21, 81]]],
  ["2~1.x..35~dv.", [2, [1, 35], []]],
  ["2~1.35~xx.9", [2, [1, 35], []]],
  ["2~", [2, [], []]],
])("the additional consent %s is read as far as it can be", (text, expected) => {
  // Object.values follows the order in which the parser writes its fields: version, agreed ids,
  // disclosed ids. In "1.x..35" the gap and the "x" are dropped, and a prefix other than "dv"
  // gives an empty last list.
  expect(Object.values(parseAdditionalConsentString(text)!)).toEqual(expected);
});

test.each(["", null, "abc~1"])("%j is no additional consent", (text) => {
  expect(parseAdditionalConsentString(text)).toBeNull();
});

describe("the tracking question", () => {
  // Registered in a module variable of the tracking manager, where it stays until another toggle
  // replaces it.
  const toggle = { show: vi.fn(), hide: vi.fn() };
  beforeEach(() => registerSoftPromptToggle(toggle));

  test("is asked once, over the game's own explanation, and joins the consent to ads", async () => {
    startOn("ios");
    consentPlatform.requestInformation = async () => information(true);
    await compliance.init();
    // 0 reads as "not_determined", the one status that leads to a question.
    attributionKit.getTrackingAuthorization = async () => 0;
    attributionKit.requestTrackingAuthorization = async () => {
      expect(toggle.show).toHaveBeenCalledTimes(1);
      expect(toggle.hide).not.toHaveBeenCalled();
      // Index 2 of the statuses is "denied".
      return 2;
    };
    expect(await idfa.init()).toBe("denied");
    expect(toggle.hide).toHaveBeenCalledTimes(1);
    const result = { status: "denied", accepted: false };
    expect(analytics.count.mock.calls).toEqual([
      ["att_prompt", undefined],
      ["att_native_result", result],
      ["att_result", result],
    ]);
    // The two fields part here: the missing tracking permission takes away hasUserConsent, while
    // doNotSell depends on the form and the switch only.
    expect(getAdConsent()).toEqual({ hasUserConsent: false, doNotSell: false });

    // A later init asks the system anew and finds 3, "authorized"; as that is settled, the
    // explanation is not shown a second time.
    attributionKit.getTrackingAuthorization = async () => 3;
    expect(await idfa.init()).toBe("authorized");
    expect(toggle.show).toHaveBeenCalledTimes(1);
    expect(getAdConsent()).toEqual({ hasUserConsent: true, doNotSell: false });
  });

  test.each([
    ["can't be asked", async () => undefined, "not_determined"],
    ["fails", () => Promise.reject(new Error("no")), "denied"],
    ["never comes", () => new Promise<never>(() => {}), "not_determined"],
  ])("leaves the explanation behind when it %s", async (_, request, status) => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    startOn("ios");
    // undefined falls back to 0, so the player is asked in all three cases.
    attributionKit.getTrackingAuthorization = async () => undefined;
    attributionKit.requestTrackingAuthorization = request;
    const asked = idfa.init();
    // The full patience for a question; with less, the case that never answers would not return.
    await vi.advanceTimersByTimeAsync(60_000);
    expect(await asked).toBe(status);
    expect(toggle.hide).toHaveBeenCalledTimes(1);
  });

  test("counts however late the player answers it", async () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    startOn("ios");
    attributionKit.getTrackingAuthorization = async () => 0;
    attributionKit.requestTrackingAuthorization = () => pause(90_000).then(() => 3);
    const asked = idfa.init();
    await vi.advanceTimersByTimeAsync(60_000);
    expect(await asked).toBe("not_determined");
    // 60 + 30 seconds reach the answer at 90. Giving up only ended the waiting, so the answer
    // still sets the status and is counted.
    await vi.advanceTimersByTimeAsync(30_000);
    expect(idfa.status).toBe("authorized");
    expect(analytics.count).toHaveBeenLastCalledWith("att_result", { status: "authorized", accepted: true });
  });

  test("exists only on iOS", async () => {
    startOn("android");
    expect(idfaStatusToInt(await idfa.init())).toBe(4);
    expect(toggle.show).not.toHaveBeenCalled();
    // 4 is an index of the game's own list but no answer of the system, so it does not turn back
    // into "not_applicable".
    expect([-1, 3, 4].map(attIntToStatus)).toEqual(["not_determined", "authorized", "not_determined"]);
  });
});
