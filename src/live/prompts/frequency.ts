/*
 * Decides whether an unrequested prompt may appear, and records when one has. checkFrequency first
 * renews the counting session, then applies the session cap and the wait after the app's start,
 * and only for forced prompts weighs time, levels and turns since the last showing. Its numbers
 * come from the tuning, which alternatives, options and a streak of refusals can change.
 * recordSeen writes to the same state in the player's data and so begins the next wait; without
 * that call a prompt would go on counting as not shown.
 */
import { create } from "@bufbuild/protobuf";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import {
  type AdTuningComponent,
  type ForcedPresentationState,
  ForcedPresentationStateSchema,
} from "../../schema/generated/game_pb";
import { timestampFromMs, timestampToMs } from "../../schema/timestamp";
import { gameState } from "../../simulation/gameState";
import type { Player } from "../../simulation/player";
import { markPlayerChanged } from "../../simulation/playerChanges";

// How often the game may show something that the player didn't ask for. Each such thing has its own rules in the
// content and its own state with the player.

const MAX_SECONDS_BETWEEN_FORCE = 86_400;

interface FrequencyDecision {
  allowed: boolean;
  /** For the log. */
  reason: string;
}

const yes = (reason: string): FrequencyDecision => ({ allowed: true, reason });
const no = (reason: string): FrequencyDecision => ({ allowed: false, reason });

/** The rules for this player: those of an experiment that they meet the requirements of, or else the usual ones. */
export const resolveAdTuning = (tuning: AdTuningComponent, player: Player, now: Date): AdTuningComponent =>
  tuning.experimentalTuning.find((experiment) => isMeantFor(player, experiment, now)) ?? tuning;

/** Whoever names no requirements is meant for nobody. */
const isMeantFor = (player: Player, { requirements }: Pick<AdTuningComponent, "requirements">, now: Date) =>
  requirements.length > 0 && services.requirements.checkRequirements(requirements, player, now).success;

export function checkFrequency(
  etid: number,
  tuning: AdTuningComponent,
  player: Player,
  now: Date,
): FrequencyDecision {
  const state = stateOf(etid, player);
  // Must come before the cap is read, or the count of a session that is over would go on blocking.
  renewSession(state, tuning, now);
  const { maxIttsPerSession: cap } = tuning;
  if (cap > 0 && state.sessionIttCount >= cap) {
    return no(`session_itt_cap (${state.sessionIttCount} >= ${cap})`);
  }

  const pace = paceFor(tuning, state, player, now);
  const sinceStart = secondsFrom(gameState.sessionStartedAt, now);
  if (sinceStart < pace.secondsSinceAppStart) {
    return no(`app_start_cooldown (${Math.round(sinceStart)}s < ${pace.secondsSinceAppStart}s)`);
  }
  // Prompts that aren't forced are held back only by the session cap and the wait after the app's
  // start; the intervals below don't concern them.
  if (!tuning.isForced) return yes("not_forced");

  const interval = intervalFor(tuning, pace.secondsBetween, state, player, now);
  const lastShown = timestampToMs(state.lastForcedInterstitial);
  // A prompt without an earlier showing gets the largest exact integer, so any ordinary interval
  // counts as elapsed.
  const sinceLast = lastShown > 0 ? secondsFrom(lastShown, now) : Number.MAX_SAFE_INTEGER;
  const {
    turnsAndTimeRequirement,
    minTurnsBetweenForce: minTurns,
    minLevelsBetweenForce: minLevels,
  } = tuning;
  // While this requirement is met, time and turns must both suffice, and neither opens the way
  // alone. If it is missing or not met, either one is enough.
  const needsBoth =
    turnsAndTimeRequirement !== undefined &&
    services.requirements.checkRequirement(turnsAndTimeRequirement, player, now);
  const enoughTime = sinceLast >= interval;
  // A minimum of 0 means that turns don't count, not that they are always enough.
  const enoughTurns = minTurns > 0 && pace.turns >= minTurns;

  if (enoughTime && (enoughTurns || !needsBoth)) {
    return yes(lastShown > 0 ? `time_elapsed (${Math.round(sinceLast)}s >= ${interval}s)` : "first_showing");
  }
  const levels = state.levelsSinceLastForcedInterstitial;
  // Levels open the way by themselves, even where time and turns are needed together.
  if (minLevels > 0 && levels >= minLevels) return yes(`levels_elapsed (${levels} >= ${minLevels})`);
  if (enoughTurns && !needsBoth) return yes(`turns_elapsed (${pace.turns} >= ${minTurns})`);
  return no(`too_recent (${Math.round(sinceLast)}s < ${interval}s)`);
}

