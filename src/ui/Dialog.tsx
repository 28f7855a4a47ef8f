/*
 * Lays a modal card over the page through a portal on the body, and builds a question with two
 * answers on top of it. Whether it is open comes from a signal or a plain boolean, a difference
 * that `isOpen` and `setOpen` hide from the rest. Every press that closes the card goes through
 * `close`, which either asks the owner or sets the signal. Sound and statistics hang on the change
 * of the open state instead, so they also follow when the program opens or closes the dialog.
 */
import type { Signal } from "@preact/signals";
import { type ComponentChildren, type CSSProperties, createPortal } from "preact";
import { useEffect, useRef } from "preact/hooks";
import { Stats, StatsAction, StatsProp } from "../core/stats/stats";
import { Loc } from "../core/texts/loc";
import { Button } from "./Button";
import styles from "./Dialog.module.css";
import { Icon } from "./icons";
import { impact, playSfx } from "./pressFeedback";
import { ScrollArea } from "./ScrollArea";
import { useModal } from "./useModal";

export interface DialogProps {
  /** A signal is set to false when the player closes the dialog; with a plain value `onclose` has to do it. */
  open: Signal<boolean> | boolean;
  title: string;
  showCloseButton?: boolean;
  /** A tap beside the card closes the dialog. */
  dismissable?: boolean;
  cardClass?: string;
  /** For colours and pictures that only the content knows. */
  cardStyle?: CSSProperties;
  /** Counts the dialog's openings and closings under this name. */
  analyticsName?: string;
  /** Called when the player closes the dialog, in place of closing it. */
  onclose?: () => void;
  children?: ComponentChildren;
  footer?: ComponentChildren;
}

export function Dialog(props: DialogProps) {
  // Reading the signal while rendering subscribes the dialog to it, so setting it elsewhere is
  // enough to draw the dialog anew.
  const open = isOpen(props.open);
  useOpeningFeedback(open, props.analyticsName);
  const { ref, zIndex, shown } = useModal(open, props, 150);
  // Has to stay below the hooks, which must run in the same order on every render, also while
  // nothing is drawn. `shown` can outlast `open`; the card then wears the leaving style.
  if (!shown) return null;

  const {
    title,
    showCloseButton = true,
    dismissable = true,
    cardClass = "",
    cardStyle,
    children,
    footer,
  } = shown;
  // `onclose` replaces the setting of the signal, so an owner who passes both has to set it there,
  // or the dialog stays open. Both are read from the current `props`, not from `shown`.
  const close = () => {
    impact();
    if (props.onclose) props.onclose();
    else setOpen(props.open, false);
  };
  return createPortal(
    <div
      ref={ref}
      class={`${styles.layer} ${open ? "" : styles.leaving}`}
      style={{ zIndex }}
      role="dialog"
      aria-modal="true"
      aria-label={title}
      tabIndex={-1}
    >
      <button
        type="button"
        class={styles.backdrop}
        aria-label={Loc.get("App", "scraped_close_dialog")}
        tabIndex={-1}
        data-back={dismissable || undefined}
        onClick={() => {
          // The backdrop stays a button even when it may not close anything; a tap on it then ends
          // here.
          if (dismissable) close();
        }}
      />
      <div class={`dialog-card ${cardClass}`} style={cardStyle}>
        {showCloseButton && (
          <button
            type="button"
            class={styles.close}
            aria-label={Loc.get("App", "buttontext_close")}
            data-back
            onClick={close}
          >
            <Icon name="cross" />
          </button>
        )}
        <header class={styles.header}>
          <h2>{title}</h2>
        </header>
        <ScrollArea class={styles.body}>{children}</ScrollArea>
        {footer && <footer class={styles.footer}>{footer}</footer>}
      </div>
    </div>,
    document.body,
  );
}

export interface ConfirmDialogProps {
  open: Signal<boolean>;
  title: string;
  body: string;
  confirmLabel?: string;
  cancelLabel?: string;
  onConfirm: () => void;
  /** Not called when the player closes the dialog by its cross or by a tap beside it. */
  onCancel?: () => void;
}

export function ConfirmDialog({
  open,
  title,
  body,
  confirmLabel,
  cancelLabel,
  onConfirm,
  onCancel,
}: ConfirmDialogProps) {
  // Makes the click handler for an answer. The signal is set first, so the dialog closes even if
  // the callback throws, and a callback that sets it to true again has the last word. What the
  // callback returns is dropped, so `Button` sees no promise to wait for.
  const answer = (callback?: () => void) => () => {
    open.value = false;
    callback?.();
  };
  return (
    <Dialog
      open={open}
      title={title}
      footer={
        <>
          <Button look="cancel" onClick={answer(onCancel)}>
            {cancelLabel ?? Loc.get("App", "buttontext_cancel")}
          </Button>
          <Button look="delete" onClick={answer(onConfirm)}>
            {confirmLabel ?? Loc.get("App", "buttontext_ok")}
          </Button>
        </>
      }
    >
      <p>{body}</p>
    </Dialog>
  );
}

const isOpen = (open: Signal<boolean> | boolean) => (typeof open === "boolean" ? open : open.value);

/**
 * Does nothing for a plain boolean, which only its owner can change.
 */
function setOpen(open: Signal<boolean> | boolean, value: boolean) {
  if (typeof open !== "boolean") open.value = value;
}

function useOpeningFeedback(open: boolean, analyticsName?: string) {
  const wasOpen = useRef(false);
  useEffect(() => {
    // The ref starts as false, so a dialog that is mounted closed makes no sound, while one
    // mounted open counts as just opened.
    if (open === wasOpen.current) return;
    wasOpen.current = open;
    playSfx(open ? "PopupOpen" : "PopupClose");
    if (!analyticsName) return;
    Stats.Count(open ? StatsAction.popup_opened : StatsAction.popup_closed, {
      [StatsProp.template]: analyticsName,
    });
  }, [open]);
}
