/*
 * Runs the bid-floor service and the waterfall against a replaced HTTP layer and a simulated ad
 * network. Each test sets `answer` to decide what the backend says, then looks at the bodies
 * collected in `asked` or at the orders the kit was told. Fake timers let the waits pass at once,
 * and `settle` gives pending promises the chance to finish between steps. The first group calls
 * `services.rtbf` directly; the second starts the ads and follows whole loads.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { services } from "../../../core/services";
import { http } from "../../../platform/http";
import { network as connection } from "../../../platform/network";
import { replaceService } from "../../../platform/replaceService";
import { runtime } from "../../../platform/runtime";
import { endAds, startAds, undo, unit } from "../testAds";

type Body = Record<string, unknown>;

/** What the service answers; a number is a status. Requests are kept by action. */
let answer: (action: string) => unknown;
let asked: Record<string, Body[]>;

beforeEach(() => {
  vi.useFakeTimers();
  asked = { BidFloor: [], AdEvent: [] };
  undo.push(
    replaceService(connection, { peek: () => ({ connected: true, connectionType: "WiFi" }) }),
    replaceService(http, {
      request: async ({ url, data, timeoutMs }) => {
        const action = url.split("Action=")[1]!;
        // The time limit is stored beside the body's own fields, so that one comparison can check
        // both. An action other than the two prepared in `beforeEach` would throw here.
        asked[action]!.push({ ...JSON.parse(data!), timeoutMs });
        const answered = answer(action);
        return typeof answered === "number"
          ? { status: answered, data: "" }
          : { status: 200, data: answered };
      },
    }),
  );
});
afterEach(endAds);

