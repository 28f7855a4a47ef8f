const plugin = () => import("@capgo/native-audio");

/** The sound engine of phones: sounds are loaded once and then start without delay. */
export const nativeAudio = {
  /** Other apps' music plays on, and the silent switch silences the game. */
  configure: async (): Promise<void> =>
    (await plugin()).NativeAudio.configure({ focus: false, ignoreSilent: false, showNotification: false }),
  /** `assetPath` leads to a file that is shipped with the app. */
  preload: async (assetId: string, assetPath: string): Promise<void> =>
    (await plugin()).NativeAudio.preload({ assetId, assetPath, audioChannelNum: 1, isUrl: false }),
  play: async (assetId: string, volume: number): Promise<void> =>
    (await plugin()).NativeAudio.play({ assetId, volume }),
  stop: async (assetId: string): Promise<void> => (await plugin()).NativeAudio.stop({ assetId }),
  isDeviceMuted: async (): Promise<boolean> =>
    (await (await import("@capgo/capacitor-mute")).Mute.isMuted()).value,
};
