import { runtime } from "../platform/runtime";

/** Nobody has seen what is new before. */
const SEEN_AFTER_MS = 400;
/** Those who press on and on are quicker than this. */
const BETWEEN_PRESSES_MS = 250;

const PRESSING_KEYS = ["Enter", " ", "Escape"];

/** Lies over everything while no press is heard. */
let shield: HTMLElement | null = null;
let liftsAt = 0;
let lifting: ReturnType<typeof setTimeout>;

/**
 * For what has just come up or gone: neither the press that did it nor those that follow it quickly are for what is there
 * now.
 */
export function guardPresses(ms = SEEN_AFTER_MS): void {
  if (!shield) {
    shield = document.createElement("div");
    shield.style.cssText = "position: fixed; inset: 0; z-index: 10000; touch-action: none";
    shield.addEventListener("pointerdown", () => guardPresses(BETWEEN_PRESSES_MS));
    document.body.append(shield);
  }
  clearTimeout(lifting);
  const now = runtime.monotonic();
  liftsAt = Math.max(liftsAt, now + ms);
  lifting = setTimeout(() => {
    shield?.remove();
    shield = null;
    liftsAt = runtime.monotonic(); // a timer may be early
  }, liftsAt - now);
}

/** What has just come up or gone is not to be pressed yet. */
export const isGuarding = (): boolean => runtime.monotonic() < liftsAt;

/** It lies over everything, but only for a moment. */
export const isGuard = (element: Element | null) => element !== null && element === shield;

/** A key that is held down presses once. */
function holdBack(event: KeyboardEvent): void {
  const { key, repeat, isTrusted, target, timeStamp } = event;
  if (!isTrusted || !PRESSING_KEYS.includes(key)) return;
  const isWriting = target instanceof Element && target.matches("input, textarea, select");
  // A busy page hears late of what was pressed, and of the end of the guard.
  const isGuarded = timeStamp < liftsAt;
  if (!isGuarded && (!repeat || isWriting)) return;
  event.preventDefault();
  event.stopImmediatePropagation();
  if (isGuarded && event.type === "keydown") guardPresses(BETWEEN_PRESSES_MS);
}

/** When the finger came down that is on the screen, or was last. */
let touchedAt = Number.POSITIVE_INFINITY;

/** Whatever a finger has touched, it presses what lies there when it lifts: by then that may be something else. */
function holdBackLate(event: MouseEvent): void {
  if (!event.isTrusted || event.detail === 0 || touchedAt >= liftsAt) return;
  event.preventDefault();
  event.stopImmediatePropagation();
}

export function guardInput(): void {
  for (const type of ["keydown", "keypress", "keyup"] as const) {
    window.addEventListener(type, holdBack, { capture: true });
  }
  const noteTouch = ({ timeStamp }: Event) => {
    touchedAt = timeStamp;
  };
  window.addEventListener("pointerdown", noteTouch, { capture: true });
  for (const type of ["mousedown", "click"] as const) {
    window.addEventListener(type, holdBackLate, { capture: true });
  }
}

const newPrices = new WeakSet<Element>();

/** Whether the button has only just come to cost something: nobody pays with a press that was meant for what it was before. */
export const isNewPrice = (button: Element) => newPrices.has(button);

export function guardPrice(button: Element): () => void {
  newPrices.add(button);
  // For those who press by other means than a finger, and can wait.
  button.ariaDisabled = "true";
  const arm = () => {
    newPrices.delete(button);
    button.ariaDisabled = null;
  };
  const timer = setTimeout(arm, SEEN_AFTER_MS);
  return () => {
    clearTimeout(timer);
    arm();
  };
}
