import { signal } from "@preact/signals";
import { Log } from "../../core/log";
import { Outbox } from "../../core/outbox";
import { isJson, type Json, safeBool, safeDict, safeNumber, safeNumberList } from "../../core/records";
import { services } from "../../core/services";
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import type { ServiceAnswer, ServiceResult } from "../../core/transport";
import { gameState } from "../../simulation/gameState";
import { setPlayerFlag } from "../../simulation/setPlayerFlag";
import { type PlayerProfile, profilesById } from "../social/playerProfile";
import type { SocialManager } from "../social/socialManager";
import { MAX_SCHEDULED_BOTS, planBotMatches } from "./botMatches";
import {
  ActivateBotMatchCommand,
  type BaseMatchCommand,
  ClearRecentMatchesCommand,
  CreateCustomMatchCommand,
  type CustomMatchOptions,
  FindMatchCommand,
  type FindMatchOptions,
  type MatchAnswer,
  type MatchServiceCommand,
  RefreshMatchesCommand,
  ScheduleBotMatchCommand,
} from "./matchCommands";
import { commandFor, isOvertaken, type MatchNews, turnsIn } from "./matchNews";
import { type MatchParticipant, parseMatchParticipant } from "./matchParticipant";
import { getMatchProperties } from "./matchProperties";
import {
  type FormatConfiguration,
  type Match,
  MatchStatus,
  parseFormatConfiguration,
  parseMatch,
} from "./matchRecords";

declare module "../../core/services" {
  interface Services {
    match: MatchManager;
  }
}

const EARLY_MATCH_FLAG = "early_match_schedule";

let gemsSpentInMatch = 0;

/** Gems that the player pays during a match; told when it ends. */
export function trackMatchGemSpend(amount: number): void {
  if (amount > 0) gemsSpentInMatch += amount;
}

/** What the cache held when a refresh was sent. */
interface Known {
  matches: ReadonlyMap<string, Match>;
  participant: MatchParticipant | null;
}

/**
 * The player's matches as this device knows them. What happens here counts at once; the service hears of it, and its
 * answers never put an older state in the place of a newer one.
 */
export class MatchManager {
  private readonly matches = signal<ReadonlyMap<string, Match>>(new Map());
  /** What the service is still to hear about each match. */
  private readonly outbox = new Outbox<string, MatchNews, MatchAnswer>({
    ask: (matchId, news) => this.report(matchId, news),
    settle: (answer) => {
      const { newMatch } = answer;
      // One that the player has left or cleared away meanwhile stays away.
      if (newMatch && this.allMatches.has(newMatch.uniqueId)) this.cacheMatch(newMatch);
      return answer;
    },
  });
  /** Matches of which the service may have missed something. */
  private readonly unheard = new Set<string>();
  /** Matches that the player has cleared away. A list that was on its way may still have them. */
  private readonly cleared = new Set<string>();
  private social?: SocialManager;
  private participant: MatchParticipant | null = null;
  private isEnabled = false;
  private isScheduling = false;
  /** Opponents and other players, by their ids. */
  readonly profiles = new Map<number, PlayerProfile>();
  formats = new Map<string, FormatConfiguration>();
  expiryEnabled = false;
  expirySeconds = -1;
  expiryReminders: number[] = [];

  get enabled(): boolean {
    return this.isEnabled;
  }
  /** By id. Whoever draws them draws them anew when one changes. */
  get allMatches(): ReadonlyMap<string, Match> {
    return this.matches.value;
  }
  get me(): MatchParticipant | null {
    return this.participant;
  }
  /** The service begins no more matches until one has ended. */
  get isFull(): boolean {
    const { matchLimit = 0, scheduledBotMatches = [] } = this.participant ?? {};
    const open = [...this.allMatches.values()].filter(({ status }) => status !== MatchStatus.Complete);
    return matchLimit > 0 && open.length + scheduledBotMatches.length >= matchLimit;
  }

  async init(social: SocialManager, rawInit: Json): Promise<boolean> {
    this.social = social;
    this.outbox.open(`__player_${social.currentProfile?.playerId ?? 0}_match_news`);
    const state = safeDict(rawInit, "MatchState");
    if (!state) {
      Log.Info("[MatchManager] no MatchState in init response — disabled");
      return false;
    }
    const formats = Object.values(safeDict(state, "Formats") ?? {})
      .filter(isJson)
      .map(parseFormatConfiguration);
    this.formats = new Map(
      formats.filter(({ formatName }) => formatName).map((format) => [format.formatName, format]),
    );
    this.loadRawMatchData(state, false);
    this.expiryEnabled = safeBool(state, "ExpiryEnabled");
    this.expirySeconds = safeNumber(state, "ExpirySeconds", -1);
    this.expiryReminders = safeNumberList(state, "ExpiryReminders") ?? [];
    this.isEnabled = this.participant !== null;
    Log.Info(
      `[MatchManager] initialized — ${this.allMatches.size} matches, ${this.formats.size} formats, enabled=${this.isEnabled}`,
    );
    return this.isEnabled;
  }

  // Making and playing matches

