/*
 * Answers whether a player meets a requirement, a list of them or a set. Lists are checked one by
 * one through `checkRequirement`, which settles a few types itself and for the rest gets a number
 * and compares it with `checkAmount`. That number comes from the table of values, from a logical
 * operator or from a feature's own requirements, and the last two lead back into the same checks.
 * A depth counter shared by these nested calls ends circles between features.
 */
import { ApplicationVersion } from "../core/applicationVersion";
import { Log } from "../core/log";
import { services } from "../core/services";
import {
  RequirementCheckType as Check,
  type Requirement,
  type RequirementSet,
  RequirementType as Type,
} from "../schema/generated/game_pb";
import type { Player } from "./player";
import { parseRequirement } from "./requirementParser";
import { requirementValues } from "./requirementValues";

declare module "../core/services" {
  interface Services {
    requirements: RequirementManager;
  }
}

/**
 * `failedRequirement` is set when an entry of a list failed. A skip refused for lack of a list has
 * none to name.
 */
interface RequirementResult {
  success: boolean;
  failedRequirement?: Requirement;
}

/** Features that ask for each other in a circle are not open. */
const DEEPEST = 16;

/**
 * Each gets the player's value minus the amount asked for: with 3 against 4 the difference is -1,
 * so `LessThan` holds.
 */
const comparisons: { [checkType: number]: ((difference: number) => boolean) | undefined } = {
  [Check.EqualTo]: (difference) => difference === 0,
  [Check.NotEqualTo]: (difference) => difference !== 0,
  [Check.LessThan]: (difference) => difference < 0,
  [Check.LessThanOrEqualTo]: (difference) => difference <= 0,
  [Check.GreaterThan]: (difference) => difference > 0,
  [Check.GreaterThanOrEqualTo]: (difference) => difference >= 0,
};

/** Decides what is open to a player: features, offers, rewards, tutorial scripts. */
export class RequirementManager {
  /**
   * How many `isFeatureOpen` calls are under way within each other. It must be back at 0 once the
   * outermost returns.
   */
  private depth = 0;
  /** From JSON, as the backend sends them with experiments. */
  readonly parseRequirement = parseRequirement;

  /** All must hold; an empty list does. */
  checkRequirements(list: readonly Requirement[] | undefined, player: Player, time: Date): RequirementResult {
    // Stops at the first failure, so the order of the list decides which requirement is reported,
    // and those after it are not evaluated.
    const failedRequirement = list?.find((requirement) => !this.checkRequirement(requirement, player, time));
    return failedRequirement ? { success: false, failedRequirement } : { success: true };
  }

  checkVisibility(set: RequirementSet | undefined, player: Player, time: Date): RequirementResult {
    return this.checkRequirements(set?.visible, player, time);
  }

  checkUnlock(set: RequirementSet | undefined, player: Player, time: Date): RequirementResult {
    return this.checkRequirements(set?.unlock, player, time);
  }

  /** The usual gate. */
  checkVisibleAndUnlocked(set: RequirementSet | undefined, player: Player, time: Date): RequirementResult {
    // Visibility comes first: when it fails, its failure is the one reported and the unlock list
    // isn't looked at.
    const visible = this.checkVisibility(set, player, time);
    return visible.success ? this.checkUnlock(set, player, time) : visible;
  }

  /** What says nothing about skipping can't be skipped. */
  checkSkip(set: RequirementSet | undefined, player: Player, time: Date): RequirementResult {
    return set?.skip.length ? this.checkRequirements(set.skip, player, time) : { success: false };
  }

  /**
   * No requirement means nothing to fail. The types settled in the first cases, the version among
   * them, ignore `checkAmount`.
   */
  checkRequirement(requirement: Requirement | undefined, player: Player, time: Date): boolean {
    if (!requirement) return true;
    switch (requirement.requirementType) {
      case Type.TrueRequirement:
        return true;
      case Type.Unachieveable:
        return false;
      case Type.ApplicationVersionRequirement:
        return this.checkVersionRequirement(requirement);
      default:
        return this.compare(
          this.getRequirementValue(requirement, player, time),
          requirement.checkAmount,
          requirement.checkType,
        );
    }
  }

