import { Log } from "../../core/log";
import { services } from "../../core/services";
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import { runtime } from "../../platform/runtime";
import { gameState } from "../gameState";
import { playerChanges } from "../playerChanges";
import { fingerprintOf, readLineage, writeDeviceCopy, writeLineage } from "./deviceSaves";
import { isPlayerTaken } from "./ownerPage";
import { encrypt } from "./saveFormat";

export const LOCAL_SAVE_INTERVAL_MS = 10_000;
export const REMOTE_SAVE_INTERVAL_MS = 300_000;
/** The page that takes the player needs longer until it reads them, and longer still until it changes them. */
const LETTING_GO_MS = 500;
const LONGEST_LINEAGE = 100;

interface Save {
  bytes: Uint8Array;
  /** `playerChanges` as it stood. What changes while the save is on its way is left for the next one. */
  changes: number;
  isOnDevice: boolean;
}

/**
 * Writes the player to the device and to the cloud, and knows what either still misses. The device has each change a
 * moment later, so a page that dies loses nothing that was seen.
 */
export class PlayerSaver {
  enabled = true;
  /** 0 before the first. */
  lastLocalSave = 0;
  lastRemoteSave = 0;
  private blobName = "";
  private timer?: ReturnType<typeof setInterval>;
  private soon?: ReturnType<typeof setTimeout>;
  private ignoreChanges = () => {};
  private stopped = false;
  private changesOnDevice = 0;
  private changesInCloud = 0;
  private hasArchived = false;
  private upload?: Promise<void>;
  private uploadAgain = false;
  private triedAt = 0;
  private patienceMs = REMOTE_SAVE_INTERVAL_MS;
  /** The cloud saves that the player goes back to, the latest first. */
  private lineage: string[] = [];
  private isInCloud = false;
  private onOvertaken = () => {};

  /** `cloudSave` is what the player was loaded from; `onOvertaken` hears when another device has gone on with them. */
  start(blobName: string, cloudSave: Uint8Array, onOvertaken: () => void): void {
    this.blobName = blobName;
    this.lineage = readLineage(gameState.player.id, blobName);
    this.isInCloud = cloudSave.length > 0;
    if (this.isInCloud) this.extendLineage(fingerprintOf(cloudSave));
    this.onOvertaken = onOvertaken;
    this.triedAt = runtime.now();
    this.changesOnDevice = this.changesInCloud = playerChanges.peek();
    this.timer = setInterval(() => this.tick(), LOCAL_SAVE_INTERVAL_MS);
    this.ignoreChanges = playerChanges.subscribe(() => {
      this.soon ??= setTimeout(() => {
        this.soon = undefined;
        this.catchUpOnDevice();
        if (this.changesOnDevice !== playerChanges.peek()) this.save(); // the device has no room
      });
    });
  }

  stopTimers(): void {
    this.ignoreChanges();
    clearInterval(this.timer);
    clearTimeout(this.soon);
  }

  /** Nothing is written any more. */
  stop(): void {
    this.stopped = true;
    this.stopTimers();
  }

  /** Another page has taken the player: it is to find all that was done here. */
  letGo(): void {
    this.catchUpOnDevice();
    this.stop();
  }

  /**
   * Whether or not anything changed: on the device at once, and then in the cloud. While an upload runs, one more follows
   * it, with the state of then.
   */
  save(): void {
    if (!this.mayWrite) return;
    if (this.upload) {
      this.uploadAgain = true;
      this.saveOnDevice();
    } else {
      this.upload = this.runUploads().finally(() => {
        this.upload = undefined;
      });
    }
  }

  /** Answers whether the player is safe in either place. */
  async saveNow(): Promise<boolean> {
    const changes = playerChanges.peek();
    this.save();
    if (this.changesOnDevice < changes) await this.upload;
    return Math.max(this.changesOnDevice, this.changesInCloud) >= changes;
  }

  async saveChanges(): Promise<void> {
    this.catchUpOnDevice();
    if (this.isCloudCurrent) return;
    this.save();
    await this.upload;
  }

  /** Finds out whether another device has the player, and tells the cloud nothing new. */
  async look(): Promise<void> {
    const inCloud = this.mayWrite ? await this.findReplaceable() : undefined;
    // An earlier save of this device may have arrived late, over a newer one.
    if (inCloud !== undefined && inCloud !== this.lineage[0]) this.save();
  }

