/*
 * Turns grant records into changes of the player's state and tells the caller what was given.
 * `giveGrant` checks the conditions, then picks a giver from a table by grant type; loot tables
 * roll and send each result back through `applyGrant`, so a table may lie within a table. An
 * undefined result means that nothing could be given, while an empty list still counts as given.
 * Commands wrap the returned list with `reportGrants`, and `reportedGrants` reads it back out of
 * their result.
 */
import { create } from "@bufbuild/protobuf";
import { Log } from "../core/log";
import { isProvided, services } from "../core/services";
import {
  type Grant,
  GrantSchema,
  GrantType,
  LeagueBoosterStateSchema,
  type LootTableComponent,
  type PlayerCommandResult,
} from "../schema/generated/game_pb";
import { KnownETs } from "../schema/knownTemplates";
import { timestampFromMs } from "../schema/timestamp";
import { type GrantContext, type GrantRecord, plainGrant } from "./grantRecord";
import { drawAmount, LootTableResult, lootTableOf, rollLootTable } from "./lootTables";
import type { Player } from "./player";
import type { ResultFields } from "./playerCommand";

/** Returns what the player got, or nothing when it can't be given. */
type Giver = (player: Player, grant: Grant, time: Date, context: GrantContext) => Grant[] | undefined;

/**
 * Keyed by grant type. A giver returns undefined to say that it refused, and its checks come
 * before its first change to the player, so a refused grant leaves no trace.
 */
const givers: { [type: number]: Giver | undefined } = {
  [GrantType.ResourceGrant]: (player, grant, time, context) => {
    player.grantResource(grant.grantSubjectId, grant.grantAmount, time, context);
    return [plainGrant(grant)];
  },
  [GrantType.RandomResourceGrant]: (player, grant, time, context) => {
    const { grantSubjectId } = grant;
    const grantAmount = randomAmount(grant, "GrantApplicator");
    player.grantResource(grantSubjectId, grantAmount, time, context);
    // Reported as a plain resource grant with the drawn amount, so the screen shows what arrived
    // and not the bounds it was drawn from.
    return [create(GrantSchema, { grantType: GrantType.ResourceGrant, grantSubjectId, grantAmount })];
  },
  [GrantType.ExpiringResourceGrant]: (player, grant, time, context) => {
    const { grantSubjectId, grantAmount, expiringSeconds } = grant;
    if (expiringSeconds <= 0) {
      return failed(`ExpiringResourceGrant with non-positive expiration: etid=${grantSubjectId}`);
    }
    player.grantExpiringResource(grantSubjectId, grantAmount, time, expiringSeconds, context);
    return [plainGrant(grant)];
  },
  [GrantType.DiscountedResourceGrant]: (player, grant, time) => {
    const { grantSubjectId, grantAmount, expiringSeconds } = grant;
    if (expiringSeconds <= 0) {
      return failed(`DiscountedResourceGrant with non-positive expiration: etid=${grantSubjectId}`);
    }
    player.grantResourceDiscount(grantSubjectId, grantAmount, time, expiringSeconds);
    return [plainGrant(grant)];
  },
  [GrantType.ExtendAdFreeGrant]: (player, grant, time) => {
    const minutes = grant.grantAmount;
    if (minutes <= 0) return failed(`ExtendAdFree with non-positive minutes: ${minutes}`);
    // Counts from the later of now and the present end, so time still left isn't lost. At 12:00
    // with ad-free until 12:30, a grant of 60 minutes runs until 13:30; had it ended at 11:00, the
    // new end would be 13:00.
    const from = Math.max(time.getTime(), player.adFreeUntilMs);
    player.proto.adFreeDate = timestampFromMs(from + minutes * 60_000);
    Log.Info(`[GrantApplicator] Extended ad-free by ${minutes} minutes`);
    return [plainGrant(grant)];
  },
  [GrantType.CounterGrant]: (player, grant) => {
    // A grant that names no subject counts under its numeric id, written as a string.
    player.incrementCounter(grant.grantSubject || String(grant.grantSubjectId), grant.grantAmount);
    return [plainGrant(grant)];
  },
  [GrantType.LootTableGrant]: giveLootTable,
  [GrantType.LootGrant]: giveLootTable,
  [GrantType.TilePartGrant]: giveTileParts,
  // Changes nothing and returns undefined, so `applyGrant` answers false for this type.
  [GrantType.TileStyleGrant]: (_, { grantType }) => {
    Log.Warn(
      `[GrantApplicator] Tile grant (type=${grantType}) reached GrantApplicator — should be handled by CollectionLevelManager`,
    );
    return undefined;
  },
  [GrantType.LeagueScoreGrant]: (_, grant) => {
    // Both services are optional here, so their presence is checked before either is touched.
    // Until the league's intro script is complete, the grant gives no score and counts as not
    // given.
    if (!isProvided("league") || !isProvided("ftue")) return undefined;
    if (!services.ftue.isScriptComplete(KnownETs.FtueLeagueIntro)) return undefined;
    const { grantSubject, grantAmount } = grant;
    // A named subject has its points worked out by the league service for a count of 1, and
    // `grantAmount` is then ignored. Without a name, `grantAmount` is the score itself.
    const points = grantSubject ? services.league.calculatePoints(grantSubject, 1) : grantAmount;
    if (points > 0) services.league.incrementScore(points);
    return [plainGrant(grant)];
  },
  [GrantType.LeagueBoosterGrant]: (player, grant, time) => {
    const { grantAmount: tier, expiringSeconds } = grant;
    if (expiringSeconds <= 0) {
      return failed(`LeagueBoosterGrant with non-positive duration: ${expiringSeconds}`);
    }
    activateLeagueBooster(player, tier, expiringSeconds, time);
    return [plainGrant(grant)];
  },
};

