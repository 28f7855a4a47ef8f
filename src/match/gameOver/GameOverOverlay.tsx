/*
 * Draws the result of a match as one modal layer: the two rivals, the streaks, the rewards, and
 * the buttons that lead on. Timing, claiming and leaving are decided in useGameOver; the markup
 * here reads the flow object it returns and hands its callbacks to the buttons, the flying stars
 * and the keep-streak dialog. The hook measures two elements through the refs xpCard and
 * levelBadge, so both refs have to stay on the boxes drawn here. What stands at the bottom depends
 * on the phase: a claim button first, then either the journey card or the pair of rematch and new
 * game.
 */
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { runtime } from "../../platform/runtime";
import { KnownETs } from "../../schema/knownTemplates";
import { cannedAvatarPath, resolveAvatarUrl } from "../../ui/avatarUrl";
import { Button } from "../../ui/Button";
import { Confetti } from "../../ui/Confetti";
import { FtueHighlightable } from "../../ui/FtueHighlightable";
import { Icon } from "../../ui/icons";
import { useModalFocus } from "../../ui/modal";
import { LevelWidget, ResourceWidget } from "../../ui/playerWidgets";
import { RewardCell } from "../../ui/Reward";
import { RESOURCE_ICONS } from "../../ui/resourceIcons";
import { WinStreakBadge } from "../../ui/WinStreakBadge";
import { XpDooberFlight } from "../../ui/XpDooberFlight";
import type { OpponentInfo } from "../rules/opponents";
import { getStreakTier } from "../rules/streakOffer";
import { readKeepStreakTuning } from "../tuning";
import styles from "./GameOverOverlay.module.css";
import { JourneyCard, type JourneyProgress } from "./JourneyCard";
import { KeepStreakDialog } from "./KeepStreakDialog";
import { ParticleBurst } from "./ParticleBurst";
import { Rival } from "./Rival";
import { type MatchOutcome, useGameOver } from "./useGameOver";

/**
 * The journey fields are optional because a match outside the duel journey has none; JourneyCard
 * fills the gaps with its own defaults.
 */
interface GameOverOverlayProps extends MatchOutcome, Partial<JourneyProgress> {
  /**
   * One list serves both rivals, so the two fleets are drawn with the same ships.
   */
  shipSizes: readonly number[];
  /** How many cells of each fleet were hit. */
  playerDamagedCount?: number;
  /**
   * A missing count is drawn as 0, an undamaged fleet.
   */
  opponentDamagedCount?: number;
  playerAvatar: number;
  /**
   * An avatar of 0 is falsy, so resolveAvatarUrl is given 2 in its place.
   */
  opponent: Pick<OpponentInfo, "name" | "avatar" | "avatarUrl" | "customAvatarUrl">;
  /** The rewards are known, or there will be none. */
  rewardsResolved?: boolean;
  /**
   * Counts as true when left out; the caller has to pass false to hide the row of streaks.
   */
  showWinStreak?: boolean;
  /**
   * The three ways on are wrapped in flow.leaveBy, so a press may first open the keep-streak
   * dialog, or wait for onClaim, before the callback runs.
   */
  onHome(): unknown;
  onRematch(): unknown;
  onNewGame(): unknown;
}

const text = (key: string) => Loc.get("Game", key);

