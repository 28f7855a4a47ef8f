/*
 * Lays out the leagues in their fixed order with arrows between them. The player's league splits
 * the strip: those before it are ticked as past, those after it count as future. The strip scrolls
 * to the current league on mounting and again whenever that league changes.
 */
import { Fragment } from "preact";
import { useEffect } from "preact/hooks";
import { services } from "../../core/services";
import { LEAGUE_TIER_ORDER } from "../../live/leagues/leagueRecords";
import { LeagueBadge } from "../../ui/levelBadges";
import { useScrollArea } from "../../ui/ScrollArea";
import { useCurrentInView } from "../../ui/useCurrentInView";
import styles from "./TierStrip.module.css";

/** All leagues from the lowest to the highest, the player's own in the middle. */
export function TierStrip() {
  const { currentLeague } = services.league;
  const [strip, showCurrent] = useCurrentInView<HTMLDivElement>(0);
  useScrollArea(strip);
  useEffect(showCurrent, [currentLeague]);
  const place = LEAGUE_TIER_ORDER.indexOf(currentLeague);
  return (
    <div ref={strip} class={styles.strip}>
      {LEAGUE_TIER_ORDER.map((tierId, index) => {
        // With the player's league at index 2, 0 and 1 are past and 3 onwards are future. A league
        // missing from the order gives place -1, and then the whole strip looks like the future.
        const look = index < place ? "past" : index === place ? "current" : "future";
        return (
          <Fragment key={tierId}>
            {index > 0 && <span aria-hidden="true">›</span>}
            <div class={styles[look]} aria-current={index === place || undefined}>
              <LeagueBadge tierId={tierId} size="sm" />
              {look === "past" && <img src="/assets/common/check.svg" alt="" width={20} height={20} />}
            </div>
          </Fragment>
        );
      })}
    </div>
  );
}
