/*
 * Lays out a wheel's page: a header with the close button and titles, then the wheel, then the
 * buttons.
 */
import type { ComponentChildren } from "preact";
import { Loc } from "../../core/texts/loc";
import { CloseButton } from "../../ui/Page";
import styles from "./PrizeWheelLayout.module.css";

interface PrizeWheelLayoutProps {
  title: string;
  /**
   * Anything falsy leaves the paragraph out, so a caller may pass `condition && text`.
   */
  eyebrow?: ComponentChildren;
  /** The player can't leave now. */
  busy: boolean;
  onclose: () => void;
  /**
   * `busy` disables the close button alone; disabling these is up to the caller.
   */
  buttons: ComponentChildren;
  /** The wheel. */
  children: ComponentChildren;
}

export const PrizeWheelLayout = ({
  title,
  eyebrow,
  busy,
  onclose,
  buttons,
  children,
}: PrizeWheelLayoutProps) => (
  <div class={styles.layout}>
    <div class={styles.header}>
      <CloseButton disabled={busy} onClick={onclose} />
      {eyebrow && <p class={styles.eyebrow}>{eyebrow}</p>}
      <h1>{title}</h1>
      <p>{Loc.get("PlatformGame", "prize_wheel_subtitle")}</p>
    </div>
    <div class={styles.wheel}>{children}</div>
    <div class={styles.buttons}>{buttons}</div>
  </div>
);
