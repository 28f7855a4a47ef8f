/*
 * Decides which prompts may come up now, in the lobby or after a turn. Each checker tests its
 * conditions when it is called and returns an id with a display function, or undefined; the prompt
 * itself waits until display is called. Several checkers go through isDue, which joins the feature
 * gate with the frequency rules from the content, while others, such as the interstitial, bring
 * limits of their own. The two lists at the end say which checkers belong to which moment, and in
 * what order. Some checks change state, so calling one merely to look has consequences.
 */
import { Log } from "../../core/log";
import { isProvided, services } from "../../core/services";
import { KnownETs } from "../../schema/knownTemplates";
import { timestampToMs } from "../../schema/timestamp";
import { ExperimentNames } from "../../simulation/experiments/experimentNames";
import { isFeatureOpen } from "../../simulation/featureGate";
import { gameState } from "../../simulation/gameState";
import {
  showFreecash,
  showInfinitePrizeWheelDialog,
  showLeagueSeasonEnd,
  showLTODialog,
  showNoAdsChoicePromptDialog,
  showNoAdsDialog,
  showRateApp,
} from "../dialogRequests";
import { checkFrequency, resolveAdTuning } from "./frequency";
import { getPaidSpin } from "./paidSpin";
import { beginDisplay, displayGameFinishedWheel, shouldShowGameFinishedWheel } from "./prizeWheels";

export interface EligiblePrompt {
  /** By this id the player's state remembers when it was shown: a template's, or one of those below. */
  etid: number;
  /** Answers whether the player took it up. */
  display(): Promise<boolean>;
}

/** Whether its prompt may come now. What a checker does besides counts only for the moment when its turn comes. */
export type Checker = () => EligiblePrompt | undefined;

const SEASON_END_ETID = -1;
/**
 * The interstitial's last showing is looked up under this id in forcedPresentations. With another
 * number, players who have seen ads would count as having seen none.
 */
const ITT_AD_ETID = -2;

/** After how many interstitials of a day the player is offered to have none. */
const AD_COUNTS_WITH_CHOICE = [1, 10];

const log = (message: string) => Log.Info(`[InterstitialPlanner] ${message}`);

/** Unlocked, and not shown too often. */
function isDue(etid: number, name = `etid=${etid}`): boolean {
  // The gate comes first, so for a locked feature no frequency state is touched.
  if (!isFeatureOpen(etid, "checkUnlock")) return false;
  const tuning = services.content.getTemplateById(etid)?.components.adTuning;
  // A template without adTuning has no frequency limit: being unlocked is enough.
  if (!tuning) return true;
  const { player } = gameState;
  const { now } = services.time;
  // The tuning is resolved for this player beforehand, so an experiment's rules replace the usual
  // ones as a whole.
  const { allowed, reason } = checkFrequency(etid, resolveAdTuning(tuning, player, now), player, now);
  if (!allowed) log(`${name} blocked: ${reason}`);
  return allowed;
}

/** The page died before the player had seen what they paid for. */
const getPaidSpinPrompt: Checker = () => {
  // Doesn't ask isDue: a spin that was paid for is owed to the player, however recently a wheel
  // was shown.
  const spin = getPaidSpin();
  if (!spin) return;
  return {
    etid: KnownETs.FeaturePrizeWheel,
    display: () => showInfinitePrizeWheelDialog({ etid: spin.wheelEtid }),
  };
};

