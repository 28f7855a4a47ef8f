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

interface LeaderboardRowProps {
  entry: LeaderboardEntry;
  isMe: boolean;
  /** Whether this place leads up or down a league. */
  zone?: "promote" | "stay" | "demote";
  /** What is counted. */
  unit?: string;
  /** Gold, silver and bronze for the first three. */
  medals?: boolean;
}

export function LeaderboardRow({
  entry,
  isMe,
  zone = "stay",
  unit = Loc.get("Leagues", "pts_label"),
  medals = true,
}: LeaderboardRowProps) {
  const name = isMe ? "You" : entry.screenName || `Player ${entry.playerId}`;
  const medal = medals && ["gold", "silver", "bronze"][entry.rank];
  return (
    <Card class={`${styles.row} ${styles[zone]} ${isMe ? styles.me : ""}`} data-me={isMe || undefined}>
      <span class={`${styles.rank} ${medal ? styles[medal] : ""}`}>{entry.rank + 1}</span>
      <Avatar src={resolveAvatarUrl(entry.avatarUrl, entry.customAvatarUrl)} alt={name} size={44} />
      <span class={styles.name}>{name}</span>
      <span class={styles.score}>
        {entry.score.toLocaleString()} {unit}
      </span>
    </Card>
  );
}
