/*
 * Turns the events of one match into analytics counts, achievement scores, statistics and tutorial
 * scripts. `keepRecord` registers its listeners with the session, so they end when it closes. They
 * read the board from the session's `state` signal at the moment of the event, so it matters
 * whether the state is set before or after an event is sent. The reroll counter is the only
 * variable they share and change: a reroll raises it, and a shot of the player sets it back.
 */
import { services } from "../../core/services";
import { Stats, StatsAction, StatsProp, type StatsProps } from "../../core/stats/stats";
import { trackMatchGemSpend } from "../../live/matches/matchManager";
import { getMatchProperties } from "../../live/matches/matchProperties";
import {
  AchievementScoreActionType as Action,
  AchievementScoreRequirementType as Fact,
  UxScriptContext,
} from "../../schema/generated/game_pb";
import { createIncrementKorvaneStatsCommand, type KorvaneStatsDeltas } from "../../simulation/commands";
import { gameState } from "../../simulation/gameState";
import { scoreAchievements } from "../../simulation/progression/scoreAchievements";
import { type Feat, featOfSinking, featsOfShot } from "../feats";
import { usesLeft } from "../hud/powerupPrice";
import { getRepairableDamagedCells } from "../rules/matchFleets";
import type { ShotOutcome, ShotResult } from "../rules/matchState";
import { getShotsFiredBy, getTurnsOf } from "../rules/shots";
import type { MatchSession } from "./matchSession";
import { recordShipsSunk } from "./turnSubmission";

/**
 * Keyed by `ShotOutcome`, so a new outcome doesn't compile until it has an event here.
 */
const SHOT_EVENTS: Record<ShotOutcome, string> = {
  impact: StatsAction.cannon_fired_impact,
  nearMiss: StatsAction.cannon_fired_near_miss,
  miss: StatsAction.cannon_fired_miss,
};

/** Tells analytics, achievements, statistics and the tutorial what the player does in this match. */
export function keepRecord(match: MatchSession): void {
  const { matchId, myId } = match;
  let rerolls = 0;

  const count = (action: string, props: StatsProps = {}) =>
    Stats.Count(action, { ...getMatchProperties(matchId), ...props });
  const score = (...feat: Feat) => scoreAchievements(...feat).catch(() => {});
  // Counts only the player's own turns, and is 0 while there is no state.
  const turnNumber = () => (match.state.peek() ? getTurnsOf(match.state.peek()!, myId).length : 0);

  match.on("matchPhaseChanged", ({ phase }) => {
    if (phase !== "setup" || match.isResumedMatch) return;
    // `openMatch` has already counted a new match by now, so the player's first one reads 1. A
    // scripted match isn't counted and may read 0.
    const isFirst = gameState.player.playerStats.gamesStarted <= 1;
    count(StatsAction.fleet_deploy_started, { [StatsProp.is_first_match]: isFirst });
  });

  match.on("shotResolved", ({ attackerId, cell, outcome, shipSizeDestroyed }) => {
    const state = match.state.peek();
    // Shots of the opponent leave no trace here, and don't touch the reroll counter either.
    if (attackerId !== myId || !state) return;
    rerolls = 0;
    // The state is expected to hold this shot already: an impact in the player's first turn finds
    // `turnNumber()` at 1 and is a first strike.
    count(SHOT_EVENTS[outcome], {
      [StatsProp.shot_x]: cell.col,
      [StatsProp.shot_y]: cell.row,
      ...(outcome === "impact" && { [StatsProp.is_first_strike]: turnNumber() === 1 }),
      ...(shipSizeDestroyed && { [StatsProp.ship_size]: shipSizeDestroyed }),
    });
    for (const feat of featsOfShot(state, myId)) score(...feat);
    if (!shipSizeDestroyed) return;
    count(StatsAction.ship_destroyed, { [StatsProp.ship_size]: shipSizeDestroyed });
    recordShipsSunk(match, countBySize([shipSizeDestroyed]));
  });

  match.on("bombResult", ({ bombShots }) => {
    score(Action.PowerupUsed);
    // Shots that sank nothing drop out: sizes of undefined, 2 and 3 become [2, 3].
    const sunk = bombShots.flatMap(({ shipSizeDestroyed }: ShotResult) => shipSizeDestroyed ?? []);
    // The state that holds this turn comes right after.
    for (const size of sunk) score(...featOfSinking(size, turnNumber() + 1));
    if (sunk.length > 0) recordShipsSunk(match, countBySize(sunk));
  });

  match.on("scanResult", ({ detectedCount }) => {
    // A scan that finds nothing still scores as a scan and as a used power-up; only the statistics
    // command is left out.
    score(Action.ScanResolved, [{ type: Fact.ScanRevealCount, intValue: detectedCount }]);
    score(Action.PowerupUsed);
    if (detectedCount === 0) return;
    const command = createIncrementKorvaneStatsCommand({ scanned: detectedCount });
    services.simulation.enqueue(command).catch(() => {});
  });

  match.on("repairResult", () => score(Action.PowerupUsed));

  match.on("rerollClick", () => {
    const buttons = match.told.btnState.peek();
    // The buttons carry a cost only in the play phase, so outside it the reroll is recorded with 0
    // gems.
    const cost = buttons.phase === "play" ? buttons.cost : 0;
    trackMatchGemSpend(cost);
    count(StatsAction.dice_re_rolled, {
      [StatsProp.re_roll_index]: ++rerolls,
      [StatsProp.gems_spent]: cost,
    });
  });

  match.on("passClick", () => {
    // `held` has one entry for each die: true, false, true counts as 2.
    const { held } = match.told.diceState.peek();
    count(StatsAction.pass_turn, { [StatsProp.dice_held_count]: held.filter(Boolean).length });
  });

  match.on("playerTurnStarted", () => {
    if (match.isFtueMatch) return;
    const state = match.state.peek();
    const shots = state ? getShotsFiredBy(state, myId) : [];
    // Every occasion that applies is looked up, in this order, not just the first. The board is
    // read at the start of the turn, so damage from the opponent's last shot is included.
    const occasions: [modifier: number, isNow: boolean][] = [
      [251, true],
      [250, state !== null && getRepairableDamagedCells(state, myId).length > 0],
      [252, match.unlockedPowerups.includes("bomb") && usesLeft(match, "bomb") > 0],
      [253, shots.some(({ outcome }) => outcome === "nearMiss")],
      [1, match.chest.isUnlocked],
    ];
    for (const [modifier, isNow] of occasions) {
      if (isNow) services.ftue.lookForScripts(UxScriptContext.GameScriptContext, modifier);
    }
  });
}

/**
 * The sizes 2, 2 and 3 become `size2: 2` and `size3: 1`. Sizes that don't occur get no key.
 */
function countBySize(sizes: readonly number[]): KorvaneStatsDeltas {
  const counts: Record<string, number> = {};
  for (const size of sizes) counts[`size${size}`] = (counts[`size${size}`] ?? 0) + 1;
  return counts;
}
