import { useSignal } from "@preact/signals";
import { useEffect, useMemo } from "preact/hooks";
import { services } from "../../core/services";
import { SfxId } from "../../core/sound/sfxId";
import { Loc } from "../../core/texts/loc";
import { leagueMatchRewardStore } from "../../live/dialogRequests";
import { getLeagueZone } from "../../live/leagues/leagueRecords";
import { LeaderboardRow } from "../common/LeaderboardRow";
import { LeagueBadge } from "../common/levelBadges";
import { FullScreenOverlay } from "../common/Overlay";
import { playSfx } from "../common/pressFeedback";
import { useDialogRequest } from "../common/useDialogRequest";
import { useSlidingRows } from "../common/useSlidingRows";
import styles from "./LeagueMatchRewardSequence.module.css";
import lists from "./lists.module.css";
import { type Climb, climbBy, isMe, scrollToMe } from "./standings";

const SLIDE_MS = 900;

/** After a match that brought league points: the player's row moves to its new place. */
export function LeagueMatchRewardSequence() {
  const { request, answer } = useDialogRequest(leagueMatchRewardStore);
  const climb = useMemo(() => request && climbBy(request.earnedPoints), [request]);
  useEffect(() => {
    if (request && !climb) answer();
  }, [request]);
  const title = Loc.get("Leagues", "match_update_title");
  return (
    <FullScreenOverlay open={climb !== null} label={title} from={92}>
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
  const list = useSlidingRows<HTMLDivElement>(SLIDE_MS);
  const tier = useMemo(() => services.league.currentTier, []);

  useEffect(() => {
    const steps: [waitMs: number, step: () => void][] = [
      [50, () => scrollToMe(list.current, "instant")],
      [
        600,
        () => {
          look.value = "pulse";
          playSfx(SfxId.CharmingAchievement);
        },
      ],
      [
        400,
        () => {
          look.value = "";
          members.value = climb.after;
          requestAnimationFrame(() => scrollToMe(list.current));
        },
      ],
      [
        SLIDE_MS,
        () => {
          look.value = "arrived";
          if (climb.hasImproved) services.haptics.notification();
        },
      ],
      [
        600,
        () => {
          look.value = "";
        },
      ],
      [400, onDone],
    ];
    let moment = 0;
    const timers = steps.map(([waitMs, step]) => {
      moment += waitMs;
      return setTimeout(step, moment);
    });
    return () => timers.forEach(clearTimeout);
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
