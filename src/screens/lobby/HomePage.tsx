/*
 * Puts the lobby together and decides when a found match may open the match page. The new-game
 * button and the match list both hand their matches to one function, which checks that the player
 * is still here. On mount the page also starts the scheduling of bot games and a timer that
 * refreshes the matches while the page is visible.
 */
import { signal } from "@preact/signals";
import { useEffect, useLayoutEffect, useRef } from "preact/hooks";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import type { OpponentInfo } from "../../match/rules/opponents";
import { pageVisibility } from "../../platform/pageVisibility";
import { Dialog } from "../../ui/Dialog";
import { isCovered } from "../../ui/modal";
import { useBusy } from "../../ui/useBusy";
import styles from "./HomePage.module.css";
import { LobbyPillsLayout } from "./LobbyPillsLayout";
import { MatchList } from "./MatchList";
import { complainOf } from "./matchEntries";
import { PlayerHud } from "./PlayerHud";
import { findBotMatch, hasTooManyMatches, type MatchToPlay } from "./startMatch";

interface HomePageProps {
  /** Opens the match page. */
  onNewGame(opponent?: OpponentInfo, matchId?: string): void;
}

const REFRESH_INTERVAL_MS = 60_000;

/** When the game has started the list comes after all else, so that a player in a hurry can go on at once. */
const isListDue = signal(false);

export function HomePage({ onNewGame }: HomePageProps) {
  const search = useBusy();
  // A ref and not state: a search that began in an earlier render still reads the current value
  // when it ends.
  const hasLeft = useRef(false);
  useEffect(() => {
    // Runs after the current task, so the first render goes without the list. The signal belongs
    // to the module and stays true, so later visits show the list at once.
    setTimeout(() => {
      isListDue.value = true;
    });
    const { match } = services;
    match.scheduleAndActivateBotGames().catch(complainOf("bot scheduling"));
    const timer = setInterval(() => {
      if (pageVisibility.isVisible()) match.refreshMatches().catch(complainOf("periodic refresh"));
    }, REFRESH_INTERVAL_MS);
    return () => clearInterval(timer);
  }, []);
  // With no dependencies, the cleanup runs only when the page is unmounted.
  useLayoutEffect(
    () => () => {
      hasLeft.current = true;
    },
    [],
  );

  /** Who has gone on before the match was found will see it in the list. */
  const play = ({ opponent, matchId }: MatchToPlay) => {
    if (!hasLeft.current && !isCovered()) onNewGame(opponent, matchId);
  };
  const newGame = async () => {
    const match = await findBotMatch("HomePage");
    if (match) play(match);
  };
  return (
    <div class={styles.page}>
      <PlayerHud />
      <LobbyPillsLayout findingMatch={search.busy} onNewGame={() => search.run(newGame)} />
      {isListDue.value && <MatchList onPlay={play} />}
      <Dialog open={hasTooManyMatches} title={Loc.get("PlatformGame", "too_many_matches_title")}>
        <p>{Loc.get("PlatformGame", "too_many_matches_body")}</p>
      </Dialog>
    </div>
  );
}
