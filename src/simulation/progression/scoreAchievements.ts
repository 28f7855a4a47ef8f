/*
 * Passes an event on to the achievements that count it. `scoreAchievements` collects the active
 * ones, regular and from groups, whose score action has the type of the event, and `score` works
 * out for each how much to add and enqueues a command for it. Scores are changed by commands
 * alone. Once they are all through, the notifications are checked, so that reached goals are told
 * from the final scores.
 */
import { services } from "../../core/services";
import type { AchievementScoreActionType } from "../../schema/generated/game_pb";
import { createResetAchievementScoreCommand, createScoreAchievementCommand } from "../commands";
import { meetsAll } from "../featureGate";
import { achievementNotifications, toastOf } from "./achievementNotifications";
import type { AchievementInfo } from "./achievementRecords";
import {
  type AchievementScoreInput,
  evaluateScoreAction,
  shouldShowProgressToast,
} from "./achievementScoring";

/**
 * To be called whenever something happens that achievements may count, with the facts that go with it. It fails when a
 * command breaks down; nobody needs to wait for it.
 */
export async function scoreAchievements(
  action: AchievementScoreActionType,
  inputs: readonly AchievementScoreInput[] = [],
): Promise<void> {
  const { achievements } = services;
  if (!achievements.isFeatureUnlocked()) return;
  const dealtOut = achievements
    .getAllGroups()
    .flatMap(({ etid }) => achievements.getActiveGroupAchievements(etid));
  // The filter also guarantees that `score` finds a `scoreAction`, which it relies on.
  const candidates = [...achievements.getActiveRegularAchievements(), ...dealtOut].filter(
    ({ component }) => component.scoreAction?.type === action,
  );
  if (candidates.length === 0) return;
  // One after the other, so each achievement is judged after the commands of those before it. If
  // one fails, the rest and the check for notifications are skipped.
  for (const candidate of candidates) await score(candidate, inputs);
  achievementNotifications.checkAndEnqueue();
}

async function score(info: AchievementInfo, inputs: readonly AchievementScoreInput[]): Promise<void> {
  const { etid, component } = info;
  const { achievements, simulation } = services;
  const action = component.scoreAction!;
  // The `activeRequirements` of both lists must all be met, even those of conditions of which any
  // one would do for scoring.
  const conditions = [...action.allRequirements, ...action.anyRequirements];
  if (
    achievements.isComplete(etid) ||
    !conditions.every(({ activeRequirements }) => meetsAll(activeRequirements))
  ) {
    return;
  }
  // Read before the command runs, because the reset, the cap and the toast all start from the old
  // score.
  const before = achievements.getAchievementState(etid)?.score ?? 0;
  const increase = evaluateScoreAction(action, inputs, before);
  if (increase === 0) {
    const resets = component.scoreResetCriteria.case === "didntScore";
    // A score that is already 0 needs no command.
    if (resets && before > 0) await simulation.enqueue(createResetAchievementScoreCommand(etid));
    return;
  }
  const goal = achievements.getGoalScore(etid);
  // Cut off at the goal: with 8 of 10, an increase of 5 becomes 2. A goal of 0 or less sets no
  // limit.
  const amount = goal > 0 ? Math.min(increase, goal - before) : increase;
  // Nothing is left to add when the score already stands at the goal or the increase is negative.
  if (amount <= 0) return;
  await simulation.enqueue(createScoreAchievementCommand(etid, amount));
  const after = before + amount;
  // Of a goal that is reached `checkAndEnqueue` tells, once.
  const isToldAnyway = component.showNotification && goal > 0 && after >= goal;
  // Keeps a reached goal from being told twice. If the achievement shows no notification of its
  // own, the progress toast may still appear.
  if (!isToldAnyway && shouldShowProgressToast(before, after, goal)) {
    achievementNotifications.enqueueProgress({ ...toastOf(info), score: after, goalScore: goal });
  }
}