  /** The cloud misses nothing that happened in this run. */
  get isCloudCurrent(): boolean {
    return this.changesInCloud === playerChanges.peek();
  }

  private tick(): void {
    this.catchUpOnDevice();
    const isDue = Math.abs(runtime.now() - this.triedAt) >= this.patienceMs; // a clock may be set back
    if (isDue && !this.upload && !this.isCloudCurrent) this.save();
  }

  private get mayWrite(): boolean {
    return this.enabled && !this.isOver;
  }

  private get isOver(): boolean {
    return this.stopped || isPlayerTaken(LETTING_GO_MS);
  }

  private catchUpOnDevice(): void {
    if (this.mayWrite && this.changesOnDevice !== playerChanges.peek()) this.saveOnDevice();
  }

  private saveOnDevice(): Save | undefined {
    const { player } = gameState;
    const changes = playerChanges.peek();
    try {
      const bytes = encrypt(player.toJson());
      const isOnDevice = writeDeviceCopy(player.id, this.blobName, bytes);
      if (isOnDevice) {
        this.changesOnDevice = changes;
        this.lastLocalSave = runtime.now();
        writeLineage(player.id, this.blobName, this.lineage);
        Log.Info("[SimulationManager] local save complete (localStorage)");
      } else {
        Log.Warn("[SimulationManager] localStorage write failed — will retry");
      }
      return { bytes, changes, isOnDevice };
    } catch (error) {
      reportFailure("local", error);
      return undefined;
    }
  }

  private async runUploads(): Promise<void> {
    try {
      do {
        this.uploadAgain = false;
        const save = this.saveOnDevice();
        if (save) await this.uploadSave(save);
      } while (this.uploadAgain && this.mayWrite);
    } catch (error) {
      reportFailure("cloud", error);
    }
  }

  /**
   * The save that the cloud holds, by its fingerprint; empty when there is none yet. Nothing when nobody can tell, nor
   * when another device has saved since: whoever is played on last has the player.
   */
  private async findReplaceable(): Promise<string | undefined> {
    const { successful, state } = await services.storage.saveState.fetch(this.blobName);
    if (!successful) return undefined;
    const payload = state?.payLoad ?? new Uint8Array();
    // A store that finds nothing where something was is mistaken.
    if (payload.length === 0) return this.isInCloud ? undefined : "";
    const inCloud = fingerprintOf(payload);
    if (!this.lineage.includes(inCloud)) this.onOvertaken();
    return this.isOver ? undefined : inCloud;
  }

  private extendLineage(...latest: string[]): void {
    this.lineage = [...new Set([...latest, ...this.lineage])].filter(Boolean).slice(0, LONGEST_LINEAGE);
  }

  private async uploadSave({ bytes, changes, isOnDevice }: Save): Promise<void> {
    const { saveState } = services.storage;
    const own = fingerprintOf(bytes);
    let isThere = false;
    const maySend = async () => {
      const inCloud = await this.findReplaceable();
      isThere = inCloud === own;
      if (inCloud === undefined || isThere) return false;
      // Before it leaves: it may arrive though its answer gets lost.
      this.extendLineage(own, inCloud);
      if (isOnDevice) writeLineage(gameState.player.id, this.blobName, this.lineage);
      return true;
    };
    const hasArrived = (await saveState.save(this.blobName, bytes, maySend)) || isThere;
    this.triedAt = runtime.now();
    if (this.isOver) return;
    if (!hasArrived) {
      this.patienceMs =
        this.patienceMs < REMOTE_SAVE_INTERVAL_MS ? 2 * this.patienceMs : LOCAL_SAVE_INTERVAL_MS;
      Log.Warn("[SimulationManager] cloud save returned false — leaving state pending");
      return;
    }
    this.patienceMs = REMOTE_SAVE_INTERVAL_MS;
    this.isInCloud = true;
    this.changesInCloud = changes;
    this.lastRemoteSave = this.triedAt;
    if (!this.hasArchived) {
      this.hasArchived = true;
      await saveState.archive(this.blobName, bytes);
    }
    Log.Info("[SimulationManager] cloud save complete");
  }
}

function reportFailure(place: "local" | "cloud", error: unknown): void {
  const message = `${place} save failed: ${error instanceof Error ? error.message : error}`;
  Log.Warn(`[SimulationManager] ${message}`);
  Stats.Count(StatsAction.panic, { [StatsProp.message]: message });
}
