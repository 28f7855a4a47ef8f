/*
 * Finds the handler of a player command in one table and runs it. executeCommand goes from the
 * entry to the payload, then to the managers that the entry needs, and only then to the handler,
 * whose outcome it turns into an error or a success. The same entries tell callers whether a
 * command is urgent and whether it may wait for the start. The table is shared by the whole module
 * and can change while the game runs: registerCommand replaces entries, and later lookups see the
 * new ones.
 */
import { type Services, services } from "../core/services";
import { Stats, StatsAction, StatsProp } from "../core/stats/stats";
import {
  type PlayerCommand,
  type PlayerCommandResult,
  PlayerCommandSchema,
} from "../schema/generated/game_pb";
import type { CommandContext, CommandHandler } from "./commandHandler";
import * as achievementGroups from "./handlers/achievementGroups";
import * as achievements from "./handlers/achievements";
import { acknowledgeLevelUp } from "./handlers/acknowledgeLevelUp";
import { logAdRevenue, logHighCpm, logRewardedVideoSeen, viewedInterstitial } from "./handlers/ads";
import { applyTrustedPurchase } from "./handlers/applyTrustedPurchase";
import { buyOrUpgradeTile } from "./handlers/buyOrUpgradeTile";
import { claimAchievementTierRewards } from "./handlers/claimAchievementTierRewards";
import { claimCollectionLevel } from "./handlers/claimCollectionLevel";
import { claimDuelJourneyRewards } from "./handlers/claimDuelJourneyRewards";
import * as duelJourney from "./handlers/duelJourney";
import * as engagement from "./handlers/engagementModValues";
import { grantResource } from "./handlers/grantResource";
import { incrementBotStats } from "./handlers/incrementBotStats";
import { incrementKorvaneStats } from "./handlers/incrementKorvaneStats";
import { completeLto, startLto } from "./handlers/limitedTimeOffers";
import { logDau } from "./handlers/logDau";
import { matchPlayerTurnEnd } from "./handlers/matchPlayerTurnEnd";
import { useBombPowerup, useRepairPowerup, useScanPowerup } from "./handlers/powerups";
import { purchaseShopItem } from "./handlers/purchaseShopItem";
import { resolvedMatch } from "./handlers/resolvedMatch";
import { rewardGrants } from "./handlers/rewardGrants";
import { bankSessionTime, startSession } from "./handlers/sessions";
import { setExperimentOverrides } from "./handlers/setExperimentOverrides";
import { setFlag } from "./handlers/setFlag";
import { setLastShipLayout } from "./handlers/setLastShipLayout";
import { setPlayerTurnState } from "./handlers/setPlayerTurnState";
import { shopChest } from "./handlers/shopChest";
import { shopGemRv } from "./handlers/shopGemRv";
import { spinPrizeWheel } from "./handlers/spinPrizeWheel";
import { clearTilesBadge, equipTile, setBotTiles, setTilesBadge } from "./handlers/tiles";
import { type CommandCase, errorResult, successResult } from "./playerCommand";

/**
 * The type parameter ties the handler to the payload of its own case, so an entry can't take a
 * handler that expects the content of some other command.
 */
interface CommandEntry<Case extends CommandCase> {
  handler: CommandHandler<Case>;
  /** What players would miss: they are saved on the device before anybody hears of it, and then in the cloud. */
  urgent?: boolean;
  /** Managers without which the command is refused. */
  needs?: (keyof Services)[];
  /** May come while the game still starts, and then waits: what is paid for must not get lost. */
  waitsForStart?: boolean;
  /** Counted when the command comes without its content. */
  emptyEvent?: StatsAction;
}

/**
 * The keys come from the schema, so a misspelled case doesn't compile. They are optional because a
 * case without an entry is allowed; executeCommand answers it with an error.
 */
type CommandTable = { [Case in CommandCase]?: CommandEntry<Case> };

/** What rewards may take: loot tables draw, and may yield dice parts. */
const rewards: (keyof Services)[] = ["requirements", "random", "collectionLevel"];

