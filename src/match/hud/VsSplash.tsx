/*
 * Shows both players' avatars at the start of a match, with two sounds, then fades and reports
 * that it is done. One effect, run on mount, drives the whole sequence by timers. The parent has
 * to remove the splash in onDone, since nothing here unmounts it.
 */
import { useEffect, useState } from "preact/hooks";
import { SfxId } from "../../core/sound/sfxId";
import { Loc } from "../../core/texts/loc";
import { cannedAvatarPath, resolveAvatarUrl } from "../../ui/avatarUrl";
import { playSfx } from "../../ui/pressFeedback";
import type { OpponentInfo } from "../rules/opponents";
import styles from "./VsSplash.module.css";

interface VsSplashProps {
  playerName: string;
  playerAvatar: number;
  opponent: OpponentInfo;
  onShown?: () => void;
  onDone(): void;
}

const text = (key: string) => Loc.get("Game", key);

/** The two meet at the start of a match, and the splash goes by itself. */
export function VsSplash({ playerName, playerAvatar, opponent, onShown, onDone }: VsSplashProps) {
  const [fading, setFading] = useState(false);
  useEffect(() => {
    onShown?.();
    playSfx(SfxId.PopupOpenWhoosh);
    // All three count from the mount: the fade begins at 1800 ms and onDone follows at 2200, which
    // leaves 400 ms for fading.
    const timers = [
      setTimeout(() => playSfx(SfxId.FireworkImpact), 300),
      setTimeout(() => setFading(true), 1800),
      setTimeout(onDone, 2200),
    ];
    // An early unmount must cancel these, or onDone would still be called for a splash that is
    // gone.
    return () => timers.forEach(clearTimeout);
  }, []);
  const { name, avatar, avatarUrl, customAvatarUrl } = opponent;
  return (
    <div class={`${styles.splash} ${fading ? styles.fading : ""}`}>
      <figure class={styles.player}>
        <img src={cannedAvatarPath(playerAvatar)} alt={playerName} />
        <figcaption>{text("you")}</figcaption>
      </figure>
      <em>{text("vs")}</em>
      <figure class={styles.opponent}>
        <img src={resolveAvatarUrl(avatarUrl, customAvatarUrl, avatar)} alt={name} />
        <figcaption>{name}</figcaption>
      </figure>
    </div>
  );
}
