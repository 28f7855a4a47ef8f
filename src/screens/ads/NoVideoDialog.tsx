/*
 * Shows a notice while `noVideoStore` holds a request, and answers that request when the player
 * presses OK or closes the dialog.
 */
import { Loc } from "../../core/texts/loc";
import { noVideoStore } from "../../monetization/dialogRequests";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { useDialogRequest } from "../../ui/useDialogRequest";

/** In place of a video that the player wanted to watch for something. */
export function NoVideoDialog() {
  // A null request keeps the dialog closed, so there is no open state of its own to keep in step.
  const { request, answer } = useDialogRequest(noVideoStore);
  return (
    <Dialog
      open={request !== null}
      title={Loc.get("App", "ad_failed_title")}
      onclose={answer}
      footer={
        <Button look="primary" onClick={() => answer()}>
          {Loc.get("App", "buttontext_ok")}
        </Button>
      }
    >
      <p>{Loc.get("App", "ad_failed_body")}</p>
    </Dialog>
  );
}
