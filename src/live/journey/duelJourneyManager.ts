/*
 * Chooses the journey event to show, draws its ladder of matches and turns what the player does
 * into simulation commands. Progress, lives and claimed rewards are read from the player's stored
 * state; only the drawn ladders and the event of a match in play are held here. Questions about
 * standing go through getEventInstance to getPosition, which joins the stored progress with the
 * ladder's length. A match starts with beginMatch, which pins the event, and ends with
 * handleMatchComplete, which reports the result, releases the pin and calls keepForLater.
 */
import { Log } from "../../core/log";
import { nextWindowMomentAtOrAfter } from "../../core/notifications/daytimeWindow";
import { services } from "../../core/services";
import { Stats } from "../../core/stats/stats";
import { Loc } from "../../core/texts/loc";
import { HOUR_MS } from "../../core/timeUnits";
import type {
  DuelJourneyLocalComponent,
  DuelJourneyLocalState,
  PlayerCommandResult,
} from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import {
  createBeginDuelJourneyMatchCommand,
  createClaimDuelJourneyRewardsCommand,
  createDiscoveredDuelJourneyBossCommand,
  createDuelJourneyMatchFinishedCommand,
  createDuelJourneyReviveCommand,
  createDuelJourneySetConfigIndexCommand,
  createResetDuelJourneyStateCommand,
} from "../../simulation/commands";
import { journeyOf, newJourney } from "../../simulation/duelJourney";
import { isFeatureOpen, meetsAll } from "../../simulation/featureGate";
import { gameState } from "../../simulation/gameState";
import { setPlayerFlag } from "../../simulation/setPlayerFlag";
import type { EventInstance } from "../events/eventRecords";
import type { DuelJourneyConfiguration } from "./journeyConfiguration";
import { type BossCharacter, generateLadder, type JourneyLevel } from "./ladder";

/**
 * Types only: DuelJourney in that module takes on the members of the manager. As the class has
 * private fields, nothing but the class or a subclass fits the interface.
 */
declare module "../../simulation/outside" {
  interface DuelJourney extends DuelJourneyManager {}
}

/**
 * In coins, for when no band of the configuration fits the levels left.
 */
const DEFAULT_REVIVE_COST = 10;
const ENDING_NOTICE_MS = 5 * HOUR_MS;
const SEEN_FLAG = "duel_journey_seen_event";

export const bossIconPath = (icon: string) => `/assets/duel-journey/${icon}.png`;
export const bossBkgPath = (icon: string) => `/assets/duel-journey/${icon}Bkg.png`;

interface Ladder {
  levels: JourneyLevel[];
  /** -1 for the usual one. */
  overrideIndex: number;
}

/**
 * An event for which this is null is dropped by journeysIn and gets no ladder.
 */
const configurationOf = (event: EventInstance | null): DuelJourneyConfiguration | null =>
  event?.configuration.scope.djConfig ?? null;

/** A ladder of bot matches that runs as an event: a loss costs a life, and the boss waits at the top. */
export class DuelJourneyManager {
  /**
   * By the uniqueId of the event. Nothing is taken out again, so the first ladder drawn for an
   * event serves as long as the manager lives.
   */
  private readonly ladders = new Map<number, Ladder>();
  /** Set while a match is played: the next journey may begin before the match is over. */
  private playedEvent: EventInstance | null = null;

  isUnlocked(): boolean {
    return isFeatureOpen(KnownETs.FeatureEvents) && isFeatureOpen(KnownETs.FeatureDuelJourney);
  }

  // Which journey

  getCurDuelJourneyEvent(): EventInstance | null {
    return journeysIn(services.events.getActiveEvents())[0] ?? null;
  }

  getNextDuelJourneyEvent(): EventInstance | null {
    return journeysIn(services.events.getUpcomingEvents())[0] ?? null;
  }

  /** The journey to show. One that is over stays until the next begins, and until its rewards are claimed. */
  getEventInstance(): EventInstance | null {
    // handleMatchComplete reads its event from here, so without the pin a result could be reported
    // for a journey that began during the match.
    if (this.playedEvent) return this.playedEvent;
    const current = this.getCurDuelJourneyEvent();
    // An ended journey counts only if the player has stored state for it.
    const ended = journeysIn(services.events.getEndedEvents()).find(({ uniqueId }) => storedState(uniqueId));
    // With a ladder of 6, an ended journey at progress 6 and unclaimed hides a running one; at
    // progress 5 it is shown only while none is running.
    if (ended && (!current || this.isOwed(ended))) return ended;
    return current ?? this.getNextDuelJourneyEvent();
  }

