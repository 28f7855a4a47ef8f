import { useComputed } from "@preact/signals";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { playerChanges } from "../../simulation/playerChanges";
import { Button } from "../../ui/Button";
import { Captain } from "../../ui/Captain";
import { useHighlight } from "../../ui/FtueHighlightable";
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
    playerChanges.value;
    return resolveLobbyPills(lobbyPills);
  }).value;
  const slot = (corner: Corner) => {
    const Pill = lobbyPills[pills[corner] ?? ""];
    return <div class={styles[corner]}>{Pill && <Pill />}</div>;
  };
  const newGame = () => {
    services.ftueEvents.emit({ type: "ButtonClicked", id: "NewGameLobby" });
    onNewGame();
  };
  return (
    <div class={styles.layout} data-toast-room>
      <h1 class="unseen">{Loc.get("App", "app_name")}</h1>
      {slot("upperLeft")}
      <div class={styles.center}>
        <Captain class={styles.captain} size={104} />
        <div ref={useHighlight<HTMLDivElement>("NewGameButton")}>
          {findingMatch ? (
            <div class={styles.finding} role="status">
              {Loc.get("PlatformGame", "finding_match")}
            </div>
          ) : (
            <div class={styles.newGame}>
              <Button
                look="primary"
                size="large"
                haptic="medium"
                wide
                style={{ paddingInline: "8px" }}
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
