/*
 * Shows one match and ties its parts together through a MatchSession, which is created with the
 * page and closed with it. After the first drawing, the effect opens the session on the canvas
 * element and attaches recording, turn submission, rewards and bomb dragging to it. Components
 * below reach the same session through the context, and its signals for failure, end and blocked
 * input redraw the page.
 */
import { useSignal } from "@preact/signals";
import { useLayoutEffect, useMemo, useRef } from "preact/hooks";
import { gameState } from "../simulation/gameState";
import { GameBody } from "./hud/GameBody";
import styles from "./MatchPage.module.css";
import { followBombDrag } from "./page/bombDrag";
import { DuelJourneyConcedeDialog } from "./page/DuelJourneyConcedeDialog";
import { concedeJourneyMatch } from "./page/finishMatch";
import { keepRecord } from "./page/keepRecord";
import { GamePageContext, MatchSession } from "./page/matchSession";
import { OutOfGemsDialog } from "./page/OutOfGemsDialog";
import { openMatch } from "./page/openMatch";
import { TopBar } from "./page/TopBar";
import { TurnChestHelpDialog } from "./page/TurnChestHelpDialog";
import { offerTurnRewards } from "./page/turnReward";
import { submitTurns } from "./page/turnSubmission";
import type { OpponentInfo } from "./rules/opponents";

interface MatchPageProps {
  matchId?: string;
  opponent?: OpponentInfo;
  onBack(): void;
  onNewGame(): unknown;
  onRematch(): unknown;
}

/** The screen of one match, from the first fleet to the rewards. */
export function MatchPage(props: MatchPageProps) {
  // Made once from the first props. Another `matchId` given later changes nothing, so showing a
  // different match takes a new mount of the page.
  const match = useMemo(() => new MatchSession(props), []);
  const canvas = useRef<HTMLDivElement>(null);
  const isConceding = useSignal(false);
  // The first picture shows the match already.
  useLayoutEffect(() => {
    // The canvas element exists by now, because refs are set before layout effects run. The
    // session is opened before the other functions get it.
    openMatch(match, canvas.current!);
    keepRecord(match);
    submitTurns(match);
    offerTurnRewards(match);
    followBombDrag(match);
    return () => match.close();
  }, []);

  const leave = async () => {
    // What comes after these matches depends on them.
    if (match.isFtueMatch || match.isDuelJourney) await match.recorded;
    // `peek` reads without subscribing. A match left before its end counts as not won, since the
    // missing end makes the comparison false.
    gameState.lastGameWasWin = match.end.peek()?.winner === "player";
    props.onBack();
  };
  const goBack = () => {
    // Only an unfinished journey match asks first. Once it has an end, or in other matches, the
    // player leaves directly.
    if (match.isDuelJourney && !match.end.peek()) isConceding.value = true;
    else leave();
  };
  const concede = async () => {
    // If the concession doesn't go through, the page and its dialog stay.
    if (await concedeJourneyMatch(match)) leave();
  };
  const { outOfGems, chestHelp } = match.dialogs;
  // Thrown while drawing, so that an error boundary above can catch what failed in asynchronous
  // code. Reading `value` here is what makes the page draw again when a failure arrives.
  if (match.failure.value) throw match.failure.value;
  return (
    <GamePageContext.Provider value={match}>
      <main class={`match ${styles.page}`}>
        <div ref={canvas} class={`${styles.canvas} ${match.inputBlocked.value ? styles.blocked : ""}`} />
        <GameBody onHome={leave} onNewGame={props.onNewGame} onRematch={props.onRematch} />
        {!match.isFtueMatch && <TopBar onBack={goBack} />}
      </main>
      <OutOfGemsDialog open={outOfGems} />
      <TurnChestHelpDialog open={chestHelp} />
      {isConceding.value && !match.end.value && (
        <DuelJourneyConcedeDialog onResume={() => (isConceding.value = false)} onConcede={concede} />
      )}
    </GamePageContext.Provider>
  );
}
