/*
 * Hides the phone's status bar; in browsers it does nothing and loads no plugin.
 */
import { device } from "./device";

export const statusBar = {
  async hide(): Promise<void> {
    if (device.isNative) await (await import("@capacitor/status-bar")).StatusBar.hide();
  },
};
