/*
 * Draws the journey as a ladder and runs its cycle: play the level the player stands at, claim at
 * the top, revive or start over when the lives are gone. Every render reads the journey afresh,
 * while the dialog to show is chosen in refresh, on entering and after a claim, a revival or a
 * restart. Starting a match is handed to the owner through onStartGame once the journey has
 * recorded its beginning.
 */
import { useSignal } from "@preact/signals";
import { useEffect } from "preact/hooks";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { checkAndShowLevelUp } from "../../live/prompts/levelUp";
import type { OpponentInfo } from "../../match/rules/opponents";
import { DUEL_JOURNEY_MATCH_ID } from "../../simulation/duelJourney";
import { playerChanges } from "../../simulation/playerChanges";
import { Button } from "../../ui/Button";
import { gameNow } from "../../ui/gameClock";
import { BackButton, HelpButton, PageHeader, ScrollingPage } from "../../ui/Page";
import { Countdown } from "../../ui/TimerBadge";
import { useBusy } from "../../ui/useBusy";
import { useCurrentInView } from "../../ui/useCurrentInView";
import { DuelJourneyBossDefeatedDialog } from "./DuelJourneyBossDefeatedDialog";
import { DuelJourneyHelpDialog } from "./DuelJourneyHelpDialog";
import { DuelJourneyOutOfLivesDialog } from "./DuelJourneyOutOfLivesDialog";
import styles from "./DuelJourneyPage.module.css";
import { claimJourney, opponentOf, readJourney, seaOf } from "./journey";
import { BossCard, LevelCard } from "./ladderCards";

interface DuelJourneyPageProps {
  onBack(): void;
  /** The difficulty is a template's name. */
  onStartGame(opponent: OpponentInfo, matchId: string, botDifficultyEtid: string): void;
}

const text = (key: string) => Loc.get("Events", key);

/** A ladder of opponents, with the boss at its top. */
export function DuelJourneyPage({ onBack, onStartGame }: DuelJourneyPageProps) {
  // Reading the signal subscribes the page, so lives, progress and buttons follow the player's
  // changes.
  playerChanges.value;
  // The journey may end while the player looks on.
  gameNow.value;
  const { duelJourney, content } = services;
  const {
    levels,
    progress,
    livesLeft,
    livesTotal,
    boss,
    event,
    isComplete,
    canPlay,
    canClaim,
    isOutOfLives,
  } = readJourney();
  const dialog = useSignal<"outOfLives" | "bossDefeated" | null>(null);
  const isHelpOpen = useSignal(false);
  const start = useBusy();
  const [path, showCurrent] = useCurrentInView<HTMLOListElement>(200);

  const refresh = () => {
    // Read again instead of using the values of the render: refresh runs right after a claim, a
    // revival or a reset, when those are out of date.
    const { canClaim, isFirstVictory, isOutOfLives } = readJourney();
    if (!duelJourney.seenCurrentEvent()) duelJourney.setSeenCurrentEvent();
    duelJourney.logDuelJourneyEnter("journey_screen");
    // A first victory still to be claimed goes before lost lives, and null closes whatever was
    // open. After a revival neither holds, so the dialog goes away by this line.
    dialog.value = canClaim && isFirstVictory ? "bossDefeated" : isOutOfLives ? "outOfLives" : null;
    showCurrent();
  };
  useEffect(refresh, []);

  const play = () =>
    start.run(async () => {
      const level = levels[progress];
      // progress is the index of the next level. Once it equals the number of levels there is no
      // entry, and nothing starts.
      if (!level || !canPlay) return;
      await duelJourney.beginMatch(progress);
      // The level holds a template's id but the match wants its name; an unknown id becomes an
      // empty string.
      const difficulty = content.resolveEntityName(level.botDifficultyEtid) ?? "";
      onStartGame(opponentOf(level, progress), DUEL_JOURNEY_MATCH_ID, difficulty);
    });
  const claim = async () => {
    const isClaimed = await claimJourney();
    // Comes before the level-up check, so the ladder already shows the claimed state when that
    // prompt appears, and it runs even if nothing was claimed.
    refresh();
    if (isClaimed) await checkAndShowLevelUp();
  };
  // Gives a button for one place at most, the one the player stands at. In a ladder of ten, place
  // 9 is the boss and places 0 to 8 are the cards below.
  const playButton = (place: number) =>
    place === progress &&
    canPlay && (
      <Button look="primary" haptic="medium" wide disabled={start.busy} onClick={play}>
        {text("duel_journey_play_button")}
      </Button>
    );
  // The places are numbered from the bottom before the list is turned round, so the card drawn
  // lowest is still place 0. The dialog for lost lives also asks for isOutOfLives from this
  // render: if the journey ends while it is open, it closes without waiting for refresh.
  return (
    <main class={styles.page} style={{ background: seaOf(boss.icon, 45, 30) }}>
      <ScrollingPage
        head={
          <>
            <PageHeader
              title={text("duel_journey_title")}
              left={<BackButton onClick={onBack} />}
              right={
                <HelpButton
                  onClick={() => {
                    isHelpOpen.value = true;
                  }}
                />
              }
            />
            <div class={styles.status}>
              {event && <Countdown label={text("duel_journey_time_left")} until={event.endsOn.getTime()} />}
              <Lives left={livesLeft} total={livesTotal} />
            </div>
          </>
        }
      >
        <div class={styles.ladder}>
          <BossCard boss={boss} level={levels.length} isDefeated={isComplete}>
            {playButton(levels.length - 1)}
            {canClaim && (
              <Button look="primary" haptic="medium" wide busy="auto" onClick={claim}>
                {text("duel_journey_claim_button")}
              </Button>
            )}
          </BossCard>
          <ol ref={path} reversed>
            {levels
              .slice(0, -1)
              .map((level, place) => (
                <LevelCard key={place} level={level} place={place} progress={progress}>
                  {playButton(place)}
                </LevelCard>
              ))
              .reverse()}
          </ol>
        </div>
      </ScrollingPage>
      <DuelJourneyOutOfLivesDialog open={dialog.value === "outOfLives" && isOutOfLives} onDone={refresh} />
      <DuelJourneyBossDefeatedDialog open={dialog.value === "bossDefeated"} boss={boss} onClose={refresh} />
      <DuelJourneyHelpDialog open={isHelpOpen} />
    </main>
  );
}

/**
 * Hearts are filled from the left: with 2 of 5 lives, hearts 0 and 1 are full and 2 to 4 are
 * marked lost. The row is announced as one image with the numbers in its label, so the single
 * hearts have empty alt texts.
 */
const Lives = ({ left, total }: { left: number; total: number }) => (
  <div class={styles.lives} role="img" aria-label={`${text("duel_journey_lives_label")}: ${left}/${total}`}>
    <span>{text("duel_journey_lives_label")}</span>
    {Array.from({ length: total }, (_, life) => (
      <img
        key={life}
        class={life < left ? "" : styles.lost}
        src="/assets/common/heart.svg"
        alt=""
        width={24}
        height={24}
      />
    ))}
  </div>
);
