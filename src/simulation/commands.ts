/*
 * Turns plain arguments into player commands: each maker, directly or through another maker, hands
 * createCommand a command name and a payload and returns what comes back. The makers look up
 * nothing about the player, so whatever a payload leaves out has to be settled when the command
 * runs. Their own work is translation: words become 0 or 1, and ids and times that the payload
 * holds as bigint go through BigInt, which throws on a fraction or NaN. Some makers share a
 * command: the flag makers all end in setFlag, and the admin ones differ by actionType and
 * arguments.
 */
import { AdminActionType } from "../schema/generated/game_pb";
import { type GrantContextType, type GrantRecord, grantContextToProto } from "./grantRecord";
import { createCommand } from "./playerCommand";

// One maker for each thing that can happen to the player's state. What then happens stands in commandTable.ts.

// Match

interface ShipPlacementRecord {
  /**
   * Goes out under another name, shipSize.
   */
  size: number;
  /** Rows and columns count from 1. */
  row: number;
  col: number;
  /** "vertical" or "horizontal". */
  orientation: string;
}

/**
 * The ships keep their order, and rows and columns still count from 1 in the payload. Only the
 * exact text "vertical" gives 1; any other text, "Vertical" included, gives 0. So { size: 3, row:
 * 1, col: 4, orientation: "vertical" } becomes { shipSize: 3, row: 1, col: 4, orientation: 1 }.
 */
export const createSetLastShipLayoutCommand = (placements: readonly ShipPlacementRecord[]) =>
  createCommand("setLastShipLayout", {
    placements: placements.map(({ size, row, col, orientation }) => ({
      shipSize: size,
      row,
      col,
      orientation: orientation === "vertical" ? 1 : 0,
    })),
  });

/** An empty text removes the match's turn. */
export const createSetPlayerTurnStateCommand = (matchId: string, serializedState: string) =>
  createCommand("setPlayerTurnState", { matchId, serializedState });

/**
 * Holds no turn number, so two turn ends of one match have equal payloads and nothing in them
 * tells a repeat from a further turn.
 */
export const createMatchPlayerTurnEndCommand = (matchId: string) =>
  createCommand("matchPlayerTurnEnd", { matchId });

/**
 * What a caller may leave out, passed by name so that nobody has to count positions.
 */
export interface ResolvedMatchOptions {
  /**
   * Left out, it stays undefined in the payload, which is not the same as false.
   */
  isBotMatch?: boolean;
  /**
   * Left out, it becomes 0. It must be a whole number, as BigInt throws on any other.
   */
  opponentPlayerId?: number;
  /**
   * Has no default either: undefined goes on as undefined.
   */
  botDifficultyEtid?: number;
}

/**
 * The result of the player is nested under playerPerformance, the rest lies flat. With ("m1",
 * true, 240, 12) alone, isFtue is false, matchTuningEtid 0 and opponentPlayerId 0n, while
 * isBotMatch and botDifficultyEtid stay undefined. The defaults step in for undefined only; null
 * as the last argument would throw.
 */
export const createResolvedMatchCommand = (
  matchId: string,
  didWin: boolean,
  totalPointsWon: number,
  turnsSubmitted: number,
  isFtue = false,
  matchTuningEtid = 0,
  { isBotMatch, opponentPlayerId = 0, botDifficultyEtid }: ResolvedMatchOptions = {},
) =>
  createCommand("resolvedMatch", {
    matchId,
    playerPerformance: { didWin, totalPointsWon, turnsSubmitted },
    isFtue,
    matchTuningEtid,
    isBotMatch,
    opponentPlayerId: BigInt(opponentPlayerId),
    botDifficultyEtid,
  });

/**
 * The rate is passed on as given, with no check of its range or scale.
 */
export const createIncrementBotStatsCommand = (desiredWinRate: number, didWin: boolean) =>
  createCommand("incrementBotStats", { desiredWinRate, didWin });

/**
 * Callers name only what changed. A field left out reaches the payload as undefined and not as 0.
 */
export interface KorvaneStatsDeltas {
  /** Ships sunk, by size. */
  size1?: number;
  size2?: number;
  size3?: number;
  size4?: number;
  scanned?: number;
  perfectMatch?: number;
  pyrrhicVictory?: number;
  firstStrike?: number;
  /**
   * Unlike the counts, this goes out as lastDeployMethodSet: a value to put in place, not an
   * amount to add.
   */
  lastDeployMethod?: string;
}

