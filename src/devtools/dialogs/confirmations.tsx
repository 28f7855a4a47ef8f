/*
 * Asks before two drastic steps: forgetting this device's identity and saves, and skipping the
 * intro. Both end in a restart, which comes last, so that a failure on the way leaves the app
 * running and is told in a dialog.
 */
import { isProvided, services } from "../../core/services";
import { completionFlag } from "../../match/tutorial/scripts";
import { appState } from "../../platform/appState";
import { createAdminDevActionCommand } from "../../simulation/commands";
import { removeDeviceSaves } from "../../simulation/saves/deviceSaves";
import { setPlayerFlag } from "../../simulation/setPlayerFlag";
import { ConfirmDialog } from "../../ui/Dialog";
import type { ToolProps } from "../kit";
import { tellFailure } from "../openTools";

export const ForgetMeDialog = ({ open }: ToolProps) => (
  <ConfirmDialog
    open={open}
    title="Forget Me"
    body="Are you sure you want to forget this account and start over?"
    confirmLabel="Forget Me"
    cancelLabel="Cancel"
    onConfirm={() => forgetMe().catch(tellFailure)}
  />
);

/** The backend keeps the account. */
async function forgetMe(): Promise<void> {
  // The tool may be opened before a simulation exists, hence the check. It is stopped first, so
  // that it no longer runs while identity and saves are removed.
  if (isProvided("simulation")) services.simulation.abandonAndStop();
  await services.userAccount.dangerFlushLocalIdentity();
  removeDeviceSaves();
  appState.restart();
}

export const SkipFtueDialog = ({ open }: ToolProps) => (
  <ConfirmDialog
    open={open}
    title="Skip FTUE"
    body="Mark the intro FTUE complete, bump stats +1, and reload into the main lobby?"
    confirmLabel="Skip FTUE"
    cancelLabel="Cancel"
    onConfirm={() => skipFtue().catch(tellFailure)}
  />
);

async function skipFtue(): Promise<void> {
  const { ftue, simulation } = services;
  ftue.forceComplete();
  setPlayerFlag(completionFlag("e_ftue_korvane_welcome"));
  setPlayerFlag("korvane_ftue_intro_complete");
  // Awaited one by one, so the second action is queued only after the first has settled.
  for (const action of ["IncrementGameComplete", "SkipFtueMatches"]) {
    await simulation.enqueue(createAdminDevActionCommand(action));
  }
  // Saves what the flags and actions changed before the restart gives up the running state.
  await simulation.forceSaveNow();
  appState.restart();
}
