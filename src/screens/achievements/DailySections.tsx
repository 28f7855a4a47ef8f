/*
 * Draws the two daily parts of the achievements page: goals as cards, and task lists that pay an
 * extra reward when finished. Single claims go up through onClaim, while the reward for a whole
 * list is claimed here by a command of its own. Both parts carry a countdown, which also has the
 * groups refreshed when a cycle ends. The refresh reaches the screen through the page, which
 * renders again and passes new groups down.
 */
import { useEffect } from "preact/hooks";
import { Log } from "../../core/log";
import { pause } from "../../core/pause";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { checkAndShowLevelUp } from "../../live/prompts/levelUp";
import { createClaimAchievementGroupRewardCommand } from "../../simulation/commands";
import { reportedGrants } from "../../simulation/grants";
import { playerChanges } from "../../simulation/playerChanges";
import type { AchievementGroupInfo } from "../../simulation/progression/achievementRecords";
import { Button } from "../../ui/Button";
import { Card } from "../../ui/Card";
import { formatClock } from "../../ui/duration";
import { gameNow } from "../../ui/gameClock";
import { Badge, DoneMark } from "../../ui/marks";
import { Chest } from "../../ui/Reward";
import { showRewards } from "../../ui/showRewards";
import { TimerBadge } from "../../ui/TimerBadge";
import { AchievementRow, ClaimButton, Progress } from "./AchievementRow";
import { type AchievementVM, buildAchievementVM } from "./achievementVM";
import styles from "./DailySections.module.css";
import type { Claim } from "./useClaim";

/** Until the new cycle is sure to have begun. */
const CYCLE_PAUSE_MS = 1500;

const text = (key: string) => Loc.get("Achievements", key);

/**
 * Without cycleEnd the section shows no timer, and without goals it isn't drawn at all.
 */
interface DailyGoalsProps {
  goals: AchievementVM[];
  /** In milliseconds of game time. */
  cycleEnd?: number;
  onClaim: Claim;
}

/** The few great goals of the day, each for a chest. */
export const DailyGoalsSection = ({ goals, cycleEnd, onClaim }: DailyGoalsProps) =>
  goals.length > 0 ? (
    <section class={styles.section}>
      <header>
        <h2>{text("daily_goals_header")}</h2>
        {cycleEnd && <CountdownTimer until={cycleEnd} />}
      </header>
      <div class={styles.goals}>
        {goals.map((goal) => (
          <GoalCard key={goal.etid} goal={goal} onClaim={onClaim} />
        ))}
      </div>
    </section>
  ) : null;

/**
 * Progress stays visible while the reward waits and gives way to the done mark after the claim.
 * The chest pulses only in between, when it can be claimed.
 */
function GoalCard({ goal, onClaim }: { goal: AchievementVM; onClaim: Claim }) {
  const { description, chestType, isClaimable, isComplete } = goal;
  const looks = [styles.goal, isClaimable && styles.claimable, isComplete && styles.complete];
  return (
    <Card label={description} class={looks.filter(Boolean).join(" ")}>
      {chestType && <Chest type={chestType} size={84} pulsing={isClaimable} />}
      <b>{description}</b>
      {!isComplete && <Progress vm={goal} />}
      {isClaimable && <ClaimButton vm={goal} onClaim={onClaim} />}
      {isComplete && <DoneMark />}
    </Card>
  );
}

/** A list for the day, with a reward for who finishes all of it. */
export function DailyTasksSection({ group, onClaim }: { group: AchievementGroupInfo; onClaim: Claim }) {
  // Subscribes the section to player changes, since tasks and payment are read from the service
  // here and don't arrive as props.
  playerChanges.value;
  const { achievements } = services;
  // The page passes groups that have active achievements. An empty one would show 0/0 and, with
  // done equal to the length, offer its reward.
  const tasks = achievements.getActiveGroupAchievements(group.etid).map(buildAchievementVM);
  // Tasks count as soon as they can be claimed, so the list's reward may be taken before the
  // rewards of its tasks.
  const done = tasks.filter(({ isComplete, isClaimable }) => isComplete || isClaimable).length;
  const cycleEnd = achievements.getGroupCycleEndTime(group.etid);
  // A group without a state yet gives undefined and is treated as not paid.
  const isPaid = achievements.getGroupState(group.etid)?.groupRewardClaimed;
  return (
    <section class={styles.section}>
      <header>
        <h2>{text("daily_tasks_header")}</h2>
        <Badge>
          {done}/{tasks.length}
        </Badge>
        {cycleEnd && <CountdownTimer until={cycleEnd.getTime()} />}
      </header>
      {isPaid && <p class={styles.allDone}>{text("all_tasks_complete")}</p>}
      {!isPaid && done === tasks.length && (
        <Button look="primary" wide busy="auto" onClick={() => claimGroupReward(group.etid)}>
          {text("group_reward_claim")}
        </Button>
      )}
      {tasks.map((task) => (
        <AchievementRow key={task.etid} vm={task} compact onClaim={onClaim} />
      ))}
    </section>
  );
}

/**
 * Failures are logged and not passed on, so the button's promise resolves either way. If the
 * command throws, neither rewards nor a level-up are shown.
 */
async function claimGroupReward(groupEtid: number): Promise<void> {
  try {
    const result = await services.simulation.enqueue(createClaimAchievementGroupRewardCommand(groupEtid));
    // The level-up check waits until the rewards have been shown, so the two don't compete for the
    // screen.
    await showRewards(reportedGrants(result));
    await checkAndShowLevelUp();
  } catch (error) {
    Log.Warn(`[DailyTasksSection] group claim failed: ${error}`);
  }
}

/** At its end other achievements are dealt out. Who slept through it finds the next end already set. */
function CountdownTimer({ until }: { until: number }) {
  // Reading gameNow subscribes the timer to the game clock, and the comparison flips once the end
  // is reached.
  const isOver = gameNow.value >= until;
  useEffect(() => {
    // Runs on mount, when the end is reached and when until moves. The last case is needed after a
    // sleep: if the next end is already set, isOver is false before and after, and the new until
    // alone starts the refresh.
    dealOutAnew();
  }, [isOver, until]);
  // formatTimeLeft rounds down to whole seconds, so 1,999 milliseconds count as 1,000.
  return <TimerBadge until={until} format={formatTimeLeft} />;
}

async function dealOutAnew(): Promise<void> {
  // Asking right at the end could still find the old cycle, so the refresh comes a little later.
  await pause(CYCLE_PAUSE_MS);
  await services.achievements.refreshGroups();
}

/** The second that runs isn't left any more. */
const formatTimeLeft = (ms: number) => formatClock(Math.floor(ms / 1000) * 1000) || "0:00";
