import { type ComponentChildren, createPortal } from "preact";
import styles from "./FullScreenPage.module.css";
import { useModal } from "./useModal";

interface FullScreenPageProps {
  open: boolean;
  /** What it is, for those who can't see it. */
  label: string;
  class?: string;
  children: ComponentChildren;
}

/** A page that lies over all others until the player leaves it, by a `BackButton` or `CloseButton` on it. */
export function FullScreenPage(props: FullScreenPageProps) {
  const { open } = props;
  const { ref, zIndex, shown } = useModal(open, props, 150);
  if (!shown) return null;

  const { label, class: extraClass = "", children } = shown;
  return createPortal(
    <div
      ref={ref}
      class={`${styles.layer} ${open ? "" : styles.leaving}`}
      style={{ zIndex }}
      role="dialog"
      aria-modal="true"
      aria-label={label}
      tabIndex={-1}
    >
      <div class={`${styles.page} ${extraClass}`}>{children}</div>
    </div>,
    document.body,
  );
}
