import {
  type AchievementScoreAction,
  type AchievementScoreRequirement,
  AchievementScoreActionType as Action,
  AchievementScoreRequirementType as Fact,
  RequirementCheckType as Is,
} from "../src/schema/generated/game_pb";
import type { Data } from "./templates";

export { Action, Fact };

type Condition = Data<AchievementScoreRequirement>;

/** The action that counts, if everything that the game reports with it fits the conditions. */
export const on = (type: Action, ...allRequirements: Condition[]): Data<AchievementScoreAction> => ({
  type,
  allRequirements,
});

const compare =
  (checkType: Is) =>
  (type: Fact, value: number): Condition => ({ type, req: { case: "intReq", value: { value, checkType } } });

export const exactly = compare(Is.EqualTo);
export const atLeast = compare(Is.GreaterThanOrEqualTo);
export const atMost = compare(Is.LessThanOrEqualTo);

export const victory: Condition = {
  type: Fact.MatchOutcome,
  req: { case: "stringReq", value: { value: "Win" } },
};

/** The score follows the highest value so far, instead of counting. */
export const highest = (type: Fact): Condition => ({
  type,
  useValueAsScore: true,
  req: { case: "customReq", value: { value: "ScoreAsValue" } },
});
