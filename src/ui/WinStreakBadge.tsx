/*
 * Draws a count together with the picture of a streak's tier, in a square whose edge and text both
 * follow `size`: at the default 44 the digits get 18 pixels.
 */
import styles from "./WinStreakBadge.module.css";

interface WinStreakBadgeProps {
  /** The picture of the streak's tier. */
  icon: string;
  value: number;
  size?: number;
  label?: string;
}

export const WinStreakBadge = ({ icon, value, size = 44, label }: WinStreakBadgeProps) => (
  <div class={styles.badge}>
    <div
      class={styles.picture}
      style={{ width: `${size}px`, height: `${size}px`, fontSize: `${Math.round(size * 0.4)}px` }}
    >
      <img src={icon} alt="" width={size} height={size} />
      <span>{value}</span>
    </div>
    {label && <span class={styles.label}>{label}</span>}
  </div>
);
