/*
 * Shows the compliance service's debug text and offers buttons that change the consent state. A
 * click runs its action and then loads the text again, with the buttons disabled while `useBusy`
 * reports work in progress.
 */
import { useSignal } from "@preact/signals";
import { useEffect } from "preact/hooks";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { useBusy } from "../../ui/useBusy";
import { Buttons, Output, type ToolProps } from "../kit";

const TAG = "[ComplianceTest]";

const actions: Record<string, () => Promise<void>> = {
  "Reset CMP": async () => {
    await services.compliance.debugResetCMP();
    Log.Info(`${TAG} CMP reset`);
  },
  "GDPR = True": () => overrideGdpr(true),
  "GDPR = False": () => overrideGdpr(false),
  "Show CMP": async () => {
    // Caught here, so the text is loaded again even after a failure. An error in the other actions
    // skips that reload and passes to `run`.
    try {
      const isAllowed = await services.compliance.debugShowCmpForExistingUser();
      Log.Info(`${TAG} showCmpForExistingUser result: ${isAllowed}`);
    } catch (error) {
      Log.Error(`${TAG} showCmpForExistingUser error: ${error}`);
    }
  },
};

async function overrideGdpr(applies: boolean): Promise<void> {
  await services.compliance.debugOverrideGDPRApplies(applies);
  // Reached only if the override went through, so the log never claims one that failed.
  Log.Info(`${TAG} GDPR override: ${applies}`);
}

export function ComplianceTestDialog({ open }: ToolProps) {
  const text = useSignal("Loading...");
  const { busy, run } = useBusy();
  const load = async () => {
    // A rejection becomes the displayed text, so the dialog doesn't stay at "Loading...".
    text.value = await services.compliance.getDebugString().catch((error) => `Error: ${error}`);
  };
  // `void` keeps the promise from being returned, since an effect's return value is taken as its
  // cleanup function.
  useEffect(() => void load(), []);
  return (
    <Dialog open={open} title="Compliance">
      <Output>{text}</Output>
      <Buttons>
        {Object.entries(actions).map(([label, action]) => (
          <Button
            key={label}
            size="small"
            disabled={busy}
            onClick={() =>
              run(async () => {
                // Awaited before loading, or the text could still show the state from before the
                // action.
                await action();
                await load();
              })
            }
          >
            {label}
          </Button>
        ))}
      </Buttons>
    </Dialog>
  );
}
