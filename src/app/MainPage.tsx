import { useEffect, useMemo } from "preact/hooks";
import { Loc } from "../core/texts/loc";
import { onLobbyNavRequest } from "../screens/common/lobbyNav";
import { Spinner } from "../screens/common/Overlay";
import { EmptyState } from "../screens/common/Page";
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
import { findScreen } from "./screens";
import { TabBar } from "./TabBar";
import { tabs } from "./tabs";

const waiting = (
  <div class={styles.waiting}>
    <Spinner />
  </div>
);
const MatchPage = findScreen("MatchPage", waiting);
const DuelJourneyPage = findScreen("DuelJourneyPage");

/** The game between and during matches. */
export function MainPage() {
  // Before the lobby is drawn, for the player may not see it.
  useMemo(enterMainPage, []);
  useEffect(() => onLobbyNavRequest((tab) => switchTab(tab as Tab)), []);
  const match = place.match.value;
  if (match && MatchPage) {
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
  if (place.isDuelJourneyOpen.value && DuelJourneyPage) {
    const close = () => {
      place.isDuelJourneyOpen.value = false;
    };
    return <DuelJourneyPage onBack={close} onStartGame={startDuelJourneyMatch} />;
  }
  const { page } = tabs[place.tab.value];
  return (
    <div class={styles.page}>
      <main class={styles.content}>
        {page?.() ?? <EmptyState>{Loc.get("App", "coming_soon")}</EmptyState>}
      </main>
      <TabBar />
    </div>
  );
}
