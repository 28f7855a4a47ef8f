import { randomUuid } from "../platform/runtime";
import { webStorage } from "../platform/webStorage";
import { Log } from "./log";

/** The mark tells who wrote it. */
type Entry<Key, Value> = [key: Key, value: Value, mark: string];

/** How the device keeps a text at its place. */
export interface Seal {
  close(text: string, place: string): string;
  /** Fails on what the game hasn't written there. */
  open(kept: string, place: string): string;
}

const noSeal: Seal = { close: (text) => text, open: (kept) => kept };

/**
 * A map that the device keeps: the next run of the game takes it up again. Holds what JSON can. Several pages may keep
 * their entries in the same place, and none takes away what another has written since, be it under the same key.
 */
export class KeptMap<Key, Value> extends Map<Key, Value> {
  private storageKey = "";
  private readonly marks = new Map<Key, string>();

  constructor(private readonly seal = noSeal) {
    super();
  }

  open(storageKey: string): void {
    this.storageKey = storageKey;
    for (const [key, value, mark] of this.read()) {
      super.set(key, value);
      this.marks.set(key, mark);
    }
  }

  set(key: Key, value: Value): this {
    const mark = randomUuid();
    this.marks.set(key, mark);
    this.write([...this.read().filter((entry) => entry[0] !== key), [key, value, mark]]);
    super.delete(key); // the latest stands last, as on the device
    return super.set(key, value);
  }

  delete(key: Key): boolean {
    const stored = this.read();
    const left = stored.filter((entry) => entry[0] !== key || entry[2] !== this.marks.get(key));
    if (left.length < stored.length) this.write(left);
    return super.delete(key);
  }

  private read(): Entry<Key, Value>[] {
    try {
      const kept = webStorage.get(this.storageKey);
      return kept === null ? [] : [...JSON.parse(this.seal.open(kept, this.storageKey))];
    } catch (error) {
      Log.Warn(`[KeptMap] ${this.storageKey} can't be read: ${error}`);
      return [];
    }
  }

  private write(entries: Entry<Key, Value>[]): void {
    if (entries.length === 0) webStorage.remove(this.storageKey);
    else webStorage.set(this.storageKey, this.seal.close(JSON.stringify(entries), this.storageKey));
  }
}
