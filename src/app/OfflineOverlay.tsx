import { services } from "../core/services";
import { Loc } from "../core/texts/loc";
import { Button } from "../ui/Button";
import { GameLogo } from "../ui/GameLogo";
import { useModalFocus } from "../ui/modal";
import styles from "./OfflineOverlay.module.css";

/** Lies over everything while there is no network. It's always there: its picture couldn't be fetched then. */
export function OfflineOverlay() {
  const { isOnline } = services.network;
  const ref = useModalFocus<HTMLDialogElement>(!isOnline);
  return (
    <dialog
      ref={ref}
      class={styles.overlay}
      role="alertdialog"
      aria-labelledby="offline-title"
      onCancel={(event) => event.preventDefault()}
      // Browsers let the second of two attempts close any dialog.
      onClose={() => !services.network.isOnline && ref.current!.showModal()}
    >
      <GameLogo />
      <h1 id="offline-title">{Loc.get("PlatformGame", "no_internet_title")}</h1>
      <p>{Loc.get("PlatformGame", "no_internet_message")}</p>
      <Button look="primary" haptic="medium" onClick={() => services.network.getStatus()}>
        {Loc.get("PlatformGame", "no_internet_retry")}
      </Button>
    </dialog>
  );
}
