import styles from "./DicePicture.module.css";
import { DicePreview } from "./DicePreview";
import { PLAIN_DICE_THUMB } from "./diceRendering";

interface DicePictureProps {
  thumbUrl?: string;
  bodyColor?: string;
  dotsColor?: string;
  size: number;
}

/** A die as the collection shows it. One that has colours and no picture is drawn, one that has neither is plain. */
export const DicePicture = ({ thumbUrl, bodyColor, dotsColor, size }: DicePictureProps) => (
  <span class={styles.picture} style={{ width: `${size}px`, height: `${size}px` }}>
    {thumbUrl || !bodyColor ? (
      <img src={thumbUrl || PLAIN_DICE_THUMB} alt="" width={size} height={size} />
    ) : (
      <DicePreview
        still
        stillClass={styles.drawn}
        modelUrl="/assets/dice-skins/dice.glb"
        size={2 * size}
        bodyColor={bodyColor}
        dotsColor={dotsColor}
      />
    )}
  </span>
);
