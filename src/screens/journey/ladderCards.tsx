/*
 * Draws the ladder of a journey as cards: one for the boss and one for a level on the way there.
 * What they show comes in through props, and the caller hands in the buttons as children, so the
 * cards decide nothing about playing or claiming. A level card compares its place with the
 * player's progress, and that one state picks its style, its mark and what screen readers hear.
 * The colour of the difficulty badge is looked up apart from its words, through the content
 * service.
 */
import type { ComponentChildren } from "preact";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { bossIconPath } from "../../live/journey/duelJourneyManager";
import type { JourneyLevel } from "../../live/journey/ladder";
import { Avatar } from "../../ui/Avatar";
import { cannedAvatarPath } from "../../ui/avatarUrl";
import { Card } from "../../ui/Card";
import { Badge, DoneMark, LockMark, Ribbon } from "../../ui/marks";
import styles from "./ladderCards.module.css";

const text = (key: string, params?: Record<string, string | number>) => Loc.get("Events", key, params);

interface BossCardProps {
  boss: { name: string; icon: string };
  level: number;
  isDefeated: boolean;
  /** What the player can do here. */
  children: ComponentChildren;
}

export const BossCard = ({ boss, level, isDefeated, children }: BossCardProps) => (
  <Card class={styles.boss}>
    <Ribbon>{text("duel_journey_boss_label")}</Ribbon>
    {boss.icon && <img src={bossIconPath(boss.icon)} alt="" width={132} height={132} />}
    {isDefeated && <DoneMark size={44} class={styles.defeated} />}
    <div class={styles.words}>
      <h2>{boss.name}</h2>
      <p>{text("duel_journey_level_label", { level })}</p>
      {!isDefeated && <q>{text("duel_journey_inprogress", { name: boss.name })}</q>}
    </div>
    {children}
  </Card>
);

interface LevelCardProps {
  level: JourneyLevel;
  /** From 0. */
  place: number;
  /** How many levels the player has behind them. */
  progress: number;
  children: ComponentChildren;
}

export function LevelCard({ level, place, progress, children }: LevelCardProps) {
  // Progress counts the levels behind the player, so it is also the place of the current one. With
  // progress 2, places 0 and 1 are completed, 2 is current and 3 onwards are locked.
  const state = place < progress ? "completed" : place === progress ? "current" : "locked";
  return (
    <li
      class={`${styles.level} ${styles[state]} ${place % 2 ? styles.right : ""}`}
      aria-current={state === "current" || undefined}
    >
      <Route />
      <Card class={styles.card}>
        <Avatar src={cannedAvatarPath(level.opponentAvatar)} size={60} />
        <div>
          <h3>{level.opponentName}</h3>
          <p>
            {text("duel_journey_level_label", { level: place + 1 })}
            <Difficulty level={level} />
          </p>
        </div>
        {state === "completed" && <DoneMark size={28} />}
        {state === "locked" && <LockMark size={28} />}
        {children}
      </Card>
    </li>
  );
}

/**
 * Searched from the top by substring, so the order matters: "very_hard" also contains "hard" and
 * has to come before it. The last entry catches what the others leave, which Difficulty relies on
 * when it asserts that a tone is found.
 */
const tones = [
  ["very_hard", "dusk"],
  ["hard", "coral"],
  ["medium", "brass"],
  ["", "kelp"],
] as const;

function Difficulty({ level: { difficultyName, botDifficultyEtid } }: { level: JourneyLevel }) {
  const template = services.content.resolveEntityName(botDifficultyEtid) ?? "";
  const [, tone] = tones.find(([part]) => template.includes(part))!;
  return difficultyName ? <Badge tone={tone}>{difficultyName}</Badge> : null;
}

/** From a card to the one above it, on the other side. */
const Route = () => (
  <svg class={styles.route} viewBox="0 0 100 40" preserveAspectRatio="none" aria-hidden="true">
    <path d="M30 40C30 14 70 26 70 0" />
  </svg>
);
