import { effect, signal } from "@preact/signals";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { MINUTE_MS } from "../../core/timeUnits";
import { adKit } from "../../platform/adKit";
import { runtime } from "../../platform/runtime";
import { noVideoStore, simulatedAdStore } from "../dialogRequests";
import { parsePlatformSettings } from "./adSettings";
import { endAds, startAds, undo, unit } from "./testAds";

/**
 * The answer when there was no ad at all; other expectations spread it and change single fields.
 */
const NOTHING = { shown: false, finishedSuccessfully: false, shouldReward: false };

// void discards what useFakeTimers returns, because vitest pays attention to the result of a
// beforeEach hook and runs a returned function as cleanup.
beforeEach(() => void vi.useFakeTimers());
afterEach(endAds);

/** Whether the player was told since the last look that there is no video. */
function isToldOfNone(): boolean {
  const isTold = noVideoStore.get() !== null;
  // Clearing makes the next look answer false unless a new notice has come in between.
  noVideoStore.clear();
  return isTold;
}

/** All waiting work that needs no time. */
const settle = () => vi.advanceTimersByTimeAsync(0);

describe("the start", () => {
  test("tells the kit who plays and what they allow, and then loads an ad of every kind", async () => {
    const { ads, network } = startAds();
    await ads.init();
    await settle();
    const firstLoad = network.told.findIndex((order) => order.startsWith("load"));
    // Muting must be the last order before the first load. The list below leaves the mute orders
    // out, so their number doesn't matter.
    expect(network.told[firstLoad - 1]).toBe("setMuted true");
    // The order counts as well: consent and user id come before initialize, and the loads after
    // it. The key is checked by its shape, 86 word characters or hyphens.
    expect(network.told.filter((order) => order !== "setMuted true")).toEqual([
      "setHasUserConsent true",
      "setDoNotSell false",
      "setUserId 77",
      expect.stringMatching(/^initialize [\w-]{86}$/),
      `loadInterstitial ${unit.interstitial}`,
      `loadInterstitial ${unit.highInterstitial}`,
      `loadRewardedAd ${unit.rewarded}`,
      `loadRewardedAd ${unit.highRewarded}`,
    ]);
  });

  test("lets partners hear of every change of mind, and of nothing else", async () => {
    // A signal, so that a new value can reach whoever follows the consent.
    const answer = signal("True");
    const { ads, network, adjust } = startAds({
      compliance: { init: async () => {}, canRequestAdsImmediate: () => answer.value },
    });
    await ads.init();
    // Drops the orders from init, so that what follows shows changes alone.
    network.told.length = 0;
    services.preferences.SetBool("SFXMuted", true);
    // A preference that has nothing to do with consent must cause no order.
    expect(network.told).toEqual([]);
    // Partners may use data when consent is "True" and the player hasn't opted out. The opt-out
    // turns that off; the next two steps leave it off, since one of the two conditions still
    // fails; the last turns it on again. Four steps thus give two changes.
    services.preferences.SetBool("PersonalizedAdsOptOut", true);
    answer.value = "False";
    services.preferences.SetBool("PersonalizedAdsOptOut", false);
    answer.value = "True";
    expect(network.told.filter((order) => order.startsWith("set"))).toEqual([
      "setHasUserConsent false",
      "setDoNotSell true",
      "setHasUserConsent true",
      "setDoNotSell false",
    ]);
    // Three calls for two changes, because the mock still holds the one made during init.
    expect(adjust.configureThirdPartySharing.mock.calls).toEqual([[true], [false], [true]]);
  });

  // Discovery delivers its settings as text, hence the stringify.
  const configured = (section: object) => ({
    discovery: { adsPlatformConfig: JSON.stringify({ Android: section }) },
  });
  test.each([
    ["there are no settings", {}, () => ({ fetch: async () => new Response("", { status: 404 }) })],
    ["ads are off", configured({ MediationKey: "key" }), () => ({})],
    ["the key is missing", configured({ Enabled: true }), () => ({})],
  ])("goes on without ads when %s", async (_, stands, changes) => {
    const { ads, network } = startAds(stands);
    // Applied before init, which is the step that has to cope with the change.
    Object.assign(runtime, changes());
    await ads.init();
    // Orders that begin with "set" are allowed without ads; initialize and the loads must be
    // missing.
    expect(network.told.filter((order) => !order.startsWith("set"))).toEqual([]);
    expect(await ads.showInterstitialAsync()).toEqual(NOTHING);
  });

  test("goes on without ads in a browser, and so does all that follows", async () => {
    const { ads } = startAds();
    // With no plugin, the calls below still have to return normally: nothing ready, nothing shown,
    // and the player told that there is no video.
    adKit.getPlugin = () => undefined;
    await ads.init();
    ads.reloadAllAds();
    ads.axon.trackAxonAppOpen();
    await settle();
    expect(Log.Warn).toHaveBeenCalledWith("[AppLovinService] trackEvent — SDK not available");
    expect([ads.isDefaultInterstitialReady(), ads.isDefaultRewardedReady()]).toEqual([false, false]);
    expect(await ads.showRewardedAsync()).toEqual(NOTHING);
    expect(isToldOfNone()).toBe(true);
  });
});