const getLeagueSeasonEndPrompt: Checker = () => {
  if (!services.league.enabled) return;
  const reward = services.league.getFirstUnclaimedReward();
  if (!reward) return;
  if (!services.ftue.isScriptComplete(KnownETs.FtueLeagueIntro)) {
    // Whoever hasn't finished the league's introduction gets no celebration. The rewards are
    // claimed without a word, so this check has an effect even though it returns no prompt.
    services.league.claimStaleRewardsSilently();
    return;
  }
  const { season, position, completedLeague, newLeague } = reward;
  // Keeps a season from being celebrated twice while its reward is still listed as unclaimed.
  if (services.league.celebratedSeasons.has(season)) return;
  log(
    `league season end — season=${season} position=${position} completedLeague=${completedLeague} newLeague=${newLeague}`,
  );
  return {
    etid: SEASON_END_ETID,
    display() {
      // Noted when the dialog opens and not when the check succeeds: if another prompt goes first,
      // this one stays eligible. It is noted before the dialog is awaited, so a check made
      // meanwhile doesn't bring it up again.
      services.league.celebratedSeasons.add(season);
      return showLeagueSeasonEnd(reward);
    },
  };
};

const getFreecashPrompt: Checker = () => {
  if (!isDue(KnownETs.FeatureFreecash) || !services.freecash.isEligible()) return;
  return { etid: KnownETs.FeatureFreecash, display: () => showFreecash() };
};

const getRVWheelPrompt: Checker = () => {
  if (!isDue(KnownETs.FeaturePrizeWheel, "prize wheel")) return;
  if (services.adMediation.isHighCpmRewardedReady()) {
    log("prize wheel eligible — high CPM RV ready");
  } else {
    // Variant 0 keeps the wheel for moments when a high CPM video is ready; in other variants a
    // default video will do.
    const isForAll = services.experiments.getVariant(ExperimentNames.RouletteDefaultRv) !== 0;
    if (!isForAll || !services.adMediation.isDefaultRewardedReady()) return;
    log("prize wheel eligible — default RV + experiment");
  }
  return { etid: KnownETs.FeaturePrizeWheel, display: () => beginDisplay() };
};

/**
 * In a match the wheel needs a variant other than 0 and then meets the same conditions as in the
 * lobby. Both use one id, so they share one frequency state.
 */
const getMatchRVWheelPrompt: Checker = () =>
  services.experiments.getVariant(ExperimentNames.RouletteMatchPrompt) === 0 ? undefined : getRVWheelPrompt();

const getGameFinishedWheelPrompt: Checker = () => {
  if (!shouldShowGameFinishedWheel()) return;
  log("game-finished prize wheel eligible");
  return { etid: KnownETs.PrizeWheelGameFinished, display: displayGameFinishedWheel };
};

const getLTOPrompt: Checker = () => {
  // The frequency belongs to the feature and not to the single offer: after one offer was shown, a
  // different one has to wait as well.
  const offer = isDue(KnownETs.FeatureLto) ? services.lto.getActiveLtoForPill() : undefined;
  if (!offer) return;
  log(`LTO eligible — etid=${offer.etid} skin=${offer.skinKey}`);
  return { etid: KnownETs.FeatureLto, display: () => showLTODialog(offer) };
};

/** Only whoever has seen an interstitial knows what the bundle spares them. */
const getNoAdsBundlePrompt: Checker = () => {
  // Until the store has finished loading there is no prompt; a later check can still bring it.
  if (!isProvided("iap") || !services.iap.hasCompletedLoading) return;
  if (gameState.player.areAdsCurrentlyDisabled() || lastInterstitialMs() === 0) return;
  if (!isDue(KnownETs.IapBasicBundle02)) return;
  log("NoAds bundle eligible — will show");
  return { etid: KnownETs.IapBasicBundle02, display: showNoAdsDialog };
};

const getRateAppPrompt: Checker = () => {
  if (!isDue(KnownETs.FeatureRateApp)) return;
  // Asked only after isDue, so a win isn't used up while the prompt is still blocked by its
  // frequency.
  if (!gameState.lastGameWasWin) {
    log("rate_app blocked: last game was not a win");
    return;
  }
  // One win makes the prompt eligible once. The flag falls as soon as the check succeeds, before
  // anything is displayed.
  gameState.lastGameWasWin = false;
  return { etid: KnownETs.FeatureRateApp, display: showRateApp };
};

