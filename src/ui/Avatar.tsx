import styles from "./Avatar.module.css";

interface AvatarProps {
  src: string;
  /** The name of whose face it is; without one it only decorates. */
  alt?: string;
  size?: number;
  /** Of the ring around it. */
  color?: string;
}

export const Avatar = ({ src, alt = "", size = 48, color }: AvatarProps) => (
  <img
    class={styles.avatar}
    loading="lazy"
    src={src}
    alt={alt}
    width={size}
    height={size}
    style={{ borderColor: color }}
  />
);