test("the ad network hears of the game from those who allow analytics, and shows ads to all", async () => {
  const { ads, network } = startAds();
  await ads.init();
  services.preferences.SetBool("AnalyticsOptOut", true);
  ads.axon.trackAxonLevelStart(3);
  await settle();
  // The opt-out holds back the event but not the loads, which the next line requires to be there.
  expect(network.told).not.toContainEqual(expect.stringContaining("trackEvent"));
  expect(network.takeLoads()).not.toEqual([]);
  services.preferences.SetBool("AnalyticsOptOut", false);
  ads.axon.trackAxonLevelStart(4);
  await settle();
  // An exact match, so the event held back for level 3 must not be sent late either.
  expect(network.told).toEqual([expect.stringContaining("trackEvent level_start")]);
});

describe("loading", () => {
  test("is tried three times in all, and begins anew when the player comes back", async () => {
    const { ads, network } = startAds();
    await ads.init();
    await settle();
    const fail = () => network.say("RewardedAdLoadFailed", unit.rewarded, { errorCode: 204 });
    const status = () => ads.getAdUnitStatuses().find(({ adUnitId }) => adUnitId === unit.rewarded)!;
    // Takes away the loads made by init, so that later looks see new ones.
    network.takeLoads();
    for (const minutes of [1, 5]) {
      fail();
      // The code 204 is kept as text. The wait is one minute after the first failure and five
      // after the second.
      expect(status()).toMatchObject({ lastError: "204", nextRetryAt: runtime.now() + minutes * MINUTE_MS });
      // One millisecond before the retry is due nothing may load, and the following millisecond
      // has to bring the load.
      await vi.advanceTimersByTimeAsync(minutes * MINUTE_MS - 1);
      expect(network.takeLoads()).toEqual([]);
      await vi.advanceTimersByTimeAsync(1);
      expect(network.takeLoads()).toEqual([unit.rewarded]);
    }
    // The third failure uses up the attempts: there is no next retry time, and an hour passes
    // without a load.
    fail();
    expect(status()).toMatchObject({ loadAttempts: 3, nextRetryAt: undefined });
    await vi.advanceTimersByTimeAsync(60 * MINUTE_MS);
    expect(network.takeLoads()).toEqual([]);

    ads.flushInventory();
    ads.reloadAllAds();
    await settle();
    // A check for one member, since reloadAllAds may load other units too.
    expect(network.takeLoads()).toContain(unit.rewarded);
    // The count starts again at one and the old error is gone, so the three failures don't weigh
    // on the new round.
    expect(status()).toMatchObject({ loadAttempts: 1, lastError: undefined });
  });

  test("goes on after every ad that was shown or could not be", async () => {
    const { ads, network, player } = startAds();
    await ads.init();
    await settle();
    // The last argument is the revenue the loaded ad promises.
    network.load("RewardedAd", unit.highRewarded, 0.02);
    expect(player.proto.highCpmRvLoadCount).toBe(1);
    network.takeLoads();
    // One ad was closed and the other never appeared. Both units have to be loaded again, in the
    // order of these events.
    network.say("RewardedAdHidden", unit.highRewarded);
    network.say("InterstitialAdFailedToDisplay", unit.interstitial);
    await settle();
    expect(network.takeLoads()).toEqual([unit.highRewarded, unit.interstitial]);
  });

  test("is followed by whoever offers a video", async () => {
    const { ads, network } = startAds();
    await ads.init();
    const offers: boolean[] = [];
    // An effect runs once at its creation and again when a signal it has read changes. So offers
    // collects false before the load, true after it, and false once the ad is on screen.
    undo.push(effect(() => void offers.push(ads.isDefaultRewardedReady())));
    network.load("RewardedAd", unit.rewarded, 0.01);
    // Readiness is taken away first; the event on the next line then prompts the effect to ask
    // again.
    network.ready[unit.rewarded] = false;
    network.say("RewardedAdDisplayed", unit.rewarded);
    expect(offers).toEqual([false, true, false]);
  });

  test("can be switched off for each kind", async () => {
    const { ads, network, remoteConfig } = startAds();
    remoteConfig.values.KS_DISABLE_RV = "1";
    await ads.init();
    await settle();
    expect(network.takeLoads()).toEqual([unit.interstitial, unit.highInterstitial]);
    // Even a unit that the kit calls ready must not be offered while its kind is switched off.
    network.ready[unit.highRewarded] = true;
    expect(ads.isHighCpmRewardedReady()).toBe(false);
  });
});

