const plugin = () => import("@aparajita/capacitor-secure-storage");

/** The keychain of iOS, the key store of Android. Only phones have one, and only there it is asked. */
export const secureStore = {
  /** A text, unless something else wrote there; null when there is nothing. */
  get: async (key: string): Promise<unknown> => (await plugin()).SecureStorage.get(key, false, false),
  set: async (key: string, text: string): Promise<void> =>
    (await plugin()).SecureStorage.set(key, text, false, false),
  async remove(key: string): Promise<void> {
    await (await plugin()).SecureStorage.remove(key, false);
  },
  /** From now on a stored text can be read while the screen is locked, and moves to the player's next phone. */
  async allowAfterFirstUnlock(): Promise<void> {
    const { SecureStorage, KeychainAccess } = await plugin();
    await SecureStorage.setDefaultKeychainAccess(KeychainAccess.afterFirstUnlock);
  },
};
