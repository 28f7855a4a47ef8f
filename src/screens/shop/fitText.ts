import { useEffect, useRef } from "preact/hooks";

interface FitOptions {
  /** In pixels. */
  min?: number;
  /** Where missing, the size that the style gives. */
  max?: number;
  maxLines?: number;
}

/** Writes the text as large as its box allows, and keeps it so when either changes its size. */
export function fitText(element: HTMLElement, { min = 16, max, maxLines = 2 }: FitOptions = {}): () => void {
  const style = getComputedStyle(element);
  const styledSize = Number.parseFloat(style.fontSize) || 24;
  const lineHeight = Number.parseFloat(style.lineHeight) / styledSize || 1.2;
  const largest = Math.floor(max ?? styledSize);

  const fits = (size: number) => {
    element.style.fontSize = `${size}px`;
    return (
      element.scrollWidth <= element.clientWidth + 1 &&
      element.scrollHeight <= size * lineHeight * maxLines + 2
    );
  };
  const fit = () => {
    if (element.clientWidth === 0) return;
    let size = largest;
    while (size > min && !fits(size)) size--;
    element.style.fontSize = `${Math.max(size, min)}px`;
  };

  // In a frame of its own: the new height would wake the observer while it still reports.
  const observer = new ResizeObserver(() => requestAnimationFrame(fit));
  observer.observe(element);
  document.fonts.addEventListener("loadingdone", fit);
  return () => {
    observer.disconnect();
    document.fonts.removeEventListener("loadingdone", fit);
  };
}

/** `fitText` for the element that takes the returned `ref`. */
export function useFitText<E extends HTMLElement>(options: FitOptions, text: string) {
  const ref = useRef<E>(null);
  useEffect(() => fitText(ref.current!, options), [text]);
  return ref;
}
