/*
 * Keeps the player's view of timed events in signals: the catalog, the player's own state and the
 * leaderboards. init has to run first, as it opens the stored claims and fills the signals from
 * the service's first answer; until then requests yield null or false. Requests go through
 * postEventCommand, which takes over the participant that an answer brings. Prize claims take a
 * longer way through an outbox, which first asks the service and then has the simulation pay, so
 * that a claim cut off halfway can be taken up again.
 */
import { signal } from "@preact/signals";
import { KeptMap } from "../../core/keptMap";
import { Log } from "../../core/log";
import { Outbox } from "../../core/outbox";
import { type Json, safeDict, safeDictList, safeNumber } from "../../core/records";
import { services } from "../../core/services";
import { HOUR_MS } from "../../core/timeUnits";
import { runtime } from "../../platform/runtime";
import type { Grant } from "../../schema/generated/game_pb";
import { createRewardGrantsCommand } from "../../simulation/commands";
import { playerSeal } from "../../simulation/playerSeal";
import { resolveMembers } from "../social/leaderboard";
import type { BaseSocialCommand } from "../social/socialCommand";
import type { SocialManager } from "../social/socialManager";
import {
  ClaimEventRewardCommand,
  ClaimEventThresholdCommand,
  type EventAnswer,
  type EventClaimAnswer,
  GlobalRegisterEventCommand,
  IncrementScoreEventCommand,
  RefreshEventLeaderboardCommand,
  RegisterForEventCommand,
} from "./eventCommands";
import {
  type EventCatalog,
  EventInstance,
  type EventLeaderboard,
  type EventParticipant,
  type EventState,
  parseEventCatalog,
  parseEventConfiguration,
  parseEventLeaderboard,
  parseEventParticipant,
} from "./eventRecords";
import { getRewardForPosition } from "./rewardTiers";

declare module "../../simulation/outside" {
  interface Events extends EventManager {}
}

type Leaderboards = ReadonlyMap<number, EventLeaderboard>;

interface PrizeClaim extends Pick<EventClaimAnswer, "rank" | "eventInfo" | "rewardTier"> {
  success: boolean;
  /** What the player has won and has by now: of a chest what lay in it. */
  grants: Grant[];
}

/**
 * One object returned for every claim that brings nothing, so callers must not change it or its
 * grants.
 */
const noPrize: PrizeClaim = { success: false, rank: -1, eventInfo: null, rewardTier: null, grants: [] };

const TEST_EVENT_ID = 99_999;

/** What runs for a while: who takes part, how they stand, what they win. The service counts; this keeps what it says. */
export class EventManager {
  private readonly events = signal<EventCatalog | null>(null);
  private readonly me = signal<EventParticipant | null>(null);
  private readonly leaderboards = signal<Leaderboards>(new Map());
  private readonly teamLeaderboards = signal<Leaderboards>(new Map());
  private readonly claims = new Outbox<number, true, EventClaimAnswer, PrizeClaim>({
    // A refusal of a first request stands. After a repeated one it may only mean that an earlier
    // request was paid and its answer lost, so findPaidPrize looks into it.
    ask: async (eventId, _, isRepeated) => {
      const answer = await this.postEventCommand(new ClaimEventRewardCommand(eventId));
      return answer && !answer.successful && isRepeated ? this.findPaidPrize(eventId, answer) : answer;
    },
    settle: async ({ successful, rank, eventInfo, rewardTier }, eventId) => {
      if (!successful) return noPrize;
      const won = rewardTier?.getGrantProtos() ?? [];
      // The debt is named after the event, so a claim settled again after a restart names the same
      // debt instead of a new one. A prize without grants skips the simulation and still succeeds,
      // because an empty list is truthy; a falsy result of payDebt is passed on in place of a
      // success.
      const command = createRewardGrantsCommand(won, "Event");
      const grants = won.length > 0 ? await services.simulation.payDebt(`event_${eventId}`, command) : won;
      return grants && { success: true, rank, eventInfo, rewardTier, grants };
    },
  });
  /** The service remembers an event for those who joined it. These owe something to a player who never had to. */
  private readonly kept = new KeptMap<number, Json>(playerSeal);
  /** Of the catalog, as the service sent them. */
  private records: Json[] = [];
  private social?: SocialManager;

