import { useSignal } from "@preact/signals";
import { useEffect, useRef } from "preact/hooks";

const SHOWN_MS = 1500;

/** A text that goes away by itself, and the way to say the next one. */
export function useBriefText(): [shown: string, say: (text: string) => void] {
  const shown = useSignal("");
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  return [
    shown.value,
    (text) => {
      shown.value = text;
      clearTimeout(timer.current);
      timer.current = setTimeout(() => {
        shown.value = "";
      }, SHOWN_MS);
    },
  ];
}
