import { useSignal } from "@preact/signals";
import { useContext, useEffect } from "preact/hooks";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { Button } from "../../ui/Button";
import { impact } from "../../ui/pressFeedback";
import { emitMatchEvent, onMatchEvent, type Rect, type ScanRect, type ScanState } from "../events";
import { GamePageContext } from "../page/matchSession";
import type { ScanDirection } from "../rules/matchState";
import { placeAt } from "./placeAt";
import styles from "./Targeting.module.css";
import { useBriefText } from "./useBriefText";

const text = (key: string, params?: Record<string, number>) => Loc.get("Game", key, params);

/** While the player chooses where a power-up goes. */
export function Targeting() {
  const { scanState, repairState, bombState } = useContext(GamePageContext).told;
  if (scanState.value.active) return <ScanTargeting scan={scanState.value} />;
  if (repairState.value.active) return <RepairPrompt />;
  return bombState.value.active ? <Prompt>{text("bomb_select_prompt")}</Prompt> : null;
}

const Prompt = ({ isResult, children }: { isResult?: boolean; children: string }) => (
  <p class={`${styles.prompt} ${isResult ? styles.result : ""}`} role="status">
    {children}
  </p>
);

type RunningScan = Extract<ScanState, { active: true }>;

function ScanTargeting({ scan }: { scan: RunningScan }) {
  const chosen = useSignal<Rect | null>(null);
  const result = useSignal("");
  useEffect(
    () =>
      onMatchEvent("scanResult", ({ detectedCount }) => {
        result.value = detectedCount > 0 ? "scan_object_detected" : "scan_no_objects";
      }),
    [],
  );
  const select = (direction: ScanDirection, { index }: ScanRect) => {
    if (chosen.peek() || (window.__ftueBoardClicksBlocked && services.ftue.isScriptActive)) return;
    window.__ftueEmit?.("ScanTargetSelected");
    const strips = direction === "row" ? scan.rowStripRects : scan.colStripRects;
    chosen.value = strips.find((strip) => strip.index === index) ?? null;
    emitMatchEvent("scanTargetSelected", { direction, index });
  };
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
  return (
    <>
      {chosen.value ? (
        <div class={styles.strip} style={placeAt(chosen.value)} />
      ) : (
        <>
          {scan.rowRects.map(arrow("row", "scan_row"))}
          {scan.colRects.map(arrow("col", "scan_column"))}
        </>
      )}
      <Prompt isResult={result.value !== ""}>{text(result.value || "scan_select_prompt")}</Prompt>
    </>
  );
}

function RepairPrompt() {
  const [refusal, say] = useBriefText();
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
  return isRepaired.value ? null : <Prompt>{refusal || text("repair_select_prompt")}</Prompt>;
}
