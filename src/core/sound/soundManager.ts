import { appState } from "../../platform/appState";
import { device } from "../../platform/device";
import { nativeAudio } from "../../platform/nativeAudio";
import { webAudio } from "../../platform/webAudio";
import { Log } from "../log";
import { SfxId, sfxPath } from "./sfxId";

declare module "../services" {
  interface Services {
    sounds: SoundManager;
  }
}

const allSounds = Object.values(SfxId);
const ignore = () => {};
/** In browsers sounds are fetched and decoded where the lobby is drawn. */
const LOBBY_FIRST_MS = 1000;

/** The game's short sounds. A phone's engine plays only what was loaded into it, so that is kept track of. */
export class SoundManager {
  private muted = false;
  private volume = 1;
  private configured = false;
  private readonly loaded = new Set<SfxId>();
  private watchingReturns = false;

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

  /** Gets every sound ready, so that each starts at once when it is needed. */
  async initNativeAudio(): Promise<void> {
    if (!device.isNative) {
      setTimeout(() => webAudio.loadWhenIdle(allSounds.map(sfxPath)).catch(ignore), LOBBY_FIRST_MS);
      return;
    }
    if (this.configured) return;
    try {
      await nativeAudio.configure();
    } catch (error) {
      Log.Error(`[SoundManager] Native audio configure failed: ${error}`);
      return;
    }
    this.configured = true;
    Log.Info("[SoundManager] Native audio configured");
    await Promise.all(allSounds.map((id) => this.preload(id)));
    const [ready, total] = [this.loaded.size, allSounds.length];
    const counted = `${ready}/${total} assets preloaded`;
    if (ready === total) Log.Info(`[SoundManager] Native audio ready — ${counted}`);
    else Log.Error(`[SoundManager] Native audio partial — ${counted} (${total - ready} failed)`);
    await this.retryOnReturn();
  }

  playSfx(id: SfxId): void {
    if (this.muted) return;
    if (device.isNative) this.playNatively(id).catch(ignore);
    else webAudio.play(sfxPath(id), this.volume).catch(ignore);
  }

  stopSfx(id?: SfxId): void {
    if (device.isNative && id) nativeAudio.stop(id).catch(ignore);
  }

  /** Whether the phone's silent switch is on. */
  async isDeviceMuted(): Promise<boolean> {
    if (!device.isNative) return false;
    try {
      return await nativeAudio.isDeviceMuted();
    } catch (error) {
      Log.Warn(`[SoundManager] isDeviceMuted check failed: ${error}`);
      return false;
    }
  }

  private async playNatively(id: SfxId): Promise<void> {
    if (!this.loaded.has(id)) {
      await (this.configured ? this.preload(id) : this.initNativeAudio());
      if (this.muted || !this.loaded.has(id)) return;
    }
    await nativeAudio.play(id, this.volume);
  }

  private async preload(id: SfxId): Promise<void> {
    if (this.loaded.has(id)) return;
    const path = sfxPath(id);
    try {
      await nativeAudio.preload(id, path);
    } catch (error) {
      // Two loads of one sound may meet.
      if (!/already (loaded|exist)/i.test(String(error))) {
        Log.Error(`[SoundManager] Preload FAILED for "${id}" (path="${path}"): ${error}`);
        return;
      }
    }
    this.loaded.add(id);
  }

  private async retryOnReturn(): Promise<void> {
    if (this.watchingReturns) return;
    this.watchingReturns = true;
    try {
      await appState.onResume(() => this.loadMissing());
    } catch {
      this.watchingReturns = false;
    }
  }

  private async loadMissing(): Promise<void> {
    const missing = allSounds.filter((id) => !this.loaded.has(id));
    if (missing.length === 0) return;
    Log.Info(`[SoundManager] Retrying ${missing.length} failed preloads on resume`);
    await Promise.all(missing.map((id) => this.preload(id)));
  }
}
