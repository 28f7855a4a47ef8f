import { useEffect, useRef } from "preact/hooks";

interface FitOptions {
  /** In pixels. */
  min: number;
  maxLines: number;
}

/** Returns the way to stop it. */
function fitText(element: HTMLElement, { min, maxLines }: FitOptions): () => void {
  const style = getComputedStyle(element);
  const largest = Number.parseFloat(style.fontSize) || 24;
  const lineHeight = Number.parseFloat(style.lineHeight) / largest || 1.2;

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

/** Makes the text of the element that takes the returned `ref` smaller than its style says where its box asks for it. */
export function useFitText<E extends HTMLElement>(options: FitOptions, text: string) {
  const ref = useRef<E>(null);
  useEffect(() => fitText(ref.current!, options), [text]);
  return ref;
}
