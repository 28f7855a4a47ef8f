/** What is said of a shot: keys of the sheet "Game". */
export const OUTCOME_TEXTS = {
  sunk: "opponent_ship_sunk",
  impact: "opponent_hit",
  nearMiss: "opponent_near_miss",
  miss: "opponent_miss",
} as const;
