import { device } from "./device";

export interface Reminder {
  id: number;
  title: string;
  body: string;
  at: Date;
}

export interface Reminders {
  /** "granted", or why not. Only who was never asked is asked. */
  requestPermission(): Promise<string>;
  checkPermission(): Promise<string>;
  schedule(reminder: Reminder): Promise<void>;
  getPendingIds(): Promise<number[]>;
  cancel(ids: number[]): Promise<void>;
  removeAllDelivered(): Promise<void>;
}

const plugin = () => import("@capacitor/local-notifications");

const nativeReminders: Reminders = {
  async requestPermission() {
    const { LocalNotifications } = await plugin();
    const { display } = await LocalNotifications.checkPermissions();
    // On Android it is the permission for messages from outside too: who has just refused those was asked.
    return display === "prompt" ? (await LocalNotifications.requestPermissions()).display : display;
  },
  checkPermission: async () => (await (await plugin()).LocalNotifications.checkPermissions()).display,
  async schedule({ id, title, body, at }) {
    const notification = {
      id,
      title,
      body,
      schedule: { at },
      // Nobody is called back while they play.
      foreground: false,
      // An exact time would need a permission of its own, and Android would open its settings to ask for it.
      isExactNotification: false,
    };
    await (await plugin()).LocalNotifications.schedule({ notifications: [notification] });
  },
  getPendingIds: async () =>
    (await (await plugin()).LocalNotifications.getPending()).notifications.map(({ id }) => id),
  cancel: async (ids) =>
    (await plugin()).LocalNotifications.cancel({ notifications: ids.map((id) => ({ id })) }),
  removeAllDelivered: async () => (await plugin()).LocalNotifications.removeAllDeliveredNotifications(),
};

const browserReminders: Reminders = {
  requestPermission: async () => "denied",
  checkPermission: async () => "denied",
  schedule: async () => {},
  getPendingIds: async () => [],
  cancel: async () => {},
  removeAllDelivered: async () => {},
};

/** Notifications that the phone shows by itself at a given time. Browsers show none. */
export const reminders: Reminders = { ...(device.isNative ? nativeReminders : browserReminders) };
