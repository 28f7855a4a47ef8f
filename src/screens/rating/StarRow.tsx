/*
 * Draws a row of stars that acts as a group of radio buttons. The choice lives in the caller's
 * signal, while the star under the pointer is known only here and never changes that choice.
 */
import { type Signal, useSignal } from "@preact/signals";
import { Loc } from "../../core/texts/loc";
import { Button } from "../../ui/Button";
import { Icon } from "../../ui/icons";
import styles from "./RateAppSoftPromptDialog.module.css";

/**
 * Also the threshold in the rating dialog, which treats any lower number as a reason to ask why.
 */
export const MOST_STARS = 5;
const choices = Array.from({ length: MOST_STARS }, (_, index) => index + 1);

/** Shows the stars up to the one under the pointer, else those that were chosen. */
export function StarRow({ stars }: { stars: Signal<number> }) {
  const hovered = useSignal(0);
  // Zero means that the pointer is on no star. With 2 chosen and the pointer on 4, four stars are
  // filled, yet `aria-checked` stays on the second.
  const shown = hovered.value || stars.value;
  return (
    <div
      class={styles.stars}
      role="radiogroup"
      aria-label={Loc.get("RateApp", "rate_app_rating")}
      onPointerLeave={() => {
        // Reset on leaving the whole row, so that the preview does not drop out between two stars.
        hovered.value = 0;
      }}
    >
      {choices.map((choice) => (
        <Button
          key={choice}
          look="plain"
          class={choice <= shown ? styles.filled : ""}
          role="radio"
          aria-label={Loc.get("RateApp", choice === 1 ? "rate_app_stars_singular" : "rate_app_stars", {
            count: choice,
          })}
          aria-checked={choice === stars.value}
          onPointerEnter={() => {
            hovered.value = choice;
          }}
          onClick={() => {
            stars.value = choice;
          }}
        >
          <Icon name="star" size={40} />
        </Button>
      ))}
    </div>
  );
}
