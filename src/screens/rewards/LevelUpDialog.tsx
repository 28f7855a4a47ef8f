/*
 * Tells the player which level they have reached and hands over its rewards. A request in
 * levelUpDialogStore opens the overlay, and pressing the button sends the acknowledge command to
 * the simulation. The new level is reported to statistics and the tracking services only once that
 * command has gone through. The request is answered in either case, so whoever waits for it goes
 * on.
 */
import { useEffect } from "preact/hooks";
import { services } from "../../core/services";
import { SfxId } from "../../core/sound/sfxId";
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import { Loc } from "../../core/texts/loc";
import { levelUpDialogStore } from "../../live/dialogRequests";
import { createAcknowledgeLevelUpCommand } from "../../simulation/commands";
import { Button } from "../../ui/Button";
import { LevelBadge } from "../../ui/levelBadges";
import { Cheer, FullScreenOverlay } from "../../ui/Overlay";
import { playSfx } from "../../ui/pressFeedback";
import { useDialogRequest } from "../../ui/useDialogRequest";
import { RewardItems } from "./RewardItems";
import styles from "./rewards.module.css";

/** The player has reached a level; collecting what it pays closes the dialog. */
export function LevelUpDialog() {
  const { request, answer } = useDialogRequest(levelUpDialogStore);
  // Runs again for each new request. When the request turns to null on closing, the early return
  // keeps the sound and the haptics quiet.
  useEffect(() => {
    if (!request) return;
    playSfx(SfxId.CashRegister2);
    services.haptics.notification();
  }, [request]);

  const collect = async () => {
    if (!request) return;
    try {
      // A rejection here jumps past reportLevel, so a level whose reward failed isn't counted.
      await services.simulation.enqueue(createAcknowledgeLevelUpCommand(request.levelConfigEtid));
      reportLevel(request.newLevel);
    } catch {
      // What wasn't paid stays with the level, and comes back with the next look for it.
    } finally {
      answer();
    }
  };
  // Rendering goes on without a request, hence the fallbacks to level 0 and an empty list while
  // the overlay is closed.
  return (
    <FullScreenOverlay open={request !== null} label={Loc.get("Scraped", "scraped_level_up")} confetti>
      <Cheer>{Loc.get("Achievements", "level_up_title")}</Cheer>
      <div class={styles.level}>
        <LevelBadge level={request?.newLevel ?? 0} />
      </div>
      <RewardItems grants={request?.grants ?? []} delay={150} step={100} />
      <Button look="primary" size="large" haptic="medium" data-back onClick={collect}>
        {Loc.get("PlatformGame", "rewards_collect")}
      </Button>
    </FullScreenOverlay>
  );
}

function reportLevel(level: number): void {
  const { adjust, adMediation } = services;
  Stats.Count(StatsAction.xp_level_reached, { [StatsProp.level]: level });
  // Level 5 gives "xp_level_5". It is sent only if a token exists for it, while "xp_level_any"
  // goes out for every level reported.
  const ownEvent = `xp_level_${level}`;
  // The service counts only some levels by themselves.
  if (adjust.resolveToken(ownEvent) !== undefined) adjust.trackEvent(ownEvent);
  adjust.trackEvent("xp_level_any");
  adMediation.axon.trackAxonLevelComplete(level);
}
