const plugin = () => import("@capacitor-community/fcm");

/** The service that delivers push messages. It knows the phone by a token, and the token by its topics. */
export const messaging = {
  getToken: async (): Promise<string> => (await (await plugin()).FCM.getToken()).token,
  async subscribeTo(topic: string): Promise<void> {
    await (await plugin()).FCM.subscribeTo({ topic });
  },
  async unsubscribeFrom(topic: string): Promise<void> {
    await (await plugin()).FCM.unsubscribeFrom({ topic });
  },
};
