import { type GameOwner, gameFolder } from "../accounts";
import { localSettings } from "../localSettings";
import type { Body } from "../service";
import { secondsOf, type World } from "../world";
import type { Leaderboard } from "./standings";

/** A player's whole social life but for the match states, which are stored apart: it stays small for good. */
export interface Player {
  id: number;
  appId: number;
  name: string;
  hasCustomName: boolean;
  avatarUrl: string;
  level: number;
  platform: string;
  language: string;
  appVersion: string;
  /** 0 until the first Init. */
  lastSeen: number;
  matches: Match[];
  scheduled: ScheduledMatch[];
  league?: LeagueStanding;
  hasJoinedEvents: boolean;
  events: EventState[];
  /** Of the latest scores; a repeated one is not counted again. */
  scoreTokens: string[];
}

/** As the game reads it; times in Unix milliseconds. */
export interface Match {
  UniqueId: string;
  Players: number[];
  ActivePlayer: number;
  CreatedBy: number;
  Status: "InProgress" | "Complete";
  IsBotMatch: true;
  IsActiveMatch: true;
  FormatName: string;
  Difficulty: string;
  Source: string;
  IsRematch: boolean;
  CreatedOn: number;
  LastMoveOn: number;
  FinishedOn: number;
  TurnCount: number;
  WinningPlayers: number[];
  Conceded: boolean;
  ConcededBy: number;
}

export interface ScheduledMatch {
  UniqueId: string;
  FiresOn: number;
  Opponent: number;
}

export interface LeagueStanding {
  tier: string;
  season: number;
  points: number;
  /** Since when the group competes: the season's start, or the moment a newcomer registered. */
  since: number;
  results: SeasonResult[];
  /** The tokens with which seasons were claimed. Whoever sends one again didn't hear that they were paid. */
  claims?: Record<number, string>;
}

export interface SeasonResult {
  Claimed: boolean;
  Season: number;
  Position: number;
  CompletedLeague: string;
  NewLeague: string;
  DidPromote: boolean;
  DidDemote: boolean;
  FinalLeaderboard: Leaderboard;
}

export interface EventState {
  EventId: number;
  RegisteredOn: number;
  Scores: Record<string, number>;
  Matches: number[];
  HighestThresholdClaimed: number;
  Claimed: boolean;
}

/** Changes `player` and answers; a refusal leaves the stored player as it was. */
export type SocialAction = (player: Player, body: Body, world: World) => object;

/** More than a device can leave unanswered before it sends them again. */
const KEPT_SCORE_TOKENS = 200;

export function readPlayer(world: World, id: number): Player | undefined {
  return world.store.read<Player>(gameFolder(id), "player");
}

export function writePlayer(world: World, player: Player): void {
  world.store.write(gameFolder(player.id), "player", player);
}

export function createPlayer(world: World, { gameId, appId }: GameOwner): Player {
  return {
    id: gameId,
    appId,
    name: "Player",
    hasCustomName: false,
    avatarUrl: `Avatar: ${1 + Math.floor(world.random() * 30)}`,
    level: 1,
    platform: "",
    language: "",
    appVersion: "",
    lastSeen: 0,
    matches: [],
    scheduled: [],
    hasJoinedEvents: false,
    events: [],
    scoreTokens: [],
  };
}

export function profileOf(player: Player): object {
  return {
    PlayerId: player.id,
    AppId: player.appId,
    ScreenName: `${player.name}#${player.id % 10_000}`,
    AvatarUrl: player.avatarUrl,
    FriendCode: `F${player.id}`,
    Level: player.level,
    Country: localSettings.countryIso,
    Platform: player.platform,
    Language: player.language,
    AppVersion: player.appVersion,
    HasCustomScreenName: player.hasCustomName,
    LastSeenTimestamp: player.lastSeen,
    CurrentLeague: player.league?.tier ?? "",
    LeaguePoints: player.league?.points ?? 0,
    LeagueSeason: player.league?.season ?? 0,
  };
}

export function ownProfileOf(player: Player): object {
  return { ...profileOf(player), LeagueRewards: player.league?.results ?? [] };
}

/** Whether a request came before; notes it otherwise. */
export function isRepeatedRequest(player: Player, token: string): boolean {
  if (player.scoreTokens.includes(token)) return true;
  player.scoreTokens = [...player.scoreTokens, token].slice(-KEPT_SCORE_TOKENS);
  return false;
}

export function noteVisit(player: Player, body: Body, world: World): void {
  const text = (key: string) => (typeof body[key] === "string" ? body[key] : "");
  player.platform = text("Platform");
  player.language = text("Language");
  player.appVersion = text("AppVersion");
  if (typeof body.Level === "number") player.level = body.Level;
  player.lastSeen = secondsOf(world);
}
