/*
 * Draws the state of the start from the signals in startUpView, which the code that runs the start
 * sets. Nothing is written back from here: the one action is the button of a failure, which
 * restarts the app. When loading turns false the screen takes its leaving style, and it is removed
 * once useLingering lets go of it. Of a failure's message only the first line is shown.
 */
import { Loc } from "../core/texts/loc";
import { appState } from "../platform/appState";
import { Button } from "../ui/Button";
import { GameTitle } from "../ui/GameLogo";
import { useLingering } from "../ui/modal";
import { ProgressBar } from "../ui/ProgressBar";
import styles from "./LoadingScreen.module.css";
import { startUpView } from "./startUpView";

const FADE_MS = 300;

/** Follows the start. One that failed stays here, with what went wrong and the way to try again. */
export function LoadingScreen() {
  // The two texts go into the markup as signals, so a new status changes the text without drawing
  // the screen again.
  const { loading, progress, statusText, versionText, failure } = startUpView;
  if (!useLingering(loading.value, FADE_MS)) return null;
  return (
    <div class={`${styles.screen} ${loading.value ? "" : styles.leaving}`}>
      <GameTitle />
      <div class={styles.bar}>
        <ProgressBar
          of={Loc.get("System", "loading_title_generic")}
          value={progress.value}
          max={100}
          label=""
          color="brass"
        />
      </div>
      <p class={styles.status} role="status">
        {statusText}
      </p>
      {failure.value && (
        <>
          <Button look="primary" onClick={() => appState.restart()}>
            {failure.value.buttonText}
          </Button>
          <div class={styles.failure}>
            <p>{Loc.get("App", "failed_during", { actionId: failure.value.actionId })}</p>
            <p>{failure.value.message.split("\n", 1)}</p>
          </div>
        </>
      )}
      {versionText.value && <p class={styles.version}>{versionText}</p>}
    </div>
  );
}
