import { batch, signal } from "@preact/signals";
import { Loc } from "../core/texts/loc";

interface StartUpFailure {
  actionId: string;
  message: string;
  /** The words for starting again. */
  buttonText: string;
}

/** What the player sees of the start. */
export const startUpView = {
  loading: signal(true),
  progress: signal(0),
  statusText: signal(Loc.get("System", "loading_text_ellipsis")),
  versionText: signal(""),
  failure: signal<StartUpFailure | null>(null),
};

/** For good: only a new start helps. The texts are keys of the sheet "System". */
export function showStartUpFailure(
  actionId: string,
  message: string,
  { text = "loading_failed", button = "panic_restart" } = {},
): void {
  batch(() => {
    startUpView.statusText.value = Loc.get("System", text);
    startUpView.failure.value = { actionId, message, buttonText: Loc.get("System", button) };
  });
}
