import { useRef } from "preact/hooks";
import { useLingering, useModalFocus } from "./modal";
import { useWithoutToasts } from "./useWithoutToasts";

// Apart from modal.ts, which is in the first paint: toasts bring the player's rules along.

let openings = 0;

/** Each opening takes a place above all that opened before. */
function useStackingOrder(open: boolean): string {
  const order = useRef(0);
  const wasOpen = useRef(false);
  if (open && !wasOpen.current) order.current = openings++;
  wasOpen.current = open;
  return `calc(var(--layer-dialogs) + ${order.current})`;
}

/**
 * For whatever lies over the page. `shown` are the props with which it was last open, so that it leaves as it was,
 * whatever its owner has cleared meanwhile; null once it is gone.
 */
export function useModal<Props>(open: boolean, props: Props, leaveMs: number) {
  useWithoutToasts(open);
  const zIndex = useStackingOrder(open);
  const ref = useModalFocus<HTMLDivElement>(open);
  const last = useRef(props);
  if (open) last.current = props;
  return { ref, zIndex, shown: useLingering(open, leaveMs) ? last.current : null };
}
