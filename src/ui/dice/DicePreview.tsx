/*
 * Shows a die as a finished picture or as a turning model, and takes the picture when the caller
 * wants it or graphics are missing. Both kinds draw with the model and look they were mounted
 * with, so another skin needs a new instance; on a turning die the upgrade level alone follows
 * later props. The code that draws is imported on demand, and until it has delivered there is an
 * empty box of the same size.
 */
import { useEffect, useRef, useState } from "preact/hooks";
import { Log } from "../../core/log";
import { graphics } from "../../platform/graphics";
import styles from "./DicePreview.module.css";
import type { LiveDice } from "./live";
import type { DiceLook } from "./model";
import { renderDiceStill } from "./stillQueue";

interface DicePreviewProps extends DiceLook {
  modelUrl?: string;
  /** Edge in layout pixels. */
  size?: number;
  /** A picture in place of a turning die: no more than a few of those can live at once. */
  still?: boolean;
  stillClass?: string;
  /** Shown where the browser can't draw the die. */
  thumbUrl?: string;
  /** Adds glow, shimmer and sparkles to a turning die. */
  upgradeLevel?: number;
}

export const DicePreview = (props: DicePreviewProps) =>
  props.still || graphics.areMissing.value ? <Still {...props} /> : <Live {...props} />;

const DEFAULT_MODEL = "/assets/game/dice.glb";

function Still({
  modelUrl = DEFAULT_MODEL,
  size = 160,
  stillClass = "",
  thumbUrl = "",
  ...look
}: DicePreviewProps) {
  const [picture, setPicture] = useState("");
  useEffect(() => {
    // A queued drawing can't be called back, so its result is dropped here if the component has
    // gone meanwhile.
    let wanted = true;
    renderDiceStill({ modelUrl, size, ...look }).then((result) => {
      // An empty result means that drawing failed. Without a `thumbUrl` too, the placeholder
      // stays.
      if (wanted) setPicture(result || thumbUrl);
    });
    return () => {
      wanted = false;
    };
  }, []);
  if (picture) {
    return <img class={`dice-still ${stillClass}`} src={picture} alt="dice" width={size} height={size} />;
  }
  return (
    <div
      class={`dice-still dice-placeholder ${stillClass}`}
      style={{ width: `${size}px`, height: `${size}px` }}
    />
  );
}

function Live({ modelUrl = DEFAULT_MODEL, size = 160, upgradeLevel = 0, ...look }: DicePreviewProps) {
  const box = useRef<HTMLDivElement>(null);
  const [dice, setDice] = useState<LiveDice | null>(null);
  useEffect(() => {
    let shown: LiveDice | undefined;
    let wanted = true;
    import("./live")
      .then(({ showLiveDice }) => {
        // After an unmount there is no box left to draw in, and nobody would destroy the die.
        if (!wanted) return;
        shown = showLiveDice(box.current!, modelUrl, size, look);
        setDice(shown);
      })
      .catch((error) => Log.Warn(`[DicePreview] no die to show: ${error}`));
    return () => {
      wanted = false;
      shown?.destroy();
    };
  }, []);
  // Runs again once the die exists, so a level that was set while the code was loading isn't lost.
  useEffect(() => dice?.setUpgradeLevel(upgradeLevel), [dice, upgradeLevel]);
  return <div ref={box} class={styles.live} style={{ width: `${size}px`, height: `${size}px` }} />;
}
