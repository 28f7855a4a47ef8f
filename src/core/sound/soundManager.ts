import { device } from "../../platform/device";
import { webAudio } from "../../platform/webAudio";
import { Log } from "../log";
import { PhoneSounds } from "./phoneSounds";
import { SfxId, sfxPath } from "./sfxId";

declare module "../services" {
  interface Services {
    sounds: SoundManager;
  }
}

const ignore = () => {};
/** In browsers sounds are fetched and decoded where the lobby is drawn. */
const LOBBY_FIRST_MS = 1000;

interface SoundEngine {
  /** Gets every sound ready, so that each starts at once when it is needed. */
  prepare(): Promise<void>;
  /** For one that isn't ready yet. */
  load(id: SfxId): Promise<void>;
  play(id: SfxId, volume: number): Promise<void>;
  stop(id: SfxId): Promise<void>;
  isDeviceMuted(): Promise<boolean>;
}

const browserSounds: SoundEngine = {
  async prepare() {
    const paths = Object.values(SfxId).map(sfxPath);
    setTimeout(() => webAudio.loadWhenIdle(paths).catch(ignore), LOBBY_FIRST_MS);
  },
  load: async () => {},
  play: (id, volume) => webAudio.play(sfxPath(id), volume),
  stop: async () => {},
  isDeviceMuted: async () => false,
};

/** The game's short sounds, and whether the player wants to hear them. */
export class SoundManager {
  private readonly engine: SoundEngine = device.isNative ? new PhoneSounds() : browserSounds;
  private muted = false;
  private volume = 1;

  get sfxMuted(): boolean {
    return this.muted;
  }
  set sfxMuted(muted: boolean) {
    this.muted = muted;
    Log.Info(`[SoundManager] sfxMuted = ${muted}`);
  }

  toggleSfxMute(): boolean {
    this.sfxMuted = !this.sfxMuted;
    return this.sfxMuted;
  }

  /** From 0 to 1. */
  get sfxVolume(): number {
    return this.volume;
  }
  set sfxVolume(volume: number) {
    this.volume = Math.min(Math.max(volume, 0), 1);
  }

  initNativeAudio(): Promise<void> {
    return this.engine.prepare();
  }

  playSfx(id: SfxId): void {
    if (!this.muted) this.play(id).catch(ignore);
  }

  stopSfx(id?: SfxId): void {
    if (id) this.engine.stop(id).catch(ignore);
  }

  /** Whether the phone's silent switch is on. */
  async isDeviceMuted(): Promise<boolean> {
    try {
      return await this.engine.isDeviceMuted();
    } catch (error) {
      Log.Warn(`[SoundManager] isDeviceMuted check failed: ${error}`);
      return false;
    }
  }

  private async play(id: SfxId): Promise<void> {
    await this.engine.load(id);
    // The player may have silenced it meanwhile.
    if (!this.muted) await this.engine.play(id, this.volume);
  }
}
