import "./adminHandler";
import { DeveloperLogDialog } from "./dialogs/DeveloperLogDialog";
import { TimeOffsetDialog } from "./dialogs/TimeOffsetDialog";
import { WalletEditorDialog } from "./dialogs/WalletEditorDialog";
import type { Tool } from "./kit";
import { openTool } from "./openTools";

export interface MenuAction {
  label: string;
  color: string;
  run(): unknown;
  /** The menu closes only once the action has answered true. */
  staysOpen?: boolean;
}

const opens = (tool: Tool) => () => openTool(tool);

export const menuActions: readonly MenuAction[] = [
  { label: "💰 Wallet", color: "#b97c00", run: opens(WalletEditorDialog) },
  { label: "📋 Logs", color: "#b97c00", run: opens(DeveloperLogDialog) },
  { label: "⏰ Time Offset", color: "#b97c00", run: opens(TimeOffsetDialog) },
];

export const outcomeActions = (): MenuAction[] => [];
