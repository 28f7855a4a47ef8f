import { signal } from "@preact/signals";
import { keyValueStore } from "../platform/keyValueStore";
import { webStorage } from "../platform/webStorage";
import { Log } from "./log";
import { once } from "./once";

declare module "./services" {
  interface Services {
    preferences: Preferences;
  }
}

const STORE_KEY = "player_preferences";

/** The player's settings on this device, kept as one document. What reads one inside an effect follows it. */
export class Preferences {
  private readonly values = signal<Record<string, unknown>>({});
  private loaded = false;
  private setEarly = false;

  /** Whoever needs the stored settings awaits it; they are read once. */
  readonly init = once(() => this.load());

  private async load(): Promise<void> {
    try {
      const text = await keyValueStore.get(STORE_KEY);
      if (text) {
        const stored = JSON.parse(text);
        if (typeof stored !== "object" || stored === null || Array.isArray(stored)) {
          throw new Error("not a document of settings");
        }
        this.values.value = { ...stored, ...this.values.peek() };
        Log.Info(`[Preferences] loaded ${Object.keys(stored).length} keys`);
      } else {
        Log.Info("[Preferences] no saved preferences, using defaults");
      }
    } catch (error) {
      Log.Warn(`[Preferences] failed to load: ${error}`);
    }
    this.loaded = true;
    if (this.setEarly) this.save();
  }

  GetString(name: string, fallback: string): string {
    const value = this.values.value[name];
    return typeof value === "string" ? value : fallback;
  }

  GetInt(name: string, fallback: number): number {
    const value = this.values.value[name];
    return typeof value === "number" ? value : fallback;
  }

  GetBool(name: string, fallback: boolean): boolean {
    const value = this.values.value[name];
    return typeof value === "boolean" ? value : fallback;
  }

  SetString(name: string, value: string): void {
    this.set(name, value);
  }

  SetInt(name: string, value: number): void {
    this.set(name, value);
  }

  SetBool(name: string, value: boolean): void {
    this.set(name, value);
  }

  remove(...names: string[]): void {
    for (const name of names) this.set(name, undefined);
  }

  save(): void {
    const text = JSON.stringify(this.values.peek());
    keyValueStore.set(STORE_KEY, text).catch((error) => Log.Warn(`[Preferences] failed to save: ${error}`));
    // Before anything else runs the texts read the language from here. On phones that is another place.
    if (webStorage.get(STORE_KEY) !== text) webStorage.set(STORE_KEY, text);
  }

  /** What is set before the stored document was read waits for it, and then counts more. */
  private set(name: string, value: unknown): void {
    this.values.value = { ...this.values.peek(), [name]: value };
    if (this.loaded) this.save();
    else this.setEarly = true;
  }
}
