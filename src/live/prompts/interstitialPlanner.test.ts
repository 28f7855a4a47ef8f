/*
 * Runs the interstitial planner against a simulated game in which the player turns down every
 * dialog, and checks which prompts come and in what order. `startPrompts` hooks a listener to each
 * dialog store, and what the player sees ends up by name in one shared list. `showAll` then
 * alternates between asking the planner and displaying its answer, moving the clock on each time,
 * until no prompt comes. The tests compare that list after changing the time, the tutorial state,
 * the ad-free date or the ad settings.
 */
import { expect, test } from "vitest";
import type { RequestStore } from "../../core/requestStore";
import { DAY_MS, HOUR_MS } from "../../core/timeUnits";
import { KnownETs } from "../../schema/knownTemplates";
import { timestampFromMs } from "../../schema/timestamp";
import { gameState } from "../../simulation/gameState";
import { NOW, startTestGame } from "../../simulation/handlers/testGame";
import * as dialogs from "../dialogRequests";
import { InterstitialPlanner } from "./interstitialPlanner";

/**
 * 86,400 seconds are one day, the same span as `DAY_MS`, so a single `pass(DAY_MS)` is enough to
 * make such a prompt due again.
 */
const onceADay = { feature: {}, adTuning: { isForced: true, secondsBetweenForce: 86_400 } };

/**
 * The keys are the names that the expectations use. The cast to `never` lets stores with different
 * request types share one record, at the price that the compiler doesn't check the entries.
 */
const hosts: Record<string, RequestStore<object, boolean>> = {
  "season end": dialogs.seasonEndStore,
  partner: dialogs.freecashStore,
  wheel: dialogs.prizeWheelStore,
  offer: dialogs.ltoStore,
  "no ads": dialogs.noAdsStore,
  "no ads, once more": dialogs.noAdsChoiceStore,
  rating: dialogs.rateAppStore,
} as never;

/** A player for whom every prompt is eligible, and who declines them all. */
function startPrompts(stands: Parameters<typeof startTestGame>[1] = {}) {
  // One list for dialogs, ads and silently settled seasons, so that their order relative to each
  // other can be checked as well.
  const shown: string[] = [];
  for (const [name, store] of Object.entries(hosts)) {
    store.on(() => {
      const request = store.get()!;
      store.clear();
      shown.push(name);
      request.resolve(false);
    });
  }
  // The same season is reported as unclaimed on every call. That "season end" still comes only
  // once in the lobby test, even a day later, therefore doesn't depend on a claim going through.
  const league = {
    enabled: true,
    celebratedSeasons: new Set(),
    // The service refuses the claim, and so it stays.
    getFirstUnclaimedReward: () => ({ season: 1 }),
    claimStaleRewardsSilently: () => shown.push("settled"),
  };
  const adMediation = {
    isHighCpmRewardedReady: () => false,
    isDefaultRewardedReady: () => true,
    isDefaultInterstitialReady: () => true,
    showInterstitialAsync: async () => {
      shown.push("ad");
      // `game` is declared further down. That works because this function runs only when an ad is
      // shown, and by then the declaration has been executed.
      game.player.proto.adsDailyInterstitialCount++;
      return { finishedSuccessfully: true };
    },
  };
  const game = startTestGame(
    {
      templates: {
        [KnownETs.FeatureFreecash]: onceADay,
        [KnownETs.FeaturePrizeWheel]: onceADay,
        [KnownETs.FeatureLto]: onceADay,
        [KnownETs.IapBasicBundle02]: onceADay,
        [KnownETs.FeatureRateApp]: onceADay,
      },
      player: {
        installDate: timestampFromMs(NOW - DAY_MS),
        forcedPresentations: { [-2]: { lastForcedInterstitial: timestampFromMs(NOW - HOUR_MS) } },
      },
    },
    {
      league,
      adMediation,
      ftue: { isScriptActive: false, isScriptComplete: () => true },
      freecash: { isEligible: () => true },
      lto: { getActiveLtoForPill: () => ({}) },
      iap: { hasCompletedLoading: true },
      experiments: { getVariant: (key: string) => (key === "iap_prize_wheel" ? 0 : 2) },
      ugc: { ittUnlockSeconds: 900, ittFrequencySeconds: 120 },
      gameConstants: { doSimulatedAds: false },
      ...stands,
    },
  );
  const planner = new InterstitialPlanner();
  // These flags sit on the global `gameState`, so each game sets them anew. Without a submitted
  // turn no ad comes, as the second row of the last test shows.
  gameState.lastGameWasWin = gameState.turnSubmittedSinceLastAd = true;
  return {
    ...game,
    planner,
    shown,
    /** Asks for prompts until none comes. Returns all that the player saw. */
    async showAll(moment: "getLobbyPrompt" | "getTurnPrompt") {
      for (let prompt = planner[moment](); prompt; prompt = planner[moment]()) {
        // All dialogs are answered with false and only the ad finishes successfully, so the answer
        // is true exactly for the ad, whose etid is -2.
        expect(await planner.display(prompt)).toBe(prompt.etid === -2);
        // The planner also answers undefined during its cooldown of 5000 ms. Without this step the
        // loop would end after the first prompt, as if nothing else were eligible.
        game.pass(5000);
      }
      // Empties the list in place, because the listeners keep pushing to this same array. The next
      // call then returns only what came after this one.
      return shown.splice(0);
    },
  };
}

