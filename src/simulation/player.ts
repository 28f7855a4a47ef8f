/*
 * Wraps the saved player message and gives the rest of the game methods to read and change it. No
 * state is held beside `proto`, so writing that message out saves everything and reading it back
 * restores it. Wallet, dice parts and earnings are worked out in modules of their own, which
 * receive `proto` and change it directly. Factors for engagement take another way: they are
 * calculated here but stored through a queued command.
 */
import { create, toBinary } from "@bufbuild/protobuf";
import { Log } from "../core/log";
import { services } from "../core/services";
import { DAY_MS } from "../core/timeUnits";
import { runtime } from "../platform/runtime";
import { fromBytes, fromJsonText, toJsonText } from "../schema/forms";
import {
  CosmeticsStateSchema,
  type EngagementModComponent,
  type PlayerHistory,
  PlayerHistorySchema,
  PlayerSchema,
  type Player as PlayerState,
  PlayerStatisticsSchema,
} from "../schema/generated/game_pb";
import { timestampFromMs, timestampToMs } from "../schema/timestamp";
import { createSetEngagementModValueCommand } from "./commands";
import * as earnings from "./earnings";
import { engagementFactor } from "./engagement";
import type { GrantContext } from "./grantRecord";
import { markPlayerChanged } from "./playerChanges";
import { grantTilePart } from "./tileParts";
import * as wallet from "./wallet";

/** The names by which content asks for what a player has done. */
const historyValues: Record<string, keyof PlayerHistory> = {
  BonusWords: "totalBonusWordsFound",
  AdsSeen: "forcedInterstitialsSeen",
  TotalWordsFound: "totalWordsFound",
  TotalStagesCompleted: "totalStagesCompleted",
  TotalLevelsCompleted: "totalLevelsCompleted",
  StarsEarned: "starsEarned",
  LifetimeCoinsEarned: "lifetimeCoinsEarned",
  ShufflesUsed: "shufflesUsed",
  SingleLetterRevealsUsed: "singleLetterRevealsUsed",
  SessionCount: "sessionCount",
  RvsSeen: "rvsSeen",
};

/** The player: everything there is to know stands in `proto`, which is what gets saved. */
export class Player {
  /**
   * Keeps the given message itself and not a copy, so changes made through the player show in it,
   * and the other way round.
   */
  constructor(readonly proto: PlayerState) {}

  /**
   * The history exists from the start, because `beginSession` counts sessions only where there is
   * one. The random seed is drawn once here and saved; loot streams take their own start from it.
   */
  static create(id: number, now: Date): Player {
    return new Player(
      create(PlayerSchema, {
        id: BigInt(id),
        lastEntityId: 100n,
        installDate: timestampFromMs(now.getTime()),
        playerHistory: {},
        globalRngSeed: Math.floor(runtime.random() * 2_147_483_646),
      }),
    );
  }

  static fromBinary(bytes: Uint8Array): Player {
    return new Player(fromBytes(PlayerSchema, bytes));
  }

  static fromJson(text: string): Player {
    return new Player(fromJsonText(PlayerSchema, text));
  }

  toBinary(): Uint8Array {
    return toBinary(PlayerSchema, this.proto);
  }

  toJson(): string {
    return toJsonText(PlayerSchema, this.proto);
  }

  // Who the player is

  get id() {
    // The message holds a bigint. As a number the id is exact up to 2 ** 53.
    return Number(this.proto.id);
  }
  get installDate() {
    return new Date(timestampToMs(this.proto.installDate));
  }
  get loginCount() {
    return this.proto.loginCount;
  }
  get highestLevelCompleted() {
    return this.proto.highestLevelCompleted;
  }
  /** Last active day, in days since 1970. */
  get dauDate() {
    return this.proto.dauDate;
  }
  get dauCount() {
    return this.proto.dauCount;
  }
  get hasCompletedAccountSetup() {
    return this.checkFlag("account_setup_complete");
  }
  get hasPickedAvatar() {
    return this.checkFlag("avatar_picked");
  }

  // Flags and counters

  checkFlag(name: string): boolean {
    // A flag that was never set and one that was set to 0 both read as false.
    return (this.proto.flags[name] ?? 0) !== 0;
  }

  /** `setPlayerFlag` also brings it to the cloud at once. */
  setFlag(name: string, value = 1): void {
    this.proto.flags[name] = value;
    // Comes after the write, so whoever reads in answer to it finds the new value. Code that
    // writes to `proto.flags` directly has to announce the change itself.
    markPlayerChanged();
  }

  /** What somebody owed the player: a store for this transaction, or the service for this claim. */
  hasReceived(debt: string): boolean {
    // Debts share the flags with everything else; the prefix keeps them apart. `noteReceived` must
    // get the very same text, or the debt looks open and could be paid twice.
    return this.checkFlag(`received_${debt}`);
  }
  noteReceived(debt: string): void {
    this.setFlag(`received_${debt}`);
  }

  getCounter(name: string): number {
    // A name that was never counted reads as 0, so counters need no setup.
    return this.proto.counters[name] ?? 0;
  }