  private isOwed(event: EventInstance): boolean {
    const state = storedState(event.uniqueId);
    // The event must be passed on: the default argument calls getEventInstance, which calls isOwed
    // again, without end.
    const levels = this.getLevels(event)?.length;
    return !!state && !!levels && state.progress >= levels && !state.rewardsClaimed;
  }

  getEventInstanceId(): number {
    return this.getEventInstance()?.uniqueId ?? 0;
  }

  /** Those who have paid may have rules of their own. */
  getTuningComponent(): DuelJourneyLocalComponent | undefined {
    const name = gameState.player.isPayer ? "e_duel_journey_local_base" : "e_duel_journey_local_non_payer";
    const template = services.content.getTemplateByName(name);
    // Without the template there is no boss, no ladder and no state for a journey not yet played.
    if (!template) Log.Warn(`[DuelJourneyManager] missing tuning template: ${name}`);
    return template?.components.duelJourneyLocal;
  }

  getBossCharacter(event = this.getEventInstance()): BossCharacter | null {
    const bosses = this.getTuningComponent()?.bossCharacters ?? [];
    const place = event ? bossIndex(event) : 0;
    // The place can be negative, and % keeps the sign: with 3 bosses, -1 gives -1, then 2, so the
    // last one. An empty list makes the index NaN, and the result null.
    return bosses[((place % bosses.length) + bosses.length) % bosses.length] ?? null;
  }

  // How far the player is

  /** For a journey that they haven't played yet, a state to look at. */
  getState(eventId = this.getEventInstanceId()): DuelJourneyLocalState | null {
    // 0 is what getEventInstanceId gives when there is no event.
    if (eventId === 0) return null;
    const stored = storedState(eventId);
    if (stored) return stored;
    const tuning = this.getTuningComponent();
    // Built anew on each call and not stored here, so changes to it would be lost.
    return tuning ? newJourney(BigInt(eventId), tuning.lives) : null;
  }

  getLevels(event = this.getEventInstance()): JourneyLevel[] | null {
    return event && (this.getLadder(event)?.levels ?? null);
  }

  isCurDuelJourneyComplete(): boolean {
    const position = this.getPosition();
    // An unknown position counts as not complete, which also keeps canClaimRewards false.
    return position !== null && position.levelsLeft <= 0;
  }

  canClaimRewards(): boolean {
    return this.isCurDuelJourneyComplete() && !this.getState()?.rewardsClaimed;
  }

  getReviveCost(): number {
    const position = this.getPosition();
    // The first band that fits wins, and a maxLevelLeft of 0 has no upper end. At progress 5 of 7
    // there are 2 levels left, so a band from 1 to 3 fits and one from 3 up doesn't.
    const band = configurationOf(this.getEventInstance())?.reviveCosts.find(
      ({ minLevelLeft, maxLevelLeft }) =>
        position !== null &&
        position.levelsLeft >= minLevelLeft &&
        (maxLevelLeft === 0 || position.levelsLeft <= maxLevelLeft),
    );
    return band?.coinCost ?? DEFAULT_REVIVE_COST;
  }

  // What the player's rules ask

  get isRunning(): boolean {
    // Asks for the active event, not the one shown: an ended journey with unclaimed rewards is
    // still shown but isn't running.
    const event = this.getCurDuelJourneyEvent();
    return event ? event.hasStarted && !event.hasEnded : false;
  }
  get levelCount(): number | undefined {
    return this.getLevels()?.length;
  }
  get livesAtStart(): number | undefined {
    return this.getTuningComponent()?.lives;
  }
  get bossId(): string | undefined {
    return this.getBossCharacter()?.id;
  }

  // What the player does

  /** Before the match opens. Levels count from 0. */
  async beginMatch(level: number): Promise<void> {
    // Must come before the await, so that the pin holds while the command is under way.
    this.playedEvent = this.getCurDuelJourneyEvent();
    await services.simulation.enqueue(createBeginDuelJourneyMatchCommand());
    this.logDuelJourneyPlay(level);
  }

  async handleMatchComplete(playerWon: boolean, draw: boolean): Promise<void> {
    const event = this.getEventInstance();
    if (!event) return;
    // The id goes with the result, so the simulation is told which journey the match belonged to.
    const command = createDuelJourneyMatchFinishedCommand(event.uniqueId, playerWon, draw);
    await services.simulation.enqueue(command);
    // Released only after the command is through. From here getEventInstance may answer with
    // another journey, so the next step uses the event read at the top.
    this.playedEvent = null;
    await this.keepForLater(event);
  }

