export interface Score {
  PlayerId: number;
  Score: number;
}

export interface Leaderboard {
  EventId: number;
  Scores: Score[];
  MyPosition: number;
}

/** Equal scores keep the order of `scores`. Positions count from 0; -1 stands for a player without a row. */
export function rank(eventId: number, scores: Score[], playerId: number): Leaderboard {
  const ranked = scores.toSorted((a, b) => b.Score - a.Score);
  return {
    EventId: eventId,
    Scores: ranked,
    MyPosition: ranked.findIndex((row) => row.PlayerId === playerId),
  };
}
