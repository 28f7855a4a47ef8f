import { services } from "../../core/services";
import { deserializeMatchGameState, getOpponentOf } from "../rules/matchState";
import { createPlayerTurnState, parsePlayerTurnState, serializePlayerTurnState } from "../rules/turnState";
import type { MatchSession } from "./matchSession";
import { loadTurnState, saveTurnState } from "./turnStates";

/**
 * Hands the match to the scene as it was left, and nothing that an earlier match may have left there. Returns the name
 * of the bot's difficulty, or an empty text.
 */
export function handOverMatch({ matchId, storedMatchId, isFtueMatch, myId }: MatchSession): string {
  window.__matchId = matchId;
  window.__botDifficultyEtid = window.__playerTurnState = undefined;
  if (isFtueMatch) return "";

  const record = storedMatchId ? services.match.allMatches.get(storedMatchId) : undefined;
  const state = record && deserializeMatchGameState(record.serializedGameState);
  const opponentId =
    (state && getOpponentOf(state, myId)?.playerId) ?? record?.players.find((id) => id !== myId) ?? 1;
  const difficulty = storedMatchId
    ? record?.difficulty || state?.botDifficultyEtid
    : window.__djBotDifficultyEtid;
  window.__djBotDifficultyEtid = undefined;
  window.__matchGameState = state ?? undefined;
  window.__matchPlayerIds = { myId, opponentId };
  window.__botDifficultyEtid = difficulty || undefined;
  if (storedMatchId) window.__playerTurnState = takeUpTurn(storedMatchId);
  return difficulty ?? "";
}

function takeUpTurn(matchId: string) {
  const text = loadTurnState(matchId);
  if (text) return parsePlayerTurnState(text) ?? undefined;
  saveTurnState(matchId, serializePlayerTurnState(createPlayerTurnState()));
  return undefined;
}
