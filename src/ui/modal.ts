import { useEffect, useLayoutEffect, useRef, useState } from "preact/hooks";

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

/** Keeps the keyboard inside the element that takes the returned `ref`, and gives it back afterwards. */
export function useModalFocus<E extends HTMLElement>(open: boolean) {
  const ref = useRef<E>(null);
  useLayoutEffect(() => {
    const element = ref.current;
    if (!open || !element) return;
    const before = document.activeElement;
    const modalBefore = before?.closest("[aria-modal]");
    const keepInside = (event: KeyboardEvent) => {
      if (event.key !== "Tab") return;
      const stops = [...element.querySelectorAll<HTMLElement>(focusable)].filter(
        (stop) => stop.tabIndex >= 0,
      );
      const edge = event.shiftKey ? stops[0] : stops.at(-1);
      const inside = document.activeElement !== element && element.contains(document.activeElement);
      if (inside && document.activeElement !== edge) return;
      event.preventDefault();
      (event.shiftKey ? stops.at(-1) : stops[0])?.focus();
    };
    // A button that goes once it is pressed would take the keyboard along.
    const takeBack = new MutationObserver(() => {
      if (document.activeElement === document.body) element.focus({ preventScroll: true });
    });
    element.focus({ preventScroll: true });
    element.addEventListener("keydown", keepInside);
    takeBack.observe(element, { childList: true, subtree: true });
    return () => {
      takeBack.disconnect();
      element.removeEventListener("keydown", keepInside);
      const heir = before?.isConnected ? before : modalBefore;
      if (heir instanceof HTMLElement) heir.focus({ preventScroll: true });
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
