import { useEffect } from "preact/hooks";
import { isProvided, services } from "../core/services";
import { developerMenuStore, showDeveloperMenu } from "../live/dialogRequests";
import { useDialogRequest } from "../screens/common/useDialogRequest";
import { DeveloperSettingsDialog } from "./DeveloperSettingsDialog";
import { OpenTools, openTools } from "./openTools";
import { isPreviewRunning } from "./tutorialPreview";

const FINGERS = 5;

/** A menu that opens and closes by the backquote key or by five fingers, and what is opened from it. */
export function DeveloperTools() {
  const { request, answer } = useDialogRequest(developerMenuStore);
  useEffect(() => {
    const toggle = (event: Event) => {
      if (!isDeveloperBuild()) return;
      event.preventDefault();
      if (request) answer();
      else showDeveloperMenu();
    };
    const onKey = (event: KeyboardEvent) => {
      if (event.key === "`") toggle(event);
    };
    const onTouch = (event: TouchEvent) => {
      if (event.touches.length >= FINGERS) toggle(event);
    };
    addEventListener("keydown", onKey);
    addEventListener("touchstart", onTouch, { passive: false });
    return () => {
      removeEventListener("keydown", onKey);
      removeEventListener("touchstart", onTouch);
    };
  }, [request]);
  const isInUse = request !== null || openTools.value.some(({ open }) => open.value);
  return (
    <>
      {/* A tutorial that lies over all dialogs would keep the tools from whoever wants to skip it. */}
      {isInUse && !isPreviewRunning() && <style>{":root { --layer-tutorial: 190; }"}</style>}
      <DeveloperSettingsDialog open={request !== null} onclose={answer} />
      <OpenTools />
    </>
  );
}

/** What isn't known yet may be a release. */
function isDeveloperBuild(): boolean {
  if (!isProvided("gameConstants")) return false;
  const { initialized, isReleaseBuild } = services.gameConstants;
  return initialized && !isReleaseBuild;
}