  async claimRewards(): Promise<PlayerCommandResult | null> {
    const event = this.getEventInstance();
    // Null tells the caller that no command was sent.
    if (!event || !this.canClaimRewards()) return null;
    // Only the first prize tier is granted; without one the claim goes out with an empty list.
    const grants = event.configuration.rewards.prizeTiers[0]?.getGrantProtos() ?? [];
    const command = createClaimDuelJourneyRewardsCommand(event.uniqueId, grants);
    const result = await services.simulation.enqueue(command);
    // Runs after the claim, so that isOwed sees the new state.
    await this.keepForLater(event);
    return result;
  }

  async revive(): Promise<void> {
    const eventId = this.getEventInstanceId();
    if (eventId !== 0) await services.simulation.enqueue(createDuelJourneyReviveCommand(eventId));
  }

  async resetState(): Promise<void> {
    const eventId = this.getEventInstanceId();
    if (eventId !== 0) await services.simulation.enqueue(createResetDuelJourneyStateCommand(eventId));
  }

  seenCurrentEvent(): boolean {
    // The flag holds a single id, so a new journey counts as unseen. With no flag and no journey
    // both sides are 0, which counts as seen.
    return (gameState.player.proto.flags[SEEN_FLAG] ?? 0) === this.getEventInstanceId();
  }

  async setSeenCurrentEvent(): Promise<void> {
    const eventId = this.getEventInstanceId();
    if (eventId === 0) return;
    setPlayerFlag(SEEN_FLAG, eventId);
    const boss = this.getBossCharacter();
    // The counts are keyed by boss id; the command is sent only for a boss that has no entry yet.
    if (boss && !Object.hasOwn(gameState.player.proto.duelJourneyBossCounts, boss.id)) {
      await services.simulation.enqueue(createDiscoveredDuelJourneyBossCommand(boss.id));
    }
  }

  // What others learn of it

  logDuelJourneyEnter(source: string): void {
    const event = this.getEventInstance();
    const position = this.getPosition();
    if (!event || !position) return;
    // Progress is a share, so 3 of 6 is sent as 0.5. The variant is 0 for the usual ladder and 1
    // for the override at index 0.
    Stats.Count("duel_journey_enter", {
      boss: this.getBossCharacter()?.name ?? "unknown",
      progress: position.progress / position.levels,
      variant: (this.getLadder(event)?.overrideIndex ?? -1) + 1,
      source: source || "none",
    });
  }

  logDuelJourneyPlay(level: number): void {
    this.count("duel_journey_play", { actual_level: level });
  }

  logDuelJourneyViewPayToContinue(accepted: boolean): void {
    this.count("duel_journey_view_pay_to_continue", { accepted });
  }

  async scheduleLocalNotifs(): Promise<void> {
    // While no journey is running, the position can be that of the upcoming one, so its start can
    // still be announced.
    const position = this.isUnlocked() ? this.getPosition() : null;
    if (!position) return;
    // Can't be null here: getPosition found levels, and those need an event.
    const event = this.getEventInstance()!;
    if (position.progress > 0 && position.levelsLeft > 0 && !event.hasEnded) {
      // Five hours before the end, or the next moment after that inside the daytime window.
      const moment = nextWindowMomentAtOrAfter(new Date(event.endsOn.getTime() - ENDING_NOTICE_MS));
      // The window can push the moment to the end or past it; then there is nothing left to remind
      // of.
      if (moment < event.endsOn) await this.remind("duel_journey_ending", moment, event);
    }
    const next = this.getNextDuelJourneyEvent();
    if (next) await this.remind("duel_journey_starting", nextWindowMomentAtOrAfter(next.startsOn), next);
  }

  private remind(text: string, moment: Date, event: EventInstance): Promise<void> {
    // Uses the boss of the given event, as the upcoming journey may have another than the one
    // shown.
    const bossName = this.getBossCharacter(event)?.name ?? "";
    return services.localNotifications.scheduleNotificationAt(
      moment,
      Loc.get("Notifications", text, { bossName }),
      Loc.get("Notifications", `${text}_title`),
    );
  }