/** Joy or revenge: how the match ended, what it brought, and the next one. */
export function GameOverOverlay(props: GameOverOverlayProps) {
  const { shipSizes, opponent, showWinStreak = true } = props;
  // The whole props object goes in, and the hook picks out the fields of MatchOutcome.
  const flow = useGameOver(props);
  const { didWin, phase, flight } = flow;
  const ref = useModalFocus<HTMLDivElement>(true);
  // The reward cells exist only while the phase is "results" and the rewards are resolved. The
  // claim takes them off the screen, so the stars fly between rectangles measured before that, not
  // between live elements. Star number index starts index * 80 ms late: four of them start at 0,
  // 80, 160 and 240 ms, and neighbours spin in opposite directions. Each reports its landing to
  // flow.landDoober, which counts them.
  return (
    <div
      ref={ref}
      class={`${styles.layer} ${didWin ? styles.victory : styles.defeat}`}
      role="dialog"
      aria-modal="true"
      aria-label={text(didWin ? "victory" : "defeat")}
      tabIndex={-1}
    >
      <div class={styles.weather} />
      {didWin && <Confetti pieces={100} />}
      <div class={styles.column}>
        <header class={styles.top}>
          <FtueHighlightable highlightKey="HomeButton">
            <Button
              look="icon"
              aria-label={Loc.get("App", "buttontext_home")}
              data-back
              disabled={flow.isBusy}
              onClick={() => {
                // The tutorial hears of the press itself, whether the player then leaves at once
                // or is held up by the claim or the dialog.
                services.ftueEvents.emit({ type: "ButtonClicked", id: "HomeButton" });
                // leaveBy only builds a handler, hence the second pair of parentheses that runs
                // it.
                return flow.leaveBy(props.onHome)();
              }}
            >
              <Icon name="home" size={26} />
            </Button>
          </FtueHighlightable>
          <div ref={flow.levelBadge} class={`${styles.level} ${flow.isCounting ? styles.bump : ""}`}>
            <LevelWidget />
            <ParticleBurst
              trigger={flow.burst}
              count={10}
              colors={["#f8be00", "#fff", "#fbbf24"]}
              spread={32}
              duration={500}
            />
          </div>
          <ResourceWidget etid={KnownETs.PremiumCurrency} />
        </header>

        <h1 class={styles.title}>{text(didWin ? "victory" : "defeat")}</h1>

        <section class={styles.panel}>
          <div class={styles.rivals}>
            <Rival
              name={text("you")}
              picture={cannedAvatarPath(props.playerAvatar)}
              hasWon={didWin}
              shipSizes={shipSizes}
              damagedCount={props.playerDamagedCount ?? 0}
            />
            <em>{text("vs")}</em>
            <Rival
              name={opponent.name}
              picture={resolveAvatarUrl(opponent.avatarUrl, opponent.customAvatarUrl, opponent.avatar || 2)}
              hasWon={!didWin}
              shipSizes={shipSizes}
              damagedCount={props.opponentDamagedCount ?? 0}
            />
          </div>
          {showWinStreak && (
            <div class={`${styles.streaks} ${flow.areStreaksCounted ? styles.counted : ""}`}>
              <Streak value={flow.playerStreak} />
              {text("win_streak")}
              <Streak value={flow.opponentStreak} />
            </div>
          )}
        </section>

        <div
          class={`${styles.rewards} ${phase === "claimed" && props.isDuelJourney ? styles.yielding : ""}`}
          data-toast-room
          role="status"
        >
          {props.rewardsResolved && phase === "results" && (
            <>
              {flow.xp > 0 && (
                <div ref={flow.xpCard}>
                  <RewardCell icon={RESOURCE_ICONS.xp} index={0}>{`+${flow.xp}`}</RewardCell>
                </div>
              )}
              {flow.leaguePoints > 0 && (
                <RewardCell icon="/assets/common/LeaguesIcon.png" index={flow.xp > 0 ? 1 : 0}>
                  {`+${flow.leaguePoints}`}
                  <span class="unseen">{Loc.get("Leagues", "page_title_leagues")}</span>
                </RewardCell>
              )}
            </>
          )}
        </div>

        <footer class={styles.bottom}>
          <WayOn {...props} flow={flow} />
        </footer>
      </div>
      {flight &&
        Array.from({ length: flow.doobers }, (_, index) => (
          <XpDooberFlight
            key={index}
            {...flight}
            delay={index * 80}
            arcHeight={15 + scatter(5)}
            spinDir={index % 2 === 0 ? 1 : -1}
            duration={550 + scatter(40)}
            onDone={flow.landDoober}
          />
        ))}
      <KeepStreakDialog
        prevWinStreak={props.playerPreMatchStreak ?? 0}
        open={flow.keepStreakOpen}
        onDone={flow.endKeepStreak}
      />
    </div>
  );
}

/** First the claim, and only then what comes next. */
function WayOn({ flow, ...props }: GameOverOverlayProps & { flow: ReturnType<typeof useGameOver> }) {
  // This also covers "pending": once the rewards are resolved, the player may claim without
  // waiting for the results to appear.
  if (flow.phase !== "claimed") {
    // No button until the amounts are in, since a claim made earlier would find no XP and no
    // league points to show.
    if (!props.rewardsResolved) return null;
    // With nothing to collect the button says "continue", yet it still runs the claim, because
    // that is what moves the phase on to the next buttons.
    const hasRewards = flow.xp > 0 || flow.leaguePoints > 0;
    return (
      <Button look="primary" disabled={flow.isBusy} onClick={flow.claim}>
        {hasRewards ? text("claim") : Loc.get("App", "buttontext_continue")}
      </Button>
    );
  }
  // The journey offers no rematch: its one button leads home through the same leaveBy as the
  // others.
  if (props.isDuelJourney) {
    return (
      <JourneyCard
        {...props}
        hasLostLife={!flow.didWin}
        isLeaving={flow.isBusy}
        onNext={flow.leaveBy(props.onHome)}
      />
    );
  }
  // The phase is "claimed" by now, so leaveBy doesn't run onClaim a second time for either button.
  return (
    <>
      <Button disabled={flow.isBusy} onClick={flow.leaveBy(props.onRematch)}>
        {text("rematch")}
      </Button>
      <Button look="primary" disabled={flow.isBusy} onClick={flow.leaveBy(props.onNewGame)}>
        {text("new_game")}
      </Button>
    </>
  );
}

/**
 * The picture follows the value shown, so it can change when the streak is counted up or falls to
 * 0.
 */
const Streak = ({ value }: { value: number }) => (
  <WinStreakBadge icon={getStreakTier(value, readKeepStreakTuning()).image} value={value} size={40} />
);

/**
 * Spreads a random number from 0 to 1 evenly around zero. With a range of 5, a draw of 0.75 gives
 * (1.5 - 1) * 5 = 2.5, and a draw of 0 gives -5.
 */
const scatter = (range: number) => (runtime.random() * 2 - 1) * range;
