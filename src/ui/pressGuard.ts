import { runtime } from "../platform/runtime";

/** Nobody has seen what is new before. */
const SEEN_AFTER_MS = 400;
/** Those who press on and on are quicker than this. */
const BETWEEN_PRESSES_MS = 250;

const PRESSING_KEYS = ["Enter", " ", "Escape"];

let shield: HTMLElement | null = null;
let areKeysHeld = false;
let liftsAt = 0;
let lifting: ReturnType<typeof setTimeout>;

/** For what comes up beneath the player's finger: they touched what was there before. */
export function guardTouches(): void {
  guardFor(SEEN_AFTER_MS);
}

function guardFor(ms: number): void {
  if (!shield) {
    shield = document.createElement("div");
    shield.style.cssText = "position: fixed; inset: 0; z-index: 10000; touch-action: none";
    shield.addEventListener("pointerdown", () => guardFor(BETWEEN_PRESSES_MS));
    document.body.append(shield);
  }
  clearTimeout(lifting);
  const now = runtime.monotonic();
  liftsAt = Math.max(liftsAt, now + ms);
  lifting = setTimeout(() => {
    shield?.remove();
    shield = null;
    areKeysHeld = false;
  }, liftsAt - now);
}

/** It lies over everything, but only for a moment. */
export const isGuard = (element: Element | null) => element !== null && element === shield;

/** For what has gone: neither the press that closed it nor a quick second one is for what lay beneath. */
export function guardPresses(): void {
  areKeysHeld = true;
  guardTouches();
}

/** For a button that has just come to cost something: nobody pays with a press that was meant for what it was before. */
export function guardPrice(button: Element): () => void {
  button.ariaDisabled = "true";
  const arm = () => {
    button.ariaDisabled = null;
  };
  const timer = setTimeout(arm, SEEN_AFTER_MS);
  return () => {
    clearTimeout(timer);
    arm();
  };
}

/** A key that is held down presses once. */
function holdBack(event: KeyboardEvent): void {
  const { key, repeat, isTrusted, target } = event;
  if (!isTrusted || !PRESSING_KEYS.includes(key)) return;
  const isWriting = target instanceof Element && target.matches("input, textarea, select");
  if (!areKeysHeld && (!repeat || isWriting)) return;
  event.preventDefault();
  event.stopImmediatePropagation();
  if (areKeysHeld && event.type === "keydown") guardFor(BETWEEN_PRESSES_MS);
}

export function guardKeys(): void {
  for (const type of ["keydown", "keypress", "keyup"] as const) {
    window.addEventListener(type, holdBack, { capture: true });
  }
}
