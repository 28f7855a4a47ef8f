/*
 * Draws one opponent as a list item with avatar, name, a note and whatever buttons the caller
 * passes in, so it has to stand inside a list.
 */
import type { ComponentChildren, CSSProperties } from "preact";
import type { OpponentInfo } from "../../match/rules/opponents";
import { Avatar } from "../../ui/Avatar";
import { resolveAvatarUrl } from "../../ui/avatarUrl";
import { Card } from "../../ui/Card";
import styles from "./OpponentRow.module.css";

interface OpponentRowProps {
  opponent: OpponentInfo;
  /** Under their name. */
  note: ComponentChildren;
  /** For what is over. */
  muted?: boolean;
  /**
   * Goes to the card and not to the list item around it.
   */
  style?: CSSProperties;
  /** The buttons. */
  children: ComponentChildren;
}

export function OpponentRow({ opponent, note, muted, style, children }: OpponentRowProps) {
  // All three avatar sources are handed to one resolver, which picks the picture; the colour goes
  // to the avatar separately.
  const { name, color, avatar, avatarUrl, customAvatarUrl } = opponent;
  return (
    <li>
      <Card label={name} class={`${styles.row} ${muted ? styles.muted : ""}`} style={style}>
        <Avatar src={resolveAvatarUrl(avatarUrl, customAvatarUrl, avatar)} color={color} />
        <div class={styles.who}>
          <b>{name}</b>
          <span>{note}</span>
        </div>
        <div class={styles.actions}>{children}</div>
      </Card>
    </li>
  );
}
