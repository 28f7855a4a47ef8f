import { useRef } from "preact/hooks";

/** Brings what is marked as current, the player's own row for example, into the middle of its list. */
export const scrollToCurrent = (list: Element | null, behavior: ScrollBehavior = "smooth") =>
  list?.querySelector("[aria-current]")?.scrollIntoView({ block: "center", inline: "center", behavior });

/** The same for the list that takes the returned `ref`, whenever asked, once the list has come to rest. */
export function useCurrentInView<E extends HTMLElement>(restMs: number) {
  const list = useRef<E>(null);
  const showCurrent = () => {
    setTimeout(() => scrollToCurrent(list.current), restMs);
  };
  return [list, showCurrent] as const;
}
