/*
 * Shows how the player's recent turns lead to engagement factors, and lets a developer change that
 * input. The last two recorded days give an average, the average gives a bucket letter, and each
 * listed modifier shows the factor for that average beside the one cached on the player. The
 * bucket buttons overwrite the turn history through an admin command, whereas the last button
 * sends a command meant for the cached values alone.
 */
import { services } from "../../core/services";
import {
  createAdminDevActionCommand,
  createForceResetAllEngagementModValuesCommand,
} from "../../simulation/commands";
import { factorAt } from "../../simulation/engagement";
import { gameState } from "../../simulation/gameState";
import { playerChanges } from "../../simulation/playerChanges";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { Buttons, Fact, Facts, Section, type ToolProps } from "../kit";
import styles from "./DeveloperEngagementModDialog.module.css";

/**
 * Joined with a short name to find the template, as in "e_engagement_mod_daily_goals".
 */
const PREFIX = "e_engagement_mod_";
const modifiers = ["daily_goals", "temple_pickaxe", "decoration_cost"];

/** By turns a day; `turns` puts a player there. */
const buckets = [
  { id: "A", range: "0–20", upTo: 20, turns: 10 },
  { id: "B", range: "21–50", upTo: 50, turns: 35 },
  { id: "C", range: "51–100", upTo: 100, turns: 75 },
  { id: "D", range: "100+", upTo: Number.POSITIVE_INFINITY, turns: 150 },
];

/** How much the player plays, and by what that multiplies their goals. */
export function DeveloperEngagementModDialog({ open }: ToolProps) {
  // Subscribes to player changes. The player's data is read as plain fields below, so without this
  // line a bucket button would seem to do nothing.
  playerChanges.value;
  const { simulation } = services;
  const { recentDaysTurnsPlayed, dailyTurnsCompleted, engagementModValues } = gameState.player.proto;
  const average = averageOfTwoDays(recentDaysTurnsPlayed);
  // `Object.entries` returns a new array, so sorting by key leaves the player's own values alone.
  const cached = Object.entries(engagementModValues).sort(([one], [other]) => one.localeCompare(other));
  return (
    <Dialog open={open} title="Engagement Mods">
      <Facts>
        <Fact label="recent_days_turns_played">[{recentDaysTurnsPlayed.slice(-7).join(", ")}]</Fact>
        <Fact label="daily_turns_completed">{dailyTurnsCompleted}</Fact>
        <Fact label="2-day avg">
          {average} → Bucket {bucketOf(average)}
        </Fact>
      </Facts>
      <Section title="Templates">
        {modifiers.map((name) => (
          <Modifier key={name} name={name} average={average} />
        ))}
      </Section>
      {cached.length > 0 && (
        <Section title="Raw cache">
          <Facts>
            {cached.map(([key, factor]) => (
              <Fact key={key} label={key}>
                {times(factor)}
              </Fact>
            ))}
          </Facts>
        </Section>
      )}
      <Section title="Set bucket">
        <Buttons>
          {buckets.map(({ id, range, turns }) => (
            <Button
              key={id}
              size="small"
              class={styles.bucket}
              onClick={() => simulation.enqueue(createAdminDevActionCommand("SetEngagementBucket", turns))}
            >
              Bucket {id}
              <small>{range} turns</small>
              <small>
                seeds [{turns}, {turns}]
              </small>
            </Button>
          ))}
        </Buttons>
      </Section>
      <Button wide onClick={() => simulation.enqueue(createForceResetAllEngagementModValuesCommand())}>
        🔄 Reset cache only
      </Button>
    </Dialog>
  );
}

function Modifier({ name, average }: { name: string; average: number }) {
  const component = services.content.getTemplateByName(PREFIX + name)?.components.engagementMod;
  // A modifier that the loaded content lacks is simply not drawn.
  if (!component) return null;
  // Must be settled before the cache is read, because the cache is indexed by this key and not by
  // the template's name. An absent or empty key becomes "dau".
  const key = component.key || "dau";
  // Worked out afresh on each render, while the cached value is what the player holds. Seeing the
  // two side by side shows when the cache no longer fits the average. Both are compared with
  // undefined, so a factor of 0 would appear as ×0 and not as missing.
  const factor = factorAt(component, average);
  const cached = gameState.player.proto.engagementModValues[key];
  return (
    <Facts>
      <Fact label={name.replaceAll("_", " ")}>key: {key}</Fact>
      <Fact label={`at avg ${average}:`}>{factor === undefined ? "—" : times(factor)}</Fact>
      <Fact label="cached:">{cached === undefined ? "(not cached)" : times(cached)}</Fact>
    </Facts>
  );
}

/** Content holds them with few digits. */
const times = (factor: number) => `×${Number(factor.toPrecision(6))}`;

/** Of the last two days that the player played, rounded down. */
export function averageOfTwoDays(turns: readonly number[]): number {
  // Gives one entry if only one day is recorded; the sum is then divided by 1, not 2.
  const days = turns.slice(-2);
  // No days means 0, as dividing by the length would give NaN. Rounding down keeps the result a
  // whole number that fits the bucket limits: [20, 21] averages 20.5, becomes 20 and stays in A,
  // though 20.5 itself would fall into B.
  return days.length === 0 ? 0 : Math.floor(days.reduce((sum, each) => sum + each, 0) / days.length);
}

/**
 * Takes the first bucket whose upper limit isn't exceeded, so the list must stay in rising order:
 * 20 gives A, 21 gives B, 100 gives C and 101 gives D. The last limit is infinity, which is why a
 * match can be asserted for any real number. The `turns` of a bucket have to lie within its own
 * limits: 35 seeds [35, 35], averages 35 and lands in B.
 */
export const bucketOf = (average: number): string => buckets.find(({ upTo }) => average <= upTo)!.id;
