import { webStorage } from "../platform/webStorage";
import { Log } from "./log";

/** A map that the device keeps: the next run of the game takes it up again. Holds what JSON can. */
export class KeptMap<Key, Value> extends Map<Key, Value> {
  private storageKey = "";

  open(storageKey: string): void {
    this.storageKey = storageKey;
    try {
      const entries: [Key, Value][] = JSON.parse(webStorage.get(storageKey) ?? "[]");
      for (const [key, value] of entries) super.set(key, value);
    } catch (error) {
      Log.Warn(`[KeptMap] ${storageKey} can't be read: ${error}`);
    }
  }

  set(key: Key, value: Value): this {
    super.set(key, value);
    this.keep();
    return this;
  }

  delete(key: Key): boolean {
    const wasThere = super.delete(key);
    this.keep();
    return wasThere;
  }

  private keep(): void {
    if (this.size === 0) webStorage.remove(this.storageKey);
    else webStorage.set(this.storageKey, JSON.stringify([...this]));
  }
}