  incrementCounter(name: string, by = 1): void {
    this.proto.counters[name] = this.getCounter(name) + by;
    markPlayerChanged();
  }

  // What the player has done

  get playerHistory() {
    // Reading this creates a missing history and stores it in `proto`, so the getter can change
    // what gets saved. The shorter getters below, such as `rvsSeen`, read with `?.` and leave a
    // missing history missing.
    this.proto.playerHistory ??= create(PlayerHistorySchema);
    return this.proto.playerHistory;
  }
  get playerStats() {
    this.proto.playerStats ??= create(PlayerStatisticsSchema);
    return this.proto.playerStats;
  }
  get totalLevelsCompleted() {
    return this.proto.playerHistory?.totalLevelsCompleted ?? 0;
  }
  get forcedInterstitialsSeen() {
    return this.proto.playerHistory?.forcedInterstitialsSeen ?? 0;
  }
  get rvsSeen() {
    return this.proto.playerHistory?.rvsSeen ?? 0;
  }
  get turnsCompleted() {
    return this.proto.turnsCompleted;
  }

  /**
   * Content passes the name as text, so a wrong one cannot be ruled out: it is logged and reads as
   * 0. `Number` also turns a bigint field into a plain number.
   */
  getHistoryValue(name: string): number {
    const field = historyValues[name];
    if (!field) {
      Log.Warn(`[Player] unknown history value "${name}"`);
      return 0;
    }
    return Number(this.proto.playerHistory?.[field] ?? 0);
  }

  /**
   * Rounded to whole turns: 1, 4 and 9 give 14 / 3, so 5. Without recorded days,
   * `dailyTurnsCompleted` stands in. Engagement does not use this average but gets the list of
   * days itself.
   */
  getAverageDailyTurns(): number {
    const { recentDaysTurnsPlayed: days, dailyTurnsCompleted } = this.proto;
    if (days.length === 0) return dailyTurnsCompleted;
    return Math.round(days.reduce((sum, turns) => sum + turns, 0) / days.length);
  }

  getBotGamesPlayed(winRate: number): number {
    return this.proto.gamesPlayedByBotWinRate[winRate] ?? 0;
  }

  getBotGamesWon(winRate: number): number {
    return this.proto.gamesWonByBotWinRate[winRate] ?? 0;
  }

  /** The turn that the player left unfinished in a match. */
  getPlayerTurnState(matchId: string): string | null {
    // An empty text counts as no unfinished turn, hence `||` and not `??`.
    return this.proto.playerTurnStates[matchId] || null;
  }

  // Sessions and ads

  beginSession(): void {
    // Logins are counted in any case, sessions just where a history exists; none is created here.
    if (this.proto.playerHistory) this.proto.playerHistory.sessionCount++;
    this.proto.loginCount++;
  }

  /** Play time banked so far. */
  get sessionSeconds() {
    return Number(this.proto.sessionSeconds);
  }

  /** Up to here play time has been banked. */
  getSessionTime(): Date | null {
    // Null until `setSessionTime` has been called for the first time, which tells "not yet banked"
    // from a real date.
    return this.proto.sessionTime ? new Date(timestampToMs(this.proto.sessionTime)) : null;
  }

  setSessionTime(time: Date): void {
    this.proto.sessionTime = timestampFromMs(time.getTime());
  }

  get adFreeUntilMs() {
    return timestampToMs(this.proto.adFreeDate);
  }

  areAdsCurrentlyDisabled(): boolean {
    // At the exact millisecond of the end, ads are back, in step with 0 days remaining below.
    return this.adFreeUntilMs > services.time.nowMs;
  }

  getAdFreeDaysRemaining(): number {
    // Any started day counts as a whole one: an hour left shows 1, a day and an hour show 2. An
    // end in the past gives 0.
    return Math.max(0, Math.ceil((this.adFreeUntilMs - services.time.nowMs) / DAY_MS));
  }

  // Engagement

  /** Scales a goal by how much the player has played of late. */
  getValueModifiedByEngagement(value: number, templateId: number, key = "dau"): number {
    // The test is for `undefined`, so a factor of 0 does apply and gives 0. Otherwise the product
    // is rounded to a whole number: 10 times 0.25 is 2.5 and becomes 3.
    const factor = this.tryGetEngagementModValue(templateId, key);
    return factor === undefined ? value : Math.round(value * factor);
  }

  /** A factor once found stays, unless `force` asks for a new one. */
  tryGetEngagementModValue(templateId: number, key: string, force = false): number | undefined {
    // Stored by key alone. Two templates that share a key also share the factor that was found
    // first, so goals that should scale apart need different keys.
    const stored = this.proto.engagementModValues[key];
    if (stored !== undefined && !force) return stored;
    const component = services.content.getTemplateById(templateId)?.components.engagementMod;
    const factor = component && this.evaluateEngagementMod(component);
    if (factor !== undefined) {
      // The factor is returned at once, but it is stored when the command runs. Until then another
      // call calculates and queues it again. A command that fails is ignored: the caller has its
      // value, and a later call tries anew.
      services.simulation.enqueue(createSetEngagementModValueCommand(key, factor)).catch(() => {});
    }
    return factor;
  }

