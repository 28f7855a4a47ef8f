import { useLayoutEffect, useRef } from "preact/hooks";

const EASE_IN_OUT = "cubic-bezier(0.65, 0, 0.35, 1)";

/**
 * Rows of the list that takes the returned `ref` slide to their places when their order changes. They need keys.
 * `beforeSliding` sees them where they will be.
 */
export function useSlidingRows<E extends HTMLElement>(duration: number, beforeSliding?: (list: E) => void) {
  const list = useRef<E>(null);
  const places = useRef(new WeakMap<Element, number>());
  useLayoutEffect(() => {
    if (!list.current) return;
    const rows = [...list.current.children] as HTMLElement[];
    const moves = rows.map((row) => (places.current.get(row) ?? row.offsetTop) - row.offsetTop);
    for (const row of rows) places.current.set(row, row.offsetTop);
    if (moves.every((move) => move === 0)) return;
    beforeSliding?.(list.current);
    if (matchMedia("(prefers-reduced-motion: reduce)").matches) return;
    rows.forEach((row, index) => {
      if (moves[index] === 0) return;
      const start = { transform: `translateY(${moves[index]}px)` };
      row.animate([start, { transform: "none" }], { duration, easing: EASE_IN_OUT });
    });
  });
  return list;
}
