/*
 * Opens while `simulatedAdStore` holds a request and answers it with true or false, depending on
 * the button pressed.
 */
import { simulatedAdStore } from "../../monetization/dialogRequests";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { useDialogRequest } from "../../ui/useDialogRequest";

/** Stands in for a real ad, and lets the tester say how it went. */
export function SimulatedAdDialog() {
  // `request` is null while the dialog is closed, hence the optional reads below. With no close
  // button and no dismissal, the two buttons are the ways to an answer here.
  const { request, answer } = useDialogRequest(simulatedAdStore);
  return (
    <Dialog
      open={request !== null}
      title={request?.type === "rewarded" ? "Simulated Rewarded Video" : "Simulated Interstitial"}
      showCloseButton={false}
      dismissable={false}
      footer={
        <>
          <Button look="delete" onClick={() => answer(false)}>
            Ad Failure
          </Button>
          <Button look="buy" onClick={() => answer(true)}>
            Ad Success
          </Button>
        </>
      }
    >
      <p>{request?.reason}</p>
    </Dialog>
  );
}
