import type { ComponentChildren } from "preact";
import { Loc } from "../core/texts/loc";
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

/** On what the player has behind them. */
export const DoneMark = ({ size = 36, class: extraClass }: { size?: number; class?: string }) => (
  <img
    class={extraClass}
    src="/assets/common/check.svg"
    alt={Loc.get("Achievements", "completed_label")}
    width={size}
    height={size}
  />
);

/** On what isn't open to them yet. */
export const LockMark = ({ size = 32 }: { size?: number }) => (
  <img
    src="/assets/common/lock.svg"
    alt={Loc.get("Collection", "collection_level_locked")}
    width={size}
    height={size}
  />
);