test("the lobby shows one prompt at a time, the most important first, and each only once a day", async () => {
  const { showAll, pass } = startPrompts();
  const prompts = ["season end", "partner", "wheel", "offer", "no ads", "rating"];
  expect(await showAll("getLobbyPrompt")).toEqual(prompts);
  expect(await showAll("getLobbyPrompt")).toEqual([]);
  pass(DAY_MS);
  expect(await showAll("getLobbyPrompt")).toEqual(["partner", "wheel", "offer", "no ads"]);
});

test("between two turns comes an ad, and then what is left for the lobby", async () => {
  const { showAll, pass, player } = startPrompts();
  // The five prompts take 5 × 5000 ms, so the next question comes 25 seconds after the ad. That is
  // below the 120 seconds of `ittFrequencySeconds`, and no second ad comes although a turn has
  // been submitted again.
  expect(await showAll("getTurnPrompt")).toEqual(["ad", "no ads, once more", "wheel", "wheel", "rating"]);
  gameState.turnSubmittedSinceLastAd = true;
  expect(await showAll("getTurnPrompt")).toEqual([]);
  pass(120_000);
  expect(await showAll("getTurnPrompt")).toEqual(["ad"]);
  // Five hours are too short for the prompts that come once a day but longer than the four hours
  // of the wheel after a match. No turn has been submitted since the last ad, so no ad comes
  // either.
  pass(5 * HOUR_MS);
  expect(await showAll("getTurnPrompt")).toEqual(["wheel"]);
  expect(player.proto.forcedPresentations[-2]?.sessionIttCount).toBe(2);
});

test("nothing disturbs the tutorial, nor the seconds after a prompt", async () => {
  // Kept in a variable because the change to `isScriptActive` below has to reach the planner
  // through this same object.
  const ftue = { isScriptActive: true, isScriptComplete: () => true };
  const { planner, pass } = startPrompts({ ftue });
  expect([planner.getLobbyPrompt(), planner.getTurnPrompt()]).toEqual([undefined, undefined]);
  ftue.isScriptActive = false;
  await planner.display(planner.getLobbyPrompt()!);
  pass(4999);
  expect(planner.getLobbyPrompt()).toBeUndefined();
  pass(1);
  expect(planner.getLobbyPrompt()).toMatchObject({ context: "lobby_auto_pop" });
});

test("seasons of a player who knows no leagues are settled in passing", () => {
  const { planner, shown } = startPrompts({ ftue: { isScriptActive: false, isScriptComplete: () => false } });
  // Asking only runs the checks; no dialog opens before `display`. So "settled" is all that the
  // list holds, and the partner's prompt moves up to the place of the season end.
  expect(planner.getLobbyPrompt()?.etid).toBe(KnownETs.FeatureFreecash);
  expect(shown).toEqual(["settled"]);
});

test("a player without ads is offered nothing against them", async () => {
  const { showAll, player } = startPrompts();
  player.proto.adFreeDate = timestampFromMs(NOW + DAY_MS);
  const seen = [...(await showAll("getLobbyPrompt")), ...(await showAll("getTurnPrompt"))];
  // Both prompts against ads are missing, and so is the ad. The wheel seen in the lobby counts for
  // the turn too: one is left there, where the turn test sees two.
  expect(seen).toEqual(["season end", "partner", "wheel", "offer", "rating", "wheel"]);
});

// The player was installed one day ago, so an unlock time of two days still keeps ads away. In the
// second row neither time stands in the way, and the missing turn alone decides.
test.each([
  ["a newcomer", { ittUnlockSeconds: 2 * 86_400, ittFrequencySeconds: 0 }, true],
  ["somebody who hasn't played since the last one", { ittUnlockSeconds: 0, ittFrequencySeconds: 0 }, false],
])("%s gets no ad", async (_, ugc, turnSubmittedSinceLastAd) => {
  const { showAll } = startPrompts({ ugc });
  // Has to come after `startPrompts`, which sets the flag to true.
  Object.assign(gameState, { turnSubmittedSinceLastAd });
  expect(await showAll("getTurnPrompt")).not.toContain("ad");
});