  /**
   * Skips the stored factor but does not remove it: when none can be calculated now, the old one
   * stays and the next normal call returns it.
   */
  forceRefreshEngagementModValue(templateId: number, key: string): number | undefined {
    return this.tryGetEngagementModValue(templateId, key, true);
  }

  /**
   * Undefined when the requirements are not met, which callers take as "leave the goal alone".
   * This only calculates; storing is up to `tryGetEngagementModValue`.
   */
  evaluateEngagementMod(component: EngagementModComponent): number | undefined {
    const { success } = services.requirements.checkRequirements(
      component.requirements,
      this,
      services.time.now,
    );
    return success ? engagementFactor(component, this.proto.recentDaysTurnsPlayed) : undefined;
  }

  // Wallet

  /** Neither bounds nor expiring units: what stands in the wallet. */
  getWalletBalance(id: number) {
    // Here and in the wallet methods that follow, `proto` is handed to the functions in `wallet`.
    // No amount or date is checked on this side, so rules about them belong there.
    return wallet.getWalletBalance(this.proto, id);
  }
  getPermanentResourceValue(id: number) {
    return wallet.getPermanentResourceValue(this.proto, id);
  }
  getResourceValueWithExpiring(id: number, time?: Date) {
    return wallet.getResourceValueWithExpiring(this.proto, id, time);
  }
  getExpiringResourceValue(id: number, time: Date) {
    return wallet.getExpiringResourceValue(this.proto, id, time);
  }
  setResourceValue(id: number, value: number) {
    wallet.setResourceValue(this.proto, id, value);
  }
  /** A negative amount spends; the caller checks before whether the player can afford it. */
  grantResource(id: number, amount: number, time?: Date, context?: GrantContext) {
    wallet.grantResource(this.proto, id, amount, time, context);
  }
  grantExpiringResource(id: number, count: number, time: Date, seconds: number, context?: GrantContext) {
    return wallet.grantExpiringResource(this.proto, id, count, time, seconds, context);
  }
  consumeExpiringResource(id: number, time: Date) {
    return wallet.consumeExpiringResource(this.proto, id, time);
  }
  flushAndSortExpiringWallet(time: Date) {
    wallet.flushAndSortExpiringWallet(this.proto, time);
  }
  grantResourceDiscount(id: number, percentage: number, time: Date, seconds: number) {
    wallet.grantResourceDiscount(this.proto, id, percentage, time, seconds);
  }

  // Dice collection

  get cosmeticsState() {
    // Null for a player who has no cosmetics yet; looking does not create any. Use it to read, and
    // `ensureCosmeticsState` before a write.
    return this.proto.cosmeticsState ?? null;
  }
  ensureCosmeticsState() {
    // The new state is put into `proto` at once, so what the caller changes in it gets saved.
    this.proto.cosmeticsState ??= create(CosmeticsStateSchema);
    return this.proto.cosmeticsState;
  }
  grantTilePart(tileId: number, parts: number, collectionLevelIncrease: number) {
    return grantTilePart(this.proto, tileId, parts, collectionLevelIncrease);
  }

  // Earnings

  get lifetimeSpendCents() {
    return this.proto.lifetimeSpendCents;
  }
  get lifetimeSpendSubscriptionCents() {
    return this.proto.lifetimeSpendSubscriptionCents;
  }
  /** Has ever paid, however little. */
  get isPayer() {
    // Purchases and subscriptions both count, revenue from ads does not. A single cent is enough.
    return this.lifetimeSpendCents + this.lifetimeSpendSubscriptionCents > 0;
  }
  get lifetimeAdsRevDollars() {
    return this.proto.lifetimeAdsRevDollars;
  }
  get totalLifetimeIapSpendDollars() {
    return this.lifetimeSpendCents / 100;
  }
  get totalLifetimeSubscriptionSpendDollars() {
    return this.lifetimeSpendSubscriptionCents / 100;
  }
  get totalLifetimeValueDollars() {
    // The cents are added up before the division, and the ad revenue, already in dollars, comes
    // after it. 499 and 999 cents with 0.50 dollars from ads make 14.98 + 0.50 = 15.48.
    return (this.lifetimeSpendCents + this.lifetimeSpendSubscriptionCents) / 100 + this.lifetimeAdsRevDollars;
  }
  trackPurchase(templateName: string, priceCents: number) {
    // Prices are passed in cents, unlike the dollar totals above.
    earnings.trackPurchase(this.proto, templateName, priceCents);
  }
  getIAPPurchaseCount() {
    return earnings.getIAPPurchaseCount(this.proto);
  }
  recordAdRevenue(category: string, cpm: number, time: Date, isHighCpm: boolean) {
    earnings.recordAdRevenue(this.proto, category, cpm, time, isHighCpm);
  }
  getAverageCPM(key: string, n?: number) {
    return earnings.getAverageCPM(this.proto, key, n);
  }
}
