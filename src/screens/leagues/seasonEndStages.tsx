/*
 * Draws the stages of a league season's end from one reward record: the place reached, the final
 * table, the rewards and the move to the next league. The two lists share a pattern: a hook hands
 * back a ref and a function, the ref also goes to the scroll area hook, and the function is called
 * after mount. The final table alone waits for more data, the members' profiles, and is drawn once
 * without them.
 */
import { useEffect, useState } from "preact/hooks";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { getLeagueZone, LEAGUE_TIER_ORDER, type LeagueReward } from "../../live/leagues/leagueRecords";
import { isMe } from "../../live/social/leaderboard";
import { humanize } from "../../ui/humanize";
import { LeaderboardRow } from "../../ui/LeaderboardRow";
import { LeagueBadge } from "../../ui/levelBadges";
import { Picture } from "../../ui/Reward";
import { resourceIcon } from "../../ui/resourceIcons";
import { useScrollArea } from "../../ui/ScrollArea";
import { useCurrentInView } from "../../ui/useCurrentInView";
import lists from "./lists.module.css";
import styles from "./seasonEndStages.module.css";

interface StageProps {
  reward: LeagueReward;
}

const text = (key: string, params?: Record<string, string | number>) => Loc.get("Leagues", key, params);

/**
 * The stored position counts from zero, so a position of 0 is shown as place 1.
 */
export const Placement = ({ reward }: StageProps) => (
  <div class={styles.placement}>
    <LeagueBadge tierId={reward.completedLeague} />
    <p>{text("season_end_your_placement", { position: reward.position + 1 })}</p>
  </div>
);

export function FinalStandings({ reward }: StageProps) {
  const [list, showMe] = useCurrentInView<HTMLDivElement>(300);
  useScrollArea(list);
  const { league } = services;
  const tier = league.getTierByName(reward.completedLeague);
  const [, redraw] = useState({});
  // The list is drawn at once, and again when the profiles have been resolved. Each fresh object
  // differs from the last state, which is what makes the redraw happen although the reward prop is
  // the same.
  useEffect(() => {
    showMe();
    league.resolveLeaderboardProfiles(reward.finalLeaderboard!).then(() => redraw({}));
  }, []);
  return (
    <div ref={list} class={lists.list}>
      {reward.finalLeaderboard?.members.map((member, place) => (
        <LeaderboardRow
          key={member.playerId}
          {...member}
          isMe={isMe(member)}
          zone={getLeagueZone(place, tier)}
        />
      ))}
    </div>
  );
}

export const SeasonRewards = ({ reward }: StageProps) => (
  <ul class={styles.rewards}>
    {services.league.getExpectedGrants(reward).map(({ grantSubjectId, grantAmount }) => (
      <li key={grantSubjectId}>
        <Picture
          src={resourceIcon(services.content.resolveEntityId(grantSubjectId) ?? -1, "gem")}
          name=""
          size={56}
        />
        <span>{nameOf(grantSubjectId)}</span>
        <b>x{grantAmount}</b>
      </li>
    ))}
  </ul>
);

/**
 * Prefers the translated plural. Without one, "e_resource_gold" loses its prefix and "gold" goes
 * to humanize; if that leaves nothing, "???" is shown.
 */
function nameOf(resource: string): string {
  const key = `${resource}_plural`;
  if (Loc.has("Resources", key)) return Loc.get("Resources", key);
  return humanize(resource.replace(/^e_resource_/, "")) || "???";
}

export function NextSeason({ reward }: StageProps) {
  const { didPromote, didDemote, newLeague, completedLeague } = reward;
  const [list, showNew] = useCurrentInView<HTMLDivElement>(500);
  useScrollArea(list);
  useEffect(showNew, []);
  const movement = didPromote
    ? "season_end_promoted_to"
    : didDemote
      ? "season_end_demoted_to"
      : "season_end_staying_in";
  return (
    <>
      <div ref={list} class={lists.list}>
        {LEAGUE_TIER_ORDER.toReversed().map((tierId) => {
          // The new league is tested first, so a player who stays sees their tier as "new" and not
          // as "completed". The order was reversed into a copy, which leaves the shared tier list
          // as it is.
          const isNew = tierId === newLeague;
          const look = isNew ? "new" : tierId === completedLeague ? "completed" : "other";
          return (
            <div
              key={tierId}
              class={`${styles.league} ${styles.tier} ${styles[look]}`}
              aria-current={isNew || undefined}
            >
              <LeagueBadge tierId={tierId} size="sm" />
              {isNew && <b>{text("season_end_tier_you")}</b>}
            </div>
          );
        })}
      </div>
      <div
        class={`${styles.league} ${styles.summary} ${didPromote ? styles.promoted : didDemote ? styles.demoted : ""}`}
      >
        {text(movement)}
        <LeagueBadge tierId={newLeague} size="sm" />
      </div>
    </>
  );
}
