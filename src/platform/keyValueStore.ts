import { device } from "./device";
import { webStorage } from "./webStorage";

export interface KeyValueStore {
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
}

const plugin = () => import("@capacitor/preferences").then((module) => module.Preferences);

const nativeStore: KeyValueStore = {
  get: async (key) => (await (await plugin()).get({ key })).value,
  set: async (key, value) => (await plugin()).set({ key, value }),
  remove: async (key) => (await plugin()).remove({ key }),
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
