import { useSignal } from "@preact/signals";
import { useEffect } from "preact/hooks";
import { Loc } from "../../core/texts/loc";
import { onMatchEvent } from "../events";
import { OUTCOME_TEXTS } from "../outcomeTexts";
import type { ShotResult } from "../rules/matchState";

/** Tells screen readers what the latest shot did, or the latest bomb. */
export function ShotReport() {
  const report = useSignal("");
  useEffect(() => {
    const tell = (shots: ShotResult[]) => {
      report.value = shots.map(describe).join(" ");
    };
    const subscriptions = [
      onMatchEvent("shotResolved", (shot) => tell([shot])),
      onMatchEvent("bombResult", ({ bombShots }) => tell(bombShots)),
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

function describe({ cell: { row, col }, outcome, shipSizeDestroyed }: ShotResult): string {
  const place = Loc.get("Game", "board_cell", { row, column: col });
  return `${place}: ${Loc.get("Game", OUTCOME_TEXTS[shipSizeDestroyed ? "sunk" : outcome])}`;
}
