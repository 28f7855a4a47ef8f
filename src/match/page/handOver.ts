import { services } from "../../core/services";
import { painted } from "../../platform/idle";
import { DEFAULT_BOT_DIFFICULTY } from "../rules/bot";
import { createMatchGameState, deserializeMatchGameState, getOpponentOf } from "../rules/matchState";
import { createPlayerTurnState, parsePlayerTurnState, serializePlayerTurnState } from "../rules/turnState";
import type { MatchSession } from "./matchSession";
import { loadTurnState, saveTurnState } from "./turnStates";

/**
 * Hands the match to the scene as it was left, or a new one, and nothing that an earlier match may have left there. The
 * page has it at once: the player can place the fleet while the boards are still being made.
 */
export function handOverMatch(match: MatchSession): void {
  window.__matchId = match.matchId;
  window.__botDifficultyEtid = window.__playerTurnState = undefined;
  if (!match.isFtueMatch) takeUpMatch(match);
  match.state.value = window.__matchGameState ?? null;
}

function takeUpMatch(match: MatchSession): void {
  const { matchId = "", storedMatchId, myId } = match;
  const record = storedMatchId ? services.match.allMatches.get(storedMatchId) : undefined;
  const state = record && deserializeMatchGameState(record.serializedGameState);
  const opponentId =
    (state && getOpponentOf(state, myId)?.playerId) ?? record?.players.find((id) => id !== myId) ?? 1;
  const difficulty =
    (storedMatchId ? record?.difficulty || state?.botDifficultyEtid : window.__djBotDifficultyEtid) ?? "";
  window.__djBotDifficultyEtid = undefined;
  window.__matchGameState =
    state ?? createMatchGameState(matchId, myId, opponentId, difficulty || DEFAULT_BOT_DIFFICULTY);
  window.__matchPlayerIds = { myId, opponentId };
  window.__botDifficultyEtid = difficulty || undefined;
  if (storedMatchId) window.__playerTurnState = takeUpTurn(storedMatchId);
  match.botDifficulty = difficulty;
}

function takeUpTurn(matchId: string) {
  const text = loadTurnState(matchId);
  if (text) return parsePlayerTurnState(text) ?? undefined;
  // The match is drawn before it is saved.
  painted().then(() => saveTurnState(matchId, serializePlayerTurnState(createPlayerTurnState())));
  return undefined;
}
