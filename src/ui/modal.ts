import { useEffect, useLayoutEffect, useRef, useState } from "preact/hooks";
import { guardPresses } from "./pressGuard";

/** Whether something still has to be on screen: from its opening until its way out has been shown. */
export function useLingering(open: boolean, leaveMs: number): boolean {
  const [lingering, setLingering] = useState(open);
  useEffect(() => {
    if (open) return setLingering(true);
    const timer = setTimeout(() => setLingering(false), leaveMs);
    return () => clearTimeout(timer);
  }, [open, leaveMs]);
  return open || lingering;
}

const focusable = "button:not(:disabled), [href], input, select, textarea, [tabindex]:not([tabindex='-1'])";

const isSeen = (element: Element) => getComputedStyle(element).visibility !== "hidden";

interface Layer {
  element: HTMLElement;
  /** Where the keyboard was when it opened. */
  before: Element | null;
}

/** Those that are open now, in the order in which they came. */
const layers: Layer[] = [];

/** Whether something lies over the page. */
export const isCovered = () => layers.length > 0;

/** A native dialog keeps the keyboard also from what opens beneath it. */
const isNative = (element: Element): element is HTMLDialogElement => element instanceof HTMLDialogElement;

function openLayer(element: HTMLElement): Layer {
  const layer: Layer = { element, before: document.activeElement };
  layers.push(layer);
  if (isNative(element)) {
    // It would give the keyboard back by itself.
    if (layer.before instanceof HTMLElement) layer.before.blur();
    element.showModal();
  } else element.focus({ preventScroll: true });
  guardPresses();
  return layer;
}

function closeLayer(layer: Layer): void {
  const { element, before } = layer;
  const wasOnTop = layers.at(-1) === layer;
  layers.splice(layers.indexOf(layer), 1);
  for (const later of layers) if (element.contains(later.before)) later.before = before;
  if (isNative(element)) element.close();
  const focused = document.activeElement;
  // What has opened since may have the keyboard.
  if (focused instanceof HTMLElement && (focused === document.body || element.contains(focused))) {
    focused.blur();
    giveKeyboardTo(wasOnTop ? before : layers.at(-1)!.element);
  }
  guardPresses();
}

/** Not to a button that buys, for the next press may be one too many: to the card around it, one Tab away. */
function giveKeyboardTo(place: Element | null): void {
  let heir = place?.matches(":disabled, [data-buys]") ? place.parentElement : place;
  if (!heir?.isConnected || heir === document.body) heir = layers.at(-1)?.element ?? null;
  if (!(heir instanceof HTMLElement)) return;
  if (heir !== place && !heir.hasAttribute("tabindex")) heir.tabIndex = -1;
  heir.focus({ preventScroll: true });
}

/** Keeps the keyboard inside. */
function goToNextStop(event: KeyboardEvent, layer: HTMLElement): void {
  const stops = [...layer.querySelectorAll<HTMLElement>(focusable)].filter(
    (stop) => stop.tabIndex >= 0 && isSeen(stop),
  );
  const edge = event.shiftKey ? stops[0] : stops.at(-1);
  const isInside = document.activeElement !== layer && layer.contains(document.activeElement);
  if (isInside && document.activeElement !== edge) return;
  event.preventDefault();
  (event.shiftKey ? stops.at(-1) : stops[0])?.focus();
}

/** What a finger would press to leave: a cross, "Back" or what lies beside the card. For a moment it may be disabled. */
const wayOut = (place: Element) => [...place.querySelectorAll<HTMLElement>("[data-back]")].find(isSeen);

/** Leaves the top layer, else the page. Answers false where there is nothing to leave. */
export function leaveTop(): boolean {
  const top = layers.at(-1)?.element;
  const way = wayOut(top ?? document.getElementById("app")!);
  way?.click();
  return Boolean(top ?? way);
}

/**
 * Keeps the keyboard inside the element that takes the returned `ref`, and gives it back afterwards. Escape presses what
 * has `data-back` there. Presses that were meant for what was there before do nothing.
 */
export function useModalFocus<E extends HTMLElement>(open: boolean) {
  const ref = useRef<E>(null);
  useLayoutEffect(() => {
    const element = ref.current;
    if (!open || !element) return;
    const layer = openLayer(element);
    const steer = (event: KeyboardEvent) => {
      if (event.key === "Tab") goToNextStop(event, element);
      if (event.key === "Escape") wayOut(element)?.click();
    };
    // A button that goes or rests once it is pressed would take the keyboard along.
    const takeBack = new MutationObserver(() => {
      const isLost = document.activeElement?.matches("body, :disabled");
      if (isLost && layers.at(-1) === layer) element.focus({ preventScroll: true });
    });
    element.addEventListener("keydown", steer);
    takeBack.observe(element, { childList: true, subtree: true, attributeFilter: ["disabled"] });
    return () => {
      takeBack.disconnect();
      element.removeEventListener("keydown", steer);
      closeLayer(layer);
    };
  }, [open]);
  return ref;
}
