/** A press that follows so soon is the second of two: the player has seen nothing new yet. */
const QUICK_MS = 400;

const PRESSING_KEYS = ["Enter", " ", "Escape"];

let shield: HTMLElement | null = null;
let areKeysHeld = false;
let lifting: ReturnType<typeof setTimeout>;

/** For what comes up beneath the player's finger: they touched what was there before. Who goes on has to pause first. */
export function guardTouches(): void {
  if (!shield) {
    shield = document.createElement("div");
    shield.style.cssText = "position: fixed; inset: 0; z-index: 10000; touch-action: none";
    shield.addEventListener("pointerdown", guardTouches);
    document.body.append(shield);
  }
  clearTimeout(lifting);
  lifting = setTimeout(() => {
    shield?.remove();
    shield = null;
    areKeysHeld = false;
  }, QUICK_MS);
}

/** It lies over everything, but only for a moment. */
export const isGuard = (element: Element | null) => element !== null && element === shield;

/** For what has gone: neither the press that closed it nor a quick second one is for what lay beneath. */
export function guardPresses(): void {
  areKeysHeld = true;
  guardTouches();
}

/** A key that is held down presses once. */
function holdBack(event: KeyboardEvent): void {
  const { key, repeat, isTrusted, target } = event;
  if (!isTrusted || !PRESSING_KEYS.includes(key)) return;
  const isWriting = target instanceof Element && target.matches("input, textarea, select");
  if (!areKeysHeld && (!repeat || isWriting)) return;
  event.preventDefault();
  event.stopImmediatePropagation();
  if (areKeysHeld && event.type === "keydown") guardPresses();
}

export function guardKeys(): void {
  for (const type of ["keydown", "keypress", "keyup"] as const) {
    window.addEventListener(type, holdBack, { capture: true });
  }
}
