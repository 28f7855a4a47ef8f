/*
 * Lists the player's achievements with their state and lets a developer score, claim or reset
 * them. `readRow` flattens what the achievement service knows into plain rows, which are then
 * sorted and drawn. The buttons don't change anything here themselves: they enqueue simulation
 * commands, and the dialog renders again when `playerChanges` moves.
 */
import { services } from "../../core/services";
import type { PlayerCommand } from "../../schema/generated/game_pb";
import {
  createClaimAchievementTierRewardsCommand,
  createResetAchievementScoreCommand,
  createScoreAchievementCommand,
} from "../../simulation/commands";
import { playerChanges } from "../../simulation/playerChanges";
import type { AchievementInfo } from "../../simulation/progression/achievementRecords";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import type { ToolProps } from "../kit";
import styles from "./DeveloperAchievementsDialog.module.css";

export function DeveloperAchievementsDialog({ open }: ToolProps) {
  // Reading the value is the subscription. The service calls below aren't signals, so without this
  // line a score would change and the list would not.
  playerChanges.value;
  // `map` makes a new array, so sorting in place doesn't disturb the service's own list.
  const rows = services.achievements.getAllAchievements().map(readRow).sort(compareRows);
  // The states are read independently and may overlap: a row that is both active and claimable
  // counts in both, so the three numbers needn't add up to the total.
  const count = (state: "active" | "claimable" | "complete") => rows.filter((row) => row[state]).length;
  return (
    <Dialog open={open} title="Debug Achievements">
      <p class={styles.totals}>
        <span>Total: {rows.length}</span>
        <span>Active: {count("active")}</span>
        <span>Claimable: {count("claimable")}</span>
        <span>Complete: {count("complete")}</span>
      </p>
      <ul>
        {rows.map((row) => (
          <Row key={row.etid} {...row} />
        ))}
      </ul>
    </Dialog>
  );
}

/**
 * Derived from `readRow`, so a field added there reaches the row component and the comparison
 * without a second declaration.
 */
type AchievementRow = ReturnType<typeof readRow>;

/**
 * An achievement without stored state shows score 0 and tier 0. The prefix and underscores are
 * removed for display, so "e_achievement_win_games" reads "win games". Sorting uses this shortened
 * name as its last resort, when claimable, complete and active are all equal.
 */
function readRow({ etid, name, component, groupEtid }: AchievementInfo) {
  const { achievements } = services;
  const state = achievements.getAchievementState(etid);
  return {
    etid,
    name: name.replace("e_achievement_", "").replaceAll("_", " "),
    active: achievements.isActive(etid),
    complete: achievements.isComplete(etid),
    claimable: achievements.isTierClaimable(etid),
    score: state?.score ?? 0,
    goalScore: achievements.getGoalScore(etid),
    tierIndex: state?.tierIndex ?? 0,
    totalTiers: component.tiers.length,
    groupEtid,
  };
}

/** First what can be claimed, last what is complete or not for this player. */
const compareRows = (
  one: Pick<AchievementRow, "name" | "active" | "complete" | "claimable">,
  other: typeof one,
): number =>
  Number(other.claimable) - Number(one.claimable) ||
  Number(one.complete) - Number(other.complete) ||
  Number(other.active) - Number(one.active) ||
  one.name.localeCompare(other.name);

/**
 * Puts the command in the simulation's queue, so clicks go through the same command path as other
 * player changes.
 */
const send = (command: PlayerCommand) => services.simulation.enqueue(command);

/**
 * The complete tag takes the place of the claimable one, but the Claim button looks at `claimable`
 * alone, so a row can be tagged complete and still offer a claim.
 */
function Row({ etid, name, active, complete, claimable, score, goalScore, ...row }: AchievementRow) {
  // What the Max button sends in a single step: with a goal of 10 and a score of 4 that is 6. At
  // zero or below, the button sends nothing.
  const missing = goalScore - score;
  return (
    <li class={`${styles.row} ${active ? "" : styles.inactive} ${complete ? styles.complete : ""}`}>
      <b>{name}</b> #{etid}
      <div class={styles.tags}>
        <em>{active ? "Active" : "Inactive"}</em>
        {complete ? <em>Complete</em> : claimable && <em>Claimable</em>}
        {row.groupEtid > 0 && <em>Group</em>}
        <div>
          <span>
            Score: {score}/{goalScore}
          </span>
          <span>
            Tier: {row.tierIndex}/{row.totalTiers}
          </span>
        </div>
      </div>
      <div class={styles.buttons}>
        <Button size="small" onClick={() => void send(createScoreAchievementCommand(etid, 1))}>
          +1
        </Button>
        <Button
          size="small"
          onClick={() => missing > 0 && send(createScoreAchievementCommand(etid, missing))}
        >
          Max
        </Button>
        {claimable && (
          <Button
            size="small"
            look="primary"
            onClick={() => send(createClaimAchievementTierRewardsCommand(etid))}
          >
            Claim
          </Button>
        )}
        <Button size="small" look="cancel" onClick={() => send(createResetAchievementScoreCommand(etid))}>
          Reset
        </Button>
      </div>
    </li>
  );
}
