/*
 * Lays out the new-game button with up to one pill in each of four corners. Which pill goes where
 * is worked out from the shared pill table and comes back as a name per corner, which is then
 * looked up in that table. While a match is being sought, a status text takes the button's place.
 */
import { useComputed } from "@preact/signals";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { playerChanges } from "../../simulation/playerChanges";
import { Button } from "../../ui/Button";
import { Captain } from "../../ui/Captain";
import { useHighlight } from "../../ui/FtueHighlightable";
import { PageTitle } from "../../ui/Page";
import styles from "./LobbyPillsLayout.module.css";
import { lobbyPills } from "./lobbyPills";
import { type Corner, resolveLobbyPills } from "./resolveLobbyPills";

interface LobbyPillsLayoutProps {
  findingMatch: boolean;
  onNewGame(): void;
}

/** The new-game button, and around it what the player may want to know of. */
export function LobbyPillsLayout({ findingMatch, onNewGame }: LobbyPillsLayoutProps) {
  const pills = useComputed(() => {
    // Read only to subscribe: it makes the corners be worked out again whenever the player's data
    // changes.
    playerChanges.value;
    return resolveLobbyPills(lobbyPills);
  }).value;
  const slot = (corner: Corner) => {
    const Pill = lobbyPills[pills[corner] ?? ""];
    // A corner without a pill keeps its empty element.
    return <div class={styles[corner]}>{Pill && <Pill />}</div>;
  };
  const newGame = () => {
    // The tutorial events hear of the press before the search begins.
    services.ftueEvents.emit({ type: "ButtonClicked", id: "NewGameLobby" });
    onNewGame();
  };
  // The status element stays mounted while its text comes and goes, because screen readers
  // announce changes inside a live region that is already there.
  return (
    <div class={styles.layout}>
      <PageTitle class="unseen">{Loc.get("App", "app_name")}</PageTitle>
      {slot("upperLeft")}
      <div class={styles.center} data-toast-room>
        <Captain class={styles.captain} size={104} />
        <div ref={useHighlight<HTMLDivElement>("NewGameButton")}>
          <div role="status">
            {findingMatch && <p class={styles.finding}>{Loc.get("PlatformGame", "finding_match")}</p>}
          </div>
          {!findingMatch && (
            <div class={styles.newGame}>
              <Button
                look="primary"
                size="large"
                haptic="medium"
                wide
                style={{ paddingInline: "4px", fontSize: "min(var(--text-xl), 6.2vw)" }}
                onClick={newGame}
              >
                {Loc.get("PlatformGame", "new_game")}
              </Button>
            </div>
          )}
        </div>
      </div>
      {slot("upperRight")}
      {slot("lowerLeft")}
      {slot("lowerRight")}
    </div>
  );
}