/** Every command that this game knows. The schema declares more: they belong to other games. */
const commandTable: CommandTable = {
  // Match
  resolvedMatch: { handler: resolvedMatch, urgent: true, needs: rewards },
  incrementBotStats: { handler: incrementBotStats, urgent: true },
  matchPlayerTurnEnd: {
    handler: matchPlayerTurnEnd,
    urgent: true,
    emptyEvent: StatsAction.match_submit_failed,
  },
  setPlayerTurnState: { handler: setPlayerTurnState, urgent: true },
  setLastShipLayout: { handler: setLastShipLayout },
  useScanPowerup: { handler: useScanPowerup },
  useRepairPowerup: { handler: useRepairPowerup },
  useBombPowerup: { handler: useBombPowerup },
  incrementKorvaneStats: { handler: incrementKorvaneStats },

  // Duel journey
  beginDuelJourneyMatch: { handler: duelJourney.beginDuelJourneyMatch, urgent: true },
  duelJourneyMatchFinished: {
    handler: duelJourney.duelJourneyMatchFinished,
    urgent: true,
    needs: ["duelJourney"],
  },
  duelJourneyRevive: { handler: duelJourney.duelJourneyRevive, urgent: true },
  duelJourneySetConfigIndex: { handler: duelJourney.duelJourneySetConfigIndex },
  resetDuelJourneyState: { handler: duelJourney.resetDuelJourneyState, urgent: true },
  discoveredDuelJourneyBoss: { handler: duelJourney.discoveredDuelJourneyBoss },
  claimDuelJourneyRewards: { handler: claimDuelJourneyRewards, urgent: true, needs: rewards },

  // Achievements
  createAchievementState: { handler: achievements.createAchievementState },
  scoreAchievement: { handler: achievements.scoreAchievement },
  resetAchievementScore: { handler: achievements.resetAchievementScore },
  achievementNotificationSeen: {
    handler: achievements.achievementNotificationSeen,
    needs: ["achievements"],
  },
  claimAchievementTierRewards: {
    handler: claimAchievementTierRewards,
    urgent: true,
    needs: [...rewards, "achievements"],
  },
  activateAchievementGroup: { handler: achievementGroups.activateAchievementGroup },
  clearAchievementGroup: { handler: achievementGroups.clearAchievementGroup },
  replaceAchievementsInGroup: { handler: achievementGroups.replaceAchievementsInGroup },
  claimAchievementGroupReward: {
    handler: achievementGroups.claimAchievementGroupReward,
    urgent: true,
    needs: [...rewards, "achievements"],
  },

  // Dice collection
  buyOrUpgradeTile: { handler: buyOrUpgradeTile, urgent: true, needs: ["collectionLevel"] },
  equipTile: { handler: equipTile },
  claimCollectionLevel: { handler: claimCollectionLevel, urgent: true, needs: rewards },
  setBotTiles: { handler: setBotTiles },
  setTilesBadge: { handler: setTilesBadge },
  clearTilesBadge: { handler: clearTilesBadge },

  // Wallet and shop
  grantResource: { handler: grantResource },
  rewardGrants: { handler: rewardGrants, urgent: true, needs: rewards },
  applyTrustedPurchaseCommand: {
    handler: applyTrustedPurchase,
    urgent: true,
    needs: rewards,
    waitsForStart: true,
  },
  purchaseShopItem: { handler: purchaseShopItem, urgent: true, needs: rewards },
  shopChest: { handler: shopChest, urgent: true, needs: [...rewards, "turnProgressChest"] },
  shopGemRv: { handler: shopGemRv, urgent: true, needs: ["random"] },
  spinPrizeWheel: { handler: spinPrizeWheel, urgent: true, needs: ["requirements", "random"] },
  startLto: { handler: startLto },
  completeLto: { handler: completeLto },

  // Ads
  logAdRevenue: { handler: logAdRevenue },
  logHighCpm: { handler: logHighCpm },
  logRewardedVideoSeen: { handler: logRewardedVideoSeen },
  viewedInterstitial: { handler: viewedInterstitial },

  // Sessions, flags, levels
  startSession: { handler: startSession },
  bankSessionTime: { handler: bankSessionTime, urgent: true },
  logDau: { handler: logDau, urgent: true },
  setFlag: { handler: setFlag, urgent: true },
  setExperimentOverrides: { handler: setExperimentOverrides, urgent: true, needs: ["experiments"] },
  acknowledgeLevelUp: { handler: acknowledgeLevelUp, urgent: true, needs: rewards },
  setEngagementModValue: { handler: engagement.setEngagementModValue },
  clearEngagementModValue: { handler: engagement.clearEngagementModValue },
  forceResetAllEngagementModValues: { handler: engagement.forceResetAllEngagementModValues },
};

