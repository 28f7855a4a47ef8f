/*
 * Announces a newly opened tile set with its icon and name until the player taps. Each request
 * from unlockTileSetStore plays a sound and starts a timer. Until that timer fires, taps do
 * nothing and the hint to continue carries the hidden class. After that a tap answers the request.
 */
import { useEffect, useState } from "preact/hooks";
import { SfxId } from "../../core/sound/sfxId";
import { Loc } from "../../core/texts/loc";
import { unlockTileSetStore } from "../../live/dialogRequests";
import { getTileSetIcon, getTileSetName } from "../../ui/dice/tileSetLook";
import { Cheer, FullScreenOverlay } from "../../ui/Overlay";
import { playSfx } from "../../ui/pressFeedback";
import { useDialogRequest } from "../../ui/useDialogRequest";
import rewards from "./rewards.module.css";
import styles from "./UnlockTileSetDialog.module.css";

/** Nobody taps it away before they have seen it. */
const SEEN_AFTER_MS = 800;

/** A set of dice has opened. */
export function UnlockTileSetDialog() {
  const { request, answer } = useDialogRequest(unlockTileSetStore);
  const [isSeen, setSeen] = useState(false);
  useEffect(() => {
    if (!request) return;
    playSfx(SfxId.ElevatingLevelUpBells);
    // The component outlives a request, so isSeen may still be true from the set before. Without
    // this the next one could be tapped away at once.
    setSeen(false);
    const timer = setTimeout(() => setSeen(true), SEEN_AFTER_MS);
    // Stops the timer when the request changes or the component goes, or else an old timer could
    // mark a later set as seen too early.
    return () => clearTimeout(timer);
  }, [request]);

  const etid = request?.tileSetEtid ?? 0;
  const name = getTileSetName(etid);
  return (
    <FullScreenOverlay
      open={request !== null}
      label={Loc.get("Scraped", "scraped_tile_set_unlocked")}
      confetti
      from={70}
      onTap={() => isSeen && answer()}
    >
      <Cheer>{Loc.get("Collection", "tile_set_unlocked_title")}</Cheer>
      <div class={styles.icon}>
        <img src={getTileSetIcon(etid)} alt={name} width={192} height={192} />
      </div>
      <h2 class={styles.name}>{name}</h2>
      <p class={`${rewards.hint} ${isSeen ? "" : styles.hidden}`}>
        {Loc.get("Collection", "tile_set_tap_to_continue")}
      </p>
    </FullScreenOverlay>
  );
}
