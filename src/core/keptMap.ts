import { webStorage } from "../platform/webStorage";
import { Log } from "./log";

/**
 * A map that the device keeps: the next run of the game takes it up again. Holds what JSON can. Another page may keep
 * its own entries in the same place.
 */
export class KeptMap<Key, Value> extends Map<Key, Value> {
  private storageKey = "";

  open(storageKey: string): void {
    this.storageKey = storageKey;
    for (const [key, value] of this.read()) super.set(key, value);
  }

  set(key: Key, value: Value): this {
    super.set(key, value);
    this.write(this.read().set(key, value));
    return this;
  }

  delete(key: Key): boolean {
    const stored = this.read();
    if (stored.delete(key)) this.write(stored);
    return super.delete(key);
  }

  private read(): Map<Key, Value> {
    try {
      return new Map(JSON.parse(webStorage.get(this.storageKey) ?? "[]"));
    } catch (error) {
      Log.Warn(`[KeptMap] ${this.storageKey} can't be read: ${error}`);
      return new Map();
    }
  }

  private write(stored: Map<Key, Value>): void {
    if (stored.size === 0) webStorage.remove(this.storageKey);
    else webStorage.set(this.storageKey, JSON.stringify([...stored]));
  }
}
