import { useEffect, useRef } from "preact/hooks";
import { isProvided, services } from "../core/services";
import { ImpactStyle } from "../core/sound/hapticsManager";
import { SfxId } from "../core/sound/sfxId";

export interface JuicyOptions {
  sfx?: SfxId;
  haptic?: keyof typeof HAPTIC_MAP;
  disabled?: boolean;
}

/** Answers each press with a sound and a tap, at the moment in which the finger touches. */
export function juicyButton(element: Element, options: JuicyOptions = {}) {
  let current = options;
  const press = () => {
    if (current.disabled) return;
    playSfx(current.sfx ?? SfxId.ButtonClick);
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

export const HAPTIC_MAP = { light: ImpactStyle.Light, medium: ImpactStyle.Medium, heavy: ImpactStyle.Heavy };

// The first buttons stand before these managers do, and then are silent.
export const playSfx = (id: SfxId) => isProvided("sounds") && services.sounds.playSfx(id);
export const impact = (strength: keyof typeof HAPTIC_MAP = "light") =>
  isProvided("haptics") && services.haptics.impact(HAPTIC_MAP[strength]);
