/*
 * Sells chests in two ways, for a video or for gems, each on its own card if the current chest
 * component defines it. Both ways end in the same function, which sends the command, presents the
 * chest with the grants reported and then checks for a level-up. The video's pause is worked out
 * from the player's last such chest plus the cooldown, while the paid chest depends on the gem
 * balance.
 */
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { checkAndShowLevelUp } from "../../live/prompts/levelUp";
import { timestampToMs } from "../../schema/timestamp";
import { createShopChestCommand } from "../../simulation/commands";
import { reportedGrants } from "../../simulation/grants";
import { playerValue } from "../../simulation/playerSignals";
import { presentChest } from "../../ui/presentChest";
import { Chest } from "../../ui/Reward";
import { GemButton, requireShopGems } from "./GemButton";
import { ShopCard } from "./ShopCard";
import styles from "./ShopItemChests.module.css";
import { VideoButton } from "./VideoButton";

/**
 * In milliseconds, hence the factor of 1000 on the cooldown where the two are added: 43200 seconds
 * after this time is 12 hours later.
 */
const lastForVideo = playerValue(({ cosmeticsState }) => timestampToMs(cosmeticsState?.lastShopChestRv));

/** A chest for a video, and one for gems. */
export function ShopItemChests() {
  // Without a component both are undefined, and the row stays empty instead of throwing.
  const { shopRvChest: free, shopPaidChest: paid } = services.turnProgressChest.component ?? {};
  return (
    <div class={styles.chests}>
      {free && (
        <ShopCard label={Loc.get("Shop", "shop_chest_rv_title")}>
          <Chest type={free.chestType} size={112} />
          <VideoButton
            restsUntil={lastForVideo.value + free.shopRvCooldownSeconds * 1000}
            onClick={() => openForVideo(free.chestType)}
          >
            {Loc.get("Shop", "shop_chest_watch_ad")}
          </VideoButton>
        </ShopCard>
      )}
      {paid && (
        <ShopCard label={Loc.get("Shop", "shop_chest_paid_title")}>
          <Chest type={paid.chestType} size={112} />
          <GemButton
            price={paid.shopCost}
            onClick={async () => {
              // Checked on the tap, since the button can be pressed also by those who have too few
              // gems; they get the question and no command is sent.
              if (requireShopGems(paid.shopCost)) await openChest(false, paid.chestType);
            }}
          />
        </ShopCard>
      )}
    </div>
  );
}

async function openForVideo(chestType: string): Promise<void> {
  const { shouldReward, finishedSuccessfully } = await services.adMediation.showRewardedAsync("shop_chest");
  // A video that ran properly but earned nothing is no failure, so it ends without a chest and
  // without a warning.
  if (shouldReward) await openChest(true, chestType);
  else if (!finishedSuccessfully) Log.Warn("[ShopItemChests] Rewarded ad failed");
}

/**
 * Nothing thrown in here reaches the button: a failing command, presentation or level-up check
 * ends as a warning in the log.
 */
async function openChest(isForVideo: boolean, chestType: string): Promise<void> {
  const chest = isForVideo ? "RV chest" : "Paid chest";
  try {
    const result = await services.simulation.enqueue(createShopChestCommand(isForVideo));
    if (!result.successful) {
      Log.Warn(`[ShopItemChests] ${chest} command failed: ${result.errorMessage}`);
      return;
    }
    // Only a successful command gets this far, so no chest opens that the player wasn't given.
    await presentChest(chestType, reportedGrants(result));
    // Comes after the chest has been awaited, so that the level-up doesn't cover it.
    await checkAndShowLevelUp();
  } catch (error) {
    Log.Warn(`[ShopItemChests] ${chest} error: ${error}`);
  }
}
