import type { ComponentChildren } from "preact";
import styles from "./marks.module.css";

type Tone = "brass" | "coral" | "kelp" | "dusk" | "sea" | "plain";

interface MarkProps {
  tone?: Tone;
  children: ComponentChildren;
}

/** A short word on a small plate: a difficulty, a bonus, a state. */
export const Badge = ({ tone = "sea", children }: MarkProps) => (
  <span class={`${styles.badge} ${styles[tone]}`}>{children}</span>
);

/** A pennant over a card's upper edge; the card is its positioned parent. */
export const Ribbon = ({ tone = "coral", children }: MarkProps) => (
  <span class={`${styles.ribbon} ${styles[tone]}`}>{children}</span>
);

/** How many wait, on the upper right corner of a positioned parent. Nothing when none do. */
export const CountBubble = ({ count }: { count: number }) =>
  count > 0 ? (
    <span class={styles.bubble} aria-hidden="true">
      {count > 99 ? "99+" : count}
    </span>
  ) : null;
