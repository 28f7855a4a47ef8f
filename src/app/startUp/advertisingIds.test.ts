/*
 * Runs the advertising-id step of the start against stubbed services and checks which ids reach
 * Amplitude and which are bound to the account. `start` builds a game for one platform, tracking
 * status and consent answer, runs the step once, and hands back what was collected along with
 * `again` for another run. The table varies those inputs; the last test repeats the step on the
 * same game.
 */
import { afterEach, expect, it, vi } from "vitest";
import * as amplitude from "../../monetization/analytics/amplitudeAnalyticsProvider";
import { idfaStatusToInt, type TrackingStatus } from "../../monetization/consent/idfaManager";
import { device, type PlatformName } from "../../platform/device";
import { replaceService } from "../../platform/replaceService";
import { startTestGame } from "../../simulation/handlers/testGame";
import { initAdvertisingIds } from "./advertisingIds";

const ZERO = "00000000-0000-0000-0000-000000000000";

let restore = () => {};
afterEach(() => restore());

async function start(platform: PlatformName, status: TrackingStatus, canRequestAds = "True", idfa = "idfa") {
  // The hook after each test has run this already, so calling it twice must do no harm.
  restore();
  restore = replaceService(device, { platform });
  // Nothing in these tests restores the spy, so calls from an earlier row have to be dropped or
  // its ids would be merged into this one's.
  const sent = vi.spyOn(amplitude, "setAmplitudeAdvertisingIds").mockReset();
  const bound: string[] = [];
  // `push` returns the new length, at least 1, so each binding succeeds. Both kinds of id land in
  // the same list.
  const bind = async (id: string) => ({ successful: bound.push(id) > 0, errorCode: 0 });
  const game = startTestGame(
    {},
    {
      compliance: { canRequestAdsImmediate: () => canRequestAds },
      idfa: { init: async () => status },
      adjust: {
        getIdfv: async () => "idfv",
        getGoogleAdId: async () => "google",
        getIdfa: async () => idfa,
        getAdjustId: async () => "adjust",
      },
      userAccount: { bindAdvertisingId: bind, bindAdjustId: bind },
    },
  );
  const again = async () => {
    await initAdvertisingIds();
    // The step doesn't wait for the work it sets off. The stubs answer through promises alone, so
    // one timer turn lets them all finish.
    await new Promise((resolve) => setTimeout(resolve));
  };
  await again();
  // Each call carries one id under its own key, so merging keeps them all. An `idfa` that is
  // withheld arrives as an empty string and is filtered out on the next line.
  const ids = Object.assign({}, ...sent.mock.calls.map(([given]) => given));
  const forAnalytics = Object.values(ids).filter(Boolean);
  return { ...game, forAnalytics, bound, again };
}

it.each<[PlatformName, TrackingStatus, string, string, { forAnalytics: string[]; bound: string[] }]>([
  ["ios", "authorized", "True", "idfa", { forAnalytics: ["idfv", "idfa"], bound: ["idfa", "adjust"] }],
  ["ios", "authorized", "True", ZERO, { forAnalytics: ["idfv"], bound: ["adjust"] }],
  ["ios", "authorized", "False", "idfa", { forAnalytics: [], bound: ["idfa", "adjust"] }],
  ["ios", "denied", "True", "idfa", { forAnalytics: ["idfv"], bound: ["adjust"] }],
  ["android", "not_applicable", "True", "", { forAnalytics: ["google"], bound: ["google", "adjust"] }],
  ["android", "not_applicable", "Uninitialized", "", { forAnalytics: [], bound: ["google", "adjust"] }],
  ["web", "not_applicable", "True", "", { forAnalytics: [], bound: ["adjust"] }],
])(
  "shares only the ids that may be used: %s, tracking %s, ads consent %s, id %s",
  async (platform, status, canRequestAds, idfa, expected) => {
    const { forAnalytics, bound, player } = await start(platform, status, canRequestAds, idfa);
    expect(forAnalytics).toEqual(expected.forAnalytics);
    // The two bindings run side by side, so their order is left open.
    expect(new Set(bound)).toEqual(new Set(expected.bound));
    expect(player.proto.flags.att_status).toBe(idfaStatusToInt(status));
  },
);

it("tells the account of its device only once", async () => {
  const { bound, again } = await start("web", "not_applicable");
  // The first run set the flag `adid_logged`, so this one must not bind again.
  await again();
  expect(bound).toEqual(["adjust"]);
});