describe("the ad that is shown", () => {
  // Looks for the last show order, because told also keeps those of earlier showings in the same
  // test.
  const shown = ({ told }: { told: string[] }) => told.findLast((order) => order.startsWith("show"));

  test("is the one that pays most and is still there", async () => {
    const { ads, network, remoteConfig } = startAds();
    await ads.init();
    network.load("Interstitial", unit.interstitial, 0.0125);
    // Revenue may come as text. "0.008" is compared as an amount with 0.0125, so the other unit
    // wins.
    network.load("Interstitial", unit.highInterstitial, "0.008");
    ads.showDefaultInterstitial();
    expect(shown(network)).toBe(`showInterstitial ${unit.interstitial}`);
    // The better paying ad is gone, so the choice falls to the one at 0.008.
    network.ready[unit.interstitial] = false;
    ads.showDefaultInterstitial();
    expect(shown(network)).toBe(`showInterstitial ${unit.highInterstitial}`);

    network.load("RewardedAd", unit.rewarded, 0.008);
    // Both videos promise 0.008, and the tie goes to the default unit.
    network.load("RewardedAd", unit.highRewarded, 0.008);
    ads.showDefaultRewarded();
    expect(shown(network)).toBe(`showRewardedAd ${unit.rewarded}`);
    // At 0.009 the interstitial beats both videos at 0.008, so it is shown although a rewarded ad
    // was asked for.
    network.load("Interstitial", unit.highInterstitial, 0.009);
    ads.showDefaultRewarded();
    expect(shown(network)).toBe(`showInterstitial ${unit.highInterstitial}`);
    // With interstitials switched off, the same request goes back to the video.
    remoteConfig.values.KS_DISABLE_ITT = "1";
    ads.showDefaultRewarded();
    expect(shown(network)).toBe(`showRewardedAd ${unit.rewarded}`);

    // After the flush the earlier revenues no longer decide, and the high unit is the one shown.
    ads.flushInventory();
    ads.showDefaultRewarded();
    expect(shown(network)).toBe(`showRewardedAd ${unit.highRewarded}`);
  });

  // Each row gives the events sent by the network in order, then the expected finishedSuccessfully
  // and shouldReward.
  test.each([
    ["watched to its reward", ["ReceivedReward", "Hidden"], true, true],
    ["closed before its end", ["Hidden"], true, false],
    ["unable to appear", ["FailedToDisplay"], false, false],
  ])("may be %s", async (_, events, finishedSuccessfully, shouldReward) => {
    const { ads, network, player } = startAds();
    await ads.init();
    network.load("RewardedAd", unit.rewarded, 0.01);
    // Not awaited yet, since the promise settles through the events sent on the next line. The
    // call runs without a pause up to its wait, so its listeners are in place by then.
    const result = ads.showRewardedAsync("turn_reward");
    for (const event of events) network.say(`RewardedAd${event}`, unit.rewarded);
    expect(await result).toEqual({ shown: true, finishedSuccessfully, shouldReward });
    // The expected flag doubles as the expected count, 1 or 0.
    expect(player.rvsSeen).toBe(Number(shouldReward));
    expect(isToldOfNone()).toBe(!finishedSuccessfully);
  });

  test("counts as seen between turns only when it was seen", async () => {
    const { ads, network, player } = startAds();
    await ads.init();
    network.load("Interstitial", unit.interstitial, 0.01);
    const failed = ads.showInterstitialAsync();
    network.say("InterstitialAdFailedToDisplay", unit.interstitial);
    // shown is true even here, because there was an ad to try.
    expect(await failed).toEqual({ ...NOTHING, shown: true });
    const seen = ads.showInterstitialAsync();
    network.say("InterstitialHidden", unit.interstitial);
    expect(await seen).toEqual({ ...NOTHING, shown: true, finishedSuccessfully: true });
    // Two showings give one count; the failed one isn't recorded.
    expect(player.forcedInterstitialsSeen).toBe(1);
  });

  test("is a dialog outside of the live game", async () => {
    const { ads, player } = startAds({ gameConstants: { doSimulatedAds: true } });
    // Plays the part of the player: a request whose reason ends in "good" is answered with true,
    // any other with false.
    undo.push(
      simulatedAdStore.on(() => {
        const { type, reason, resolve } = simulatedAdStore.get()!;
        simulatedAdStore.clear();
        resolve(`${type} ${reason}`.endsWith("good"));
      }),
    );
    // Ready without any load, as the dialog needs no ad.
    expect(ads.isDefaultRewardedReady()).toBe(true);
    const finished = { ...NOTHING, shown: true, finishedSuccessfully: true };
    expect(await ads.showRewardedAsync("good")).toEqual({ ...finished, shouldReward: true });
    // The same refusal reads differently by kind: the video counts as finished but unrewarded, the
    // interstitial below as not finished.
    expect(await ads.showRewardedAsync("bad")).toEqual(finished);
    expect(await ads.showInterstitialAsync("good")).toEqual(finished);
    expect(await ads.showInterstitialAsync("bad")).toEqual({ ...NOTHING, shown: true });
    expect([player.rvsSeen, player.forcedInterstitialsSeen]).toEqual([1, 1]);
  });
});