/**
 * Maps the short names to the payload's long ones by hand, so a new field in KorvaneStatsDeltas
 * has no effect until it gets a line here. For example, { size2: 1 } fills shipsSunkSize2Delta
 * with 1 and leaves the other eight undefined.
 */
export const createIncrementKorvaneStatsCommand = (deltas: KorvaneStatsDeltas) =>
  createCommand("incrementKorvaneStats", {
    shipsSunkSize1Delta: deltas.size1,
    shipsSunkSize2Delta: deltas.size2,
    shipsSunkSize3Delta: deltas.size3,
    shipsSunkSize4Delta: deltas.size4,
    shipsScannedDelta: deltas.scanned,
    perfectMatchCountDelta: deltas.perfectMatch,
    pyrrhicVictoryCountDelta: deltas.pyrrhicVictory,
    firstStrikeCountDelta: deltas.firstStrike,
    lastDeployMethodSet: deltas.lastDeployMethod,
  });

/** `costEtid` is a template's name, or its id in digits. */
export const createUseScanPowerupCommand = (
  matchId: string,
  costEtid: string,
  costAmount: number,
  direction: string,
  index: number,
) =>
  createCommand("useScanPowerup", {
    matchId,
    costEtid,
    costAmount,
    direction: direction === "col" ? 1 : 0,
    index,
  });

/**
 * The cost is named by text here too, unlike the numeric etids of most other makers. Here the
 * target is a single cell.
 */
export const createUseRepairPowerupCommand = (
  matchId: string,
  costEtid: string,
  costAmount: number,
  row: number,
  col: number,
) => createCommand("useRepairPowerup", { matchId, costEtid, costAmount, row, col });

/**
 * Only the anchor cell is sent; which cells belong to it is not decided here.
 */
export const createUseBombPowerupCommand = (
  matchId: string,
  costEtid: string,
  costAmount: number,
  anchorRow: number,
  anchorCol: number,
) => createCommand("useBombPowerup", { matchId, costEtid, costAmount, anchorRow, anchorCol });

// Duel journey

export const createBeginDuelJourneyMatchCommand = () => createCommand("beginDuelJourneyMatch", {});

/**
 * A draw has its own flag, so playerWon being false does not by itself mean a loss.
 */
export const createDuelJourneyMatchFinishedCommand = (eventId: number, playerWon: boolean, draw: boolean) =>
  createCommand("duelJourneyMatchFinished", { eventId: BigInt(eventId), playerWon, draw });

/**
 * The rewards travel inside the command, so the caller must have settled them before making it.
 */
export const createClaimDuelJourneyRewardsCommand = (eventId: number, rewards: GrantRecord[]) =>
  createCommand("claimDuelJourneyRewards", { eventId: BigInt(eventId), rewards });

/**
 * The id has to become a bigint: journeyOf in duelJourney.ts compares event ids with ===, and
 * there 5 and 5n are never equal.
 */
export const createDuelJourneyReviveCommand = (eventId: number) =>
  createCommand("duelJourneyRevive", { eventId: BigInt(eventId) });

/**
 * The boss goes by a text id, and no event is named with it.
 */
export const createDiscoveredDuelJourneyBossCommand = (bossId: string) =>
  createCommand("discoveredDuelJourneyBoss", { bossId });

/**
 * A new journey starts with configIndex -1, so 0 is an index like the others and can be told from
 * the starting value.
 */
export const createDuelJourneySetConfigIndexCommand = (eventId: number, configIndex: number) =>
  createCommand("duelJourneySetConfigIndex", { eventId: BigInt(eventId), configIndex });

/**
 * Brings no number of lives along, though newJourney needs one: it has to be found when the
 * command runs.
 */
export const createResetDuelJourneyStateCommand = (eventId: number) =>
  createCommand("resetDuelJourneyState", { eventId: BigInt(eventId) });

// Achievements

/** `score` is the increase. */
export const createScoreAchievementCommand = (entityTemplateId: number, score: number) =>
  createCommand("scoreAchievement", { entityTemplateId, score });

/**
 * No tier is named, so which tiers are paid out depends on the state at the time the command runs.
 */
export const createClaimAchievementTierRewardsCommand = (entityTemplateId: number) =>
  createCommand("claimAchievementTierRewards", { entityTemplateId });

export const createAchievementNotificationSeenCommand = (achievementEtid: number) =>
  createCommand("achievementNotificationSeen", { achievementEtid });

/** `refreshTimestamp` in seconds since 1970, here and below; 0 changes nothing. */
export const createClearAchievementGroupCommand = (achievementGroupEtid: number, refreshTimestamp: number) =>
  createCommand("clearAchievementGroup", {
    achievementGroupEtid,
    refreshTimestamp: BigInt(refreshTimestamp),
  });

