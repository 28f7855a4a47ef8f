import type { ButtonHTMLAttributes, ComponentChildren } from "preact";
import { useLayoutEffect } from "preact/hooks";
import styles from "./Button.module.css";
import { type JuicyOptions, useJuicyButton } from "./pressFeedback";
import { guardPrice, isNewPrice } from "./pressGuard";
import { useBusy } from "./useBusy";

export type ButtonLook =
  | "primary"
  | "secondary"
  | "cancel"
  | "delete"
  | "buy"
  /** Too dear for the player, who may press it all the same. */
  | "unaffordable"
  | "outlined"
  | "link"
  /** An icon in a round button; give it an `aria-label`. */
  | "icon"
  /** No look but that of its `class`: cards, tabs and pills that can be pressed. */
  | "plain";

export interface ButtonProps
  extends Omit<ButtonHTMLAttributes<HTMLButtonElement>, "size" | "onClick" | "loading">,
    Omit<JuicyOptions, "disabled"> {
  look?: ButtonLook;
  size?: "small" | "medium" | "large";
  /** Takes the whole width. */
  wide?: boolean;
  /** Shows "..." and takes no presses; with "auto" while a promise of `onClick` is open. */
  busy?: boolean | "auto";
  /** Takes something from the player, as the looks "buy" and "unaffordable" say anyway. */
  buys?: boolean;
  /** While a promise that it returns is open, further presses do nothing. */
  onClick?: (event: MouseEvent) => unknown;
  children?: ComponentChildren;
}

export function Button({
  look = "secondary",
  size = "medium",
  wide = false,
  busy: given = false,
  buys = look === "buy" || look === "unaffordable",
  disabled = false,
  sfx,
  haptic,
  onClick,
  class: extraClass = "",
  children,
  ...attributes
}: ButtonProps) {
  const action = useBusy();
  const busy = given === "auto" ? action.busy : given;
  const ref = useJuicyButton<HTMLButtonElement>({ sfx, haptic, disabled: Boolean(disabled) || busy });
  useLayoutEffect(() => {
    if (buys) return guardPrice(ref.current!);
  }, [buys]);
  const thick = !["outlined", "link", "plain"].includes(look);
  const classes = [
    styles.button,
    thick && styles.thick,
    styles[look],
    styles[size],
    wide && styles.wide,
    extraClass,
  ];
  return (
    <button
      type="button"
      {...attributes}
      ref={ref}
      class={classes.filter(Boolean).join(" ")}
      disabled={disabled}
      data-buys={buys || undefined}
      aria-busy={busy || action.busy}
      onClick={(event) => {
        const isTooSoon = event.isTrusted && isNewPrice(event.currentTarget);
        if (!busy && !isTooSoon) action.run(() => onClick?.(event));
      }}
    >
      {busy ? "..." : children}
    </button>
  );
}
