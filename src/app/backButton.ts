import { isProvided, services } from "../core/services";
import { appState } from "../platform/appState";
import { leaveTop } from "../ui/modal";
import { isGuarding } from "../ui/pressGuard";

/** Android's back button leads out of what is on top, then back to the lobby, and from there out of the game. */
export function goBack(): void {
  if (isGuarding()) return;
  const isTutorialInCharge = isProvided("ftue") && services.ftue.activeDriver?.showBackdrop;
  if (isTutorialInCharge || !services.network.isOnline || !leaveTop()) appState.leave();
}
