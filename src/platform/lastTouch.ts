import { runtime } from "./runtime";

let touchedAt = Number.NEGATIVE_INFINITY;

for (const type of ["pointerdown", "keydown"]) {
  globalThis.addEventListener?.(type, () => (touchedAt = runtime.monotonic()), {
    capture: true,
    passive: true,
  });
}

/** How long the player has done nothing on this page. */
export const msSinceTouch = (): number => runtime.monotonic() - touchedAt;
