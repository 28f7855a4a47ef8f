import type { ComponentChildren } from "preact";
import { useLayoutEffect, useRef } from "preact/hooks";
import { ftueHighlightRegistry } from "./highlightRegistry";

/** Lets the tutorial point at the element that takes the returned `ref`, while it has a key. */
export function useHighlight<E extends HTMLElement>(highlightKey: string | undefined) {
  const ref = useRef<E>(null);
  useLayoutEffect(() => {
    if (!highlightKey) return;
    const element = ref.current!;
    ftueHighlightRegistry.register(highlightKey, element);
    return () => {
      // Another element may have taken the key over.
      if (ftueHighlightRegistry.getElement(highlightKey) === element) {
        ftueHighlightRegistry.unregister(highlightKey);
      }
    };
  }, [highlightKey]);
  return ref;
}

interface FtueHighlightableProps {
  highlightKey: string | undefined;
  class?: string;
  children: ComponentChildren;
}

/** The same for content without an element of its own: a box that hugs it. */
export const FtueHighlightable = ({
  highlightKey,
  class: extraClass = "",
  children,
}: FtueHighlightableProps) => (
  <div ref={useHighlight<HTMLDivElement>(highlightKey)} class={`ftue-highlightable ${extraClass}`}>
    {children}
  </div>
);
