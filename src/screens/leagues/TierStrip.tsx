import { Fragment } from "preact";
import { useEffect, useRef } from "preact/hooks";
import { services } from "../../core/services";
import { LEAGUE_TIER_ORDER } from "../../live/leagues/leagueRecords";
import { LeagueBadge } from "../common/levelBadges";
import styles from "./TierStrip.module.css";

/** All leagues from the lowest to the highest, the player's own in the middle. */
export function TierStrip() {
  const { currentLeague } = services.league;
  const current = useRef<HTMLDivElement>(null);
  useEffect(() => {
    current.current?.scrollIntoView({ inline: "center", block: "nearest", behavior: "smooth" });
  }, [currentLeague]);
  const place = LEAGUE_TIER_ORDER.indexOf(currentLeague);
  return (
    <div class={styles.strip}>
      {LEAGUE_TIER_ORDER.map((tierId, index) => {
        const look = index < place ? "past" : index === place ? "current" : "future";
        return (
          <Fragment key={tierId}>
            {index > 0 && <span aria-hidden="true">›</span>}
            <div
              ref={index === place ? current : undefined}
              class={styles[look]}
              aria-current={index === place || undefined}
            >
              <LeagueBadge tierId={tierId} size="sm" />
              {look === "past" && <img src="/assets/common/check.svg" alt="" width={20} height={20} />}
            </div>
          </Fragment>
        );
      })}
    </div>
  );
}
