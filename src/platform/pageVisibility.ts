export const pageVisibility = {
  /** Returns the way to stop listening. */
  onChange(listener: (visible: boolean) => void): () => void {
    const tell = () => listener(document.visibilityState === "visible");
    document.addEventListener("visibilitychange", tell);
    return () => document.removeEventListener("visibilitychange", tell);
  },
};
