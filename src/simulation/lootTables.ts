/*
 * Turns a loot table into a list of concrete grants by walking its rolls, drawing outcomes and
 * following nested tables. `rollLootTable` keeps one result for the whole walk, and its inner
 * functions call each other: a table performs its rolls, a roll collects grants, and a grant may
 * lead to another table. Random numbers come from one named stream whose state is saved with the
 * player, so the order and number of draws affect what comes later.
 */
import { create } from "@bufbuild/protobuf";
import { Log } from "../core/log";
import { services } from "../core/services";
import {
  type Grant,
  GrantSchema,
  GrantType,
  type LootTableComponent,
  type LootTableOutcome,
  type LootTableRoll,
  LootTableRollType,
  type RequirementSet,
} from "../schema/generated/game_pb";
import { plainGrant, sumByResource } from "./grantRecord";
import type { Player } from "./player";
import { LOOT_TABLE_RNG_STATE } from "./random";

/** Tables that contain each other in a circle end here. */
const DEEPEST = 16;

/** What a roll yields, in the order drawn. */
export class LootTableResult {
  readonly resourceGrants: Grant[] = [];
  /** The dice parts among them are the player's already: rolling gave them. */
  readonly otherGrants: Grant[] = [];

  /**
   * Two draws of 5 coins become one entry of 10, while `resourceGrants` keeps them apart.
   */
  get flattenedResourceGrants(): Grant[] {
    return sumByResource(this.resourceGrants);
  }
}

/** A grant brings its table with it, or names the template that has it. */
export const lootTableOf = ({
  loot,
  grantSubjectId,
}: Pick<Grant, "loot" | "grantSubjectId">): LootTableComponent | undefined =>
  loot ?? services.content.getTemplateById(grantSubjectId)?.components.lootTable;

/** A whole number from a grant's `minAmount` to its `maxAmount`; nothing when these make no range. */
export const drawAmount = ({ minAmount, maxAmount }: Pick<Grant, "minAmount" | "maxAmount">) =>
  maxAmount > minAmount
    ? services.random.rollInclusive(LOOT_TABLE_RNG_STATE, minAmount, maxAmount)
    : undefined;

/** Gives the player nothing yet but dice parts: see `giveLoot`. */
export function rollLootTable(player: Player, table: LootTableComponent): LootTableResult {
  const result = new LootTableResult();
  // Read once, so that all requirements in this roll are judged at the same moment.
  const time = services.time.now;
  const isOpen = ({ requirements }: { requirements?: RequirementSet }) =>
    services.requirements.checkVisibleAndUnlocked(requirements, player, time).success;

  // The outermost table has depth 0, so up to 17 levels are rolled. Requirements of the table are
  // checked once for all its rounds.
  function rollTable(table: LootTableComponent, times: number, depth: number): void {
    if (depth > DEEPEST) {
      Log.Warn("[LootTableManager] Loot tables contain each other in a circle");
      return;
    }
    if (!isOpen(table)) return;
    for (let round = 0; round < times; round++) {
      for (const roll of table.rolls) {
        if (isOpen(roll)) perform(roll, depth);
      }
    }
  }

  // A `rollCount` of 0 counts as 1. Closed outcomes are removed before drawing, so their weight
  // goes to the open ones.
  function perform(roll: LootTableRoll, depth: number): void {
    for (let count = 0; count < (roll.rollCount || 1); count++) {
      for (const { grants } of drawOutcomes(roll, roll.outcomes.filter(isOpen))) {
        for (const grant of grants) collect(grant, depth);
      }
    }
  }

  function collect(grant: Grant, depth: number): void {
    switch (grant.grantType) {
      case GrantType.ResourceGrant:
        result.resourceGrants.push(plainGrant(grant));
        break;
      case GrantType.RandomResourceGrant:
        // The amount is settled here, and the result holds a plain resource grant.
        result.resourceGrants.push(withDrawnAmount(grant));
        break;
      case GrantType.UnknownGrant:
      case GrantType.LootTableGrant:
      case GrantType.LootGrant: {
        const nested = nestedTable(grant);
        // For a nested table the amount says how often it is rolled: 3 means three rounds, 0 means
        // one.
        if (nested) rollTable(nested, grant.grantAmount || 1, depth + 1);
        break;
      }
      case GrantType.TilePartGrant:
        try {
          // The service gets the result itself and can add to it. If it throws, the part is noted
          // as it came and the rest of the roll goes on.
          services.collectionLevel.processTilePartGrant(player, grant, time, result, services.random);
        } catch (error) {
          Log.Warn(`[LootTableManager] TilePartGrant processing failed: ${error}`);
          result.otherGrants.push(plainGrant(grant));
        }
        break;
      default:
        result.otherGrants.push(plainGrant(grant));
    }
  }

  rollTable(table, 1, 0);
  return result;
}

/**
 * Draws one outcome by weight, or returns all of them without using a random number. Weights 3, 1
 * and 6 add up to 10: draws 0 to 2 take the first, 3 takes the second, and 4 to 9 the third.
 */
function drawOutcomes({ rollType }: LootTableRoll, eligible: LootTableOutcome[]): LootTableOutcome[] {
  if (rollType === LootTableRollType.All || eligible.length === 0) return eligible;
  const weightOf = ({ weight }: LootTableOutcome) =>
    rollType === LootTableRollType.Uniform ? 1 : Math.max(1, weight);
  const total = eligible.reduce((sum, outcome) => sum + weightOf(outcome), 0);
  const drawn = services.random.rollExclusive(LOOT_TABLE_RNG_STATE, 0, total);
  let passed = 0;
  for (const outcome of eligible) {
    passed += weightOf(outcome);
    // With `>=` a draw of 3 in that example would wrongly go to the first outcome.
    if (passed > drawn) return [outcome];
  }
  return [];
}

function withDrawnAmount(grant: Grant): Grant {
  const { grantSubjectId, minAmount, maxAmount } = grant;
  const drawn = drawAmount(grant);
  if (drawn === undefined) {
    Log.Error(
      `[LootTableManager] Grant has misconfigured min/max amounts — defaulting to grantAmount — min=${minAmount} max=${maxAmount}`,
    );
  }
  // `??` and not `||`, because a drawn 0 is a valid amount and must stay.
  const grantAmount = drawn ?? grant.grantAmount;
  return create(GrantSchema, { grantType: GrantType.ResourceGrant, grantSubjectId, grantAmount });
}

/**
 * Without a table the grant yields nothing: the caller skips it, and the log tells whether the id
 * was missing or led nowhere.
 */
function nestedTable(grant: Grant): LootTableComponent | undefined {
  const { grantSubjectId, grantType } = grant;
  const table = lootTableOf(grant);
  if (!table) {
    Log.Warn(
      grantSubjectId === 0
        ? `[LootTableManager] Nested loot table grant has no embedded loot component and no subjectId (grantType=${grantType})`
        : `[LootTableManager] Could not resolve loot table for etid=${grantSubjectId}`,
    );
  }
  return table;
}