  /** Nothing comes back when the service can't be reached; a refusal has its answer. */
  async findMatch(options: FindMatchOptions = {}): Promise<MatchAnswer | undefined> {
    const answer = await this.ask(new FindMatchCommand(options));
    if (answer?.newMatch) {
      gemsSpentInMatch = 0;
      Stats.Count(StatsAction.game_started, getMatchProperties(answer.newMatch));
    }
    return answer;
  }

  createCustomMatch(options: CustomMatchOptions): Promise<MatchAnswer | undefined> {
    return this.ask(new CreateCustomMatchCommand(options));
  }

  updateMatchState(matchId: string, serializedGameState: string): Promise<void> {
    return this.tell(matchId, { kind: "move", state: serializedGameState });
  }

  /** Once the player's own record holds the match. `winningPlayer` is -1 when they lost, and 0 when nobody won. */
  async completeMatch(matchId: string, winningPlayer: number, serializedGameState = ""): Promise<void> {
    const state = serializedGameState || this.allMatches.get(matchId)?.serializedGameState || "";
    const told = this.tell(matchId, { kind: "end", state, winner: winningPlayer });
    this.countFinished(matchId);
    await told;
  }

  private countFinished(matchId: string): void {
    const gemsSpent = gemsSpentInMatch;
    gemsSpentInMatch = 0;
    const match = this.allMatches.get(matchId);
    if (!match) return;
    Stats.Count(StatsAction.game_finished, {
      ...getMatchProperties(match),
      [StatsProp.disposition]: dispositionOf(match),
      [StatsProp.game_count]: gameState.player.playerStats.gamesPlayed,
      ...(gemsSpent > 0 ? { [StatsProp.gems_spent]: gemsSpent } : {}),
    });
  }

  concedeMatch(matchId: string, isEarlyConcede = true): Promise<void> {
    return this.tell(matchId, { kind: "concession", isEarly: isEarlyConcede });
  }

  async clearRecentMatches(): Promise<void> {
    for (const [matchId, { status }] of this.allMatches) {
      if (status !== MatchStatus.Complete) continue;
      this.cleared.add(matchId);
      this.removeMatchFromCache(matchId);
    }
    await this.outbox.sendAll(); // the service clears what it knows to be complete
    await this.postMatchCommand(new ClearRecentMatchesCommand());
  }

  /** News of a match counts here at once, and then at the service. */
  private async tell(matchId: string, news: MatchNews): Promise<void> {
    this.requireSocial();
    const match = this.allMatches.get(matchId);
    if (match && isOvertaken(news, match)) return;
    const after = match && this.withNews(match, news);
    if (after) this.cacheMatch(after);
    else this.removeMatchFromCache(matchId);
    const waiting = this.outbox.get(matchId);
    if (news.kind === "move" && waiting && waiting.kind !== "move") return; // the end has the last word
    await this.outbox.send(matchId, news);
  }

  /** A move that had to wait may be history by now: the player may have gone on with another device. */
  private async report(matchId: string, news: MatchNews): Promise<MatchAnswer | undefined> {
    if (news.kind === "move" && this.unheard.has(matchId)) {
      const isAnswered = await this.loadMatches(false);
      if (!isAnswered || this.outbox.get(matchId) !== news) return undefined;
    }
    this.unheard.add(matchId);
    const { response } = await this.postMatchCommand(commandFor(matchId, news));
    if (response) this.unheard.delete(matchId);
    return response;
  }

  // What the service knows

  /** With `prune`, matches that the service no longer lists go. */
  async refreshMatches(prune = true): Promise<void> {
    await this.outbox.sendAll();
    await this.loadMatches(prune);
  }

  /** Answers whether the service did. */
  private async loadMatches(prune: boolean): Promise<boolean> {
    const known = this.known;
    const { response } = await this.postMatchCommand(new RefreshMatchesCommand());
    if (response?.rawMatchState) this.loadRawMatchData(response.rawMatchState, prune, known);
    return response !== undefined;
  }

  /** What changed here since `known` is newer than the state that is loaded, and stays. */
  loadRawMatchData(state: Json, prune: boolean, known = this.known): void {
    const record = safeDict(state, "MatchParticipant");
    const participant = record && parseMatchParticipant(record);
    if (participant && this.participant === known.participant) this.participant = participant;
    const profiles = profilesById(safeDict(state, "PlayerProfiles"));
    for (const profile of profiles.values()) this.cacheProfile(profile);
    Log.Info(`[MatchManager] loaded ${profiles.size} relevant player profiles`);

    const listed = this.parseMatches(safeDict(state, "MatchData") ?? {});
    for (const id of this.cleared) listed.delete(id);
    const matches = new Map(this.allMatches);
    for (const id of new Set([...listed.keys(), ...(prune ? known.matches.keys() : [])])) {
      if (matches.get(id) !== known.matches.get(id)) continue;
      const match = listed.get(id);
      const news = this.outbox.get(id);
      if (match && news && isOvertaken(news, match)) this.outbox.drop(id);
      const after = match && this.withNews(match, this.outbox.get(id));
      if (after) matches.set(id, after);
      else matches.delete(id);
    }
    this.matches.value = matches;
    Log.Info(`[MatchManager] parsed ${matches.size} matches`);
  }

