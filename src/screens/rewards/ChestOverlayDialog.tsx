/*
 * Shows the queued chests on a layer over the whole screen, from the closed chest to its contents.
 * The component holds no state of its own: `playChests` and `tap` drive the show, and `scene` says
 * which chest is on and at what stage. Resources and tile parts are separate stages, each with its
 * own layout.
 */
import { useEffect } from "preact/hooks";
import { Loc } from "../../core/texts/loc";
import { chestOverlayQueue } from "../../live/dialogRequests";
import { Cheer, FullScreenOverlay } from "../../ui/Overlay";
import { chestPicture } from "../../ui/Reward";
import styles from "./ChestOverlayDialog.module.css";
import { ChestTilePartCard } from "./ChestTilePartCard";
import { playChests, scene, tap } from "./chestShow";
import { RewardItems } from "./RewardItems";
import rewards from "./rewards.module.css";

const text = (key: string) => Loc.get("PlatformGame", key);

/** A chest that the player opens, and what comes out of it. */
export function ChestOverlayDialog() {
  useEffect(() => {
    // Called once by hand for chests that were queued before this was mounted; the subscription
    // takes care of later ones. What `on` returns serves as the cleanup.
    playChests();
    return chestOverlayQueue.on(playChests);
  }, []);
  // Without a scene both are undefined, which closes the layer. The contents below rely on a chest
  // being there whenever a stage is set.
  const { stage, chest } = scene.value ?? {};
  // Every other stage shares the key "chest", so the picture stays the same element when it gets
  // the class for opening. The two open stages have keys of their own, so their contents are
  // mounted anew.
  const isOpen = stage === "resources" || stage === "tileParts";
  return (
    <FullScreenOverlay
      open={chest !== undefined}
      label={Loc.get("Scraped", "scraped_chest_reward")}
      confetti={isOpen}
      onTap={tap}
    >
      <div key={isOpen ? stage : "chest"} class={isOpen ? styles.contents : ""}>
        {!isOpen && (
          <div class={`${styles.chest} ${stage === "opening" ? styles.opening : ""}`}>
            <img src={chestPicture(chest?.chestType ?? "")} alt="" width={240} height={240} />
            <p>{text("chest_tap_to_open")}</p>
          </div>
        )}
        {stage === "resources" && (
          <>
            <Cheer>{text("chest_rewards_title")}</Cheer>
            <RewardItems grants={chest!.grants} step={80} />
          </>
        )}
        {stage === "tileParts" && (
          <>
            {chest!.tilePartGrants.some(({ unlocked }) => unlocked) && (
              <Cheer>{text("chest_tile_parts_title")}</Cheer>
            )}
            <div class={rewards.items}>
              {chest!.tilePartGrants.map((parts, index) => (
                <ChestTilePartCard key={parts.tileEtid} parts={parts} delay={index * 200} />
              ))}
            </div>
          </>
        )}
        {isOpen && <p class={rewards.hint}>{text("rewards_tap_continue")}</p>}
      </div>
    </FullScreenOverlay>
  );
}