  /** `place` is for the log. */
  compare(value: number, amount: number, checkType: Check, place = ""): boolean {
    const comparison = comparisons[checkType];
    if (!comparison) Log.Warn(`[RequirementManager] unknown checkType${place}: ${checkType}`);
    // An unknown check type fails, whatever the value.
    return comparison?.(value - amount) ?? false;
  }

  /** What is true counts as 1; what can't be asked yet as 0. */
  getRequirementValue(requirement: Requirement, player: Player, time: Date): number {
    const type = requirement.requirementType;
    if (type === Type.FeatureUnlockedRequirement)
      return this.isFeatureOpen(requirement, player, time) ? 1 : 0;
    const value = requirementValues[type];
    if (!value) {
      // `??` and not `||`, because 0 is a valid answer from an operator and must not be taken for
      // an unanswered type.
      return this.resolveLogicalOperator(requirement, player, time) ?? unanswered(type);
    }
    // The value may ask a service that isn't there yet, and what that throws becomes 0. This is
    // not the same as failing: a requirement for exactly 0 then holds.
    try {
      return Number(value(requirement, player, time));
    } catch {
      return 0;
    }
  }

  /**
   * Undefined means that the type is no logical operator. Operands are full requirements, so
   * operators can be nested.
   */
  resolveLogicalOperator(requirement: Requirement, player: Player, time: Date): number | undefined {
    const { requirementType, subRequirements: operands } = requirement;
    const holds = (operand: Requirement) => this.checkRequirement(operand, player, time);
    switch (requirementType) {
      case Type.OrRequirement:
        // The empty list needs its own test, since `some` gives false for it, whereas `every`
        // below already gives true.
        return Number(operands.length === 0 || operands.some(holds));
      case Type.AndRequirement:
        return Number(operands.every(holds));
      case Type.NotRequirement:
        // 1 when there are operands and none of them holds.
        return Number(operands.length > 0 && !operands.some(holds));
      default:
        return undefined;
    }
  }

  checkVersionRequirement({ checkSubject, checkType }: Requirement): boolean {
    const required = ApplicationVersion.parse(checkSubject);
    const running = ApplicationVersion.parse(services.environment.version);
    // A version that can't be read fails under any check type, even `NotEqualTo`.
    if (!required.isValid || !running.isValid) return false;
    // Reduces the two versions to 1, 0 or -1, so that the usual comparisons work against 0:
    // running 1.2.3 where 1.2.4 is named gives -1, and `LessThan` holds.
    const order = running.isAfter(required) ? 1 : running.isExactly(required) ? 0 : -1;
    return this.compare(order, 0, checkType, " in version requirement");
  }

  /**
   * Looks for the template by name, then by id. One without feature requirements is open, as there
   * is nothing to fail; one that can't be found is not.
   */
  private isFeatureOpen({ checkSubject, checkSubjectId }: Requirement, player: Player, time: Date): boolean {
    const named = `id=${checkSubjectId} name="${checkSubject}"`;
    this.depth++;
    try {
      const template =
        services.content.getTemplateByName(checkSubject) ?? services.content.getTemplateById(checkSubjectId);
      if (!template) {
        Log.Warn(`[Player] FeatureUnlockedRequirement: cannot find template ${named}`);
        return false;
      }
      // Thrown by the seventeenth nested call and caught just below, so that innermost feature
      // counts as not open and the calls around it go on with that answer.
      if (this.depth > DEEPEST) throw new Error(`${named} asks for itself`);
      return this.checkVisibleAndUnlocked(template.components.feature?.requirements, player, time).success;
    } catch (error) {
      Log.Warn(`[Player] FeatureUnlockedRequirement error: ${error}`);
      return false;
    } finally {
      // Runs on each way out, early returns and errors included. A count left too high would make
      // later, harmless chains hit the limit.
      this.depth--;
    }
  }
}

/**
 * Logs why there is no value and gives 0. The enum's reverse mapping from number to name tells a
 * type that the schema knows from a number it doesn't.
 */
function unanswered(type: Type): number {
  const known = type !== Type.UnknownRequirement && Type[type] !== undefined;
  Log.Warn(
    known
      ? `[Player] requirement type ${type} not yet implemented — returning 0`
      : `[Player] unknown requirement type ${type}`,
  );
  return 0;
}
