import { effect, type Signal } from "@preact/signals";
import { onMatchEvent } from "../events";
import type { MatchSession } from "../page/matchSession";
import { computeScoreboard } from "../rules/scoreboard";

const REVEAL_MS = 500;

/** Sizes of the ships that each side has lost. */
export interface SunkShips {
  own: ReadonlySet<number>;
  enemy: ReadonlySet<number>;
}

/** Keeps what the scoreboard shows as sunk: a shot that is still in the air has sunk nothing yet. */
export function followSunkShips({ state, myId }: MatchSession, shown: Signal<SunkShips>): () => void {
  let shotCount = Number.POSITIVE_INFINITY;
  let inTheAir: SunkShips | null = null;
  let timer: ReturnType<typeof setTimeout>;

  const stopState = effect(() => {
    if (!state.value) return;
    const scoreboard = computeScoreboard(state.value, myId);
    const sunk = { own: scoreboard.ownSunkSizes, enemy: scoreboard.enemySunkSizes };
    const isShot = scoreboard.shotCount > shotCount;
    shotCount = scoreboard.shotCount;
    inTheAir = isShot ? sunk : null;
    if (isShot) return;
    clearTimeout(timer);
    shown.value = sunk;
  });
  const stopShots = onMatchEvent("shotResolved", () => {
    const landed = inTheAir;
    inTheAir = null;
    if (!landed) return;
    clearTimeout(timer);
    timer = setTimeout(() => {
      shown.value = landed;
    }, REVEAL_MS);
  });
  return () => {
    stopState();
    stopShots();
    clearTimeout(timer);
  };
}
