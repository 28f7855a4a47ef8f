/*
 * Measures the frame rate by counting animation frames. Frames are gathered into samples of at
 * least 250 ms, each sample's rate goes into the sum and the minimum of the current window, and a
 * full window is sent to the stats before the next begins. Hiding the page throws the window away.
 */
import { Log } from "../../core/log";
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import { pageVisibility } from "../../platform/pageVisibility";
import { runtime } from "../../platform/runtime";

const SAMPLE_INTERVAL_MS = 250;
const WINDOW_MS = 60_000;

/** Reports once a minute how smoothly the page is drawn. */
export class FpsTracker {
  private running = false;
  private request = 0;
  private stopWatching = () => {};
  private sampleStart = 0;
  private frames = 0;
  private windowStart = 0;
  private sum = 0;
  private samples = 0;
  private lowest = Number.POSITIVE_INFINITY;

  start(): void {
    // A second start is ignored, as is one where there are no animation frames, such as outside a
    // browser.
    if (this.running || !globalThis.requestAnimationFrame) return;
    this.running = true;
    this.resetWindow(runtime.monotonic());
    // Browsers hold frames back on a hidden page. Without a new sample on return, the first frame
    // would be measured over the whole absence and drag the minimum towards zero.
    this.stopWatching = pageVisibility.onChange((visible) => {
      if (visible) this.startSample(runtime.monotonic());
      else this.resetWindow(runtime.monotonic());
    });
    this.request = requestAnimationFrame(this.onFrame);
    Log.Info("[FpsTracker] started");
  }

  stop(): void {
    if (!this.running) return;
    this.running = false;
    cancelAnimationFrame(this.request);
    this.stopWatching();
  }

  private readonly onFrame = () => {
    this.frames++;
    const now = runtime.monotonic();
    const elapsed = now - this.sampleStart;
    if (elapsed >= SAMPLE_INTERVAL_MS) {
      // 15 frames in 250 ms make a rate of 60.
      const rate = (this.frames * 1000) / elapsed;
      this.sum += rate;
      this.samples++;
      this.lowest = Math.min(this.lowest, rate);
      this.startSample(now);
      if (now - this.windowStart >= WINDOW_MS) this.report(now);
    }
    // A frame already being handled can't be cancelled, so a stop during it takes effect only
    // through this check.
    if (this.running) this.request = requestAnimationFrame(this.onFrame);
  };

  private report(now: number): void {
    // Called only after a sample was added, so there is no division by zero. Each sample weighs
    // the same, whatever its length.
    const average = Math.round(this.sum / this.samples);
    const min = Math.round(this.lowest);
    Stats.Count(StatsAction.fps, { [StatsProp.average]: average, [StatsProp.min]: min });
    Log.Info(`[FpsTracker] report average=${average} min=${min}`);
    this.resetWindow(now);
  }

  private startSample(now: number): void {
    this.sampleStart = now;
    this.frames = 0;
  }

  private resetWindow(now: number): void {
    this.startSample(now);
    this.windowStart = now;
    this.sum = 0;
    this.samples = 0;
    this.lowest = Number.POSITIVE_INFINITY;
  }
}
