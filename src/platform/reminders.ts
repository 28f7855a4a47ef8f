export interface Reminder {
  id: number;
  title: string;
  body: string;
  at: Date;
}

const plugin = () => import("@capacitor/local-notifications");

/** Notifications that the phone shows by itself at a given time. Only phones are asked. */
export const reminders = {
  /** "granted", or why not. */
  async requestPermission(): Promise<string> {
    const { LocalNotifications } = await plugin();
    const { display } = await LocalNotifications.checkPermissions();
    // Android would ask again at once whoever has just refused messages from outside.
    return display === "prompt" ? (await LocalNotifications.requestPermissions()).display : display;
  },
  checkPermission: async (): Promise<string> =>
    (await (await plugin()).LocalNotifications.checkPermissions()).display,
  async schedule({ id, title, body, at }: Reminder): Promise<void> {
    // An exact time would need a permission of its own, and Android would open its settings to ask for it.
    const notification = { id, title, body, schedule: { at }, isExactNotification: false };
    await (await plugin()).LocalNotifications.schedule({ notifications: [notification] });
  },
  getPendingIds: async (): Promise<number[]> =>
    (await (await plugin()).LocalNotifications.getPending()).notifications.map(({ id }) => id),
  cancel: async (ids: number[]): Promise<void> =>
    (await plugin()).LocalNotifications.cancel({ notifications: ids.map((id) => ({ id })) }),
  removeAllDelivered: async (): Promise<void> =>
    (await plugin()).LocalNotifications.removeAllDeliveredNotifications(),
};
