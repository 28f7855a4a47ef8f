import { appState } from "../platform/appState";
import { isCovered } from "../ui/modal";
import { place, switchTab } from "./navigation";

/** Android's back button closes what lies on top, as Escape does, then leads back to the lobby, and from there out of the game. */
export function goBack(): void {
  const button = document.querySelector<HTMLElement>("[data-back]");
  if (isCovered()) {
    const key = new KeyboardEvent("keydown", { key: "Escape", bubbles: true });
    document.activeElement?.dispatchEvent(key);
  } else if (button) button.click();
  else if (place.tab.peek() !== "home" && !place.match.peek()) switchTab("home");
  else appState.leave();
}
