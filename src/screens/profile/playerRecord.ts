import type { DuelJourneyLocalComponent } from "../../schema/generated/game_pb";
import type { Player } from "../../simulation/player";

/** What the player has done so far, as they are shown it. */
export function readRecord({ playerStats: stats, proto }: Player) {
  const { gamesPlayed: played, gamesWon: won, gamesLost: lost } = stats;
  const tied = played - (won + lost);
  const percent = (games: number) => (played > 0 ? (games / played) * 100 : 0);
  const sunkBySize = [stats.shipsSunkSize1, stats.shipsSunkSize2, stats.shipsSunkSize3, stats.shipsSunkSize4];
  return {
    played,
    won,
    lost,
    tied,
    wonShare: percent(won),
    notLostShare: percent(won + tied),
    sunkBySize,
    sunk: sum(sunkBySize),
    scanned: stats.shipsScanned,
    streak: stats.currentWinStreak,
    longestStreak: stats.highestWinStreak,
    journeyVictories: sum(Object.values(proto.duelJourneyBossCounts)),
  };
}

const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0);

/** A boss of the duel journey, and how often the player beat them. */
export interface BossBadge {
  id: string;
  name: string;
  /** What their pictures are called. */
  icon: string;
  count: number;
  hardMode: boolean;
}

/** Victories in hard mode have a badge of their own. */
export function listBossBadges(
  bosses: DuelJourneyLocalComponent["bossCharacters"],
  counts: Record<string, number>,
): BossBadge[] {
  return bosses.flatMap(({ id, name, botIcon }) => {
    const badge = { id, name, icon: botIcon || name, count: counts[id] ?? 0, hardMode: false };
    const hardId = `${id}_hard`;
    const hardCount = badge.count > 0 ? (counts[hardId] ?? 0) : 0;
    return hardCount > 0 ? [badge, { ...badge, id: hardId, count: hardCount, hardMode: true }] : [badge];
  });
}
