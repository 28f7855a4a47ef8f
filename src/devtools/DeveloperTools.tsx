import { DeveloperSettingsDialog } from "./DeveloperSettingsDialog";
import { OpenTools } from "./openTools";

/** The menu, and what is opened from it. */
export const DeveloperTools = () => (
  <>
    <DeveloperSettingsDialog />
    <OpenTools />
  </>
);