/**
 * The time must be in whole seconds: BigInt(1750000000.5) throws a RangeError, so milliseconds
 * divided by 1000 have to be rounded first.
 */
export const createActivateAchievementGroupCommand = (
  achievementGroupEtid: number,
  achievementEtids: number[],
  refreshTimestamp: number,
) =>
  createCommand("activateAchievementGroup", {
    achievementGroupEtid,
    achievementEtids,
    refreshTimestamp: BigInt(refreshTimestamp),
  });

/**
 * Takes no score, whereas createScoreAchievementCommand carries an increase.
 */
export const createResetAchievementScoreCommand = (achievementEtid: number) =>
  createCommand("resetAchievementScore", { achievementEtid });

/**
 * The doubled word is no slip: the command itself is called createAchievementState.
 */
export const createCreateAchievementStateCommand = (achievementEtid: number) =>
  createCommand("createAchievementState", { achievementEtid });

/**
 * The id goes under entityTemplateId here, while the other group commands call theirs
 * achievementGroupEtid.
 */
export const createClaimAchievementGroupRewardCommand = (entityTemplateId: number) =>
  createCommand("claimAchievementGroupReward", { entityTemplateId });

/**
 * Both lists travel in one command, so no other command can come between the removal and the
 * addition. Unlike the activation, it carries no refresh time.
 */
export const createReplaceAchievementsInGroupCommand = (
  achievementGroupEtid: number,
  removeAchievementEtids: number[],
  addAchievementEtids: number[],
) =>
  createCommand("replaceAchievementsInGroup", {
    achievementGroupEtid,
    removeAchievementEtids,
    addAchievementEtids,
  });

// Dice collection

export const createBuyOrUpgradeTileCommand = (tileEtid: number) =>
  createCommand("buyOrUpgradeTile", { tileEtid });

export const createEquipTileCommand = (tileEtid: number) => createCommand("equipTile", { tileEtid });

/**
 * The level is named, so a repeated claim asks for the same level again and not for the next one.
 */
export const createClaimCollectionLevelCommand = (collectionLevel: number) =>
  createCommand("claimCollectionLevel", { collectionLevel });

/**
 * Each key holds one tile with its level; a second entry under the same key would replace the
 * first.
 */
export const createSetBotTilesCommand = (botTiles: Record<string, { tileId: number; tileLevel: number }>) =>
  createCommand("setBotTiles", { botTiles });

export const createSetTilesBadgeCommand = (tileCurrEtid: number) =>
  createCommand("setTilesBadge", { tileCurrEtid });

/**
 * Names no tile, unlike createSetTilesBadgeCommand.
 */
export const createClearTilesBadgeCommand = () => createCommand("clearTilesBadge", {});

// Wallet and shop

/** A negative amount spends. */
export const createGrantResourceCommand = (resourceEtid: number, amount: number, source: string) =>
  createCommand("grantResource", { resourceEtid, amount, source });

/**
 * The rewards go on as they are; only the context is translated, from its name to the form the
 * payload uses. A caller who gives none is recorded under "Unknown".
 */
export const createRewardGrantsCommand = (rewards: GrantRecord[], context: GrantContextType = "Unknown") =>
  createCommand("rewardGrants", { rewards, grantContextType: grantContextToProto(context) });

/**
 * Carries neither price nor contents, so both must be looked up when the command runs.
 */
export const createPurchaseShopItemCommand = (shopItemId: string, shopId: number) =>
  createCommand("purchaseShopItem", { shopItemId, shopId });

/**
 * The field name receiptContents matters beyond this command: noteDebt in debts.ts drops whatever
 * bears that name before it stores a command as text. Under another name, whole receipts would be
 * kept on the device.
 */
export const createApplyTrustedPurchaseCommand = (
  entityTemplateId: number,
  receiptContents: string,
  receiptSignature: string,
) => createCommand("applyTrustedPurchaseCommand", { entityTemplateId, receiptContents, receiptSignature });

export const createShopChestCommand = (isRv: boolean) => createCommand("shopChest", { isRv });

export const createShopGemRvCommand = (isHighCpm: boolean) => createCommand("shopGemRv", { isHighCpm });

/**
 * Unused options are sent as 0, not left out. They go by position, so avoiding a prize without
 * forcing one needs two zeros first: (7, 0, 0, 12, 5) avoids 12 with a quantity of 5.
 */
