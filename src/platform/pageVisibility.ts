/**
 * Tells whether the page is in view, now and at every change.
 */
export const pageVisibility = {
  isVisible: () => document.visibilityState === "visible",

  /** Returns the way to stop listening. */
  onChange(listener: (visible: boolean) => void): () => void {
    // One function for both calls below: `removeEventListener` finds a listener only by the same
    // reference.
    const tell = () => listener(pageVisibility.isVisible());
    document.addEventListener("visibilitychange", tell);
    return () => document.removeEventListener("visibilitychange", tell);
  },
};
