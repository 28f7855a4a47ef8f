import { runtime } from "../../platform/runtime";

let startedAt: number | undefined;

/** The player's turn begins. */
export function markTurnStart(): void {
  startedAt = runtime.monotonic();
}

/** How long the turn took; unknown when it was begun in an earlier sitting. Each turn is told once. */
export function takeTurnSeconds(): number | undefined {
  const seconds = startedAt === undefined ? undefined : Math.round((runtime.monotonic() - startedAt) / 1000);
  startedAt = undefined;
  return seconds;
}
