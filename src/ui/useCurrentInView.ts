import { useRef } from "preact/hooks";

/** Brings what is marked as current, the player's own row for example, into the middle of its list. */
export const scrollToCurrent = (list: Element | null, behavior: ScrollBehavior = "smooth") =>
  list?.querySelector("[aria-current]")?.scrollIntoView({ block: "center", inline: "center", behavior });

/** Whether all of it can be seen in the area that scrolls. */
function isCurrentInView(list: Element | null): boolean {
  const current = list?.querySelector("[aria-current]");
  const area = current?.closest("[data-more]")?.getBoundingClientRect();
  if (!current || !area) return false;
  const { top, bottom } = current.getBoundingClientRect();
  return area.top <= top && bottom <= area.bottom;
}

/**
 * The same for the list that takes the returned `ref`, whenever asked, once the list has come to rest; always, or only
 * where the player would have to look for it.
 */
export function useCurrentInView<E extends HTMLElement>(
  restMs: number,
  when: "always" | "hidden" = "always",
) {
  const list = useRef<E>(null);
  const showCurrent = () => {
    setTimeout(() => {
      if (when === "always" || !isCurrentInView(list.current)) scrollToCurrent(list.current);
    }, restMs);
  };
  return [list, showCurrent] as const;
}
