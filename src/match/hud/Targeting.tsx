/*
 * Prompts the player while a scan, repair or bomb is being aimed, and for scans also offers the
 * arrows to choose with. A chosen arrow goes out as a match event, and the prompts change when the
 * result comes back as another. The parts are mounted only while their power-up is active, so what
 * they remember is gone by the next use.
 */
import { useSignal } from "@preact/signals";
import { useContext, useEffect } from "preact/hooks";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { Button } from "../../ui/Button";
import { impact } from "../../ui/pressFeedback";
import { emitMatchEvent, onMatchEvent, type Rect, type ScanRect, type ScanState } from "../events";
import { GamePageContext } from "../page/matchSession";
import type { BoardCell } from "../rules/fleet";
import { getPlayer, type ScanDirection } from "../rules/matchState";
import { placeAt } from "./placeAt";
import styles from "./Targeting.module.css";
import { useBriefText } from "./useBriefText";

const text = (key: string, params?: Record<string, number>) => Loc.get("Game", key, params);

/** While the player chooses where a power-up goes. */
export function Targeting() {
  const { scanState, repairState, bombState } = useContext(GamePageContext).told;
  return (
    <>
      {scanState.value.active && <ScanTargets scan={scanState.value} />}
      <div class={styles.prompt} role="status">
        {scanState.value.active && <ScanPrompt />}
        {repairState.value.active && <RepairPrompt />}
        {bombState.value.active && text("bomb_select_prompt")}
      </div>
    </>
  );
}

type RunningScan = Extract<ScanState, { active: true }>;

function ScanTargets({ scan }: { scan: RunningScan }) {
  // Null means that nothing is chosen yet. Once set, it both shows the strip and shuts out further
  // choices.
  const chosen = useSignal<Rect | null>(null);
  const select = (direction: ScanDirection, { index }: ScanRect) => {
    // The tutorial's block counts only while a script is active, so a flag left behind by one
    // doesn't stop the player.
    if (chosen.peek() || (window.__ftueBoardClicksBlocked && services.ftue.isScriptActive)) return;
    window.__ftueEmit?.("ScanTargetSelected");
    const strips = direction === "row" ? scan.rowStripRects : scan.colStripRects;
    // Arrows and strips are matched by their `index`, not by their place in the list. If no strip
    // matches, the arrows stay, but the choice is still sent.
    chosen.value = strips.find((strip) => strip.index === index) ?? null;
    emitMatchEvent("scanTargetSelected", { direction, index });
  };
  // Given a direction and a label, this returns the function that `map` calls for each arrow, so
  // rows and columns share one button.
  const arrow = (direction: ScanDirection, label: string) => (target: ScanRect) => (
    <Button
      key={`${direction}${target.index}`}
      look="plain"
      class={`${styles.arrow} ${styles[direction]}`}
      style={placeAt(target)}
      aria-label={text(label, { index: target.index })}
      onClick={() => select(direction, target)}
    >
      <img src="/assets/korvane/ArrowPU.png" alt="" />
    </Button>
  );
  // The strip over the chosen row or column takes the place of all the arrows.
  if (chosen.value) return <div class={styles.strip} style={placeAt(chosen.value)} />;
  return (
    <>
      {scan.rowRects.map(arrow("row", "scan_row"))}
      {scan.colRects.map(arrow("col", "scan_column"))}
    </>
  );
}

/** Screen readers also hear where something was found: its flags are painted. */
function ScanPrompt() {
  const { state, myId } = useContext(GamePageContext);
  // Null is a scan without a result yet, while an empty list is one that found nothing; the two
  // lead to different texts.
  const found = useSignal<BoardCell[] | null>(null);
  useEffect(
    () =>
      onMatchEvent("scanResult", () => {
        // The newest scan is the last in the player's list, so the state must already contain it
        // when this event is sent.
        found.value = getPlayer(state.peek()!, myId)!.scans.at(-1)!.detectedCells;
      }),
    [],
  );
  if (!found.value) return text("scan_select_prompt");
  return (
    <p class={styles.result}>
      {text(found.value.length > 0 ? "scan_object_detected" : "scan_no_objects")}{" "}
      <span class="unseen">
        {found.value.map(({ row, col }) => text("board_cell", { row, column: col })).join("; ")}
      </span>
    </p>
  );
}

function RepairPrompt() {
  const [refusal, say] = useBriefText();
  // This stays true until the prompt is unmounted, so the request to choose a cell doesn't return
  // after a repair.
  const isRepaired = useSignal(false);
  useEffect(
    () =>
      onMatchEvent("repairResult", () => {
        isRepaired.value = true;
      }),
    [],
  );
  useEffect(
    () =>
      onMatchEvent("repairBlocked", () => {
        say(text("repair_sunk_ship_blocked"));
        impact("medium");
      }),
    [],
  );
  // A refusal stands in for the prompt while its brief text lasts, and a finished repair silences
  // both.
  return isRepaired.value ? null : refusal || text("repair_select_prompt");
}
