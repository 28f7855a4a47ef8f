/*
 * Draws badges for levels and leagues. The two level badges share one way of showing the number;
 * the league badge turns its tier id into a file name for two pictures and a key for the text.
 */
import { Loc } from "../core/texts/loc";
import styles from "./levelBadges.module.css";
import { CountBubble } from "./marks";

const Level = ({ children }: { children: number }) => (
  <b class={children > 99 ? styles.long : ""}>{children}</b>
);

export const LevelBadge = ({ level, dark }: { level: number; dark?: boolean }) => (
  <span class={`${styles.badge} ${dark ? styles.dark : ""}`}>
    <img src="/assets/currency/Level.svg" alt="" aria-hidden="true" />
    <Level>{level}</Level>
  </span>
);

export const CollectionBadge = ({
  level,
  claimableCount = 0,
}: {
  level: number;
  claimableCount?: number;
}) => (
  <span class={styles.badge}>
    <img src="/assets/currency/CollectionLevelIcon.png" alt="" aria-hidden="true" />
    <Level>{level}</Level>
    <CountBubble count={claimableCount} />
  </span>
);

/**
 * Gives twelve ids, "Beginner1" to "Genius3". "Champion" has no steps and is checked separately.
 */
const tiers = ["Beginner", "Rookie", "Pro", "Genius"].flatMap((name) => [1, 2, 3].map((step) => name + step));

function tierPicture(tierId: string): string {
  // An unknown id borrows these pictures, while LeagueBadge still looks up its text by the id it
  // was given.
  if (!tiers.includes(tierId) && tierId !== "Champion") return "Beginner1";
  // The files spell this tier out: "Pro2" becomes "Professional2".
  return tierId.replace("Pro", "Professional");
}

export function LeagueBadge({ tierId, size = "md" }: { tierId: string; size?: "md" | "sm" }) {
  const picture = tierPicture(tierId);
  return (
    <div class={`${styles.league} ${styles[size]}`}>
      <div>
        <img src={`/assets/Leagues/Divisions/${picture}.png`} alt="" />
        <img src={`/assets/Leagues/Trophies/${picture}.png`} alt="" />
      </div>
      <span>{Loc.get("Leagues", `LeagueName_${tierId}`)}</span>
    </div>
  );
}
