import { useEffect, useRef } from "preact/hooks";
import { services } from "../../core/services";

export interface JuicyOptions {
  sfx?: string;
  haptic?: "light" | "medium" | "heavy";
  disabled?: boolean;
}

/** Answers each press with a sound and a tap, at the moment in which the finger touches. */
export function juicyButton(element: Element, options: JuicyOptions = {}) {
  let current = options;
  const press = () => {
    if (current.disabled) return;
    playSfx(current.sfx ?? "ButtonClick");
    impact(current.haptic);
  };
  element.addEventListener("pointerdown", press);
  return {
    update(options: JuicyOptions = {}) {
      current = options;
    },
    destroy: () => element.removeEventListener("pointerdown", press),
  };
}

/** `juicyButton` for the element that takes the returned `ref`. */
export function useJuicyButton<E extends Element>(options: JuicyOptions) {
  const ref = useRef<E>(null);
  const juice = useRef<ReturnType<typeof juicyButton>>(null);
  useEffect(() => {
    juice.current = juicyButton(ref.current!, options);
    return juice.current.destroy;
  }, []);
  juice.current?.update(options);
  return ref;
}

// TODO: the sound and haptics managers type these members when they stand.
interface Feedback {
  sounds?: { playSfx(id: string): void };
  haptics?: { impact(style: string): void };
}
const feedback = services as unknown as Feedback;
const HAPTIC_MAP = { light: "LIGHT", medium: "MEDIUM", heavy: "HEAVY" };

export const playSfx = (id: string) => feedback.sounds?.playSfx(id);
export const impact = (strength: JuicyOptions["haptic"] = "light") =>
  feedback.haptics?.impact(HAPTIC_MAP[strength]);
