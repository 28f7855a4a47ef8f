import { useSignal } from "@preact/signals";
import { useEffect } from "preact/hooks";
import { Loc } from "../../core/texts/loc";
import { onMatchEvent } from "../events";
import { OUTCOME_TEXTS } from "../outcomeTexts";
import type { ShotResult } from "../rules/matchState";

/** Tells screen readers what the scene proclaims: what the latest shot or bomb did, or that the opponent has passed. */
export function ShotReport() {
  const report = useSignal("");
  useEffect(() => {
    const subscriptions = [
      onMatchEvent("shotResolved", (shot) => (report.value = describe(shot))),
      onMatchEvent("bombResult", ({ bombShots }) => (report.value = describeBomb(bombShots))),
      onMatchEvent("opponentPassed", () => (report.value = Loc.get("Game", "opponent_passed"))),
    ];
    return () => {
      for (const stop of subscriptions) stop();
    };
  }, []);
  return (
    <p class="unseen" role="status">
      {report.value}
    </p>
  );
}

const nameOf = (outcome: keyof typeof OUTCOME_TEXTS) => Loc.get("Game", OUTCOME_TEXTS[outcome]);

/** What matters comes first: the next turn may cut it short. */
const describe = ({ cell: { row, col }, outcome, shipSizeDestroyed }: ShotResult) =>
  `${nameOf(shipSizeDestroyed ? "sunk" : outcome)} ${Loc.get("Game", "board_cell", { row, column: col })}`;

/** Four cells are too many to be heard in time: the hits, or else how near it came. */
function describeBomb(shots: readonly ShotResult[]): string {
  const hits = shots.filter(({ outcome }) => outcome === "impact");
  if (hits.length > 0) return hits.map(describe).join(". ");
  return nameOf(shots.some(({ outcome }) => outcome === "nearMiss") ? "nearMiss" : "miss");
}