test("what an ad pays is told with the reason for which it was shown", async () => {
  const analytics = { count: () => {}, logAdImpression: vi.fn() };
  const { ads, network, adjust, counted, player } = startAds({ analytics });
  await ads.init();
  network.ready[unit.highRewarded] = true;
  // Three showings of one unit put three views in its queue.
  for (const reason of ["first", "second", "third"]) ads.showDefaultRewarded(reason);
  counted.length = 0;
  const pay = (revenue: unknown) =>
    network.say("RewardedAdRevenuePaid", unit.highRewarded, {
      revenue: revenue as number,
      networkName: "net",
      networkPlacement: "place",
      creativeId: "creative",
    });
  // Four payments meet three views. 0.0042 goes to "first"; the unusable amount uses up "second"
  // without a report; "0.001" goes to "third"; the last finds the queue empty and is reported with
  // an empty trigger.
  pay(0.0042);
  pay("nothing");
  pay("0.001");
  pay(0.001);
  const impressions = counted.filter(([action]) => action === "rewarded_impression_ecpm");
  expect(impressions.map(([, props]) => props?.trigger)).toEqual(["first", "third", ""]);
  // ad_unit_name carries the id of the unit, while waterfall carries the name under which it is
  // counted.
  expect(impressions[0]![1]).toEqual({
    ad_platform: "appLovinMax",
    ad_source: "net",
    ad_unit_name: unit.highRewarded,
    waterfall: "highcpm",
    ad_format: "rewarded",
    currency: "USD",
    value: 0.0042,
    estimated_ecpm: 4.2,
    ad_creative: "creative",
    trigger: "first",
    ad_id: expect.stringMatching(/^[\da-f-]{36}$/),
  });
  expect(adjust.trackAdRevenue).toHaveBeenNthCalledWith(1, "net", unit.highRewarded, "place", 0.0042);
  // The arguments go by position. The fourth and ninth are fixed empty strings; the sixth is empty
  // because the event named no placement.
  expect(analytics.logAdImpression.mock.calls[0]).toEqual([
    "rewarded",
    unit.highRewarded,
    "net",
    "",
    "place",
    "",
    "creative",
    0.0042,
    "",
    "USD",
  ]);
  // The reported payments add up to 0.0042 + 0.001 + 0.001 = 0.0062. They travel as eCPM and are
  // turned back into dollars, so the comparison leaves room for rounding.
  expect(player.lifetimeAdsRevDollars).toBeCloseTo(0.0062);
  expect(Object.keys(player.proto.adRevenueRecords)).toContain("rewarded_high");
});

