/*
 * Offers gems in exchange for watching a rewarded video. A click shows the video and then enqueues
 * a grant command in the simulation. If both succeed, the caller is told, a match event carries
 * the new gem balance, and the reward display comes last. When either step fails, the click ends
 * silently and the button stays usable.
 */
import { useMemo } from "preact/hooks";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { GrantType } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { createRewardGrantsCommand } from "../../simulation/commands";
import { gameState } from "../../simulation/gameState";
import type { GrantRecord } from "../../simulation/grantRecord";
import { Button } from "../../ui/Button";
import { Picture, VideoIcon } from "../../ui/Reward";
import { RESOURCE_ICONS } from "../../ui/resourceIcons";
import { showRewards } from "../../ui/showRewards";
import { emitMatchEvent } from "../events";
import styles from "./TurnRvRewardButton.module.css";

const text = (key: string) => Loc.get("Game", key);

/** Gems for a video: more for one that pays well. */
const reward = () => (services.adMediation.isHighCpmRewardedReady() ? 20 : 10);

export function TurnRvRewardButton({ onClaimed }: { onClaimed?: () => void }) {
  // Fixed at the first render, so the number on the button doesn't change while the player looks
  // at it, even if a better paying video loads meanwhile.
  const shownAmount = useMemo(reward, []);

  const claim = async () => {
    // With 10 shown and 20 now on offer the player gets 20; with 20 shown and 10 on offer, still
    // 20.
    const grant = {
      grantType: GrantType.ResourceGrant,
      grantSubjectId: KnownETs.PremiumCurrency,
      // Another video may be ready by now: it pays no less than was shown.
      grantAmount: Math.max(shownAmount, reward()),
    };
    if (!(await watchVideoFor(grant))) return;
    onClaimed?.();
    // Read after the grant has succeeded, so that the balance sent includes it.
    emitMatchEvent("gemsChanged", { gems: gameState.player.getWalletBalance(KnownETs.PremiumCurrency) });
    await showRewards([grant]);
  };
  return (
    <Button look="buy" haptic="heavy" class={styles.offer} onClick={claim}>
      <span class={styles.amount}>
        {text("turn_rv_header")} <Picture src={RESOURCE_ICONS.gem} />x{shownAmount}
      </span>
      <span class={styles.claim}>
        <VideoIcon />
        {text("claim")}
      </span>
      <span class={styles.free}>{Loc.get("App", "free")}</span>
    </Button>
  );
}

async function watchVideoFor(grant: GrantRecord): Promise<boolean> {
  const { shouldReward } = await services.adMediation.showRewardedAsync("turn_reward");
  if (!shouldReward) return false;
  const result = await services.simulation.enqueue(createRewardGrantsCommand([grant]));
  return result.successful;
}
