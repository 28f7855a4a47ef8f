import { useSignal, useSignalEffect } from "@preact/signals";
import { services } from "../../core/services";
import { openShopDialog } from "../../live/dialogRequests";
import { KnownETs } from "../../schema/knownTemplates";
import { gameState } from "../../simulation/gameState";
import { Avatar } from "../common/Avatar";
import { cannedAvatarPath } from "../common/avatarUrl";
import { Button } from "../common/Button";
import { ResourceWidget } from "../common/playerWidgets";
import styles from "./PlayerHud.module.css";

/** The upper edge of the lobby: who plays, and what he owns. */
export function PlayerHud() {
  const { screenNameWithoutSuffix, cannedAvatarIcon } = gameState.playerProfile;
  const name = useSignal(screenNameWithoutSuffix || "Player One");
  const avatar = useSignal(Number.parseInt(cannedAvatarIcon, 10) || 1);
  const profileOpen = useSignal(false);
  const statsOpen = useSignal(false);
  const settingsOpen = useSignal(false);
  // The match screen reads them there.
  useSignalEffect(() => {
    services.preferences.SetString("PlayerName", name.value);
    services.preferences.SetInt("PlayerAvatar", avatar.value);
  });
  const editProfile = () => {
    profileOpen.value = true;
  };
  return (
    <header class={styles.hud}>
      <button type="button" class={styles.player} aria-label="Edit profile" onClick={editProfile}>
        <Avatar src={cannedAvatarPath(avatar.value)} alt={name.value} size={40} />
        <span>{name}</span>
      </button>
      <Button look="plain" class={styles.edit} aria-label="Edit profile" onClick={editProfile}>
        <img src="/assets/common/EditIcon.svg" alt="" />
      </Button>
      <ResourceWidget etid={KnownETs.PremiumCurrency} showPlus onclick={() => openShopDialog()} />
      <Button look="icon" aria-label="Stats" onClick={() => (statsOpen.value = true)}>
        <img src="/assets/common/StatsIcon.svg" alt="" width={22} height={22} />
      </Button>
      <Button look="icon" aria-label="Settings" onClick={() => (settingsOpen.value = true)}>
        <img src="/assets/common/SettingsIcon.svg" alt="" width={22} height={22} />
      </Button>
    </header>
  );
}
