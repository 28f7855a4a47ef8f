/*
 * Plays a short timed scene in which the player's row slides from its old place in the league to
 * its new one. A request in the store brings the points earned, and climbBy turns them into the
 * standings before and after. The overlay opens only if there is such a climb. ClimbingRows then
 * starts from the old list, swaps in the new one and calls answer when the scene is over.
 */
import { useSignal } from "@preact/signals";
import { useEffect, useLayoutEffect, useMemo } from "preact/hooks";
import { services } from "../../core/services";
import { SfxId } from "../../core/sound/sfxId";
import { Loc } from "../../core/texts/loc";
import { leagueMatchRewardStore } from "../../live/dialogRequests";
import { getLeagueZone } from "../../live/leagues/leagueRecords";
import { isMe } from "../../live/social/leaderboard";
import { LeaderboardRow } from "../../ui/LeaderboardRow";
import { LeagueBadge } from "../../ui/levelBadges";
import { FullScreenOverlay } from "../../ui/Overlay";
import { playSfx } from "../../ui/pressFeedback";
import { useScrollArea } from "../../ui/ScrollArea";
import { scrollToCurrent } from "../../ui/useCurrentInView";
import { useDialogRequest } from "../../ui/useDialogRequest";
import { useSlidingRows } from "../../ui/useSlidingRows";
import { type Climb, climbBy } from "./climb";
import styles from "./LeagueMatchRewardSequence.module.css";
import lists from "./lists.module.css";

const SLIDE_MS = 900;

/** After a match that brought league points: the player's row moves to its new place. */
export function LeagueMatchRewardSequence() {
  const { request, answer } = useDialogRequest(leagueMatchRewardStore);
  const climb = useMemo(() => request && climbBy(request.earnedPoints), [request]);
  // Without a row for the player there is no climb, and the overlay stays closed. Nothing on
  // screen could then answer the request, so it is answered here.
  useEffect(() => {
    if (request && !climb) answer();
  }, [request]);
  const title = Loc.get("Leagues", "match_update_title");
  return (
    <FullScreenOverlay open={climb !== null} label={title} isLong from={92}>
      <header class={styles.header}>
        <LeagueBadge tierId={services.league.currentLeague} size="sm" />
        <h1>{title}</h1>
      </header>
      {climb && <ClimbingRows climb={climb} onDone={answer} />}
    </FullScreenOverlay>
  );
}

function ClimbingRows({ climb, onDone }: { climb: Climb; onDone: () => void }) {
  const members = useSignal(climb.before);
  const look = useSignal<"pulse" | "arrived" | "">("");
  const list = useSlidingRows<HTMLDivElement>(SLIDE_MS, scrollToCurrent);
  useScrollArea(list);
  // A layout effect runs before the browser paints, so the list first appears already scrolled
  // instead of jumping there.
  useLayoutEffect(() => scrollToCurrent(list.current, "instant"), []);
  const tier = useMemo(() => services.league.currentTier, []);

  // Counted from mounting: the row pulses at 650 ms, the lists change at 1050, the row has arrived
  // at 1950, its look is cleared at 2550 and the scene ends at 2950.
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const pause = (ms: number) =>
      new Promise((done) => {
        // The pauses follow one another, so one variable holds the only running timer. Clearing it
        // on unmount leaves its promise pending for good, and the rest of the scene, onDone
        // included, never runs.
        timer = setTimeout(done, ms);
      });
    const play = async () => {
      await pause(650);
      look.value = "pulse";
      playSfx(SfxId.CharmingAchievement);
      await pause(400);
      look.value = "";
      members.value = climb.after;
      // As long as the slide given to useSlidingRows, so the arrival look and the haptic wait for
      // the row to get there.
      await pause(SLIDE_MS);
      look.value = "arrived";
      if (climb.hasImproved) services.haptics.notification();
      await pause(600);
      look.value = "";
      await pause(400);
      onDone();
    };
    play();
    return () => clearTimeout(timer);
  }, []);

  return (
    <div ref={list} class={lists.list}>
      {members.value.map((member) => (
        <div key={member.playerId} class={isMe(member) ? `${styles.mine} ${styles[look.value] ?? ""}` : ""}>
          <LeaderboardRow {...member} isMe={isMe(member)} zone={getLeagueZone(member.rank, tier)} />
        </div>
      ))}
    </div>
  );
}
