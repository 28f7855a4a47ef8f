import type { ImpactStyle as PluginImpact, NotificationType as PluginNotification } from "@capacitor/haptics";

export const ImpactStyle = { Heavy: "HEAVY", Medium: "MEDIUM", Light: "LIGHT" } as const;
export type ImpactStyle = (typeof ImpactStyle)[keyof typeof ImpactStyle];

export const NotificationType = { Success: "SUCCESS", Warning: "WARNING", Error: "ERROR" } as const;
export type NotificationType = (typeof NotificationType)[keyof typeof NotificationType];

const plugin = () => import("@capacitor/haptics");

export const haptics = {
  impact: async (style: ImpactStyle) => (await plugin()).Haptics.impact({ style: style as PluginImpact }),
  notification: async (type: NotificationType) =>
    (await plugin()).Haptics.notification({ type: type as PluginNotification }),
  vibrate: async (duration: number) => (await plugin()).Haptics.vibrate({ duration }),
  selectionStart: async () => (await plugin()).Haptics.selectionStart(),
  selectionChanged: async () => (await plugin()).Haptics.selectionChanged(),
  selectionEnd: async () => (await plugin()).Haptics.selectionEnd(),
};
