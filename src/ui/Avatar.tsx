/*
 * Draws a square picture that loads lazily; its empty `alt` hides it from screen readers, so text
 * beside it has to say whose it is.
 */
import styles from "./Avatar.module.css";

interface AvatarProps {
  src: string;
  size?: number;
  /** Of the ring around it. */
  color?: string;
}

export const Avatar = ({ src, size = 48, color }: AvatarProps) => (
  <img
    class={styles.avatar}
    loading="lazy"
    src={src}
    alt=""
    width={size}
    height={size}
    style={{ borderColor: color }}
  />
);
