/*
 * Holds the building blocks of the season's page: the banner for a finished season, the list of
 * what earns points, and the standings divided into zones. They read the league service while
 * rendering and keep no copy of its data; the only state here is whether the list of actions is
 * unfolded. Claiming is left to the caller through onClaim. In the standings, both the dividing
 * lines and the zone of a row are worked out from its place in the list.
 */
import { useSignal } from "@preact/signals";
import type { ComponentChildren } from "preact";
import { Fragment } from "preact";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import {
  getLeagueZone,
  type LeagueReward,
  type LeagueTier,
  type LeagueZone,
} from "../../live/leagues/leagueRecords";
import { isMe } from "../../live/social/leaderboard";
import { Button } from "../../ui/Button";
import { Card } from "../../ui/Card";
import { LeaderboardRow } from "../../ui/LeaderboardRow";
import { LeagueBadge } from "../../ui/levelBadges";
import { Badge } from "../../ui/marks";
import styles from "./leagueParts.module.css";

const text = (key: string, params?: Record<string, string | number>) => Loc.get("Leagues", key, params);

interface LeagueRewardBannerProps {
  reward: LeagueReward;
  onClaim: (season: number) => Promise<void>;
}

/** How a season ended, and what it pays. */
export function LeagueRewardBanner({ reward, onClaim }: LeagueRewardBannerProps) {
  // The position counts from 0, so the text gets one more: position 0 is shown as 1.
  const { position, season, newLeague, didPromote, didDemote } = reward;
  return (
    <Card class={styles.banner}>
      {newLeague && <LeagueBadge tierId={newLeague} size="sm" />}
      <div>
        <h2>{text("reward_claim_title")}</h2>
        <p>{text("reward_position", { position: position + 1 })}</p>
        {didPromote ? (
          <Badge tone="kelp">{text("reward_promoted")}</Badge>
        ) : didDemote ? (
          <Badge tone="coral">{text("reward_demoted")}</Badge>
        ) : (
          <Badge>{text("reward_stayed")}</Badge>
        )}
      </div>
      <Button look="primary" wide busy="auto" onClick={() => onClaim(season)}>
        {text("reward_claim_button")}
      </Button>
    </Card>
  );
}

/** What brings points; the player unfolds it. */
export function ScoringActions() {
  const isOpen = useSignal(false);
  // Points for "WinMatchDJ" are listed only once the journey is unlocked, so players are not told
  // of points they cannot earn yet.
  const isJourneyOpen = services.duelJourney.isUnlocked();
  const actions = services.league.scoringActions.filter(
    ({ scoringName, hideInActionList }) =>
      !hideInActionList && (scoringName !== "WinMatchDJ" || isJourneyOpen),
  );
  // Has to stay below useSignal, since a hook must not be skipped in some renders.
  if (actions.length === 0) return null;
  return (
    <Card class={styles.actions}>
      <Button
        look="plain"
        aria-expanded={isOpen.value}
        onClick={() => {
          isOpen.value = !isOpen.value;
        }}
      >
        {text("scoring_actions_title")}
        <span aria-hidden="true">{isOpen.value ? "▲" : "▼"}</span>
      </Button>
      {isOpen.value && (
        <ul>
          {actions.map(({ scoringName, scoringAmount }) => (
            <li key={scoringName}>
              {text(`LeagueAction_${scoringName}`)}
              <b>
                +{scoringAmount} {text("pts_label")}
              </b>
            </li>
          ))}
        </ul>
      )}
    </Card>
  );
}

/** The leaderboard with a line above each zone. */
export function Standings({ isLoading }: { isLoading: boolean }) {
  const { currentTier, leaderboard } = services.league;
  const members = leaderboard?.members ?? [];
  // Only an empty list gives way to a message, and isLoading picks the words. During a refresh the
  // rows already there stay on screen.
  if (members.length === 0) {
    return (
      <p class={styles.message} role="status">
        {text(isLoading ? "leaderboard_loading_title" : "leaderboard_empty")}
      </p>
    );
  }
  // A line and the row under it share one key, so they stay together when the order changes.
  // Without a tier there are no lines, only rows.
  return members.map((member, place) => (
    <Fragment key={member.playerId}>
      {currentTier && zoneAbove(place, currentTier)}
      <LeaderboardRow {...member} isMe={isMe(member)} zone={getLeagueZone(place, currentTier)} />
    </Fragment>
  ));
}

/**
 * With 5 up, 5 down and a size of 20, the lines stand above places 0, 5 and 15, which players read
 * as 1, 6 and 16. If nobody is promoted, the safe zone starts at place 0. The last line is counted
 * from the size of the tier, not from the rows present, so a shorter list may end before reaching
 * it.
 */
function zoneAbove(place: number, { promotionCount, demotionCount, totalSize }: LeagueTier) {
  return (
    <>
      {place === 0 && promotionCount > 0 && <Zone look="promote">{text("promotion_zone")}</Zone>}
      {place === promotionCount && <Zone look="stay">{text("safe_zone")}</Zone>}
      {place === totalSize - demotionCount && demotionCount > 0 && (
        <Zone look="demote">{text("demotion_zone")}</Zone>
      )}
    </>
  );
}

const Zone = ({ look, children }: { look: LeagueZone; children: ComponentChildren }) => (
  <h2 class={`${styles.zone} ${styles[look]}`}>{children}</h2>
);