export const createSpinPrizeWheelCommand = (
  prizeWheelEtid: number,
  forcePrizeEtid = 0,
  forcePrizeAmount = 0,
  avoidPrizeEtid = 0,
  avoidQty = 0,
) =>
  createCommand("spinPrizeWheel", {
    prizeWheelEtid,
    forcePrizeEtid,
    forcePrizeAmount,
    avoidPrizeEtid,
    avoidQty,
  });

export const createStartLTOCommand = (ltoEntityTemplateId: number) =>
  createCommand("startLto", { ltoEntityTemplateId });

/**
 * The command is called completeLto. A caller who leaves out didPurchase reports that nothing was
 * bought.
 */
export const createMarkLTOCompleteCommand = (ltoEntityTemplateId: number, didPurchase = false) =>
  createCommand("completeLto", { ltoEntityTemplateId, didPurchase });

// Ads

export const createRecordForcedInterstitialViewedCommand = (
  placementId: string,
  entityTemplateId: number,
  adsStepCount: number,
) => createCommand("viewedInterstitial", { placementId, entityTemplateId, adsStepCount });

export const createLogRewardedVideoSeenCommand = (source: string, viewId: string) =>
  createCommand("logRewardedVideoSeen", { source, viewId });

/**
 * observedCpm goes on unconverted. In earnings.ts, recordAdRevenue counts such a value in US
 * dollars for a thousand impressions.
 */
export const createLogAdRevenueCommand = (categoryName: string, observedCpm: number, isHighCpm: boolean) =>
  createCommand("logAdRevenue", { categoryName, observedCpm, isHighCpm });

export const createLogHighCpmCommand = (isRv: boolean) => createCommand("logHighCpm", { isRv });

// Sessions, flags, levels

export const createStartSessionCommand = () => createCommand("startSession", {});

/**
 * Carries no duration: the time to bank has to be worked out when the command runs.
 */
export const createBankSessionTimeCommand = () => createCommand("bankSessionTime", {});

/** `dauIndex`: the day, counted from 1970. */
export const createLogDAUCommand = (dauIndex: number) => createCommand("logDau", { dauIndex });

/** A flag with the value 0 is not set. */
export const createSetFlagCommand = (flagName: string, flagValue = 1) =>
  createCommand("setFlag", { flagName, flagValue });

/**
 * Relies on the default flagValue of 1. The name is the only link to whoever reads the flag, so it
 * must match theirs letter for letter.
 */
export const createMarkAccountSetupCompleteCommand = () => createSetFlagCommand("account_setup_complete");

export const createMarkAvatarPickedCommand = () => createSetFlagCommand("avatar_picked");

export const createAcknowledgeLevelUpCommand = (levelConfigId: number) =>
  createCommand("acknowledgeLevelUp", { levelConfigId });

/**
 * A value of 0 is sent like any other; to remove an entry there is
 * createClearEngagementModValueCommand.
 */
export const createSetEngagementModValueCommand = (id: string, value: number) =>
  createCommand("setEngagementModValue", { id, value });

export const createClearEngagementModValueCommand = (id: string) =>
  createCommand("clearEngagementModValue", { id });

export const createForceResetAllEngagementModValuesCommand = () =>
  createCommand("forceResetAllEngagementModValues", {});

// Developer tools

/** The variant of each experiment named replaces all earlier ones. */
export const createSetExperimentOverridesCommand = (overrides: Record<string, number>) =>
  createCommand("setExperimentOverrides", { newExperimentState: overrides });

/**
 * The action is chosen by its name in stringArgument. Without a number, intArgument is undefined,
 * which can be told from 0.
 */
export const createAdminDevActionCommand = (actionName: string, intArgument?: number) =>
  createCommand("admin", {
    actionType: AdminActionType.AdminActionTypeDevAction,
    stringArgument: actionName,
    intArgument,
  });

/** The amount is added when the command runs, so that quick presses add up. */
export const createAdminGrantResourceCommand = (resourceEtid: number, amount: number) =>
  createCommand("admin", {
    actionType: AdminActionType.AdminActionTypeGrantResource,
    intArgument: resourceEtid,
    intArgument2: amount,
  });

/**
 * Runs as a developer action picked by the text "SetResourceValue", not as a grant. The arguments
 * sit in the same places as in createAdminGrantResourceCommand, so with the wrong actionType a
 * value to set would be taken for an amount to add.
 */
export const createAdminSetResourceCommand = (resourceEtid: number, value: number) =>
  createCommand("admin", {
    actionType: AdminActionType.AdminActionTypeDevAction,
    stringArgument: "SetResourceValue",
    intArgument: resourceEtid,
    intArgument2: value,
  });
