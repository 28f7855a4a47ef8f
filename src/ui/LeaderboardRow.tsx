/*
 * Draws one player's line in a leaderboard: place, picture, name and score on a card. The player's
 * own line is styled apart and marked as current for screen readers.
 */
import { Loc } from "../core/texts/loc";
import type { LeagueZone } from "../live/leagues/leagueRecords";
import type { LeaderboardMember } from "../live/social/leaderboard";
import { Avatar } from "./Avatar";
import { resolveAvatarUrl } from "./avatarUrl";
import { Card } from "./Card";
import styles from "./LeaderboardRow.module.css";

interface LeaderboardRowProps extends LeaderboardMember {
  isMe: boolean;
  /** Whether this place leads up or down a league. */
  zone?: LeagueZone;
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
  // An empty `screenName` also falls through to the id, which `??` would not do.
  const name = isMe ? Loc.get("Game", "you") : screenName || `Player ${playerId}`;
  // `rank` counts from zero: rank 0 is gold and shows "1" by default, while rank 3 finds no medal
  // and shows a plain "4".
  const medal = ["gold", "silver", "bronze"][rank];
  return (
    <Card class={`${styles.row} ${styles[zone]} ${isMe ? styles.me : ""}`} aria-current={isMe || undefined}>
      <span class={`${styles.rank} ${medal ? styles[medal] : ""}`}>{place}</span>
      <Avatar src={resolveAvatarUrl(avatarUrl, customAvatarUrl)} size={44} />
      <span class={styles.name}>{name}</span>
      <span class={styles.score}>
        {score.toLocaleString(Loc.language)} {unit}
      </span>
    </Card>
  );
}