  /** Told when the names of a leaderboard have come. */
  onLeaderboardUpdated?: ((eventId: number, leaderboard: EventLeaderboard) => void) | null;

  /**
   * Needs both halves: a catalog without a participant, or the reverse, leaves events switched
   * off.
   */
  get enabled(): boolean {
    return this.catalog !== null && this.participant !== null;
  }
  get catalog(): EventCatalog | null {
    return this.events.value;
  }
  get participant(): EventParticipant | null {
    return this.me.value;
  }
  get hasRegistered(): boolean {
    return this.participant?.hasRegistered ?? false;
  }

  async init(social: SocialManager, answer: Json): Promise<boolean> {
    this.social = social;
    const me = social.currentProfile?.playerId ?? 0;
    // Both stores are opened before the check for EventInit, so they are there even when the
    // service sends no events. The player's id in the name keeps two accounts on one device apart.
    this.claims.open(`__player_${me}_event_claims`);
    this.kept.open(`__player_${me}_kept_events`);
    const state = safeDict(answer, "EventInit");
    if (!state) {
      Log.Info("[EventManager] no EventInit in init response — disabled");
      return false;
    }
    const participant = safeDict(state, "MyEventState");
    const catalog = safeDict(state, "Catalog");
    this.me.value = participant && parseEventParticipant(participant);
    // Kept records come first, so for an event that the service still sends as well, keep() finds
    // the kept copy. Without a Catalog the signal becomes null, whatever has been kept.
    this.records = [...this.kept.values(), ...safeDictList(catalog ?? {}, "ActiveEvents")];
    this.events.value = catalog && parseEventCatalog({ ActiveEvents: this.records });
    // Has to follow the catalog: parseLeaderboards looks each event up there to learn whether it
    // has ended.
    this.leaderboards.value = this.parseLeaderboards(safeDictList(state, "Leaderboards"));
    this.teamLeaderboards.value = this.parseLeaderboards(safeDictList(state, "TeamLeaderboards"));
    Log.Info(
      `[EventManager] initialized — events=${this.catalog?.size ?? 0}, active=${this.getActiveEvents().length}, registered=${this.hasRegistered}`,
    );
    return this.enabled;
  }

  private parseLeaderboards(records: Json[]): Leaderboards {
    const me = this.social?.currentProfile?.playerId ?? -1;
    // Undefined for a leaderboard whose event isn't in the catalog.
    const isOver = (record: Json) => this.getEventById(safeNumber(record, "EventId"))?.hasEnded;
    const leaderboards = records.map((record) => parseEventLeaderboard(record, me, isOver(record)));
    // Boards without a usable event id, which come out negative, are dropped. If two have the same
    // id, the later one wins.
    return new Map(
      leaderboards
        .filter(({ eventId }) => eventId >= 0)
        .map((leaderboard) => [leaderboard.eventId, leaderboard]),
    );
  }

  // What runs

  getActiveEvents(): EventInstance[] {
    return this.allEvents.filter((event) => event.hasStarted && !event.hasEnded);
  }
  getUpcomingEvents(): EventInstance[] {
    return this.allEvents.filter((event) => !event.hasStarted);
  }
  getEndedEvents(): EventInstance[] {
    return this.allEvents.filter((event) => event.hasEnded);
  }
  getEventById(eventId: number): EventInstance | null {
    return this.catalog?.get(eventId) ?? null;
  }
  isRunning(eventId: number): boolean {
    return this.getActiveEvents().some(({ uniqueId }) => uniqueId === eventId);
  }
  /** Whether the event is still needed, though the service may have forgotten it by the next run. */
  keep(eventId: number, isNeeded: boolean): void {
    const record = this.records.find((candidate) => safeNumber(candidate, "UniqueId") === eventId);
    // An event without a record, such as the injected test event, can't be kept: it takes the
    // other branch even when needed. The change shows in the catalog only after the next init.
    if (isNeeded && record) this.kept.set(eventId, record);
    else this.kept.delete(eventId);
  }
  private get allEvents(): EventInstance[] {
    return [...(this.catalog?.values() ?? [])];
  }