/**
 * Returns undefined by falling off its end, so a giver can log and refuse in a single `return
 * failed(...)`.
 */
function failed(reason: string): undefined {
  Log.Error(`[GrantApplicator] ${reason}`);
}

/** Returns what the player got, for the screen to show: what lay in a chest, not the chest. */
export function giveGrant(
  player: Player,
  record: GrantRecord,
  time: Date,
  context: GrantContext = "Unknown",
): Grant[] | undefined {
  // Fields that the record leaves out get their defaults here, so the givers can read each field
  // without checking that it is there.
  const grant = create(GrantSchema, record);
  // Tested for each grant, including those that come out of a loot table. Callers that pass the
  // grant through `plainGrant` first strip its conditions, and so skip this test.
  if (!services.requirements.checkRequirements(grant.requirements, player, time).success) return undefined;
  // A type without a giver of its own is still given when the grant carries loot: it is then
  // rolled like a loot table.
  const give = givers[grant.grantType] ?? (grant.loot && giveLootTable);
  if (!give) Log.Warn(`[GrantApplicator] Unhandled grant type: ${grant.grantType}`);
  return give?.(player, grant, time, context);
}

/**
 * Compares with undefined and not with the list's length: a loot table that rolled nothing is
 * still a success.
 */
export const applyGrant = (...given: Parameters<typeof giveGrant>): boolean =>
  giveGrant(...given) !== undefined;

/** Returns the parts that were drawn, or what the player got in their place. */
function giveTileParts(player: Player, grant: Grant, time: Date, context: GrantContext): Grant[] {
  // The collection level service fills this result in place, so it must run before `giveLoot`
  // reads it.
  const loot = new LootTableResult();
  services.collectionLevel.processTilePartGrant(player, grant, time, loot, services.random);
  giveLoot(player, loot, time, context);
  return loot.otherGrants;
}

/** Gives what a roll yielded, but for the dice parts, which the roll gave. */
function giveLoot(player: Player, loot: LootTableResult, time: Date, context: GrantContext): void {
  // Dice parts are left out because the player has them already; applying them here would give
  // them twice. They stay in `otherGrants`, so reports still show them.
  const others = loot.otherGrants.filter(({ grantType }) => grantType !== GrantType.TilePartGrant);
  for (const grant of [...loot.flattenedResourceGrants, ...others]) applyGrant(player, grant, time, context);
}

/** Rolls and gives a loot table that many times. Returns all that it gave, for the screen to show. */
export function rollLootTableWithReport(
  player: Player,
  table: LootTableComponent,
  times: number,
  time: Date,
  context: GrantContext,
): Grant[] {
  const report: Grant[] = [];
  // Each roll's loot is given before the next roll, so a later roll works on the player as the
  // earlier ones left them. With `times` at 0 or below nothing is rolled and the report is empty.
  for (let count = 0; count < times; count++) {
    const loot = rollLootTable(player, table);
    giveLoot(player, loot, time, context);
    report.push(...loot.flattenedResourceGrants, ...loot.otherGrants);
  }
  return report;
}

/** The form in which a command's result lists what it gave. */
export const reportGrants = (grants: Grant[]): ResultFields => ({
  PlayerCommandResultInternal: { case: "genericGrantsCommandResult", value: { grants } },
});

/** What a command's result says that the player got. */
export const reportedGrants = ({ PlayerCommandResultInternal: report }: PlayerCommandResult): Grant[] =>
  report.case === "genericGrantsCommandResult" ? report.value.grants : [];

/** Drawn between the grant's bounds; its plain amount when these make no range. */
export function randomAmount(grant: Grant, caller: string): number {
  const { minAmount, maxAmount, grantAmount } = grant;
  const drawn = drawAmount(grant);
  // Bounds that are both 0 mean that no range was set, so the fallback to `grantAmount` is silent.
  // If either is above 0 and still no amount could be drawn, the content is at fault and the error
  // says so.
  if (drawn === undefined && (minAmount > 0 || maxAmount > 0)) {
    Log.Error(
      `[${caller}] RandomResourceGrant with misconfigured min/max (min=${minAmount} max=${maxAmount}) — using grantAmount=${grantAmount}`,
    );
  }
  return drawn ?? grantAmount;
}

/**
 * Rolls once. When no table can be resolved it ends without a value, which `giveGrant` passes on
 * as not given.
 */
function giveLootTable(player: Player, grant: Grant, time: Date, context: GrantContext) {
  const table = lootTableOf(grant);
  if (table) return rollLootTableWithReport(player, table, 1, time, context);
  Log.Warn(`[GrantApplicator] Could not resolve loot table for grant subjectId=${grant.grantSubjectId}`);
}

/** Tiers count from 1. A new booster takes the place of a running one. */
function activateLeagueBooster(player: Player, tier: number, seconds: number, time: Date): void {
  // Turns the tier into an index: tier 3 becomes 2, while tiers 1 and 0 both become 0.
  const activeTierIndex = Math.max(0, tier - 1);
  const tiers = services.content.getTemplateById(KnownETs.FeatureLeagueBooster)?.components.leagueBooster
    ?.tiers;
  // A tier that the content doesn't list gets 0 percent. The value is copied into the player's
  // state, so a running booster keeps the percentage it started with.
  const multiplierPercent = tiers?.[activeTierIndex]?.multiplierPercent ?? 0;
  player.proto.leagueBooster = create(LeagueBoosterStateSchema, {
    activeTierIndex,
    multiplierPercent,
    expiration: timestampFromMs(time.getTime() + seconds * 1000),
  });
  Log.Info(
    `[GrantApplicator] Activated league booster tier=${tier} duration=${seconds}s multiplier=${multiplierPercent}%`,
  );
}
