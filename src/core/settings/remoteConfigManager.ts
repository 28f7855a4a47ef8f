import { Log } from "../log";

declare module "../services" {
  interface Services {
    remoteConfig: RemoteConfigManager;
  }
}

/** One setting as discovery sends it. */
interface RemoteConfigEntry {
  stringVal?: string;
  intVal?: number;
}

/** Settings that the backend can change from one start to the next. All are texts, read as what is asked for. */
export class RemoteConfigManager {
  private readonly values = new Map<string, string>();
  initialized = false;

  init(entries: ReadonlyMap<string, unknown>): void {
    this.values.clear();
    for (const [key, entry] of entries) {
      const { stringVal, intVal } = (entry ?? {}) as RemoteConfigEntry;
      this.values.set(key, String(stringVal || (intVal ?? "")));
    }
    this.initialized = true;
    Log.Info(`[RemoteConfigManager] initialized with ${this.values.size} config entries`);
  }

  overrideValue(key: string, value: string): void {
    this.values.set(key, value);
  }

  has(key: string): boolean {
    return this.values.has(key);
  }

  getString(key: string, fallback = ""): string {
    return this.values.get(key) ?? fallback;
  }

  /** The number with which the text begins, as for the other two. */
  getInt(key: string, fallback = 0): number {
    return numberOr(fallback, Number.parseInt(this.getString(key), 10));
  }

  /** True above 0. */
  getBool(key: string, fallback = false): boolean {
    return this.getInt(key, Number(fallback)) > 0;
  }

  getFloat(key: string, fallback = 0): number {
    return numberOr(fallback, Number.parseFloat(this.getString(key)));
  }

  get configurationState(): string {
    return JSON.stringify(Object.fromEntries(this.values));
  }
}

const numberOr = (fallback: number, value: number) => (Number.isFinite(value) ? value : fallback);
