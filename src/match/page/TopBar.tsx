/*
 * Draws the bar above the match with the way back, the chest progress, the gem balance and the
 * settings. Match state and dialog signals come from the page context, so it must be rendered
 * inside that provider. Settings and chest help are announced through these signals.
 */
import { useContext } from "preact/hooks";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { openShopDialog, showSettings } from "../../live/dialogRequests";
import { KnownETs } from "../../schema/knownTemplates";
import { Button } from "../../ui/Button";
import { FtueHighlightable } from "../../ui/FtueHighlightable";
import { ResourceWidget } from "../../ui/playerWidgets";
import { GamePageContext } from "./matchSession";
import styles from "./TopBar.module.css";
import { TurnChestProgressBar } from "./TurnChestProgressBar";

/** Ways out of the match, which are shut while something happens in it. */
export function TopBar({ onBack }: { onBack(): void }) {
  const { told, dialogs, chest } = useContext(GamePageContext);
  // Shuts only the back and settings buttons; the chest and the gem widget don't get this flag.
  const isBusy = !told.actionChanged.value.canLeave;
  const openChestHelp = () => {
    // Sent besides opening the help, for listeners that wait for this very button. The id equals
    // the highlight key below.
    services.ftueEvents.emit({ type: "ButtonClicked", id: "ChestButton" });
    dialogs.chestHelp.value = true;
  };
  const openSettings = async () => {
    // Stays true until the promise of showSettings resolves, so the rest of the page can tell that
    // settings cover the match.
    dialogs.settings.value = true;
    await showSettings();
    dialogs.settings.value = false;
  };
  // While the chest is locked, an empty span takes its place, so the header keeps four children.
  return (
    <header class={styles.bar}>
      <Button look="icon" aria-label={Loc.get("Game", "back")} data-back disabled={isBusy} onClick={onBack}>
        <img src="/assets/common/BackIcon.svg" alt="" width={22} height={22} />
      </Button>
      {chest.isUnlocked ? (
        <FtueHighlightable highlightKey="ChestButton" class={styles.chest}>
          <TurnChestProgressBar chest={chest} onClick={openChestHelp} />
        </FtueHighlightable>
      ) : (
        <span />
      )}
      <ResourceWidget etid={KnownETs.PremiumCurrency} showPlus onclick={() => openShopDialog()} />
      <Button
        look="icon"
        aria-label={Loc.get("Profile", "settingsdialog_headertext")}
        disabled={isBusy}
        onClick={openSettings}
      >
        <img src="/assets/common/SettingsIcon.svg" alt="" width={22} height={22} />
      </Button>
    </header>
  );
}
