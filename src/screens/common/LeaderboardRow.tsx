/*
 * Draws one line of a leaderboard with place, avatar, name and score. The caller can replace the
 * written place and the unit by texts of its own, while the medal still follows `rank`.
 */
import { Loc } from "../../core/texts/loc";
import { Avatar } from "./Avatar";
import { resolveAvatarUrl } from "./avatarUrl";
import { Card } from "./Card";
import styles from "./LeaderboardRow.module.css";

export interface LeaderboardEntry {
  playerId: number;
  /** From 0. */
  rank: number;
  score: number;
  screenName: string;
  avatarUrl: string;
  customAvatarUrl: string;
}

interface LeaderboardRowProps extends LeaderboardEntry {
  isMe: boolean;
  /** Whether this place leads up or down a league. */
  zone?: "promote" | "stay" | "demote";
  /** What is counted. */
  unit?: string;
  /** How it is written. */
  place?: string;
}

export function LeaderboardRow({
  playerId,
  rank,
  score,
  screenName,
  avatarUrl,
  customAvatarUrl,
  isMe,
  zone = "stay",
  unit = Loc.get("Leagues", "pts_label"),
  place = String(rank + 1),
}: LeaderboardRowProps) {
  // Other players without a screen name appear by their id, as `Player 7`.
  const name = isMe ? Loc.get("Game", "you") : screenName || `Player ${playerId}`;
  // Ranks from 3 on have no medal: rank 0 is written as 1 with gold, rank 3 as 4 without one.
  const medal = ["gold", "silver", "bronze"][rank];
  return (
    <Card class={`${styles.row} ${styles[zone]} ${isMe ? styles.me : ""}`} aria-current={isMe || undefined}>
      <span class={`${styles.rank} ${medal ? styles[medal] : ""}`}>{place}</span>
      <Avatar src={resolveAvatarUrl(avatarUrl, customAvatarUrl)} alt={name} size={44} />
      <span class={styles.name}>{name}</span>
      <span class={styles.score}>
        {score.toLocaleString()} {unit}
      </span>
    </Card>
  );
}
