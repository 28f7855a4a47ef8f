/** The page's storage. Browsers may refuse it (private windows, full disks): it then keeps nothing. */
export const webStorage = {
  get(key: string): string | null {
    try {
      return globalThis.localStorage?.getItem(key) ?? null;
    } catch {
      return null;
    }
  },
  /** False when the browser refused. */
  set(key: string, value: string): boolean {
    try {
      globalThis.localStorage.setItem(key, value);
      return true;
    } catch {
      return false;
    }
  },
  remove(key: string): void {
    try {
      globalThis.localStorage?.removeItem(key);
    } catch {
      // nothing was kept, so nothing is left to remove
    }
  },
  /** Tells what other pages write, never this one. Returns the way to stop listening. */
  onChange(key: string, listener: () => void): () => void {
    const tell = (event: StorageEvent) => event.key === key && listener();
    globalThis.addEventListener?.("storage", tell);
    return () => globalThis.removeEventListener?.("storage", tell);
  },
  keys(): string[] {
    try {
      return Object.keys(globalThis.localStorage ?? {});
    } catch {
      return [];
    }
  },
};
