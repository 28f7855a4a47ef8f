import { isDeveloperMenuOpen } from "../live/dialogRequests";
import { DeveloperSettingsDialog } from "./DeveloperSettingsDialog";
import { OpenTools, openTools } from "./openTools";
import { isPreviewRunning } from "./tutorialPreview";

/** The menu, and what is opened from it. */
export function DeveloperTools() {
  const isInUse = isDeveloperMenuOpen.value || openTools.value.some(({ open }) => open.value);
  return (
    <>
      {/* A running tutorial lies over all dialogs, and would keep the tools from whoever wants to skip it. */}
      {isInUse && !isPreviewRunning() && <style>{":root { --layer-tutorial: 190; }"}</style>}
      <DeveloperSettingsDialog />
      <OpenTools />
    </>
  );
}
