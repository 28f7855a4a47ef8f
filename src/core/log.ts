/*
 * Writes each log entry to the console and into a bounded memory buffer, offers it to the
 * registered reporters and, from warnings up, queues it for Loggly. The four level methods meet in
 * write; flush sends the queue as one batch, on a timer, after a fatal entry and on destroy.
 * Entries are taken before init too, but nothing is shipped until init has set a token. The shared
 * Log is provided to the services as "log".
 */
import { runtime } from "../platform/runtime";
import { provide } from "./services";
import { buildSettings, withScheme } from "./settings/buildSettings";

declare module "./services" {
  interface Services {
    log: LogManager;
  }
}

export enum LogLevel {
  Info = "INFO",
  Warn = "WARN",
  Error = "ERROR",
  Fatal = "FATAL",
}

export interface LogEntry {
  timestamp: string;
  level: LogLevel;
  message: string;
}

export interface LogManagerOptions {
  logglyToken?: string;
  logglyTag?: string;
  flushIntervalMs?: number;
  maxMemoryEntries?: number;
}

/** Entries kept for shipping while no token is set, or while a flush is far off. */
const MAX_UNSHIPPED = 1000;

const consoleRoute = {
  [LogLevel.Info]: "log",
  [LogLevel.Warn]: "warn",
  [LogLevel.Error]: "error",
  [LogLevel.Fatal]: "error",
} as const;

export class LogManager {
  private logglyToken?: string;
  private logglyTag = "vennmoor";
  /**
   * Holds until init, which puts 5000 in its place unless the options name another limit.
   */
  private maxMemoryEntries = 500;
  private memoryBuffer: LogEntry[] = [];
  private logglyBuffer: LogEntry[] = [];
  private readonly metadata = new Map<string, string>();
  private flushTimer?: ReturnType<typeof setInterval>;
  private errorReporter?: (entry: LogEntry) => void;
  private breadcrumbReporter?: (message: string, level: LogLevel) => void;
  initialized = false;

  init(options: LogManagerOptions = {}): void {
    // The first call wins: a later one would start a second timer and lose the handle of the
    // first.
    if (this.initialized) return;
    this.logglyToken = options.logglyToken;
    this.logglyTag = options.logglyTag ?? this.logglyTag;
    this.maxMemoryEntries = options.maxMemoryEntries ?? 5000;
    if (this.logglyToken) {
      this.flushTimer = setInterval(() => this.flush(), options.flushIntervalMs ?? 60_000);
    }
    this.initialized = true;
  }

  Info(message: string): void {
    this.write(LogLevel.Info, message);
  }

  Warn(message: string): void {
    this.write(LogLevel.Warn, message);
  }

  Error(message: string): void {
    this.write(LogLevel.Error, message);
  }

  Fatal(message: string): void {
    this.write(LogLevel.Fatal, message);
    this.flush();
  }

  setMetadata(key: string, value: string): void {
    this.metadata.set(key, value);
  }

  removeMetadata(key: string): void {
    this.metadata.delete(key);
  }

  registerErrorReporter(reporter: (entry: LogEntry) => void): void {
    this.errorReporter = reporter;
  }

  registerBreadcrumbReporter(reporter: (message: string, level: LogLevel) => void): void {
    this.breadcrumbReporter = reporter;
  }

  /**
   * Hands out a copy of the list, so a caller can sort or cut it without touching the buffer. The
   * entries themselves are shared.
   */
  getMemoryLogs(): LogEntry[] {
    return [...this.memoryBuffer];
  }

  clearMemoryLogs(): void {
    this.memoryBuffer = [];
  }

  /** Ships what waits, as it stands now: an entry written before the player was known names them all the same. */
  flush(): void {
    // Without a token the entries stay queued, up to MAX_UNSHIPPED, and can go out once init has
    // set one.
    if (!this.logglyToken || this.logglyBuffer.length === 0) return;
    const metadata = Object.fromEntries(this.metadata);
    // One JSON object per line. Metadata is spread last, so a metadata key such as "level" would
    // replace the entry's own field.
    const body = this.logglyBuffer.map((entry) => JSON.stringify({ ...entry, ...metadata })).join("\n");
    // Emptied before the request starts, so entries written meanwhile wait for the next flush and
    // none goes into two batches.
    this.logglyBuffer = [];
    const address = `${withScheme(buildSettings.logHost)}/bulk/${this.logglyToken}/tag/${this.logglyTag}`;
    // A failure goes straight to the console: logged through Error, it would join the queue and
    // cause more shipping.
    runtime
      .fetch(address, { method: "POST", headers: { "Content-Type": "application/json" }, body })
      .catch((error) => console.error("[LogManager] Loggly flush failed:", error));
  }

  destroy(): void {
    clearInterval(this.flushTimer);
    this.flush();
  }

  private write(level: LogLevel, message: string): void {
    const entry = { timestamp: new Date(runtime.now()).toISOString(), level, message };
    console[consoleRoute[level]](`[${entry.timestamp}] [${level}] ${message}`);
    keep(this.memoryBuffer, entry, this.maxMemoryEntries);
    if (level !== LogLevel.Info) keep(this.logglyBuffer, entry, MAX_UNSHIPPED);
    this.breadcrumbReporter?.(message, level);
    if (level === LogLevel.Error || level === LogLevel.Fatal) this.errorReporter?.(entry);
  }
}

/**
 * Drops the oldest entries, in place, because the caller's field keeps pointing at this array.
 * With 501 entries and a limit of 2, the first 499 go.
 */
function keep(entries: LogEntry[], entry: LogEntry, limit: number) {
  entries.push(entry);
  if (entries.length > limit) entries.splice(0, entries.length - limit);
}

export const Log = new LogManager();
provide("log", Log);
