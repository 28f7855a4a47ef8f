import type { HTMLAttributes, RefObject } from "preact";
import { useEffect, useRef } from "preact/hooks";

/**
 * Tells the styles of a list where it goes on (`data-more`), and lets the keyboard scroll it in every browser, and the
 * wheel what lies across the page.
 */
export function useScrollArea(ref: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const area = ref.current!;
    const look = () => {
      const { scrollTop, scrollHeight, clientHeight, scrollWidth, clientWidth } = area;
      const below = scrollHeight - clientHeight - scrollTop;
      area.dataset.more = [scrollTop > 0 && "above", below > 4 && "below"].filter(Boolean).join(" ");
      if (scrollHeight > clientHeight || scrollWidth > clientWidth) area.tabIndex = 0;
      else area.removeAttribute("tabindex");
    };
    const sizes = new ResizeObserver(look);
    const follow = () => {
      for (const part of [area, ...area.children]) sizes.observe(part);
    };
    const parts = new MutationObserver(follow);
    follow();
    parts.observe(area, { childList: true });
    area.addEventListener("scroll", look, { passive: true });
    // Only there, for whoever listens to the wheel holds up all scrolling.
    if (getComputedStyle(area).overflowY === "hidden") area.addEventListener("wheel", rollSideways);
    return () => {
      sizes.disconnect();
      parts.disconnect();
      area.removeEventListener("scroll", look);
      area.removeEventListener("wheel", rollSideways);
    };
  }, []);
}

/** A mouse's wheel turns up and down, also on a strip that lies across the page. At its ends it moves the page again. */
function rollSideways(event: WheelEvent): void {
  const area = event.currentTarget as HTMLElement;
  const { scrollLeft, scrollWidth, clientWidth } = area;
  const isAtEnd = event.deltaY < 0 ? scrollLeft <= 0 : scrollLeft >= scrollWidth - clientWidth - 1;
  if (event.deltaX !== 0 || event.ctrlKey || isAtEnd) return;
  event.preventDefault();
  area.scrollLeft += event.deltaY;
}

/** What scrolls, and fades where it goes on. */
export function ScrollArea(attributes: HTMLAttributes<HTMLDivElement>) {
  const ref = useRef<HTMLDivElement>(null);
  useScrollArea(ref);
  return <div {...attributes} ref={ref} />;
}
