/*
 * Shows one dice skin with the parts just won. The label gives the final count from the start,
 * while the bar first stands at the old count and then moves up.
 */
import { useEffect, useState } from "preact/hooks";
import type { TilePartDisplay } from "../../live/dialogRequests";
import { DicePicture } from "../../ui/dice/DicePicture";
import { ProgressBar } from "../../ui/ProgressBar";
import styles from "./ChestTilePartCard.module.css";

/** New parts of a dice skin: its bar fills from what the player had to what they have. */
export function ChestTilePartCard({ parts, delay }: { parts: TilePartDisplay; delay: number }) {
  const { tileName, partsGranted, partsOwnedAfter, partsNeeded, unlocked } = parts;
  // With 5 parts owned after a gift of 3, the bar starts at 2. It never starts below zero, even if
  // more were granted than are now owned.
  const [shown, setShown] = useState(Math.max(0, partsOwnedAfter - partsGranted));
  useEffect(() => {
    // The old value has to be drawn first, or there would be no change to see. A card with a delay
    // of 400 ms moves its bar after 500.
    const timer = setTimeout(() => setShown(partsOwnedAfter), delay + 100);
    // A card that is removed early must not set its state afterwards.
    return () => clearTimeout(timer);
  }, []);
  return (
    <div class={`${styles.card} ${unlocked ? styles.unlocked : ""}`} style={{ animationDelay: `${delay}ms` }}>
      <DicePicture
        size={104}
        thumbUrl={parts.thumbUrl}
        bodyColor={parts.bodyColor}
        dotsColor={parts.dotsColor}
      />
      <b>{tileName}</b>
      <span>×{partsGranted}</span>
      <ProgressBar
        of={tileName}
        value={shown}
        max={partsNeeded}
        label={`${partsOwnedAfter}/${partsNeeded}`}
        color={unlocked ? "brass" : "kelp"}
      />
    </div>
  );
}
