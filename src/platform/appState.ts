import type { PluginListenerHandle } from "@capacitor/core";
import { device } from "./device";
import { pageVisibility } from "./pageVisibility";

type Stop = () => void;

/** Whether the player looks at the game. Each subscription returns the way to end it. */
export interface AppState {
  onSuspend(listener: () => void): Promise<Stop>;
  onResume(listener: () => void): Promise<Stop>;
  /** Android's back button or gesture. */
  onBack(listener: () => void): Promise<Stop>;
  /** Shows what the player did before. The game stays open. */
  leave(): Promise<void>;
  /** Loads the page anew, so that the whole game starts again. */
  restart(): void;
}

const plugin = () => import("@capacitor/app");
const ending = (handle: PluginListenerHandle) => () => void handle.remove();
const restart = () => location.reload();

const nativeAppState: AppState = {
  onSuspend: async (listener) => ending(await (await plugin()).App.addListener("pause", listener)),
  onResume: async (listener) => ending(await (await plugin()).App.addListener("resume", listener)),
  onBack: async (listener) => ending(await (await plugin()).App.addListener("backButton", listener)),
  leave: async () => (await plugin()).App.minimizeApp(),
  restart,
};

const browserAppState: AppState = {
  onSuspend: async (listener) => pageVisibility.onChange((visible) => !visible && listener()),
  onResume: async (listener) => pageVisibility.onChange((visible) => visible && listener()),
  onBack: async () => () => {},
  leave: async () => {},
  restart,
};

export const appState: AppState = { ...(device.isNative ? nativeAppState : browserAppState) };
