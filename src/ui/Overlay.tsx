import { type ComponentChildren, createPortal } from "preact";
import { useId } from "preact/hooks";
import { Loc } from "../core/texts/loc";
import { Confetti } from "./Confetti";
import { useModalFocus } from "./modal";
import styles from "./Overlay.module.css";
import { useModal } from "./useModal";

interface FullScreenOverlayProps {
  open: boolean;
  /** What it is, for those who can't see it. */
  label: string;
  /** Makes the whole screen one button. */
  onTap?: () => void;
  /** True, or how many pieces. */
  confetti?: boolean | number;
  /** Holds more than can be said as it opens. */
  isLong?: boolean;
  /** The size in percent from which the content grows. */
  from?: number;
  // May lay another ground.
  class?: string;
  background?: string;
  children?: ComponentChildren;
}

/** The dimmed page with something to celebrate in its middle. */
export function FullScreenOverlay(props: FullScreenOverlayProps) {
  const { open, onTap } = props;
  const { ref, zIndex, shown } = useModal(open, props, 200);
  const id = useId();
  if (!shown) return null;

  const { label, isLong, confetti, from = 85, class: extraClass = "", background, children } = shown;
  return createPortal(
    <div
      ref={ref}
      class={`${styles.layer} ${extraClass} ${open ? "" : styles.leaving}`}
      style={{ zIndex, "--from": from / 100, background }}
      role="dialog"
      aria-modal="true"
      aria-label={label}
      aria-describedby={isLong ? undefined : id}
      tabIndex={-1}
      onClick={onTap}
      onKeyDown={(event) => {
        if (event.target === event.currentTarget && ["Enter", " "].includes(event.key)) onTap?.();
      }}
    >
      {confetti && (
        <>
          <div class={styles.rays} />
          <Confetti pieces={confetti === true ? undefined : confetti} />
        </>
      )}
      <div id={id} class={styles.content} data-back={onTap && true} aria-live={onTap && "polite"}>
        {children}
      </div>
    </div>,
    document.body,
  );
}

/** The big word of an overlay. */
export const Cheer = ({ children }: { children: ComponentChildren }) => (
  <h1 class={styles.cheer}>{children}</h1>
);

/** Covers the page while an answer is awaited, also for the keyboard. */
export function LoadingOverlay({ message }: { message?: string }) {
  const ref = useModalFocus<HTMLDivElement>(true);
  return createPortal(
    <div
      ref={ref}
      class={styles.busy}
      role="alert"
      aria-busy="true"
      aria-label={message ?? Loc.get("System", "loading_title_generic")}
      tabIndex={-1}
    >
      <Spinner />
      {message && <p>{message}</p>}
    </div>,
    document.body,
  );
}

/** A ship's wheel that turns. */
export const Spinner = ({ size = 72 }: { size?: number }) => (
  <svg class={styles.spinner} width={size} height={size} viewBox="0 0 48 48" aria-hidden="true">
    <g fill="none" stroke="#5b3708" stroke-width="9" stroke-linecap="round">
      <circle cx="24" cy="24" r="13" />
      <path d={spokes} />
    </g>
    <g fill="none" stroke="#f8be00" stroke-width="4.5" stroke-linecap="round">
      <path d={spokes} />
      <circle cx="24" cy="24" r="13" />
    </g>
    <circle cx="24" cy="24" r="4" fill="#fff6e3" stroke="#5b3708" stroke-width="2" />
  </svg>
);

const spokes = "M24 4.500v39M4.500 24h39M10.200 10.200l27.600 27.600M37.800 10.200L10.200 37.800";
