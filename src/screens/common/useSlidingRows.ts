import { useLayoutEffect, useRef } from "preact/hooks";

const EASE_IN_OUT = "cubic-bezier(0.65, 0, 0.35, 1)";

/** Rows of the list that takes the returned `ref` slide to their places when their order changes. They need keys. */
export function useSlidingRows<E extends HTMLElement>(duration: number) {
  const list = useRef<E>(null);
  const places = useRef(new WeakMap<Element, number>());
  useLayoutEffect(() => {
    const calm = matchMedia("(prefers-reduced-motion: reduce)").matches;
    for (const row of (list.current?.children ?? []) as Iterable<HTMLElement>) {
      const before = places.current.get(row) ?? row.offsetTop;
      places.current.set(row, row.offsetTop);
      if (before === row.offsetTop || calm) continue;
      const start = { transform: `translateY(${before - row.offsetTop}px)` };
      row.animate([start, { transform: "none" }], { duration, easing: EASE_IN_OUT });
    }
  });
  return list;
}
