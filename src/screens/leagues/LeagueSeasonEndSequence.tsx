/*
 * Leads the player through the end of a season, card by card, once a request with a reward is in
 * the store. The main button runs the entry of proceed for the current stage, and goTo lets the
 * old card leave before the next one takes its place. Both the standings and the rewards are
 * passed over when there is nothing to show in them. The claim is made on leaving the rewards, or
 * on the way past them, and the last card answers the request.
 */
import { batch, useSignal } from "@preact/signals";
import type { ComponentType } from "preact";
import { useEffect } from "preact/hooks";
import { Log } from "../../core/log";
import { pause } from "../../core/pause";
import { services } from "../../core/services";
import { SfxId } from "../../core/sound/sfxId";
import { Loc } from "../../core/texts/loc";
import { seasonEndStore } from "../../live/dialogRequests";
import type { LeagueReward } from "../../live/leagues/leagueRecords";
import { Button } from "../../ui/Button";
import { Cheer, FullScreenOverlay } from "../../ui/Overlay";
import { playSfx } from "../../ui/pressFeedback";
import { useBusy } from "../../ui/useBusy";
import { useDialogRequest } from "../../ui/useDialogRequest";
import styles from "./LeagueSeasonEndSequence.module.css";
import { FinalStandings, NextSeason, Placement, SeasonRewards } from "./seasonEndStages";

const CHANGE_MS = 400;

type Stage = "placement" | "leaderboard" | "rewards" | "nextSeason";

/**
 * Keys of the title and the button among the league texts, then the body of the card. A new stage
 * needs an entry here and in proceed, or the types no longer match.
 */
const stages: Record<
  Stage,
  [title: string, button: string, Content: ComponentType<{ reward: LeagueReward }>]
> = {
  placement: ["season_end_title", "season_end_continue", Placement],
  leaderboard: ["season_end_final_standings", "season_end_continue", FinalStandings],
  rewards: ["season_end_rewards_title", "season_end_claim", SeasonRewards],
  nextSeason: ["season_end_next_season", "season_end_done", NextSeason],
};

const text = (key: string) => Loc.get("Leagues", key);

/** How a season ended for the player, what it pays, and where they sail next. */
export function LeagueSeasonEndSequence() {
  const { request, answer } = useDialogRequest(seasonEndStore);
  const { league } = services;
  const stage = useSignal<Stage>("placement");
  const isLeaving = useSignal(false);
  const hasFailed = useSignal(false);
  const action = useBusy();
  const reward = request?.reward;
  // The component stays mounted between requests and its signals keep their values. Without this
  // reset a second season would open on the card where the first one ended.
  useEffect(() => {
    if (!reward) return;
    stage.value = "placement";
    hasFailed.value = false;
    playSfx(SfxId.LevelCompletedSequenceBegin);
  }, [reward]);
  // The hooks stand above this return because they must run in the same order on every render.
  // Below it a reward is certain.
  if (!reward) return <FullScreenOverlay open={false} label="" />;

  const goTo = async (next: Stage) => {
    isLeaving.value = true;
    await pause(CHANGE_MS);
    // Changed together, so no render shows the new card still leaving or the old one coming back.
    batch(() => {
      stage.value = next;
      isLeaving.value = false;
    });
  };
  /** A season that pays nothing is settled on the way past. */
  const goToRewards = () => {
    if (league.getExpectedGrants(reward).length > 0) return goTo("rewards");
    league.claimReward(reward.season);
    return goTo("nextSeason");
  };
  const claim = async () => {
    const { success } = await league.claimReward(reward.season);
    if (success) playSfx(SfxId.CashRegister2);
    else {
      Log.Warn("[LeagueSeasonEndSequence] claim failed");
      // They can try again, now or on the league's page, unless they have claimed it on another device.
      hasFailed.value = league.getFirstUnclaimedReward()?.season === reward.season;
      // Still unclaimed: the player stays on this card, where the button tries again and a link
      // now leads on. If the season is no longer the first unclaimed one, there is nothing to
      // retry and the next card follows.
      if (hasFailed.value) return;
    }
    await goTo("nextSeason");
  };
  const proceed: Record<Stage, () => unknown> = {
    // A missing leaderboard and an empty one both skip the standings.
    placement: () => (reward.finalLeaderboard?.members.length ? goTo("leaderboard") : goToRewards()),
    leaderboard: goToRewards,
    // claim handles an answer without success itself. This catches what is thrown, and sets the
    // same flag so that the link onwards appears in that case too.
    rewards: () =>
      claim().catch((error) => {
        Log.Warn(`[LeagueSeasonEndSequence] claim error: ${error}`);
        hasFailed.value = true;
      }),
    nextSeason: () => answer(true),
  };
  const [title, button, Content] = stages[stage.value];
  // The same busy state covers the moves between the other cards, so the stage is checked as well.
  // Otherwise their buttons would speak of claiming.
  const isClaiming = stage.value === "rewards" && action.busy;
  return (
    <FullScreenOverlay
      open
      label={text(title)}
      isLong={stage.value === "leaderboard" || stage.value === "nextSeason"}
      confetti={stage.value === "nextSeason" && reward.didPromote}
      from={92}
    >
      <div key={stage.value} class={`${styles.card} ${isLeaving.value ? styles.leaving : ""}`}>
        <Cheer>{text(title)}</Cheer>
        <Content reward={reward} />
        <Button
          look="primary"
          size="large"
          haptic="medium"
          data-back
          onClick={() => action.run(proceed[stage.value])}
        >
          {text(isClaiming ? "season_end_claiming" : button)}
        </Button>
        {stage.value === "rewards" && hasFailed.value && (
          <Button look="link" class={styles.later} onClick={() => action.run(() => goTo("nextSeason"))}>
            {text("season_end_continue")}
          </Button>
        )}
      </div>
    </FullScreenOverlay>
  );
}