  private get known(): Known {
    return { matches: this.allMatches, participant: this.participant };
  }

  private parseMatches(records: Json): Map<string, Match> {
    const matches = new Map<string, Match>();
    for (const [id, record] of Object.entries(records)) {
      if (!isJson(record)) {
        Log.Warn(`[MatchManager] ${id} match was ${record === null ? "null" : "not a dictionary"}`);
        continue;
      }
      const match = parseMatch(record, this.formats);
      if (match) matches.set(id, match);
    }
    return matches;
  }

  async postMatchCommand<Answer extends ServiceAnswer>(
    command: MatchServiceCommand<Answer>,
  ): Promise<ServiceResult<Answer>> {
    command.formats = this.formats;
    return this.requireSocial().postCommand(command);
  }

  /** A match as it stands after the last that happened to it here; none after a concession. */
  private withNews(match: Match, news: MatchNews | undefined): Match | null {
    if (news?.kind === "concession") return null;
    if (!news || match.status === MatchStatus.Complete) return match;
    const moved = {
      ...match,
      serializedGameState: news.state,
      turnCount: Math.max(match.turnCount, turnsIn(news.state)),
      lastMoveOn: services.time.nowMs,
    };
    if (news.kind === "move") return moved;
    return {
      ...moved,
      status: MatchStatus.Complete,
      finishedOn: services.time.nowMs,
      winningPlayers: this.winnersOf(match, news.winner),
    };
  }

  private winnersOf({ players }: Match, winner: number): number[] {
    if (winner >= 0) return winner > 0 ? [winner] : [];
    return players.filter((player) => player !== this.social?.currentProfile?.playerId);
  }

  private requireSocial(): SocialManager {
    if (!this.social) throw new Error("[MatchManager] not initialized");
    return this.social;
  }

  private async ask(command: BaseMatchCommand): Promise<MatchAnswer | undefined> {
    const { response } = await this.postMatchCommand(command);
    for (const profile of response?.matchProfiles.values() ?? []) this.cacheProfile(profile);
    if (response?.newMatch) this.cacheMatch(response.newMatch);
    return response;
  }

  cacheMatch(match: Match): void {
    this.matches.value = new Map(this.allMatches).set(match.uniqueId, match);
  }

  removeMatchFromCache(matchId: string): void {
    const matches = new Map(this.allMatches);
    if (matches.delete(matchId)) this.matches.value = matches;
  }

  cacheProfile(profile: PlayerProfile): void {
    this.profiles.set(profile.playerId, profile);
  }

  // Matches that bots begin

  /** Sees to it that opponents challenge the player today and tomorrow, and lets those begin whose time has come. */
  async scheduleAndActivateBotGames(): Promise<void> {
    const { participant } = this;
    if (!this.isEnabled || !participant || this.isScheduling) return;
    if (participant.scheduledBotMatches.length >= MAX_SCHEDULED_BOTS) return;
    this.isScheduling = true;
    try {
      await this.outbox.sendAll(); // for the service, a match whose end it missed still fills a place
      await this.scheduleBotMatches();
      await this.activateBotMatches();
    } finally {
      this.isScheduling = false;
    }
  }

  private async scheduleBotMatches(): Promise<void> {
    const { player } = gameState;
    const plan = planBotMatches(this.participant!, this.allMatches.values(), services.time.nowSeconds, {
      hadEarlyMatch: player.checkFlag(EARLY_MATCH_FLAG),
      gamesStarted: player.playerStats.gamesStarted,
    });
    if (plan.includesEarlyMatch) setPlayerFlag(EARLY_MATCH_FLAG);
    let scheduled = 0;
    for (const delay of plan.delays) {
      const { activeMatches, scheduledBotMatches, matchLimit } = this.participant!;
      if (activeMatches.length + scheduledBotMatches.length >= matchLimit) break;
      await this.askForBotMatch(new ScheduleBotMatchCommand(delay));
      scheduled++;
    }
    if (scheduled > 0) Log.Info(`[MatchManager] scheduled ${scheduled} bot matches`);
  }

  private async activateBotMatches(): Promise<void> {
    const now = services.time.nowSeconds;
    const due = this.participant!.scheduledBotMatches.filter(({ firesOn }) => firesOn < now);
    for (const { uniqueId } of due) await this.askForBotMatch(new ActivateBotMatchCommand(uniqueId));
    if (due.length > 0) Log.Info(`[MatchManager] activated ${due.length} matured bot matches`);
  }

  private async askForBotMatch(command: BaseMatchCommand): Promise<void> {
    const answer = await this.ask(command);
    if (answer?.myParticipant) this.participant = answer.myParticipant;
  }
}

/** Of a match that was both, its end says that time ran out; other events say that it was conceded. */
function dispositionOf({ timedOut, conceded, status }: Match): string {
  if (timedOut) return "timed_out";
  if (conceded) return "conceded";
  return status === MatchStatus.Complete ? "completed" : "incomplete";
}