export function recordSeen(etid: number, player: Player, now: Date): void {
  const state = stateOf(etid, player);
  state.lastForcedInterstitial = timestampFromMs(now.getTime());
  state.levelsSinceLastForcedInterstitial = 0;
  state.turnsSinceLastForcedInterstitial = 0;
  // Raised here and set to 0 when the session is renewed, so showings add up towards the cap
  // across several calls.
  state.sessionIttCount++;
  markPlayerChanged();
  Log.Info(`[InterstitialFrequency] recorded seen for etid=${etid}`);
}

function stateOf(etid: number, { proto: { forcedPresentations } }: Player): ForcedPresentationState {
  // Creates the entry on first use and returns the stored object itself. Changes made by
  // renewSession and recordSeen therefore land directly in the player's data.
  forcedPresentations[etid] ??= create(ForcedPresentationStateSchema);
  return forcedPresentations[etid];
}

const secondsFrom = (ms: number, now: Date) => (now.getTime() - ms) / 1000;

/** The sessions within which showings are counted have a length of their own. */
function renewSession(
  state: ForcedPresentationState,
  { resetSessionLastTurnSeconds: length }: AdTuningComponent,
  now: Date,
): void {
  // A length of 0 or less turns renewal off. With a length of 60, a session begun 59 seconds ago
  // goes on and one begun 60 seconds ago is replaced. A missing start reads as 0 and so leads to a
  // new session.
  if (length <= 0 || secondsFrom(timestampToMs(state.sessionLastTurnAt), now) < length) return;
  state.sessionLastTurnAt = state.sessionTimer = timestampFromMs(now.getTime());
  state.sessionSeconds = 0;
  state.sessionIttCount = 0;
}

interface Pace {
  secondsSinceAppStart: number;
  secondsBetween: number;
  /** Turns since the last showing. */
  turns: number;
}

function paceFor(tuning: AdTuningComponent, state: ForcedPresentationState, player: Player, now: Date): Pace {
  const turns = state.turnsSinceLastForcedInterstitial;
  // The first alternative whose requirements are met wins, so their order matters.
  const alternative = tuning.altSeconds.find(
    ({ requirements }) => services.requirements.checkRequirements(requirements, player, now).success,
  );
  if (!alternative) {
    return {
      secondsSinceAppStart: tuning.minSecondsSinceAppStart,
      secondsBetween: tuning.secondsBetweenForce,
      turns,
    };
  }
  // Works on a copy, as setHours changes the date it is called on; the result is in milliseconds.
  const dayBegins = new Date(now).setHours(tuning.resetTurnsAtLocalHour, 0, 0, 0);
  const lastTurn = timestampToMs(state.turnsLastIncremented);
  // Without any recorded turn there is nothing to reset.
  const isNewDay = alternative.resetTurns && lastTurn > 0 && lastTurn < dayBegins;
  const { afterTurnsNumber, afterTurnsSecondsBetweenForce } = alternative;
  // Both numbers must be set for this to apply. With afterTurnsNumber at 8, the eighth turn
  // already switches to the other interval.
  const hasPlayedMuch =
    afterTurnsNumber > 0 &&
    afterTurnsSecondsBetweenForce > 0 &&
    (isNewDay ? 0 : state.turnsCounter) >= afterTurnsNumber;
  // An alternative replaces the usual values completely: what it leaves at 0 means no wait and
  // isn't filled in from the tuning. With ignoreTurns the turns count as 0, so they can't shorten
  // the interval.
  return {
    secondsSinceAppStart: alternative.minSecondsSinceAppStart,
    secondsBetween: hasPlayedMuch ? afterTurnsSecondsBetweenForce : alternative.secondsBetweenForce,
    turns: isNewDay || alternative.ignoreTurns ? 0 : turns,
  };
}

/** Whoever keeps declining is asked less and less often. */
function intervalFor(
  { tuningOptions, incSecondsBetweenForce, minRejectStreakForInc }: AdTuningComponent,
  seconds: number,
  { rejectStreak }: ForcedPresentationState,
  player: Player,
  now: Date,
): number {
  const option = tuningOptions.find((option) => isMeantFor(player, option, now));
  // A matching option is final: its interval neither grows with refusals nor is cut to a day.
  if (option) return option.secondsBetweenForce;
  // The streak that reaches the minimum already doubles once: with a minimum of 2, a streak of 1
  // leaves 600 seconds, 2 makes 1200 and 3 makes 2400.
  const doublings = rejectStreak - minRejectStreakForInc + 1;
  return incSecondsBetweenForce && doublings > 0
    ? Math.min(MAX_SECONDS_BETWEEN_FORCE, seconds * 2 ** doublings)
    : seconds;
}
