/*
 * Connects the game to Capacitor's push plugin on phones; in browsers the same calls do nothing,
 * and the permission is "denied". `register` brings no token back itself: the token or the failure
 * arrives through the functions given to `listen`, so these belong in place first.
 */
import type { ActionPerformed, PushNotificationSchema } from "@capacitor/push-notifications";
import { device } from "./device";

export type PushNotification = PushNotificationSchema;
export type PushAction = ActionPerformed;

export interface PushListeners {
  /** The platform's own token: not yet the one that messages are sent to. */
  registered(token: string): void;
  registrationFailed(error: unknown): void;
  /** While the game is open. */
  received(notification: PushNotification): void;
  tapped(action: PushAction): void;
}

export interface Push {
  listen(listeners: PushListeners): Promise<void>;
  /** "granted", or why not. Only who was never asked is asked. */
  requestPermission(): Promise<string>;
  checkPermission(): Promise<string>;
  register(): Promise<void>;
  removeAllDelivered(): Promise<void>;
}

const plugin = () => import("@capacitor/push-notifications");

const nativePush: Push = {
  async listen({ registered, registrationFailed, received, tapped }) {
    const { PushNotifications } = await plugin();
    // Only the token's text is passed on here; the other three listeners get the plugin's own
    // object. The handles are not kept, so a second `listen` would add a second set, and each
    // event would be told twice.
    await PushNotifications.addListener("registration", ({ value }) => registered(value));
    await PushNotifications.addListener("registrationError", registrationFailed);
    await PushNotifications.addListener("pushNotificationReceived", received);
    await PushNotifications.addListener("pushNotificationActionPerformed", tapped);
  },
  async requestPermission() {
    const { PushNotifications } = await plugin();
    const { receive } = await PushNotifications.checkPermissions();
    // After a first refusal Android says "prompt-with-rationale". That is not "prompt", so it is
    // returned as it stands, and the last chance to ask is not used up.
    return receive === "prompt" ? (await PushNotifications.requestPermissions()).receive : receive;
  },
  checkPermission: async () => (await (await plugin()).PushNotifications.checkPermissions()).receive,
  register: async () => (await plugin()).PushNotifications.register(),
  removeAllDelivered: async () => (await plugin()).PushNotifications.removeAllDeliveredNotifications(),
};

const browserPush: Push = {
  listen: async () => {},
  requestPermission: async () => "denied",
  checkPermission: async () => "denied",
  register: async () => {},
  removeAllDelivered: async () => {},
};

/** Messages that reach the phone from outside. Browsers get none. */
export const push: Push = { ...(device.isNative ? nativePush : browserPush) };
