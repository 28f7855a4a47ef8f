import { Capacitor, registerPlugin } from "@capacitor/core";

interface FirebaseAnalyticsPlugin {
  setEnabled(options: { enabled: boolean }): Promise<void>;
  logEvent(options: { name: string; params: Record<string, unknown> }): Promise<void>;
  setUserId(options: { userId: string }): Promise<void>;
  setUserProperty(options: { key: string; value: string }): Promise<void>;
}

const PLUGIN = "FirebaseAnalytics";

/** The phone's side is `@capacitor-firebase/analytics`; its browser side wants a library that nobody here needs. */
const plugin = registerPlugin<FirebaseAnalyticsPlugin>(PLUGIN);

export const firebaseAnalytics = {
  isAvailable: () => Capacitor.isPluginAvailable(PLUGIN),
  /** The phone remembers it, and sends events of its own while it is on. */
  setEnabled: (enabled: boolean) => plugin.setEnabled({ enabled }),
  logEvent: (name: string, params: Record<string, unknown>) => plugin.logEvent({ name, params }),
  setUserId: (userId: string) => plugin.setUserId({ userId }),
  setUserProperty: (key: string, value: string) => plugin.setUserProperty({ key, value }),
};
