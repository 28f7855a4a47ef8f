import { batch, effect, signal } from "@preact/signals";
import { services } from "../core/services";
import { Loc } from "../core/texts/loc";
import { appState } from "../platform/appState";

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

/** Only a new start helps. Who was offline gets it as soon as their network returns. The texts are keys of "System". */
export function showStartUpFailure(
  actionId: string,
  message: string,
  { text = "loading_failed", button = "panic_restart" } = {},
): void {
  batch(() => {
    startUpView.statusText.value = Loc.get("System", text);
    startUpView.failure.value = { actionId, message, buttonText: Loc.get("System", button) };
  });
  services.network.init().catch(() => {});
  let wasOnline = true;
  effect(() => {
    const { isOnline } = services.network;
    if (isOnline && !wasOnline && startUpView.failure.peek()) appState.restart();
    wasOnline = isOnline;
  });
}
