import type { webStorage } from "./webStorage";

/** For tests: stands for the page's storage, and keeps everything in `disk`. */
export const storageOn = (disk: Map<string, string>): Partial<typeof webStorage> => ({
  get: (key) => disk.get(key) ?? null,
  set: (key, value) => !!disk.set(key, value),
  remove: (key) => void disk.delete(key),
});
