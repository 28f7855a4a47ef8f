import styles from "./ProgressBar.module.css";

interface ProgressBarProps {
  /** What makes progress, for those who can't see where the bar is. */
  of: string;
  value: number;
  max: number;
  /** In place of "value/max"; an empty text leaves the bar without one. */
  label?: string;
  color?: "brass" | "kelp" | "dusk" | "sea";
  /** Jumps to its value instead of growing there. */
  still?: boolean;
}

export function ProgressBar({
  of,
  value,
  max,
  label = `${value}/${max}`,
  color = "kelp",
  still,
}: ProgressBarProps) {
  const share = max > 0 ? Math.min(Math.max(value / max, 0), 1) : 0;
  return (
    <div
      class={`${styles.track} ${styles[color]}`}
      role="progressbar"
      aria-label={of}
      aria-valuenow={value}
      aria-valuemin={0}
      aria-valuemax={max}
      aria-valuetext={label || undefined}
    >
      <div
        class={styles.fill}
        style={{ translate: `${(share - 1) * 100}%`, transition: still ? "none" : undefined }}
      />
      {label && <span>{label}</span>}
    </div>
  );
}
