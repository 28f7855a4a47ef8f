import { Log } from "../../core/log";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { type Match, MatchStatus } from "../../live/matches/matchRecords";
import type { PlayerProfile } from "../../live/social/playerProfile";
import { opponentColor, toOpponentInfo } from "../../match/opponentInfo";
import { deserializeMatchGameState } from "../../match/rules/matchState";
import type { OpponentInfo } from "../../match/rules/opponents";
import { gameState } from "../../simulation/gameState";
import { playerChanges } from "../../simulation/playerChanges";

/** A match as a row of the lobby. */
export interface MatchListEntry {
  id: string;
  status: "your_turn" | "waiting" | "completed";
  opponent: OpponentInfo;
  description: string;
  match: Match;
  /** Hardly begun: giving it up costs nothing. */
  isCancellable: boolean;
  /** The player has opened it before. */
  hasAccepted: boolean;
}

/** All matches of the player, as the sections of the lobby order them. */
export function listMatches(): MatchListEntry[] {
  playerChanges.value;
  return [...services.match.allMatches.values()]
    .map(toEntry)
    .sort((a, b) => Number(b.hasAccepted) - Number(a.hasAccepted) || b.match.lastMoveOn - a.match.lastMoveOn);
}

function toEntry(match: Match): MatchListEntry {
  const me = myId();
  const status =
    match.status === MatchStatus.Complete ? "completed" : match.activePlayer === me ? "your_turn" : "waiting";
  const hasAccepted = gameState.player.getPlayerTurnState(match.uniqueId) !== null;
  return {
    id: match.uniqueId,
    status,
    opponent: opponentIn(match, me),
    description: describe(match, status, hasAccepted, me),
    match,
    isCancellable: turnsIn(match) <= 1,
    hasAccepted,
  };
}

const myId = () => services.social.currentProfile?.playerId ?? -1;

function opponentIn({ players }: Match, me: number): OpponentInfo {
  const playerId = players.find((id) => id !== me) ?? -1;
  return opponentOf(services.match.profiles.get(playerId), playerId);
}

/** Also for somebody whose profile could not be had. */
export function opponentOf(profile: PlayerProfile | null | undefined, playerId: number): OpponentInfo {
  if (profile) return toOpponentInfo(profile);
  const name = Loc.get("PlatformGame", "opponent");
  return { name, initials: "P?", color: opponentColor(playerId), avatar: 1, playerId };
}

function describe(match: Match, status: MatchListEntry["status"], hasAccepted: boolean, me: number): string {
  const text = (key: string) => Loc.get("PlatformGame", key);
  if (status === "completed") return match.gameEndDescription || text("match_complete");
  if (hasAccepted) return text(status === "your_turn" ? "your_turn" : "waiting_for_opponent");
  const isChallenge = match.isBotMatch || (match.createdBy > 0 && match.createdBy !== me);
  return text(isChallenge ? "challenged_you" : "new_match_tap");
}

/** The record counts what the service has heard of, the state also what happened since. */
const turnsIn = ({ serializedGameState, turnCount }: Match) =>
  deserializeMatchGameState(serializedGameState)?.turns.length ?? turnCount;

/** Ends a match before its time. The service counts one that has hardly begun for nobody. */
export async function giveUp({ match, isCancellable, hasAccepted }: MatchListEntry): Promise<void> {
  await services.match.concedeMatch(match.uniqueId, !hasAccepted || (match.isBotMatch && isCancellable));
}

/** For work that nobody waits for. */
export const complainOf = (work: string) => (error: unknown) =>
  Log.Warn(`[HomePage] ${work} error: ${error}`);
