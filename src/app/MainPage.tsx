/*
 * Picks what fills the page from the signals in place: a match, else the duel journey, else the
 * current tab above the tab bar. The callbacks handed to the pages come mostly from navigation,
 * and a change to place draws this component again with the next view.
 */
import { useEffect, useMemo } from "preact/hooks";
import { onLobbyNavRequest } from "../ui/lobbyNav";
import { Spinner } from "../ui/Overlay";
import { lazy } from "./lazy";
import styles from "./MainPage.module.css";
import {
  enterMainPage,
  leaveMatch,
  place,
  startDuelJourneyMatch,
  startNewGame,
  startRematch,
  switchTab,
  type Tab,
} from "./navigation";
import { TabBar } from "./TabBar";
import { tabs } from "./tabs";

const waiting = (
  <div class={styles.waiting}>
    <Spinner />
  </div>
);
/**
 * Exported so that game.tsx can fetch the code ahead of the first match.
 */
export const MatchPage = lazy(() => import("../match/MatchPage"), "MatchPage", waiting);
const DuelJourneyPage = lazy(() => import("../screens/journey/DuelJourneyPage"), "DuelJourneyPage");

/** The game between and during matches. */
export function MainPage() {
  // Before the lobby is drawn, for the player may not see it.
  useMemo(enterMainPage, []);
  useEffect(() => onLobbyNavRequest((tab) => switchTab(tab as Tab)), []);
  const match = place.match.value;
  // Asked before the journey, so a match covers a journey that is still marked as open. A new key
  // mounts a fresh page, and nothing of the previous match's component state is carried over.
  if (match) {
    return (
      <MatchPage
        key={match.key}
        matchId={match.matchId}
        opponent={match.opponent}
        onBack={leaveMatch}
        onNewGame={startNewGame}
        onRematch={startRematch}
      />
    );
  }
  if (place.isDuelJourneyOpen.value) {
    const close = () => {
      place.isDuelJourneyOpen.value = false;
    };
    return <DuelJourneyPage onBack={close} onStartGame={startDuelJourneyMatch} />;
  }
  return (
    <div class={styles.page}>
      <main class={styles.content}>{tabs[place.tab.value].page()}</main>
      <TabBar />
    </div>
  );
}
