import { runtime } from "../platform/runtime";
import { webStorage } from "../platform/webStorage";
import { Log } from "./log";
import { buildSettings } from "./settings/buildSettings";
import { DAY_MS } from "./timeUnits";

declare module "./services" {
  interface Services {
    time: TimeManager;
  }
}

/** Devices put their clocks right by less. */
const TOLERANCE_MS = 2000;

/** Grows while the device sleeps, and when the player sets its clock. */
const deviceLead = () => runtime.now() - runtime.monotonic();

/** The game's clock: server time, carried on by a clock that the player can't set. */
export class TimeManager {
  private syncTime: number | null = null;
  private syncMonotonic = 0;
  private syncLead = 0;
  private offsetMs = 0;
  private readonly offsetListeners = new Set<() => void>();
  /** A release build keeps no offset. */
  isReleaseBuild = false;

  get synchronized(): boolean {
    return this.syncTime !== null;
  }

  /** Takes nanoseconds since 1970 as decimal text, for they have more digits than a number holds, and when it was told. */
  synchronize(nanoseconds: string, toldAt = runtime.monotonic()): void {
    if (!nanoseconds) {
      Log.Warn("[TimeManager] empty time string, cannot synchronize");
      return;
    }
    this.syncTime = Number(BigInt(nanoseconds) / 1_000_000n);
    this.syncMonotonic = toldAt;
    this.syncLead = deviceLead();
    Log.Info(`[TimeManager] synchronized — server time: ${new Date(this.syncTime).toISOString()}`);
    this.loadPersistedOffset();
  }

  /**
   * A device that sleeps may stop the clock that carries the time on. Only the server knows for how long: the player can
   * set the other one.
   */
  get mayHaveStood(): boolean {
    return this.synchronized && Math.abs(deviceLead() - this.syncLead) > TOLERANCE_MS;
  }

  /** Milliseconds since 1970. */
  get nowMs(): number {
    if (this.syncTime === null) return runtime.now();
    return Math.trunc(this.syncTime + runtime.monotonic() - this.syncMonotonic + this.offsetMs);
  }

  /** Whole seconds since 1970, as the service counts. */
  get nowSeconds(): number {
    return Math.floor(this.nowMs / 1000);
  }

  /** Whole days since 1970: by it the game knows a new day. */
  get dayNumber(): number {
    return Math.floor(this.nowMs / DAY_MS);
  }

  get now(): Date {
    return new Date(this.nowMs);
  }

  get localNow(): Date {
    return this.now;
  }

  /** The first moment of the player's calendar day. */
  get today(): Date {
    const day = this.now;
    day.setHours(0, 0, 0, 0);
    return day;
  }

  get timeOffsetMs(): number {
    return this.offsetMs;
  }

  setTimeOffset(ms: number): void {
    this.offsetMs = ms;
    if (!this.isReleaseBuild) webStorage.set(buildSettings.clockOffsetKey, String(ms));
    Log.Info(`[TimeManager] offset set to ${ms}ms`);
    this.announceOffset();
  }

  /** Returns the way to stop listening. */
  onOffsetChanged(listener: () => void): () => void {
    this.offsetListeners.add(listener);
    return () => this.offsetListeners.delete(listener);
  }

  loadPersistedOffset(): void {
    const stored = this.isReleaseBuild ? null : webStorage.get(buildSettings.clockOffsetKey);
    if (!stored) return;
    this.offsetMs = Number(stored) || 0;
    if (this.offsetMs === 0) return;
    Log.Info(`[TimeManager] loaded persisted offset: ${this.offsetMs}ms`);
    this.announceOffset();
  }

  private announceOffset(): void {
    for (const listener of [...this.offsetListeners]) {
      try {
        listener();
      } catch (error) {
        Log.Warn(`[TimeManager] offset listener threw: ${error}`);
      }
    }
  }
}
