/*
 * Configures the phone's audio engine, loads the sounds into it and plays those that arrived.
 * `preload` alone adds to `loaded`, and playing, loading and retrying all go by that set. A sound
 * that failed gets another chance when `load` asks for it or when the app is resumed.
 */
import { appState } from "../../platform/appState";
import { nativeAudio } from "../../platform/nativeAudio";
import { Log } from "../log";
import { SfxId, sfxPath } from "./sfxId";

const allSounds = Object.values(SfxId);

/** A phone's engine plays only what was loaded into it, so that is kept track of. */
export class PhoneSounds {
  private configured = false;
  private readonly loaded = new Set<SfxId>();
  private watchingReturns = false;

  async prepare(): Promise<void> {
    if (this.configured) return;
    try {
      await nativeAudio.configure();
    } catch (error) {
      Log.Error(`[SoundManager] Native audio configure failed: ${error}`);
      return;
    }
    // Set only after success: if the engine fails to start, the next `load` runs the whole
    // preparation again.
    this.configured = true;
    Log.Info("[SoundManager] Native audio configured");
    // `preload` handles its own failures, so one broken file doesn't cut short the wait for the
    // others, and the count below is complete.
    await Promise.all(allSounds.map((id) => this.preload(id)));
    const [ready, total] = [this.loaded.size, allSounds.length];
    const counted = `${ready}/${total} assets preloaded`;
    if (ready === total) Log.Info(`[SoundManager] Native audio ready — ${counted}`);
    else Log.Error(`[SoundManager] Native audio partial — ${counted} (${total - ready} failed)`);
    await this.retryOnReturn();
  }

  async load(id: SfxId): Promise<void> {
    // Before the engine is configured, asking for one sound prepares them all; afterwards only the
    // one that is missing is loaded.
    if (!this.loaded.has(id)) await (this.configured ? this.preload(id) : this.prepare());
  }

  async play(id: SfxId, volume: number): Promise<void> {
    if (this.loaded.has(id)) await nativeAudio.play(id, volume);
  }

  async stop(id: SfxId): Promise<void> {
    await nativeAudio.stop(id);
  }

  async isDeviceMuted(): Promise<boolean> {
    return nativeAudio.isDeviceMuted();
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
    // Also reached when the engine says that it has the sound already, for then it can be played.
    this.loaded.add(id);
  }

  private async retryOnReturn(): Promise<void> {
    if (this.watchingReturns) return;
    // Set before the wait, so that two preparations under way at once add only one listener.
    this.watchingReturns = true;
    try {
      await appState.onResume(() => this.loadMissing());
    } catch {
      this.watchingReturns = false;
    }
  }

  private async loadMissing(): Promise<void> {
    // Worked out anew on each return, since sounds may have been loaded one by one in between.
    const missing = allSounds.filter((id) => !this.loaded.has(id));
    if (missing.length === 0) return;
    Log.Info(`[SoundManager] Retrying ${missing.length} failed preloads on resume`);
    await Promise.all(missing.map((id) => this.preload(id)));
  }
}
