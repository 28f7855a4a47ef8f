import { device } from "./device";
import { webStorage } from "./webStorage";

export interface KeyValueStore {
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
}

/** Await the module, never a plugin: plugins take `then` for one of their methods, and the wait never ends. */
const plugin = () => import("@capacitor/preferences");

const nativeStore: KeyValueStore = {
  get: async (key) => (await (await plugin()).Preferences.get({ key })).value,
  set: async (key, value) => (await plugin()).Preferences.set({ key, value }),
  remove: async (key) => (await plugin()).Preferences.remove({ key }),
};

const browserStore: KeyValueStore = {
  get: async (key) => webStorage.get(key),
  set: async (key, value) => {
    if (!webStorage.set(key, value)) throw new Error("the browser keeps no data for this page");
  },
  remove: async (key) => webStorage.remove(key),
};

/** Small texts that outlive the app's web view. */
export const keyValueStore: KeyValueStore = { ...(device.isNative ? nativeStore : browserStore) };