  private count(action: string, props: Record<string, number | boolean>): void {
    const position = this.getPosition();
    if (!position) return;
    // The position comes last, so it wins over props of the same name.
    Stats.Count(action, { ...props, lives_left: position.livesLeft, levels_left: position.levelsLeft });
  }

  /** Null without a journey that can be played. */
  private getPosition() {
    const state = this.getState();
    const levels = this.getLevels()?.length;
    if (!state || levels === undefined) return null;
    const { progress, livesLeft } = state;
    // At progress 2 of 6, levelsLeft is 4; 0 means that the boss is beaten.
    return { progress, livesLeft, levels, levelsLeft: levels - progress };
  }

  /** Stays the same while the game runs, whatever the player then pays or meets. */
  private getLadder(event: EventInstance): Ladder | undefined {
    const eventId = event.uniqueId;
    if (!this.ladders.has(eventId)) {
      const ladder = this.makeLadder(event);
      // A failure isn't remembered, so the next call tries again.
      if (!ladder) return;
      this.ladders.set(eventId, ladder);
    }
    return this.ladders.get(eventId);
  }

  private makeLadder(event: EventInstance): Ladder | undefined {
    const configuration = configurationOf(event);
    const tuning = this.getTuningComponent();
    if (!configuration) Log.Warn("[DuelJourneyManager] no djConfig on event");
    if (!configuration || !tuning) return;
    const overrideIndex = this.chooseOverride(event.uniqueId, configuration);
    // Index -1 finds no override and falls back to the usual levels.
    const options = configuration.overrideConfigs[overrideIndex]?.levels ?? configuration.levels;
    const seed = event.uniqueId;
    Log.Info(`[DuelJourneyManager] generateLevels: ${options.length} level configs, seed=${seed}`);
    // The boss is asked for with this event; the default could name the boss of another journey.
    const levels = generateLadder(seed, options, tuning, this.getBossCharacter(event));
    if (!levels) {
      Log.Warn("[DuelJourneyManager] pickLevelConfig returned null");
      return;
    }
    Log.Info(`[DuelJourneyManager] picked level config: ${levels.length} levels`);
    return { levels, overrideIndex };
  }

  /** Once chosen, it stays for the whole journey. One without levels is for nobody. */
  private chooseOverride(eventId: number, { overrideConfigs }: DuelJourneyConfiguration): number {
    const stored = storedState(eventId)?.configIndex ?? -1;
    // A stored index counts only while the configuration has an entry there; -1 has none, and the
    // choice is made afresh.
    if (overrideConfigs[stored]) return stored;
    const { parseRequirement } = services.requirements;
    // The first fitting override wins, so their order matters; -1 when none fits.
    return overrideConfigs.findIndex(
      ({ levels, requirements }) => levels.length > 0 && meetsAll(requirements.map(parseRequirement)),
    );
  }

  /** What the next run may not find out anew. There is nothing to keep before the first match is over. */
  private async keepForLater(event: EventInstance): Promise<void> {
    const eventId = event.uniqueId;
    // isOwed comes first for another reason too: for a journey with stored state it draws the
    // ladder if that hasn't happened yet, and the lookup below needs it.
    services.events.keep(eventId, this.isOwed(event));
    const state = storedState(eventId);
    const chosen = this.ladders.get(eventId)?.overrideIndex ?? -1;
    // The usual ladder, -1, isn't sent, nor is an index that is already stored.
    if (!state || state.configIndex === chosen || chosen < 0) return;
    await services.simulation.enqueue(createDuelJourneySetConfigIndexCommand(eventId, chosen));
  }
}

/** One whose rules can't be read has nothing to play. */
const journeysIn = (events: EventInstance[]) => events.filter((event) => configurationOf(event));

/**
 * Journeys are looked up by bigint, while events carry their id as a number.
 */
const storedState = (eventId: number) => journeyOf(gameState.player, BigInt(eventId));

function bossIndex(event: EventInstance): number {
  const rotation = configurationOf(event)?.bossConfig;
  // Without a rotation the id itself picks the boss, wrapped to the list by getBossCharacter.
  if (!rotation) return event.uniqueId;
  const seconds = (event.startsOn.getTime() - rotation.firstEvent.getTime()) / 1000;
  // With an offset of 1 and a recurrence of 604800 seconds, a start 14 days after firstEvent gives
  // 1 + 2 = 3, the second of two bosses. Rounding absorbs small shifts: an hour more is 2.006
  // recurrences, still 2.
  return rotation.indexOffset + Math.round(seconds / rotation.recurSeconds);
}
