import { services } from "../../core/services";
import { bossBkgPath, bossIconPath } from "../../live/journey/duelJourneyManager";
import type { JourneyLevel } from "../../live/journey/ladder";
import { opponentColor } from "../../match/opponentInfo";
import type { OpponentInfo } from "../../match/rules/opponents";
import { gameState } from "../../simulation/gameState";
import { reportedGrants } from "../../simulation/grants";
import { presentChest } from "../../ui/presentChest";

/** The journey as its screens show it; all of it empty while there is none. */
export function readJourney() {
  const { duelJourney } = services;
  const levels = duelJourney.getLevels() ?? [];
  const { progress = 0, livesLeft = 0, livesTotal = 0 } = duelJourney.getState() ?? {};
  const boss = duelJourney.getBossCharacter();
  const event = duelJourney.getCurDuelJourneyEvent();
  const isComplete = duelJourney.isCurDuelJourneyComplete();
  return {
    levels,
    progress,
    livesLeft,
    livesTotal,
    boss: { name: boss?.name ?? "", icon: boss?.botIcon ?? "" },
    event,
    isComplete,
    canPlay: event !== null && livesLeft > 0 && !isComplete,
    isOutOfLives: event !== null && livesLeft <= 0 && !isComplete,
    canClaim: duelJourney.canClaimRewards(),
    isFirstVictory: (gameState.player.proto.duelJourneyBossCounts[boss?.id ?? ""] ?? 0) <= 1,
  };
}

/** As the match page wants to know them. */
export function opponentOf(level: JourneyLevel, place: number): OpponentInfo {
  const { opponentName: name, opponentAvatar, bossIconId } = level;
  return {
    name,
    initials: name.slice(0, 2).toUpperCase(),
    color: opponentColor(place),
    avatar: opponentAvatar || (place % 30) + 1,
    avatarUrl: bossIconId ? bossIconPath(bossIconId) : undefined,
    playerId: 0,
  };
}

/** The player gets what the journey pays, and opens it. */
export async function claimJourney(): Promise<boolean> {
  const result = await services.duelJourney.claimRewards();
  const grants = result ? reportedGrants(result) : [];
  if (grants.length > 0) await presentChest("gold", grants);
  return grants.length > 0;
}

/** The waters of a boss, darkened by so many percent at their top and their bottom. */
export const seaOf = (bossIcon: string, top: number, bottom: number): string | undefined =>
  bossIcon
    ? `linear-gradient(rgb(0 0 0 / ${top}%), rgb(0 0 0 / ${bottom}%)), url("${bossBkgPath(bossIcon)}") center / cover`
    : undefined;