describe("settings", () => {
  test("are read as far as they make sense", () => {
    // Called for the surroundings it sets up, since the parser asks for the platform and writes to
    // the log.
    startAds();
    // A bare record, an array whose second record lacks a name, and a group without any usable
    // record, which has to vanish from the result.
    const placements = {
      Single: { PlacementName: "a", Enabled: true, Tier: "gold" },
      Several: [{ PlacementName: "b", Enabled: "true", PlacementStatsName: "HighCPM" }, { Enabled: true }],
      Empty: [{ Enabled: true }],
    };
    const section = { Enabled: "true", MediationKey: "secret", Placements: placements };
    const settings = parsePlatformSettings(JSON.stringify({ Android: section }))!;
    expect(settings).toMatchObject({ enabled: true, mediationKey: "secret" });
    // Spreading the map gives its pairs in insertion order, so the order of the groups is checked
    // too. "Single" has no stats name of its own and takes that of its group.
    expect([...settings.placements]).toEqual([
      [
        "Single",
        [{ adUnitId: "a", friendlyName: "Single", statsName: "Single", enabled: true, tier: "gold" }],
      ],
      [
        "Several",
        [{ adUnitId: "b", friendlyName: "Several", statsName: "HighCPM", enabled: false, tier: "" }],
      ],
    ]);
    // Searches everything logged through Info, so the key may not show up in any of those
    // messages.
    expect(JSON.stringify(vi.mocked(Log.Info).mock.calls)).not.toContain("secret");
    // Broken JSON and a document without a section for this platform both end in null.
    expect([parsePlatformSettings("{"), parsePlatformSettings('{"iOS":{}}')]).toEqual([null, null]);
  });

  test("that came broken give way to those of the app", async () => {
    const { ads, network } = startAds({ discovery: { adsPlatformConfig: "{" } });
    await ads.init();
    // One warning comes from the parser about the broken text, the other from resolveSettings
    // before it turns to the file of the app.
    expect(Log.Warn).toHaveBeenCalledTimes(2);
    expect(network.told.join()).toContain("initialize");
  });

  test("can replace one ad unit by another from outside", async () => {
    const { ads, network, remoteConfig } = startAds();
    await ads.init();
    await settle();
    network.takeLoads();
    // Set after init, so an override has to work on a running game as well.
    remoteConfig.values[`${unit.rewarded}_override`] = "new";
    network.ready.new = true;
    // Asked about the old id, the answer is that of "new", and the default id changes along with
    // it.
    expect([ads.isRewardedAdReady(unit.rewarded), ads.getDefaultRewardedId()]).toEqual([true, "new"]);
    ads.loadRewardedAd(unit.rewarded);
    await settle();
    expect(network.takeLoads()).toEqual(["new"]);
    // Resolving the old id more than once must still leave a single placement for "new".
    expect(ads.getAdUnitStatuses().filter(({ adUnitId }) => adUnitId === "new")).toHaveLength(1);
  });
});