  // How the player stands

  getEventState(eventId: number): EventState | null {
    return this.participant?.activeEventState.get(eventId) ?? null;
  }
  isRegisteredForEvent(eventId: number): boolean {
    return this.getEventState(eventId) !== null;
  }
  /** Won and not theirs yet. What the service has paid without the player hearing of it counts too. */
  hasUnclaimedPrize({ uniqueId, hasEnded, configuration }: EventInstance): boolean {
    const state = this.getEventState(uniqueId);
    const rank = this.getFinalRank(uniqueId);
    // An unknown rank counts as a possible prize, so the player may ask. Once the rank is final it
    // must have a tier: rank -1 gives true, rank 12 without a tier gives false. A claimed event
    // still counts while its claim lies in the outbox.
    return (
      hasEnded &&
      state !== null &&
      (!state.claimed || this.claims.has(uniqueId)) &&
      (rank < 0 || getRewardForPosition(configuration.rewards.prizeTiers, rank) !== null)
    );
  }
  /** Counted from 0; -1 as long as it isn't known. */
  getFinalRank(eventId: number): number {
    const leaderboard = this.getLeaderboard(eventId);
    // A provisional rank is withheld, since it could still change and would name the wrong prize.
    return leaderboard?.isFinal ? leaderboard.myRank : -1;
  }
  getLeaderboard(eventId: number): EventLeaderboard | null {
    return this.leaderboards.value.get(eventId) ?? null;
  }
  getTeamLeaderboard(eventId: number): EventLeaderboard | null {
    return this.teamLeaderboards.value.get(eventId) ?? null;
  }

  // Requests

  async globalRegister(): Promise<boolean> {
    Log.Info("[EventManager] global-registering for events");
    return this.ask(new GlobalRegisterEventCommand());
  }

  async registerForEvent(eventId: number): Promise<boolean> {
    Log.Info(`[EventManager] registering for event ${eventId}`);
    return this.ask(new RegisterForEventCommand(eventId));
  }

  async incrementScore(
    eventId: number,
    scoreName: string,
    amount: number,
    teamLimit = false,
  ): Promise<boolean> {
    // Nothing is sent for zero or less, and the caller gets the same false as for a refusal.
    if (amount <= 0) return false;
    Log.Info(`[EventManager] incrementing score for event ${eventId}: ${scoreName} +${amount}`);
    return this.ask(new IncrementScoreEventCommand(eventId, scoreName, amount, teamLimit));
  }

  async refreshLeaderboard(eventId: number): Promise<boolean> {
    Log.Info(`[EventManager] refreshing leaderboard for event ${eventId}`);
    const me = this.social?.currentProfile?.playerId ?? 0;
    const isOver = this.getEventById(eventId)?.hasEnded ?? false;
    const answer = await this.postEventCommand(new RefreshEventLeaderboardCommand(eventId, me, isOver));
    if (answer?.teamLeaderboard) {
      // Signals notify only when the value is a different object, so the map is copied, not
      // changed in place.
      this.teamLeaderboards.value = new Map(this.teamLeaderboards.value).set(eventId, answer.teamLeaderboard);
    }
    if (answer?.leaderboard) {
      // The standings are published before the names are fetched, so they can be drawn at once.
      // resolveLeaderboardProfiles then publishes them again.
      this.leaderboards.value = new Map(this.leaderboards.value).set(eventId, answer.leaderboard);
      await this.resolveLeaderboardProfiles(answer.leaderboard);
    }
    return answer?.successful ?? false;
  }

