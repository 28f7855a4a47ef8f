/*
 * Shows the leagues page in one of three forms: a notice while leagues are off, a card to
 * register, or the running season. For a registered player the head also carries the strip of
 * leagues and a countdown. Season asks for fresh standings when it appears and again when the
 * season changes, and scrolls to whatever matters most at that moment. Claiming a reward runs
 * through the league service, then the rewards dialog, then another refresh.
 */
import { useComputed, useSignal } from "@preact/signals";
import { useEffect } from "preact/hooks";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { showGenericRewardsDialog } from "../../monetization/dialogRequests";
import { Button } from "../../ui/Button";
import { Card } from "../../ui/Card";
import { FtueHighlightable } from "../../ui/FtueHighlightable";
import { gameNow } from "../../ui/gameClock";
import { EmptyState, HelpButton, PageHeader, ScrollingPage } from "../../ui/Page";
import { Countdown } from "../../ui/TimerBadge";
import { useBusy } from "../../ui/useBusy";
import { useCurrentInView } from "../../ui/useCurrentInView";
import { LeaguesHelpDialog } from "./LeaguesHelpDialog";
import styles from "./LeaguesPage.module.css";
import { LeagueRewardBanner, ScoringActions, Standings } from "./leagueParts";
import { TierStrip } from "./TierStrip";

const text = (key: string) => Loc.get("Leagues", key);

/** The player among their rivals, and the ladder of leagues. */
export function LeaguesPage() {
  const { enabled, isRegistered } = services.league;
  const isHelpOpen = useSignal(false);
  const openHelp = () => {
    services.ftueEvents.emit({ type: "ButtonClicked", id: "LeaguesHelpButton" });
    isHelpOpen.value = true;
  };
  return (
    <ScrollingPage
      head={
        <>
          <PageHeader
            title={text("page_title_leagues")}
            right={
              <FtueHighlightable highlightKey="LeaguesHelpButton">
                <HelpButton onClick={openHelp} />
              </FtueHighlightable>
            }
          />
          {enabled && isRegistered && (
            <div class={styles.season}>
              <TierStrip />
              <SeasonCountdown />
            </div>
          )}
        </>
      }
    >
      {!enabled && <EmptyState>{Loc.get("App", "coming_soon_exclamation")}</EmptyState>}
      {enabled && (isRegistered ? <Season /> : <RegisterCard />)}
      <LeaguesHelpDialog open={isHelpOpen} />
    </ScrollingPage>
  );
}

/**
 * The time left is multiplied by 1000 before it is added to the clock, so 60 becomes 60000. The
 * countdown gets a moment to end at, not a duration.
 */
const SeasonCountdown = () => (
  <Countdown
    label={text("season_ends_in")}
    until={gameNow.value + services.league.timeTillNextSeason * 1000}
  />
);

const RegisterCard = () => (
  <Card class={styles.register}>
    <img src="/assets/currency/trophy_league.png" alt="" width={96} height={96} />
    <h2>{text("register_title")}</h2>
    <p>{text("register_body")}</p>
    <Button look="primary" size="large" busy="auto" onClick={() => services.league.register()}>
      {text("register_button")}
    </Button>
  </Card>
);

function Season() {
  const { league } = services;
  const [list, showCurrent] = useCurrentInView<HTMLDivElement>(100, "hidden");
  const refresh = useBusy();
  // It may end while the player looks on.
  const season = useComputed(() => gameNow.value && league.currentSeason).value;
  /** What can be claimed stands at the top, and comes first. */
  const showMe = () => {
    // With no reward waiting the page moves to the player's own row. Otherwise it moves to the
    // start of the content, where the banner is.
    if (!league.getFirstUnclaimedReward()) showCurrent();
    else list.current?.scrollIntoView({ behavior: "smooth" });
  };
  // The season is worked out again whenever the game clock changes, but this effect runs only when
  // the result differs. The callback is set before the refresh, so an update that the refresh
  // brings also scrolls the page.
  useEffect(() => {
    showMe();
    league.onLeaderboardUpdated = showMe;
    refresh.run(() => league.refreshLeaderboard());
    return () => {
      // The league service outlives this page, so the callback is taken back. Otherwise later
      // updates would go on calling into a page that is gone.
      league.onLeaderboardUpdated = null;
    };
  }, [season]);

  const reward = league.getFirstUnclaimedReward();
  const claimReward = async (season: number) => {
    try {
      const { success, grants } = await league.claimReward(season);
      if (!success) return;
      if (grants.length > 0) await showGenericRewardsDialog(text("season_end_rewards_title"), grants);
      // Waits for the rewards dialog to be answered, so the standings are not asked for anew while
      // it is open.
      await league.refreshLeaderboard();
    } catch (error) {
      // The dialog and the refresh are inside the same try, so this can be logged even though the
      // claim itself went through.
      Log.Warn(`[LeaguesPage] claim failed: ${error}`);
    }
  };
  return (
    <div ref={list} class={styles.content}>
      {reward && <LeagueRewardBanner reward={reward} onClaim={claimReward} />}
      <ScoringActions />
      <Standings isLoading={refresh.busy} />
    </div>
  );
}
