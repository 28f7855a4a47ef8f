import type { HTMLAttributes, RefObject } from "preact";
import { useEffect, useRef } from "preact/hooks";

/** Tells the styles of a list where it goes on (`data-more`), and lets the keyboard scroll it in every browser. */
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
    return () => {
      sizes.disconnect();
      parts.disconnect();
      area.removeEventListener("scroll", look);
    };
  }, []);
}

/** What scrolls, and fades where it goes on. */
export function ScrollArea(attributes: HTMLAttributes<HTMLDivElement>) {
  const ref = useRef<HTMLDivElement>(null);
  useScrollArea(ref);
  return <div {...attributes} ref={ref} />;
}
