import { Stats, StatsAction, StatsProp } from "../core/stats/stats";
import { pageStays } from "../platform/pageStays";
import { runtime } from "../platform/runtime";

const PANIC_DEDUP_MS = 10_000;

/** When each message was last counted. */
const recentPanics = new Map<string, number>();

/** Counts an error that nobody caught, and the same one again only after a while. */
export function reportGlobalPanic(message: string): void {
  const now = runtime.now();
  if (!message || now - (recentPanics.get(message) ?? Number.NEGATIVE_INFINITY) < PANIC_DEDUP_MS) return;
  recentPanics.set(message, now);
  try {
    Stats.Count(StatsAction.panic, { [StatsProp.message]: message.slice(0, 500) });
  } catch {
    // nothing more can be done about it
  }
}

export function watchForPanics(): void {
  const report = async (message: string) => {
    await pageStays();
    reportGlobalPanic(message);
  };
  addEventListener("error", ({ message, error }) =>
    report(message || (error ? String(error) : "window.error")),
  );
  addEventListener("unhandledrejection", ({ reason }) =>
    report(reason instanceof Error ? reason.message : String(reason ?? "unhandledrejection")),
  );
}
