import { Loc } from "../../core/texts/loc";
import styles from "./WinRate.module.css";

interface WinRateProps {
  played: number;
  won: number;
  lost: number;
  tied: number;
  /** In percent of all games, as is the next. */
  wonShare: number;
  notLostShare: number;
}

/** A ring of all games: the won ones clockwise from the top, then the tied ones, then the lost ones. */
export const WinRate = ({ played, won, lost, tied, wonShare, notLostShare }: WinRateProps) => (
  <div class={styles.winRate}>
    <Games kind="won" count={won} />
    <div class={styles.chart}>
      <div
        class={`${styles.ring} ${played > 0 ? "" : styles.empty}`}
        style={{ "--won": `${wonShare}%`, "--not-lost": `${notLostShare}%` }}
      />
      {played > 0 && <b>{Math.round(wonShare)}%</b>}
    </div>
    <Games kind="lost" count={lost} />
    {tied > 0 && <Games kind="tied" count={tied} />}
  </div>
);

const Games = ({ kind, count }: { kind: "won" | "lost" | "tied"; count: number }) => (
  <div class={`${styles.games} ${styles[kind]}`}>
    <span>{Loc.get("Stats", `stats_games_${kind}`)}</span>
    <b>{count.toLocaleString(Loc.language)}</b>
  </div>
);
