/*
 * Draws the start of the game as a waterfall, one bar per step. `readTimings` turns the recorded
 * times into offsets from the earliest step, and `Waterfall` scales these against the total time,
 * so that bars line up by when they ran. Before any results are recorded, a short notice appears
 * instead.
 */
import { getInitResults, type InitResults } from "../../core/initResults";
import { Dialog } from "../../ui/Dialog";
import type { ToolProps } from "../kit";
import styles from "./InitTimingDialog.module.css";

/** When each step of the start began, and how long it took. */
export function InitTimingDialog({ open }: ToolProps) {
  const results = getInitResults();
  return (
    <Dialog open={open} title="Init Timing">
      {results ? <Waterfall {...results} /> : <p>No init data available.</p>}
    </Dialog>
  );
}

const Waterfall = ({ succeeded, totalTimeMs, completedActions }: InitResults) => (
  <>
    <p>
      Total: <b>{totalTimeMs}ms</b>
      {!succeeded && " (failed)"}
    </p>
    <ol class={styles.steps}>
      {readTimings(completedActions).map(({ id, start, duration }) => {
        // One colour for both the figure and the bar. The bar is at least 0.5% wide, or a step of
        // a few milliseconds would vanish.
        const color = colorOf(duration);
        return (
          <li key={id}>
            {id}
            <b style={{ color }}>{duration}ms</b>
            <div class={styles.track}>
              <div
                style={{
                  left: `${share(start, totalTimeMs)}%`,
                  width: `${Math.max(0.5, share(duration, totalTimeMs))}%`,
                  background: color,
                }}
              />
            </div>
            <small>
              {start}ms – {start + duration}ms
            </small>
          </li>
        );
      })}
    </ol>
  </>
);

/**
 * In percent: a step that starts at 500 of 2000 ms sits at 25. A total of 0 gives 0, not the NaN
 * of 0 / 0.
 */
const share = (part: number, whole: number) => (whole === 0 ? 0 : (part / whole) * 100);

/**
 * 99 ms is still green, 100 ms is yellow and 1000 ms is red.
 */
const colorOf = (ms: number) => (ms < 100 ? "#22c55e" : ms < 1000 ? "#eab308" : "#ef4444");

/** In the order in which they began, counted from the first. */
export function readTimings(
  actions: InitResults["completedActions"],
): { id: string; start: number; duration: number }[] {
  // A step that never began or never finished has no duration and is left out.
  const timed = actions.flatMap(({ id, startTime, completeTime }) =>
    startTime === undefined || completeTime === undefined ? [] : [{ id, startTime, completeTime }],
  );
  // With starts of 1200 and 1000 this is 1000, and the steps begin at 200 and 0. For an empty list
  // it is Infinity, which does no harm, as there is nothing to subtract it from.
  const first = Math.min(...timed.map(({ startTime }) => startTime));
  return timed
    .map(({ id, startTime, completeTime }) => ({
      id,
      start: startTime - first,
      duration: completeTime - startTime,
    }))
    .sort((one, other) => one.start - other.start);
}
