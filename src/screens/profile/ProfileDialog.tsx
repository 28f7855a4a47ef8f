/*
 * Lets players change their name and face in a dialog opened through `profileStore`. The edits
 * live in a draft of signals, which `ProfileFields` writes and `saveDraft` checks and sends. The
 * profile itself is not touched until Save is pressed, so closing the dialog drops the edits.
 */
import { useMemo } from "preact/hooks";
import { Loc } from "../../core/texts/loc";
import { profileStore } from "../../live/dialogRequests";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { getOwnProfile } from "../../ui/ownProfile";
import { useBusy } from "../../ui/useBusy";
import { useDialogRequest } from "../../ui/useDialogRequest";
import styles from "./ProfileDialog.module.css";
import { ProfileFields } from "./ProfileFields";
import { createDraft, saveDraft } from "./profileDraft";

/** Each opening starts from the profile as it is. */
function draftOwnProfile() {
  const { name, avatar } = getOwnProfile();
  return createDraft(name, avatar);
}

export function ProfileDialog() {
  const { request, answer } = useDialogRequest(profileStore);
  // The request is the key: the draft survives every render while the dialog is open, and a new
  // request starts without old edits or an old error.
  const draft = useMemo(draftOwnProfile, [request]);
  const { busy, run } = useBusy();
  const save = async () => {
    // A refusal gives null and leaves its reason in `draft.error`. The dialog then stays open with
    // what was typed, and the footer shows the reason.
    if (await saveDraft(draft, "ProfileDialog")) answer();
  };
  return (
    <Dialog
      open={request !== null}
      title={Loc.get("Profile", "editprofiledialog_headertext")}
      analyticsName="profile"
      onclose={answer}
      footer={
        <>
          {draft.error.value && (
            <p class={styles.error} role="alert">
              {Loc.get("Profile", draft.error.value)}
            </p>
          )}
          <Button look="primary" disabled={busy} onClick={() => run(save)}>
            {busy ? Loc.get("Auth", "saving") : Loc.get("App", "buttontext_save")}
          </Button>
        </>
      }
    >
      <ProfileFields draft={draft} />
    </Dialog>
  );
}
