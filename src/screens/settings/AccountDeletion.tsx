/*
 * Leads the player through deleting their account: a warning, a word to type, a loading overlay,
 * and a dialog if it fails. The step signal picks which of these shows, and only while open is
 * true. deleteAccount answers with the key of a complaint, or with nothing when the account is
 * gone and the app is restarting.
 */
import { useSignal } from "@preact/signals";
import { Loc } from "../../core/texts/loc";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { LoadingOverlay } from "../../ui/Overlay";
import { deleteAccount } from "./deleteAccount";
import styles from "./settings.module.css";

const text = (key: string) => Loc.get("Profile", key);

/** The same in every language. */
const PROOF = "delete";

interface AccountDeletionProps {
  open: boolean;
  onclose: () => void;
}

/** Asks twice, the second time for a word. Then there is no way back, unless the service refuses. */
export function AccountDeletion({ open, onclose }: AccountDeletionProps) {
  const step = useSignal<"warning" | "proof" | "deleting" | "failure">("warning");
  const typed = useSignal("");
  const complaint = useSignal<string | undefined>(undefined);
  // A step shows only if both hold, so at most one dialog is up at a time.
  const isAt = (name: typeof step.value) => open && step.value === name;

  const close = () => {
    onclose();
    // The component stays mounted in SettingsDialog while closed. Without the reset the next visit
    // would begin at the step where this one ended.
    step.value = "warning";
  };
  const askForProof = () => {
    // Emptied on every entry, or a word typed in an earlier attempt would leave the delete button
    // enabled.
    typed.value = "";
    step.value = "proof";
  };
  const run = async () => {
    step.value = "deleting";
    // A call that throws gets the same text as a timeout or an unreadable answer, since the
    // outcome isn't known there either.
    complaint.value = await deleteAccount().catch(() => "deleteaccountdialog_unconfirmed");
    // Without a complaint the step stays at "deleting", which keeps the overlay up until the
    // restart.
    if (complaint.value) step.value = "failure";
  };
  // The footer of both questions. Cancel leaves the whole procedure, while the other button takes
  // the step it is given.
  const answers = (onDelete: () => void, disabled = false) => (
    <>
      <Button look="cancel" onClick={close}>
        {Loc.get("App", "buttontext_cancel")}
      </Button>
      <Button look="delete" disabled={disabled} onClick={onDelete}>
        {text("confirm_delete_account_confirm")}
      </Button>
    </>
  );

  // The typed word is compared in lower case: "Delete" and "DELETE" enable the button, while
  // "delete" with a space after it doesn't.
  return (
    <>
      <Dialog
        open={isAt("warning")}
        title={text("confirm_delete_account_header")}
        onclose={close}
        footer={answers(askForProof)}
      >
        <p>{text("confirmdeleteaccount_warning")}</p>
      </Dialog>
      <Dialog
        open={isAt("proof")}
        title={text("confirmdeletiondialog_headertext")}
        onclose={close}
        footer={answers(run, typed.value.toLowerCase() !== PROOF)}
      >
        <p>{text("confirmdeleteaccount_type_prompt")}</p>
        <input
          class={styles.proof}
          aria-label={text("confirmdeletiondialog_headertext")}
          placeholder={Loc.get("Scraped", "scraped_tap_to_type")}
          autocomplete="off"
          autocorrect="off"
          spellcheck={false}
          value={typed.value}
          onInput={({ currentTarget }) => {
            typed.value = currentTarget.value;
          }}
        />
      </Dialog>
      {isAt("deleting") && <LoadingOverlay message={text("deleteaccountdialog_loading")} />}
      <Dialog
        open={isAt("failure")}
        title={Loc.get("App", "alert_generic_error_header")}
        onclose={close}
        footer={
          <Button look="primary" onClick={close}>
            {Loc.get("App", "buttontext_ok")}
          </Button>
        }
      >
        <p>{complaint.value && text(complaint.value)}</p>
      </Dialog>
    </>
  );
}