/**
 * Advancing by zero milliseconds lets no time pass but runs the promise callbacks that are
 * waiting.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

describe("the service", () => {
  const event = { isHighRequest: true, adFormat: "rewarded" as const, adUnitId: "unit", didFill: true };

  // A floor sent as text counts, so 2.5 × 1.5 = 3.75. A negative multiplier is ignored and leaves
  // 2.5. A negative or missing floor, an empty answer and an error status all end at the fallback
  // of 0.
  test.each([
    [{ bid_floor_cpm: "2.5" }, "1.5", 3.75],
    [{ bid_floor_cpm: 2.5 }, "-2", 2.5],
    [{ bid_floor_cpm: -1 }, "1.5", 0],
    [{}, "1.5", 0],
    [null, "1.5", 0],
    [503, "1.5", 0],
  ])("that answers %j times %s makes a floor of %s", async (answered, multiplier, expected) => {
    const { remoteConfig } = startAds();
    remoteConfig.values.BidFloorMultiplier_RV_High = multiplier;
    answer = () => answered;
    const { bidFloorCpm, snapshot } = await services.rtbf.requestBidFloor(true, "rewarded");
    expect([bidFloorCpm, snapshot.bidFloorUsed]).toEqual([expected, expected]);
  });

  test("learns who asks, when, and what ads have paid", async () => {
    vi.setSystemTime("2025-06-15T19:01:00Z"); // a Sunday
    startAds();
    // Ties the game's clock to the faked one, so that hour 19 and day 7, a Sunday, can be expected
    // below.
    runtime.now = () => Date.now();
    answer = () => ({ bid_floor_cpm: 1, device_tier: 2.9 });
    const { rtbf } = services;
    // Prices 0 to 9 are reported, and those above 2 count as filled. That makes 7 impressions and
    // a fill rate of 7 / 10 = 0.7, and the five newest prices are 9, 8, 7, 6 and 5.
    for (let price = 0; price < 10; price++) {
      const snapshot = rtbf.captureSnapshot("rewarded");
      rtbf.reportAdEvent({ ...event, didFill: price > 2, winningBidCpm: price, snapshot });
    }
    await settle();
    await rtbf.requestBidFloor(true, "rewarded");
    expect(asked.BidFloor![0]).toMatchObject({
      timeoutMs: 500,
      game_session_token: "game",
      user_session_token: "user",
      is_high_request: 1,
      ad_format: "rewarded",
      impressions_this_session: 7,
      ua_network: "Spring",
      platform: "android",
      country_code: "DE",
      connectivity_type: 1,
      ram_mb: null,
      hour_of_day: 19,
      day_of_week: 7,
      cpm_lag_1_high: 9,
      cpm_lag_5_high: 5,
      cpm_lag_1_default: null,
      historical_fill_rate: 0.7,
    });
    // The tenth event describes the time before it was counted: six ads so far, and only nine
    // outcomes, one too few for a fill rate.
    expect(asked.AdEvent![9]).toMatchObject({ impressions_this_session: 6, historical_fill_rate: null });
    // The answered tier of 2.9 is cut to a whole number, not rounded.
    expect(rtbf.deviceTier).toBe(2);

    rtbf.clearLocalState();
    expect(rtbf.captureSnapshot("rewarded")).toMatchObject({ highLags: Array(5).fill(null), fillRate: null });
  });

  test("gets what it missed as soon as something reaches it again", async () => {
    startAds();
    const { rtbf } = services;
    const report = async (adUnitId: string) => {
      // Emptied for each report, so the result lists only what was sent because of this one,
      // resent bodies included.
      asked.AdEvent = [];
      rtbf.reportAdEvent({
        ...event,
        adUnitId,
        winningBidCpm: 1,
        snapshot: rtbf.captureSnapshot("rewarded"),
      });
      await settle();
      return asked.AdEvent.map((body) => body.ad_unit_id);
    };
    answer = () => 503;
    // While the service fails, a new event doesn't drag the waiting ones along: "two" is sent
    // alone although "one" is queued.
    expect([await report("one"), await report("two")]).toEqual([["one"], ["two"]]);
    answer = () => ({});
    // The first success is followed by the queue, oldest first. The next report goes out alone,
    // which shows that the queue was emptied.
    expect(await report("three")).toEqual(["three", "one", "two"]);
    expect(await report("four")).toEqual(["four"]);
  });

  test("is spared what the device remembers wrongly", () => {
    startAds();
    // Entries that aren't numbers are dropped and the rest move up, while a text that can't be
    // parsed counts as an empty list. Both are then filled up with null to five.
    services.preferences.SetString("rtbf_lags_rv_high", '[1.5, "x", 2, null]');
    services.preferences.SetString("rtbf_lags_rv_default", "{");
    expect(services.rtbf.captureSnapshot("rewarded")).toMatchObject({
      highLags: [1.5, 2, null, null, null],
      defaultLags: Array(5).fill(null),
    });
  });
});

describe("loading with floors", () => {
  async function startWaterfall() {
    const game = startAds();
    // Set before `init`, so that the very first loads already ask for a floor.
    game.variants.rtbf_bid_floor = 1;
    answer = () => ({ bid_floor_cpm: 1.25 });
    await game.ads.init();
    await settle();
    const { network } = game;
    return {
      ...game,
      /** Everything about rewarded ads that the kit was told since the last call. */
      takeOrders: () => network.told.splice(0).filter((order) => order.includes("Rewarded")),
      async fail(adUnitId: string) {
        network.say("RewardedAdLoadFailed", adUnitId);
        await settle();
      },
    };
  }
  const floor = (adUnitId: string, value: string) =>
    `setRewardedAdExtraParameter ${adUnitId} bid_floor ${value}`;

  test("asks for less step by step, and anew after a minute", async () => {
    const { takeOrders, fail } = await startWaterfall();
    const { rewarded, highRewarded } = unit;
    const first = [floor(highRewarded, "1.25"), `loadRewardedAd ${highRewarded}`];
    expect(takeOrders()).toEqual(first);
    // The run is waiting for the high unit, so a failure of the other one must not move it on.
    await fail(rewarded);
    expect(takeOrders()).toEqual([]);
    await fail(highRewarded);
    expect(takeOrders()).toEqual([floor(rewarded, "1.25"), `loadRewardedAd ${rewarded}`]);
    await fail(rewarded);
    expect(takeOrders()).toEqual([floor(rewarded, ""), `loadRewardedAd ${rewarded}`]);
    await fail(rewarded);
    // Stops one millisecond short of the minute to pin down both sides of the pause.
    await vi.advanceTimersByTimeAsync(59_999);
    expect(takeOrders()).toEqual([]);
    await vi.advanceTimersByTimeAsync(1);
    expect(takeOrders()).toEqual(first);
  });

  test("ends with the first ad", async () => {
    const { takeOrders, network } = await startWaterfall();
    takeOrders();
    network.load("RewardedAd", unit.highRewarded, 0.02);
    await vi.advanceTimersByTimeAsync(600_000);
    expect(takeOrders()).toEqual([]);
  });

  test("begins anew after an ad, and what ran before ends silently", async () => {
    const { takeOrders, fail, network } = await startWaterfall();
    // The first run now waits for the usual unit. Hiding an ad starts a second run, which orders a
    // floor and a load for the high unit. When the usual unit then fails, only the first run hears
    // it, and it must end without another step or a timer.
    await fail(unit.highRewarded);
    takeOrders();
    network.say("RewardedAdHidden", unit.rewarded);
    await settle();
    expect(takeOrders()).toHaveLength(2);
    await fail(unit.rewarded);
    await vi.advanceTimersByTimeAsync(600_000);
    expect(takeOrders()).toEqual([]);
  });

  test("reports what became of each load, with what was known when it began", async () => {
    const { network, variants, fail } = await startWaterfall();
    await fail(unit.highRewarded);
    // Floors alone send no events; logging has an experiment of its own.
    expect(asked.AdEvent).toEqual([]);
    variants.rtbf_ad_event_logging = 1;
    network.load("RewardedAd", unit.rewarded, 0.004);
    // A revenue that isn't a number is reported as 0, yet the load still counts as filled. No
    // floor was fetched for this unit, so its snapshot is taken on the spot and carries null.
    network.load("Interstitial", unit.interstitial, "x");
    expect(asked.AdEvent).toMatchObject([
      { ad_unit_id: unit.rewarded, did_fill: true, winning_bid_cpm: 0.004, bid_floor_used: 1.25 },
      { ad_unit_id: unit.interstitial, is_high_request: 0, winning_bid_cpm: 0, bid_floor_used: null },
    ]);
  });

  test("loads without one when the service can't be asked", async () => {
    const { takeOrders, ads, variants } = await startWaterfall();
    takeOrders();
    // A rejected request must cost only the floor: the load is still ordered, and no parameter is
    // set. With the experiment switched off, the orders are the same.
    services.rtbf.requestBidFloor = () => Promise.reject(new Error("no player"));
    ads.loadDefaultRewarded();
    await settle();
    expect(takeOrders()).toEqual([`loadRewardedAd ${unit.rewarded}`]);
    variants.rtbf_bid_floor = 0;
    ads.loadDefaultRewarded();
    await settle();
    expect(takeOrders()).toEqual([`loadRewardedAd ${unit.rewarded}`]);
  });
});
