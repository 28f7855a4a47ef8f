/*
 * Draws the player's name and avatar, their premium currency and the buttons for profile,
 * statistics and settings. The buttons only ask for dialogs through shared request functions.
 * Besides drawing, it copies name and avatar into the preferences, from where another screen takes
 * them.
 */
import { useEffect } from "preact/hooks";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { openShopDialog, showPlayerStats, showProfile, showSettings } from "../../live/dialogRequests";
import { KnownETs } from "../../schema/knownTemplates";
import { Avatar } from "../../ui/Avatar";
import { cannedAvatarPath } from "../../ui/avatarUrl";
import { Button } from "../../ui/Button";
import { getOwnProfile } from "../../ui/ownProfile";
import { ResourceWidget } from "../../ui/playerWidgets";
import styles from "./PlayerHud.module.css";

/** The upper edge of the lobby: who plays, and what they own. */
export function PlayerHud() {
  const { preferences } = services;
  const { name, avatar } = getOwnProfile();
  // The match screen reads them there.
  useEffect(() => {
    // Both values are written on mount and again when either of them changes, not on each render.
    preferences.SetString("PlayerName", name);
    preferences.SetInt("PlayerAvatar", avatar);
  }, [name, avatar]);
  // The avatar with the name and the pencil button beside it open the same profile dialog. Buttons
  // that show only an icon get their name from the label, since their images have an empty
  // alternative text. The shop is opened through a wrapper, so that no argument reaches it from
  // the click.
  return (
    <header class={styles.hud}>
      <button
        type="button"
        class={styles.player}
        aria-label={`${name}, ${Loc.get("Profile", "scraped_edit_profile")}`}
        onClick={showProfile}
      >
        <Avatar src={cannedAvatarPath(avatar)} size={40} />
        <span>{name}</span>
      </button>
      <Button
        look="plain"
        class={styles.edit}
        aria-label={Loc.get("Profile", "scraped_edit_profile")}
        onClick={showProfile}
      >
        <img loading="lazy" src="/assets/common/EditIcon.svg" alt="" />
      </Button>
      <ResourceWidget etid={KnownETs.PremiumCurrency} showPlus onclick={() => openShopDialog()} />
      <Button look="icon" aria-label={Loc.get("Stats", "stats_title")} onClick={showPlayerStats}>
        <img loading="lazy" src="/assets/common/StatsIcon.svg" alt="" width={22} height={22} />
      </Button>
      <Button look="icon" aria-label={Loc.get("Profile", "settingsdialog_headertext")} onClick={showSettings}>
        <img loading="lazy" src="/assets/common/SettingsIcon.svg" alt="" width={22} height={22} />
      </Button>
    </header>
  );
}
