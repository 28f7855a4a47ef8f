/*
 * Passes vibrations on to Capacitor's haptics plugin on phones and does nothing in browsers, so
 * callers need not ask where they run. The import here is of types only; the plugin's code is
 * loaded at the first call.
 */
import type { ImpactStyle as PluginImpact, NotificationType as PluginNotification } from "@capacitor/haptics";
import { device } from "./device";

/**
 * The plugin's enums are not there at runtime, as only their types are imported. These strings
 * must equal the plugin's own: the casts in `nativeHaptics` would hide a difference from the
 * compiler.
 */
export const ImpactStyle = { Heavy: "HEAVY", Medium: "MEDIUM", Light: "LIGHT" } as const;
export type ImpactStyle = (typeof ImpactStyle)[keyof typeof ImpactStyle];

export const NotificationType = { Success: "SUCCESS", Warning: "WARNING", Error: "ERROR" } as const;
export type NotificationType = (typeof NotificationType)[keyof typeof NotificationType];

export interface Haptics {
  impact(style: ImpactStyle): Promise<void>;
  notification(type: NotificationType): Promise<void>;
  vibrate(milliseconds: number): Promise<void>;
  selectionStart(): Promise<void>;
  selectionChanged(): Promise<void>;
  selectionEnd(): Promise<void>;
}

/**
 * Resolves to the module, not to `Haptics`: awaiting a plugin itself would call its `then` as a
 * native method and never end.
 */
const plugin = () => import("@capacitor/haptics");

const nativeHaptics: Haptics = {
  impact: async (style) => (await plugin()).Haptics.impact({ style: style as PluginImpact }),
  notification: async (type) => (await plugin()).Haptics.notification({ type: type as PluginNotification }),
  vibrate: async (duration) => (await plugin()).Haptics.vibrate({ duration }),
  selectionStart: async () => (await plugin()).Haptics.selectionStart(),
  selectionChanged: async () => (await plugin()).Haptics.selectionChanged(),
  selectionEnd: async () => (await plugin()).Haptics.selectionEnd(),
};

const nothing = async () => {};

const browserHaptics: Haptics = {
  impact: nothing,
  notification: nothing,
  vibrate: nothing,
  selectionStart: nothing,
  selectionChanged: nothing,
  selectionEnd: nothing,
};

/** What the player feels in their hand. */
export const haptics: Haptics = { ...(device.isNative ? nativeHaptics : browserHaptics) };