/** Has nothing to show yet. */
const getPushNotificationsPrompt: Checker = () => {
  const etid = KnownETs.FeaturePushNotifications;
  if (!isDue(etid)) return;
  return {
    etid,
    async display() {
      log(`PLACEHOLDER display for etid=${etid}`);
      return false;
    },
  };
};

const getAdInterstitialPrompt: Checker = () => {
  // Returns undefined so that a refusal can be logged and returned in one statement.
  const blocked = (reason: string) => {
    log(`ITT blocked: ${reason}`);
    return undefined;
  };
  const { player, turnSubmittedSinceLastAd } = gameState;
  const secondsSince = (ms: number) => (services.time.nowMs - ms) / 1000;
  const { ittUnlockSeconds, ittFrequencySeconds } = services.ugc;

  if (player.areAdsCurrentlyDisabled()) return blocked("player has active ad-free time");
  // Time alone brings no second ad: the player must also have submitted a turn since the last one
  // that finished.
  if (!turnSubmittedSinceLastAd) return blocked("no turn submitted since last ad");
  const installed = secondsSince(player.installDate.getTime());
  // With ittUnlockSeconds at 600, a player who installed 599.5 seconds ago is blocked and logged
  // as 599s; at 600 the ad may come.
  if (installed < ittUnlockSeconds) {
    return blocked(`unlock (${Math.floor(installed)}s < ${ittUnlockSeconds}s)`);
  }
  // Without an earlier ad this counts from 1970, a span far longer than any usual frequency, so
  // the first ad isn't held back here.
  const sinceLast = secondsSince(lastInterstitialMs());
  if (sinceLast < ittFrequencySeconds) {
    return blocked(`frequency (${Math.floor(sinceLast)}s < ${ittFrequencySeconds}s)`);
  }
  // Simulated ads need nothing loaded, so the question of readiness is skipped for them.
  if (!services.gameConstants.doSimulatedAds && !services.adMediation.isDefaultInterstitialReady()) {
    return blocked("no ad ready");
  }
  log("ITT ad eligible — will show");
  return { etid: ITT_AD_ETID, display: displayInterstitial };
};

/** 0 when the player has not seen any. */
const lastInterstitialMs = () =>
  timestampToMs(gameState.player.proto.forcedPresentations[ITT_AD_ETID]?.lastForcedInterstitial);

async function displayInterstitial(): Promise<boolean> {
  const { finishedSuccessfully } = await services.adMediation.showInterstitialAsync("interstitial_planner");
  // After a failed ad the turn flag stays set, so the next check may offer an ad without waiting
  // for another turn.
  if (!finishedSuccessfully) return false;
  gameState.turnSubmittedSinceLastAd = false;
  // Read after the ad has finished, so an increase made during the showing is included. At 1 and
  // 10 the choice follows; at 2 to 9 it doesn't.
  const dailyCount = gameState.player.proto.adsDailyInterstitialCount;
  if (AD_COUNTS_WITH_CHOICE.includes(dailyCount)) {
    log(`showing NoAdsChoicePrompt — dailyCount=${dailyCount}`);
    await showNoAdsChoicePromptDialog();
  }
  // The ad was seen, so the answer is true whatever the player chose in the dialog after it.
  return true;
}

/** When the player comes to the lobby. */
export const lobbyCheckers: readonly Checker[] = [
  getPaidSpinPrompt,
  getLeagueSeasonEndPrompt,
  getFreecashPrompt,
  getRVWheelPrompt,
  getLTOPrompt,
  getNoAdsBundlePrompt,
  getRateAppPrompt,
  getPushNotificationsPrompt,
];

/** When they have submitted a turn and the match goes on. */
export const turnCheckers: readonly Checker[] = [
  getAdInterstitialPrompt,
  getMatchRVWheelPrompt,
  getGameFinishedWheelPrompt,
  getRateAppPrompt,
];