/** Puts a handler in the place of the one that stood there. */
export function registerCommand<Case extends CommandCase>(
  commandCase: Case,
  handler: CommandHandler<Case>,
  options: Omit<CommandEntry<Case>, "handler"> = {},
): void {
  // The whole entry is replaced, not merged. Whoever registers rewardGrants anew without options
  // also takes away its `urgent` and its `needs`: it is then no longer reported as urgent, and its
  // handler runs without the check for managers.
  commandTable[commandCase] = { handler, ...options } as CommandTable[Case];
}

/**
 * Gives undefined both for a command without a case and for a case that the table doesn't hold, so
 * callers have one test for the two. The cast widens the entry, as the case is known only at run
 * time.
 */
const entryOf = ({ PlayerCommandInternal: { case: commandCase } }: PlayerCommand) =>
  commandCase && (commandTable[commandCase] as CommandEntry<CommandCase> | undefined);

/**
 * An unknown command isn't urgent: executeCommand refuses it before any handler runs, so it leaves
 * no change to save.
 */
export const isUrgent = (command: PlayerCommand): boolean => entryOf(command)?.urgent ?? false;

/**
 * In the table above just applyTrustedPurchaseCommand sets this. A command without an entry
 * doesn't wait.
 */
export const waitsForStart = (command: PlayerCommand): boolean => entryOf(command)?.waitsForStart ?? false;

/** The number of a command's case in the schema; 0 for a command without one. */
export const caseNumber = (command: PlayerCommand): number => caseField(command)?.number ?? 0;

/**
 * Searches the schema by the name that the case has in code. A command without a case matches no
 * field. Though it stands below caseNumber, that one reads it only when called, after the module
 * has loaded.
 */
const caseField = ({ PlayerCommandInternal }: PlayerCommand) =>
  PlayerCommandSchema.fields.find((field) => field.localName === PlayerCommandInternal.case);

/**
 * Every result carries the header of its command. What goes wrong before the handler becomes an
 * error result, but a throw from the handler isn't caught here and reaches the caller, which is
 * why handlers must refuse instead.
 */
export function executeCommand(command: PlayerCommand, context: CommandContext): PlayerCommandResult {
  const { header, PlayerCommandInternal: internal } = command;
  const entry = entryOf(command);
  // Comes first, since the later steps read the entry. A command without a case is reported as
  // case 0.
  if (!entry) return errorResult(header, `No handler registered for command case ${caseNumber(command)}`);
  // Only a missing payload stops here. A message with none of its fields set is still an object
  // and goes on to the handler, which has to judge its content.
  if (!internal.value) {
    // Cuts both ends off the type name, for which the pattern needs its g flag:
    // "game.SetFlagCommand" would become "SetFlag".
    const name = caseField(command)?.message?.typeName.replace(/^game\.|Command$/g, "");
    const message = `${name} payload missing`;
    if (entry.emptyEvent) Stats.Count(entry.emptyEvent, { [StatsProp.message]: message });
    return errorResult(header, message);
  }
  // Checked before the handler starts, because a manager found missing halfway would throw after
  // the player had already been changed.
  const absence = findAbsence(entry.needs);
  if (absence) return errorResult(header, absence);

  // The handler was looked up by the case that also gives the value its type, so the two fit; the
  // compiler can't follow that, hence the cast.
  const outcome = entry.handler(internal.value as never, context);
  // The key `refused` alone tells a refusal from result fields, so no success may carry a field of
  // that name. A handler that returns nothing has succeeded.
  return outcome && "refused" in outcome
    ? errorResult(header, outcome.refused)
    : successResult(header, outcome);
}

/** What reading the first manager says that isn't there yet. */
function findAbsence(needs: (keyof Services)[] = []): string | undefined {
  // Reading a manager that isn't there throws, and the loop ends at the first. The order of
  // `needs` therefore decides which one is reported: with `rewards`, "requirements" comes before
  // "random". Without needs there is nothing to read and nothing is absent.
  try {
    for (const name of needs) void services[name];
  } catch (error) {
    // An empty message would count as no absence, since executeCommand only tests whether the
    // answer is truthy.
    return (error as Error).message;
  }
}
