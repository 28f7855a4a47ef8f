/*
 * Asks a guest what to do with the current game, for as long as leaveGuestStore holds a request.
 * Closing answers "stay" and the buttons answer "logIn" or "signUp"; enterAccount waits for that
 * word and goes on with it.
 */
import { Loc } from "../../core/texts/loc";
import { leaveGuestStore } from "../../live/dialogRequests";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { useDialogRequest } from "../../ui/useDialogRequest";

const text = (key: string) => Loc.get("Auth", key);

export function LeaveGuestDialog() {
  // enterAccount acts on "logIn" and "signUp" alone, so "stay" ends it with nothing changed.
  const { request, answer } = useDialogRequest(leaveGuestStore);
  return (
    <Dialog
      open={request !== null}
      title={text("leave_guest_title")}
      onclose={() => answer("stay")}
      footer={
        <>
          <Button look="delete" onClick={() => answer("logIn")}>
            {text("log_in_button")}
          </Button>
          <Button look="primary" onClick={() => answer("signUp")}>
            {text("create_account_button")}
          </Button>
        </>
      }
    >
      <p>{text("leave_guest_body")}</p>
    </Dialog>
  );
}
