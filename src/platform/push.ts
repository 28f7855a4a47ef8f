import type { ActionPerformed, PushNotificationSchema } from "@capacitor/push-notifications";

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

const plugin = () => import("@capacitor/push-notifications");

/** Messages that reach the phone from outside. Only phones are asked. */
export const push = {
  async listen({ registered, registrationFailed, received, tapped }: PushListeners): Promise<void> {
    const { PushNotifications } = await plugin();
    await PushNotifications.addListener("registration", ({ value }) => registered(value));
    await PushNotifications.addListener("registrationError", registrationFailed);
    await PushNotifications.addListener("pushNotificationReceived", received);
    await PushNotifications.addListener("pushNotificationActionPerformed", tapped);
  },
  /** "granted", or why not. */
  requestPermission: async (): Promise<string> =>
    (await (await plugin()).PushNotifications.requestPermissions()).receive,
  checkPermission: async (): Promise<string> =>
    (await (await plugin()).PushNotifications.checkPermissions()).receive,
  register: async (): Promise<void> => (await plugin()).PushNotifications.register(),
  removeAllDelivered: async (): Promise<void> =>
    (await plugin()).PushNotifications.removeAllDeliveredNotifications(),
};
