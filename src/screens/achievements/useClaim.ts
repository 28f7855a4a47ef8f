/*
 * Sends the claim of a tier to the simulation and plays what follows in order: a chest or flying
 * experience, then the level-up and the bar starting anew. `claim` is the guarded way in and `pay`
 * does the work between the hold and the release of the bar. The bar has to be held before the
 * command runs, or it would show the new experience before the icons arrive.
 */
import { useSignal } from "@preact/signals";
import { useRef } from "preact/hooks";
import { Log } from "../../core/log";
import { pause } from "../../core/pause";
import { services } from "../../core/services";
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import { checkAndShowLevelUp } from "../../live/prompts/levelUp";
import { KnownETs } from "../../schema/knownTemplates";
import { createClaimAchievementTierRewardsCommand } from "../../simulation/commands";
import { presentChest } from "../../ui/presentChest";
import type { AchievementVM } from "./achievementVM";
import type { XpBar } from "./useXpBar";

/** `button` is where on the screen the player pressed. */
export type Claim = (vm: AchievementVM, button: DOMRect) => Promise<void>;

export const FLIGHT = { icons: 4, between: 120, duration: 1000 };
/**
 * The last icon starts after three gaps, so the whole flight takes 3 * 120 + 1000 = 1360 ms.
 */
const FLIGHT_MS = (FLIGHT.icons - 1) * FLIGHT.between + FLIGHT.duration;

/** One claim at a time, from the press until all that follows from it is seen. */
export function useClaim(xpBar: XpBar) {
  const isClaiming = useRef(false);
  /** From where experience flies into the bar. */
  const flightFrom = useSignal<DOMRect | null>(null);

  const pay: Claim = async ({ etid, rewards, chestType = "wood" }, button) => {
    const { simulation, levels } = services;
    // Read before the command, which may raise the level; afterwards there would be nothing to
    // compare with.
    const levelBefore = levels.getLevelIndex();
    const { successful, PlayerCommandResultInternal: result } = await simulation.enqueue(
      createClaimAchievementTierRewardsCommand(etid),
    );
    Stats.Count(StatsAction.achievements_claim, {
      [StatsProp.entity_template_name]: String(etid),
      [StatsProp.success]: successful,
    });
    if (!successful) return;
    const isLevelUp = levels.getLevelIndex() > levelBefore;
    if (result.case === "genericGrantsCommandResult") {
      await presentChest(chestType, result.value.grants);
    } else if (rewards.some(({ resourceEtid, amount }) => resourceEtid === KnownETs.Xp && amount > 0)) {
      flightFrom.value = button;
      await pause(FLIGHT_MS);
      flightFrom.value = null;
      await (isLevelUp ? xpBar.fill() : xpBar.grow());
    }
    // After a level-up the bar starts anew only once the prompt is through.
    if (!isLevelUp) return;
    await checkAndShowLevelUp();
    await xpBar.startLevel();
  };

  const claim: Claim = async (vm, button) => {
    // A ref changes at once, without waiting for a render, so a second press in the same frame is
    // turned away too.
    if (isClaiming.current) return;
    isClaiming.current = true;
    xpBar.hold();
    try {
      await pay(vm, button);
    } catch (error) {
      Log.Warn(`[AchievementsPage] claim failed: ${error}`);
    } finally {
      // Runs after a refused or failed claim as well, so the bar follows the player again and the
      // next press is heard.
      xpBar.release();
      isClaiming.current = false;
    }
  };
  return { claim, flightFrom: flightFrom.value };
}
