import { useEffect, useLayoutEffect, useRef, useState } from "preact/hooks";
import { guardPresses, guardTouches } from "./pressGuard";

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
const isNative = (element: Element) => element instanceof HTMLDialogElement;

function openLayer(element: HTMLElement): Layer {
  const layer: Layer = { element, before: document.activeElement };
  layers.push(layer);
  if (isNative(element)) {
    // It would give the keyboard back by itself.
    if (layer.before instanceof HTMLElement) layer.before.blur();
    (element as HTMLDialogElement).showModal();
  } else element.focus({ preventScroll: true });
  guardTouches();
  return layer;
}

function closeLayer(layer: Layer): void {
  const { element, before } = layer;
  const wasOnTop = layers.at(-1) === layer;
  layers.splice(layers.indexOf(layer), 1);
  for (const later of layers) if (element.contains(later.before)) later.before = before;
  if (isNative(element)) (element as HTMLDialogElement).close();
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

/**
 * Keeps the keyboard inside the element that takes the returned `ref`, and gives it back afterwards. Presses that were
 * meant for what was there before do nothing.
 */
export function useModalFocus<E extends HTMLElement>(open: boolean) {
  const ref = useRef<E>(null);
  useLayoutEffect(() => {
    const element = ref.current;
    if (!open || !element) return;
    const layer = openLayer(element);
    const keepInside = (event: KeyboardEvent) => {
      if (event.key !== "Tab") return;
      const stops = [...element.querySelectorAll<HTMLElement>(focusable)].filter(
        (stop) => stop.tabIndex >= 0 && getComputedStyle(stop).visibility !== "hidden",
      );
      const edge = event.shiftKey ? stops[0] : stops.at(-1);
      const inside = document.activeElement !== element && element.contains(document.activeElement);
      if (inside && document.activeElement !== edge) return;
      event.preventDefault();
      (event.shiftKey ? stops.at(-1) : stops[0])?.focus();
    };
    // A button that goes once it is pressed would take the keyboard along.
    const takeBack = new MutationObserver(() => {
      if (document.activeElement === document.body && layers.at(-1) === layer) {
        element.focus({ preventScroll: true });
      }
    });
    element.addEventListener("keydown", keepInside);
    takeBack.observe(element, { childList: true, subtree: true });
    return () => {
      takeBack.disconnect();
      element.removeEventListener("keydown", keepInside);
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
