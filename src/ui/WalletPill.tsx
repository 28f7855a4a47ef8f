/*
 * Shows how much the player has of one resource, as a picture with a number. With `onclick` the
 * same content is wrapped in a button, otherwise in a plain box.
 */
import { Loc } from "../core/texts/loc";
import { Button } from "./Button";
import { Icon } from "./icons";
import { RESOURCE_ICONS, resourceName } from "./resourceIcons";
import styles from "./WalletPill.module.css";

export interface WalletPillProps {
  kind: "gem" | "coin" | "xp" | "swap";
  count: number;
  /** Until some of it expires. */
  countdown?: string;
  /** The count has just changed. */
  bump?: boolean;
  /**
   * Only draws the sign; without `onclick` the pill still can't be pressed.
   */
  showPlus?: boolean;
  compact?: boolean;
  /** Makes the pill a button. */
  onclick?: () => void;
}

export function WalletPill({ kind, count, countdown, bump, showPlus, compact, onclick }: WalletPillProps) {
  const classes = `${styles.pill} ${styles[kind]} ${compact ? styles.compact : ""}`;
  const name = resourceName(RESOURCE_ICONS[kind]);
  const content = (
    <>
      <img loading="lazy" src={RESOURCE_ICONS[kind]} alt={name} />
      <span class={`${styles.count} ${bump ? styles.bump : ""}`}>{count}</span>
      {countdown && <span class={styles.countdown}>{countdown}</span>}
      {showPlus && (
        <span class={styles.plus}>
          <Icon name="plus" size={18} />
        </span>
      )}
    </>
  );
  if (!onclick) return <div class={classes}>{content}</div>;
  // The `aria-label` replaces the content for screen readers, so it has to repeat the numbers:
  // count 5 with countdown "2h" is read as the name, "5 2h" and the words for opening the shop.
  return (
    <Button
      look="plain"
      class={`${classes} ${styles.clickable}`}
      aria-label={`${name}: ${countdown ? `${count} ${countdown}` : count}, ${Loc.get("Scraped", "scraped_open_shop")}`}
      onClick={onclick}
    >
      {content}
    </Button>
  );
}
