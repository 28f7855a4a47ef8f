/*
 * Offers gems for watching a video, as long as the feature is open to the player. A tap shows the
 * video, and only a rewarded one sends the command whose grants are then shown. The row reads its
 * pause from the player's timers, so the button gives way to a clock while the timer lies ahead.
 */
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { KnownETs } from "../../schema/knownTemplates";
import { createShopGemRvCommand } from "../../simulation/commands";
import { isFeatureOpen } from "../../simulation/featureGate";
import { reportedGrants } from "../../simulation/grants";
import { playerValue } from "../../simulation/playerSignals";
import { RESOURCE_ICONS } from "../../ui/resourceIcons";
import { showRewards } from "../../ui/showRewards";
import { ShopCard } from "./ShopCard";
import { VideoButton } from "./VideoButton";

/**
 * A player who never claimed has no such timer and gets 0, which is always past, so the button
 * shows at once.
 */
const restsUntil = playerValue(({ proto }) => Number(proto.clientTimers.shop_gem_rv ?? 0));

/** Gems for a video. */
export function ShopGemRvRow() {
  if (!isFeatureOpen(KnownETs.FeatureShopGemRv)) return null;
  return (
    <ShopCard look="line">
      <img src={RESOURCE_ICONS.gem} alt="" width={44} height={44} />
      <div>
        <h2>{Loc.get("Shop", "shop_gem_rv_title")}</h2>
        <p>{Loc.get("Shop", "shop_gem_rv_desc")}</p>
      </div>
      <VideoButton restsUntil={restsUntil.value} onClick={claim}>
        {Loc.get("Shop", "free_claim_button")}
      </VideoButton>
    </ShopCard>
  );
}

/**
 * The order matters: the rating is read first, kept across the video and sent with the command.
 */
async function claim(): Promise<void> {
  // What a good video pays is known only before it is shown.
  const paysWell = services.adMediation.isHighCpmRewardedReady();
  const { shouldReward } = await services.adMediation.showRewardedAsync("shop_gem_rv");
  // A video that was left early ends here, before any command, so it neither pays nor starts the
  // pause.
  if (!shouldReward) {
    Log.Info("[ShopGemRvRow] RV not rewarded — skipping grant");
    return;
  }
  // The rewards shown are those the command reports, not a guess made beforehand; a refused
  // command shows nothing.
  const result = await services.simulation.enqueue(createShopGemRvCommand(paysWell));
  if (result.successful) await showRewards(reportedGrants(result));
  else Log.Warn(`[ShopGemRvRow] command failed: ${result.errorMessage}`);
}
