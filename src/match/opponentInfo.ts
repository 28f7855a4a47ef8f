/*
 * Turns player profiles into the name, initials, colour and avatar that stand for an opponent. The
 * fallbacks make sure that a profile without a name still gets text and initials.
 */
import { Loc } from "../core/texts/loc";
import type { PlayerProfile } from "../live/social/playerProfile";
import { gameState } from "../simulation/gameState";
import type { OpponentInfo } from "./rules/opponents";

const COLORS = [
  "#ff9500",
  "#4a90d9",
  "#9b59b6",
  "#e74c3c",
  "#2ecc71",
  "#f39c12",
  "#1abc9c",
  "#e67e22",
  "#3498db",
  "#e91e63",
];

/**
 * The same id gets the same colour each time; -13 becomes 13 and picks index 3.
 */
export const opponentColor = (playerId: number) => COLORS[Math.abs(playerId) % COLORS.length]!;

/** A player as lobby and match show them to their opponent. */
export function toOpponentInfo(profile: PlayerProfile): OpponentInfo {
  const { playerId, avatarUrl, customAvatarUrl } = profile;
  const name = profile.screenNameWithoutSuffix || Loc.get("PlatformGame", "opponent");
  // A chosen icon "7" gives 7, while text that is no number, or 0, gives 1. Other players get a
  // number derived from their id: 61 gives 2.
  const avatar = profile.isUsingCannedAvatar
    ? Number.parseInt(profile.cannedAvatarIcon, 10) || 1
    : (playerId % 30) + 1;
  return {
    name,
    initials: name.slice(0, 2).toUpperCase(),
    color: opponentColor(playerId),
    avatar,
    avatarUrl,
    customAvatarUrl,
    playerId,
  };
}

/** The other one of those who take part in a match. */
export function findOpponent(profiles: ReadonlyMap<number, PlayerProfile>): OpponentInfo | undefined {
  const opponent = [...profiles.values()].find(
    ({ playerId }) => playerId !== gameState.playerProfile.playerId,
  );
  return opponent && toOpponentInfo(opponent);
}