  /** Who asks again while a claim is on its way gets nothing: a prize is shown once. */
  async claimEventReward(eventId: number): Promise<PrizeClaim> {
    Log.Info(`[EventManager] claiming reward for event ${eventId}`);
    // Must be read before send, which puts this very claim on its way. Later callers wait for the
    // same claim but get noPrize, even when it succeeds.
    const isFirst = !this.claims.isOnItsWay(eventId);
    const claim = await this.claims.send(eventId, true);
    if (!claim || !isFirst) return noPrize;
    if (claim.success) Log.Info(`[EventManager] claimed event ${eventId} — rank=${claim.rank}`);
    return claim;
  }

  /** The service pays once. Where its answer got lost, the final standings say what the player has won. */
  private async findPaidPrize(eventId: number, refusal: EventClaimAnswer): Promise<EventClaimAnswer | null> {
    const eventInfo = this.getEventById(eventId);
    // Only an event that the participant's state marks as claimed can have been paid; otherwise
    // the refusal is genuine.
    if (!eventInfo || !this.getEventState(eventId)?.claimed) return refusal;
    if (this.getFinalRank(eventId) < 0) await this.refreshLeaderboard(eventId);
    const rank = this.getFinalRank(eventId);
    // Null instead of the refusal: without final standings it is still open what was won, and a
    // refusal would settle the claim as no prize.
    if (rank < 0) return null;
    const rewardTier = getRewardForPosition(eventInfo.configuration.rewards.prizeTiers, rank);
    // The refusal is turned into a success, with the prize worked out from the known tiers. Rank
    // 0, for example, gets the tier for first place.
    return { ...refusal, successful: true, rank, eventInfo, rewardTier };
  }

  async claimThresholdReward(eventId: number, threshold: number): Promise<boolean> {
    Log.Info(`[EventManager] claiming threshold ${threshold} for event ${eventId}`);
    return this.ask(new ClaimEventThresholdCommand(eventId, threshold));
  }

  private async ask(command: BaseSocialCommand<EventAnswer>): Promise<boolean> {
    return (await this.postEventCommand(command))?.successful ?? false;
  }

  async postEventCommand<Answer extends EventAnswer>(
    command: BaseSocialCommand<Answer>,
  ): Promise<Answer | null> {
    if (!this.social) {
      Log.Warn("[EventManager] not initialized");
      return null;
    }
    const { response } = await this.social.postCommand(command);
    // An answer without a readable state leaves the last known participant in place, so a failed
    // request never signs the player out of events.
    if (response?.updatedParticipant) this.me.value = response.updatedParticipant;
    return response ?? null;
  }

  /** The members are changed in place, and whoever draws a leaderboard draws it anew. */
  async resolveLeaderboardProfiles(leaderboard: EventLeaderboard): Promise<void> {
    // An empty board returns early, so onLeaderboardUpdated isn't called for it.
    if (!this.social || leaderboard.members.length === 0) return;
    const { eventId } = leaderboard;
    await resolveMembers(this.social, leaderboard, "[EventManager]", ` for event ${eventId}`);
    // The boards inside are the same objects; only the new map makes the signal report the names
    // filled in.
    this.leaderboards.value = new Map(this.leaderboards.value);
    this.onLeaderboardUpdated?.(eventId, leaderboard);
  }

  /** For developers: an event that runs for a day, on this device alone. */
  injectTestEvent(): void {
    const now = runtime.now();
    const event = new EventInstance(
      TEST_EVENT_ID,
      new Date(now - HOUR_MS),
      new Date(now + 24 * HOUR_MS),
      "Test League Event",
      parseEventConfiguration({ Scoring: { PrimaryScoreName: "WinMatch" } })!,
    );
    // Works without init as well: a missing catalog starts out empty, and the next line adds a
    // registered participant only where there is none. The event began an hour ago, so it is
    // active at once. The next init that brings EventInit replaces the catalog and drops it.
    this.events.value = new Map(this.catalog ?? []).set(TEST_EVENT_ID, event);
    this.me.value ??= parseEventParticipant({ Registered: true, ParticipantId: 1 });
    Log.Info(`[EventManager] injected test event id=${TEST_EVENT_ID}`);
  }
}
