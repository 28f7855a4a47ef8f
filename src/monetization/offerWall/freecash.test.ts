/*
 * Plays the sign-up offer through in a simulated game: who may see it, what its link contains, and
 * that its reward is paid once. startOffer builds the game with its services, loads the settings
 * into the remote config and returns the manager, along with lists of the links opened and the
 * reward dialogs shown. The tests then move the clock, sign up or ask for the reward, and compare
 * these lists and the wallet.
 */
import { afterEach, beforeAll, expect, test, vi } from "vitest";
import { Preferences } from "../../core/preferences";
import { RemoteConfigManager } from "../../core/settings/remoteConfigManager";
import { Loc } from "../../core/texts/loc";
import { HOUR_MS } from "../../core/timeUnits";
import { device } from "../../platform/device";
import { inAppBrowser } from "../../platform/inAppBrowser";
import { keyValueStore } from "../../platform/keyValueStore";
import { replaceService } from "../../platform/replaceService";
import { GrantType } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { timestampFromMs } from "../../schema/timestamp";
import { NOW, startTestGame } from "../../simulation/handlers/testGame";
import { genericRewardsStore } from "../dialogRequests";
import { FreecashManager } from "./freecashManager";

const GEMS = KnownETs.PremiumCurrency;
const undo: (() => void)[] = [];
beforeAll(() => Loc.load());
afterEach(() => {
  // Newest first, because one test calls startOffer several times and so replaces the same
  // services on top of each other.
  for (const restore of undo.splice(0).reverse()) restore();
  vi.restoreAllMocks();
});

/**
 * By default the player is in variant 1 and nothing is configured; variant 0 gets no offer.
 */
function startOffer(settings: Record<string, string> = {}, variant = 1) {
  const opened: string[] = [];
  const shown: unknown[] = [];
  undo.push(
    replaceService(device, { platform: "android" }),
    replaceService(keyValueStore, { get: async () => null, set: async () => {} }),
    replaceService(inAppBrowser, { open: async (url) => void opened.push(url) }),
    genericRewardsStore.on(() => {
      // Plays the player who closes the dialog: without resolve, whoever awaits the request would
      // wait forever.
      const { title, grants, resolve } = genericRewardsStore.get()!;
      shown.push([title, ...grants.map(({ grantAmount }) => grantAmount)]);
      genericRewardsStore.clear();
      resolve();
    }),
  );
  const remoteConfig = new RemoteConfigManager();
  // The amounts differ, 10 from the dialog and 20 from the shop, so that a mix-up shows in the
  // wallet.
  const gems = (grantAmount: number) => ({
    grantType: GrantType.ResourceGrant,
    grantSubjectId: GEMS,
    grantAmount,
  });
  const preferences = new Preferences();
  const game = startTestGame(
    {
      templates: {
        [GEMS]: { resource: {} },
        [KnownETs.GlobalTuning]: {
          globalTuning: { freecashSignUpDialogReward: gems(10), freecashSignUpShopReward: gems(20) },
        },
      },
      player: { installDate: timestampFromMs(NOW) },
    },
    {
      remoteConfig,
      preferences,
      compliance: { canRequestAdsImmediate: () => "True" },
      experiments: { getVariant: () => variant },
      gameConstants: { appId: 100 },
      userAccount: { deviceId: "device" },
    },
  );
  remoteConfig.init(new Map(Object.entries(settings).map(([key, stringVal]) => [key, { stringVal }])));
  return { ...game, freecash: new FreecashManager(), opened, shown, preferences };
}

test("the offer is for the first two days, until the player takes it up", async () => {
  const { freecash, pass } = startOffer();
  // The game was installed at NOW: after 47 hours the offer stands, and after exactly 48 it is
  // gone.
  pass(47 * HOUR_MS);
  expect(freecash.isEligible()).toBe(true);
  pass(HOUR_MS);
  expect(freecash.isEligible()).toBe(false);
  // A new game, since in the first one the offer has already run out.
  const { freecash: taken } = startOffer();
  await taken.beginSignup(false);
  expect(taken.isEligible()).toBe(false);
  expect(startOffer({ KS_DISABLE_FREECASH: "1" }).freecash.isEligible()).toBe(false);
  expect(startOffer({}, 0).freecash.isEligible()).toBe(false);
});

test("the link tells the partner who comes, but no advertising id that the player keeps to themselves", async () => {
  const { freecash, opened, preferences } = startOffer({
    freecash_link: "https://partner.example/join?sub1=old&utm_medium=offer",
    freecash_campaign_android: "a b",
    freecash_campaign_ios: "other",
    freecash_sub1_android: "new",
  });
  await freecash.beginSignup(false);
  // The setting for sub1 replaces the "old" in the configured link, while utm_medium is kept. The
  // campaign is the Android one, with its space written as "+", and "%3A" is an encoded colon.
  const link =
    "https://partner.example/join?sub1=new&utm_medium=offer&utm_campaign=a+b&click_id=100%3A7&account_id=100%3A7";
  expect(opened).toEqual([`${link}&gaid=device`]);
  // The replaced compliance says "True" throughout, so this switch alone removes gaid; the rest of
  // the link must not change.
  preferences.SetBool("PersonalizedAdsOptOut", true);
  expect(freecash.buildSignupUrl()).toBe(link);
});

test.each([
  [false, 10],
  [true, 20],
])("whoever comes back is rewarded once (from the shop: %s)", async (fromShop, reward) => {
  const { freecash, player, shown } = startOffer();
  await freecash.checkAndGrantReward();
  expect(shown).toEqual([]);
  await freecash.beginSignup(fromShop);
  // Both calls start before either has finished, so a manager that noted the payment too late
  // would pay twice, 20 instead of 10.
  await Promise.all([freecash.checkAndGrantReward(), freecash.checkAndGrantReward()]);
  expect(shown).toEqual([["Thanks for signing up for FreeCash!", reward]]);
  expect(player.getWalletBalance(GEMS)).toBe(reward);
  expect(player.proto.flags.freecash_status).toBe(2);
});
