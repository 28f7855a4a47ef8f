/*
 * Turns signals from the device into counted stats: low memory with the heap figures where the
 * browser has them, and suspend and resume with the seconds between.
 */
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import { appState } from "../../platform/appState";
import { runtime } from "../../platform/runtime";

declare global {
  interface Performance {
    /** Not every browser tells. */
    memory?: { usedJSHeapSize: number; jsHeapSizeLimit: number };
  }
}

/** Counts how the device treats the game: short memory, and the player's absences. */
export function countDeviceEvents(): void {
  // The listeners are never taken off, so a second call would count everything twice.
  addEventListener("memorywarning", () => {
    const { memory } = performance;
    Stats.Count(StatsAction.low_memory_alert, {
      ...(memory && {
        [StatsProp.mono_memory_current]: memory.usedJSHeapSize,
        [StatsProp.mono_memory_max]: memory.jsHeapSizeLimit,
      }),
    });
  });

  let suspendedAt: number | undefined;
  const onSuspend = () => {
    suspendedAt = runtime.now();
    Stats.Count(StatsAction.application_suspend);
  };
  const onResume = () => {
    // Suspended at 1000 and resumed at 13600 gives 12.6, reported as 13 seconds. Without a suspend
    // before it this stays undefined, and the resume is counted without a duration.
    const away = suspendedAt && Math.round((runtime.now() - suspendedAt) / 1000);
    Stats.Count(
      StatsAction.application_resume,
      away === undefined ? undefined : { [StatsProp.suspended_seconds]: away },
    );
    // Otherwise a second resume in a row would report the same absence again.
    suspendedAt = undefined;
  };
  Promise.all([appState.onSuspend(onSuspend), appState.onResume(onResume)]).catch(() => {});
}
