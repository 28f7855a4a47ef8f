import type { ComponentChildren } from "preact";
import styles from "./Page.module.css";

interface PageHeaderProps {
  title: string;
  left?: ComponentChildren;
  right?: ComponentChildren;
}

/** The title between what stands left and right of it, a back and a help button for example. */
export const PageHeader = ({ title, left, right }: PageHeaderProps) => (
  <header class={styles.header}>
    <div>{left}</div>
    <h1 class={title.length > 14 ? styles.long : ""}>{title}</h1>
    <div>{right}</div>
  </header>
);

/** For a page without anything to show yet: the narrator says why. */
export const EmptyState = ({ children }: { children: ComponentChildren }) => (
  <div class={styles.empty}>
    <img src="/assets/common/narrator/narrator_idle.gif" alt="" width={140} height={140} />
    <p>{children}</p>
  </div>
);
