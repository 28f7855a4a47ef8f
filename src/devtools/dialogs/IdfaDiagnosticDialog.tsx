/*
 * Shows the tracking permission twice, as the manager holds it and as the phone reports it, and
 * lets a developer run the steps that ask for it. The native status is fetched only on request and
 * kept in local signals. The other two buttons close the dialog first, and the full flow reports
 * its result to the log alone.
 */
import { useSignal } from "@preact/signals";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { device } from "../../platform/device";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { useBusy } from "../../ui/useBusy";
import { Buttons, Fact, Facts, Output, type ToolProps } from "../kit";

const TAG = "[IDFA Diag]";

/** May the game follow the player across apps, as the manager and as the phone see it. */
export function IdfaDiagnosticDialog({ open }: ToolProps) {
  const { idfa } = services;
  const nativeStatus = useSignal("(tap Refresh)");
  const response = useSignal("");
  // `run` wraps the query, and `busy` disables its button in the meantime.
  const { busy, run } = useBusy();

  async function refresh(): Promise<void> {
    try {
      const status = await idfa.getNativeStatus();
      // On success both signals hold the same text. On failure the fact gets an "ERROR: " in
      // front, while the raw response keeps the bare error.
      nativeStatus.value = status;
      response.value = status;
      Log.Info(`${TAG} getNativeStatus() => ${status}`);
    } catch (error) {
      nativeStatus.value = `ERROR: ${error}`;
      response.value = String(error);
      Log.Warn(`${TAG} getNativeStatus() threw: ${error}`);
    }
  }

  async function runFullFlow(): Promise<void> {
    // Closes before the flow starts, so that the dialog is not in the way of what the flow may
    // show.
    open.value = false;
    Log.Info(`${TAG} triggering full IDFA flow via initIdfa()...`);
    try {
      Log.Info(`${TAG} initIdfa() returned: ${await idfa.init()}`);
    } catch (error) {
      // The click handler does not wait for the promise, so an error has to be caught here or it
      // would become an unhandled rejection.
      Log.Warn(`${TAG} initIdfa() threw: ${error}`);
    }
  }

  return (
    <Dialog open={open} title="IDFA Diagnostics">
      <Facts>
        <Fact label="Platform">{device.platform}</Fact>
        <Fact label="Manager status">{idfa.status}</Fact>
        <Fact label="Native ATT status">{nativeStatus}</Fact>
      </Facts>
      {response.value && <Output>Raw response: {response}</Output>}
      <Buttons width="100%">
        <Button size="small" disabled={busy} onClick={() => run(refresh)}>
          {busy ? "Querying..." : "🔄 Refresh Native Status"}
        </Button>
        <Button
          size="small"
          onClick={() => {
            open.value = false;
            idfa.showPromptForTesting();
          }}
        >
          👁️ Show Soft Prompt (UI only)
        </Button>
        <Button size="small" onClick={runFullFlow}>
          🚀 Trigger Full IDFA Flow
        </Button>
      </Buttons>
    </Dialog>
  );
}
