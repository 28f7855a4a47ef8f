import { Log } from "../../core/log";
import { services } from "../../core/services";
import type {
  AchievementScoreAction,
  AchievementScoreRequirement,
  AchievementScoreRequirementType,
} from "../../schema/generated/game_pb";

/** One fact that the game reports with an action, such as the size of the ship sunk. */
export interface AchievementScoreInput {
  type: AchievementScoreRequirementType;
  intValue?: number;
  stringValue?: string;
}

/** By how much the action raises an achievement's score; 0 when its conditions don't hold. */
export function evaluateScoreAction(
  { allRequirements, anyRequirements }: AchievementScoreAction,
  inputs: readonly AchievementScoreInput[],
  currentScore: number,
): number {
  const evaluate = (requirement: AchievementScoreRequirement) =>
    evaluateScoreRequirement(requirement, inputs, currentScore);
  const all = allRequirements.map(evaluate);
  const any = anyRequirements.map(evaluate).filter((score) => score !== undefined);
  if (all.includes(undefined) || (anyRequirements.length > 0 && any.length === 0)) return 0;
  return Math.max(0, ...(all as number[]), ...any) || 1;
}

/** Nothing when it isn't met; else the score that it asks for, 0 if that is none in particular. */
function evaluateScoreRequirement(
  requirement: AchievementScoreRequirement,
  inputs: readonly AchievementScoreInput[],
  currentScore: number,
): number | undefined {
  const values = inputs
    .filter(({ type }) => type === requirement.type)
    .map((input) => worthOf(input, requirement, currentScore))
    .filter((value) => value !== undefined);
  if (values.length === 0) return undefined;
  if (requirement.useValueAsScore) return Math.max(0, ...values);
  return requirement.usePassCountAsScore ? values.length : 0;
}

/** What an input counts for that meets the requirement. */
function worthOf(
  { intValue = 0, stringValue = "" }: AchievementScoreInput,
  { req }: AchievementScoreRequirement,
  currentScore: number,
): number | undefined {
  switch (req.case) {
    case "intReq":
      return services.requirements.compare(intValue, req.value.value, req.value.checkType)
        ? intValue
        : undefined;
    case "stringReq":
      return stringValue.toLowerCase() === req.value.value.toLowerCase() ? 0 : undefined;
    case "customReq":
      if (req.value.value !== "ScoreAsValue") {
        Log.Warn(`[AchievementScoring] Unhandled customReq value: ${req.value.value}`);
        return undefined;
      }
      // The score follows the highest value so far.
      return intValue > currentScore ? intValue - currentScore : undefined;
    default:
      return intValue;
  }
}

/** Progress is told at every step while the goal is near, else at every fifth or tenth. */
export function shouldShowProgressToast(before: number, after: number, goal: number): boolean {
  if (after >= goal || goal <= 10) return true;
  const step = goal <= 50 ? 5 : 10;
  return Math.floor(after / step) > Math.floor(before / step);
}
