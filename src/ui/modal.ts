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

let openings = 0;

/** Each opening takes a place above all that opened before. */
function useStackingOrder(open: boolean): string {
  const order = useRef(0);
  const wasOpen = useRef(false);
  if (open && !wasOpen.current) order.current = openings++;
  wasOpen.current = open;
  return `calc(var(--layer-dialogs) + ${order.current})`;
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

/** What lies on top, else the page. */
export const topLayer = () => layers.at(-1)?.element ?? document.body;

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

/** As the player could with a finger: by a cross, "Back" or a tap beside the card. Without any of them the layer stays. */
function leave(layer: HTMLElement): void {
  const ways = layer.querySelectorAll<HTMLElement>("[data-back]:not(:disabled)");
  [...ways].find(isSeen)?.click();
}

/** Leaves the top layer, else the page. Answers false where there is nothing to leave. */
export function leaveTop(): boolean {
  const top = layers.at(-1)?.element;
  const place = top ?? document.getElementById("app")!;
  const hasWay = place.querySelector("[data-back]") !== null;
  leave(place);
  return top !== undefined || hasWay;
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
      if (event.key === "Escape") leave(element);
    };
    // A button that goes once it is pressed would take the keyboard along.
    const takeBack = new MutationObserver(() => {
      if (document.activeElement === document.body && layers.at(-1) === layer) {
        element.focus({ preventScroll: true });
      }
    });
    element.addEventListener("keydown", steer);
    takeBack.observe(element, { childList: true, subtree: true });
    return () => {
      takeBack.disconnect();
      element.removeEventListener("keydown", steer);
      closeLayer(layer);
    };
  }, [open]);
  return ref;
}

/**
 * For whatever lies over the page. `shown` are the props with which it was last open, so that it leaves as it was,
 * whatever its owner has cleared meanwhile; null once it is gone.
 */
export function useModal<Props>(open: boolean, props: Props, leaveMs: number) {
  const zIndex = useStackingOrder(open);
  const ref = useModalFocus<HTMLDivElement>(open);
  const last = useRef(props);
  if (open) last.current = props;
  return { ref, zIndex, shown: useLingering(open, leaveMs) ? last.current : null };
}
