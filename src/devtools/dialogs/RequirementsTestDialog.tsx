/*
 * Tries each prepared requirement against the current player and lists whether it held, did not
 * hold or threw. The dialog runs the cases while it draws, so Re-run merely forces another
 * drawing. The runner takes services and player itself and needs no dialog around it.
 */
import { services } from "../../core/services";
import { gameState } from "../../simulation/gameState";
import { parseRequirement, parseRequirementSet } from "../../simulation/requirementParser";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { type ToolProps, useRefresh } from "../kit";
import { type RequirementCase, requirementCases } from "../requirementCases";
import styles from "./RequirementsTestDialog.module.css";

/**
 * Each value is shown as text in its row and also picks the row's class, so a renamed outcome
 * needs its style renamed too.
 */
type Outcome = "true" | "false" | "err";

/** How requirements of every kind stand for this player, on this device, now. */
export function RequirementsTestDialog({ open }: ToolProps) {
  const refresh = useRefresh();
  const results = runRequirementCases();
  const count = (wanted: Outcome) => results.filter(({ outcome }) => outcome === wanted).length;
  return (
    <Dialog open={open} title="Requirements Test">
      <p class={styles.summary}>
        <b>{results.length}</b>
        <span>{count("true")} true</span>
        <span>{count("false")} false</span>
        {count("err") > 0 && <span>{count("err")} error</span>}
        <Button size="small" onClick={refresh}>
          Re-run
        </Button>
      </p>
      <ol>
        {results.map(({ label, desc, outcome }) => (
          <li key={label} class={`${styles.row} ${styles[outcome]}`}>
            <b>{outcome}</b>
            <div>
              {label}
              <small>{desc}</small>
            </div>
          </li>
        ))}
      </ol>
    </Dialog>
  );
}

export function runRequirementCases(): (RequirementCase & { outcome: Outcome })[] {
  const { requirements, time } = services;
  const { player } = gameState;
  // Taken once, so that the cases of a run are judged at the same moment.
  const { now } = time;
  // A "visible" key marks a whole set, whose check answers with an object; anything else is a
  // single requirement, answered directly.
  const passes = ({ requirement }: RequirementCase) =>
    "visible" in requirement
      ? requirements.checkVisibleAndUnlocked(parseRequirementSet(requirement)!, player, now).success
      : requirements.checkRequirement(parseRequirement({ ...requirement }), player, now);
  return requirementCases.map((test) => {
    // Caught case by case: one that cannot be parsed or checked becomes an "err" row, and the
    // others still run.
    try {
      return { ...test, outcome: passes(test) ? "true" : "false" };
    } catch (error) {
      // The error's text replaces the description, so the row itself says why.
      return { ...test, desc: String(error), outcome: "err" };
    }
  });
}
