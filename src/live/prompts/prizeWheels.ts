/*
 * Opens the prize wheels and decides which of them a player gets. `display` chooses by video
 * quality and experiments; `beginDisplay` puts the paid wheel behind it for those who decline. The
 * wheel after a match has a check of its own, which callers have to ask before
 * `displayGameFinishedWheel`, since that one opens it unconditionally. Both cooldowns are kept as
 * times in the player's `clientTimers`, so they belong to the player and not to the page.
 */
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { HOUR_MS } from "../../core/timeUnits";
import { KnownETs } from "../../schema/knownTemplates";
import { type ExperimentName, ExperimentNames } from "../../simulation/experiments/experimentNames";
import { gameState } from "../../simulation/gameState";
import { markPlayerChanged } from "../../simulation/playerChanges";
import {
  showIapPrizeWheelDialog,
  showInfinitePrizeWheelDialog,
  showPrizeWheelDialog,
} from "../dialogRequests";

/**
 * The key in `clientTimers`. Under another name the earlier time wouldn't be found, and the wheel
 * would count as never shown.
 */
const IAP_COOLDOWN_KEY = "IapPrizeWheelDialog_Seen";
const IAP_COOLDOWN_HOURS = 2;

const TIMER_NAME = "game_finished_last_spun";
const MIN_INSTALL_HOURS = 12;
const MIN_COOLDOWN_HOURS = 4;

const variantOf = (experiment: ExperimentName) => services.experiments.getVariant(experiment);

/** Opens the wheel that costs a video: the better the video pays, the better the wheel. Answers whether it was spun. */
export function display(isShopWheel = false): Promise<boolean> {
  // Read once, so that the wheel's etid, the warning and the deluxe variant agree with each other
  // even if another video becomes ready meanwhile.
  const paysWell = services.adMediation.isHighCpmRewardedReady();
  const [usual, improved] = paysWell
    ? [KnownETs.FeaturePrizeWheel, KnownETs.PrizeWheelVariantHighCpm]
    : [KnownETs.DefaultPrizeWheel, KnownETs.PrizeWheelVariantNormal];
  const wheel = {
    etid: variantOf(ExperimentNames.ImprovePrizeWheel) === 1 ? improved : usual,
    shouldShowAbandonWarning: paysWell,
    isShopWheel,
  };
  // Comes before the deluxe choice, so a player in both experiments gets the infinite wheel. The
  // etid has been chosen by then and applies to either kind.
  if (variantOf(ExperimentNames.RouletteV2) === 1) return showInfinitePrizeWheelDialog(wheel);
  const isDeluxe = paysWell && variantOf(ExperimentNames.HighCpmDeluxe) === 1;
  return showPrizeWheelDialog({ ...wheel, variant: isDeluxe ? "deluxe" : "standard" });
}

/** Whoever declines the video may get the wheel that is paid for. */
export async function beginDisplay(isShopWheel = false): Promise<boolean> {
  if (await display(isShopWheel)) return true;
  if (!canShowIapWheel()) return false;
  // Started before the dialog opens, so an offer that is declined or cut short counts too. An
  // attempt that was blocked never gets here and doesn't prolong the wait.
  startCooldown(IAP_COOLDOWN_KEY);
  const { isPayer } = gameState.player;
  return showIapPrizeWheelDialog({
    etid: isPayer ? KnownETs.PrizeWheelIapPayer : KnownETs.PrizeWheelIapNonPayer,
  });
}

function canShowIapWheel(): boolean {
  // Only variant 0 switches the paid wheel off; any other lets it through, unlike the experiments
  // in `display`, which ask for variant 1.
  if (variantOf(ExperimentNames.IapPrizeWheel) === 0) return false;
  const hours = hoursSinceShown(IAP_COOLDOWN_KEY);
  if (hours >= IAP_COOLDOWN_HOURS) return true;
  // The hours are rounded for the log only: one millisecond before the end it reads "2.0h < 2h",
  // and the wheel is still blocked.
  Log.Info(`[PrizeWheelDisplay] IAP wheel blocked: cooldown (${hours.toFixed(1)}h < ${IAP_COOLDOWN_HOURS}h)`);
  return false;
}

export function shouldShowGameFinishedWheel(): boolean {
  // Logs the reason and answers false, so that each condition below can return in one step. The
  // first that fails is the only one logged.
  const blocked = (reason: string) => {
    Log.Info(`[GameFinishedPrizeWheel] blocked: ${reason}`);
    return false;
  };
  if (variantOf(ExperimentNames.GameFinishedRoulette) === 0) return blocked("experiment not enabled");
  if (!services.adMediation.isDefaultRewardedReady()) return blocked("no RV available");
  const installed = hoursSince(gameState.player.installDate.getTime());
  if (installed < MIN_INSTALL_HOURS) {
    return blocked(`install too recent (${installed.toFixed(1)}h < ${MIN_INSTALL_HOURS}h)`);
  }
  const shown = hoursSinceShown(TIMER_NAME);
  if (shown < MIN_COOLDOWN_HOURS) {
    return blocked(`cooldown (${shown.toFixed(1)}h < ${MIN_COOLDOWN_HOURS}h)`);
  }
  return true;
}

export function displayGameFinishedWheel(): Promise<boolean> {
  // The time counts from the opening, whether or not the player spins.
  startCooldown(TIMER_NAME);
  return showPrizeWheelDialog({ variant: "gameFinished", etid: KnownETs.PrizeWheelGameFinished });
}

const hoursSince = (ms: number) => (services.time.nowMs - ms) / HOUR_MS;

/**
 * A timer that was never started counts as minus infinity, which makes the hours since then
 * infinite and every cooldown over. Stored times are bigints and have to become numbers before the
 * subtraction.
 */
const hoursSinceShown = (timer: string) =>
  hoursSince(Number(gameState.player.proto.clientTimers[timer] ?? Number.NEGATIVE_INFINITY));

function startCooldown(timer: string): void {
  // `BigInt` throws on a fraction, so `nowMs` has to be a whole number of milliseconds.
  gameState.player.proto.clientTimers[timer] = BigInt(services.time.nowMs);
  // The timer is written straight into the player's data, so the change has to be reported
  // separately.
  markPlayerChanged();
}
