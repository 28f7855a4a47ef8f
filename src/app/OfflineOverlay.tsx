import { services } from "../core/services";
import { Loc } from "../core/texts/loc";
import { Button } from "../ui/Button";
import { GameLogo } from "../ui/GameLogo";
import styles from "./OfflineOverlay.module.css";

/** Lies over everything while there is no network. It's always there: its picture couldn't be fetched then. */
export const OfflineOverlay = () => (
  <div
    hidden={services.network.isOnline}
    class={styles.overlay}
    role="alertdialog"
    aria-modal="true"
    aria-labelledby="offline-title"
  >
    <GameLogo />
    <h1 id="offline-title">{Loc.get("PlatformGame", "no_internet_title")}</h1>
    <p>{Loc.get("PlatformGame", "no_internet_message")}</p>
    <Button look="primary" haptic="medium" onClick={() => services.network.getStatus()}>
      {Loc.get("PlatformGame", "no_internet_retry")}
    </Button>
  </div>
);
