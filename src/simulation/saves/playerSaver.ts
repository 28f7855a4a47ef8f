import { Log } from "../../core/log";
import { services } from "../../core/services";
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import { fingerprintOf } from "../../core/storage/fingerprint";
import { runtime } from "../../platform/runtime";
import type { SaveState } from "../../schema/generated/storage_pb";
import { gameState } from "../gameState";
import { playerChanges } from "../playerChanges";
import { readLineage, writeDeviceCopy, writeLineage } from "./deviceSaves";
import { isPlayerTaken } from "./ownerPage";
import { encrypt } from "./saveFormat";

export const LOCAL_SAVE_INTERVAL_MS = 10_000;
export const REMOTE_SAVE_INTERVAL_MS = 300_000;
export const RETRY_INTERVAL_MS = 30_000;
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
 * moment later, so a page that dies loses nothing that was seen. The cloud gets what somebody wants to be safe, and from
 * time to time all else, but never in place of what another device has saved meanwhile.
 */
export class PlayerSaver {
  enabled = true;
  /** 0 before the first. */
  lastLocalSave = 0;
  lastRemoteSave = 0;
  private blobName = "";
  private onOvertaken = () => {};
  private stopped = false;
  private timer?: ReturnType<typeof setInterval>;
  private soon?: ReturnType<typeof setTimeout>;
  private ignoreChanges = () => {};
  private changesOnDevice = 0;
  private changesInCloud = 0;
  /** The newest save that is still to be uploaded. */
  private next?: Save;
  private uploads?: Promise<void>;
  /** When the cloud gets what it misses though nobody asks for it, by `runtime.monotonic`. */
  private uploadDueAt = 0;
  private hasArchived = false;
  private isInCloud = false;
  /** The cloud saves that the player goes back to, the latest first. */
  private lineage: string[] = [];

  /** `cloudSave` is what the player was loaded from; `onOvertaken` hears when another device has gone on with them. */
  start(blobName: string, cloudSave: Uint8Array, onOvertaken: () => void): void {
    this.blobName = blobName;
    this.onOvertaken = onOvertaken;
    this.isInCloud = cloudSave.length > 0;
    this.lineage = readLineage(gameState.player.id, blobName);
    this.extendLineage(fingerprintOf(cloudSave));
    this.uploadDueAt = runtime.monotonic() + REMOTE_SAVE_INTERVAL_MS;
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

  /** Whether or not anything changed: on the device at once, and then in the cloud. */
  save(): void {
    if (!this.mayWrite) return;
    this.next = this.saveOnDevice() ?? this.next;
    this.uploads ??= this.runUploads();
  }

  /** Answers whether the player is safe in either place. */
  async saveNow(): Promise<boolean> {
    const changes = playerChanges.peek();
    this.save();
    if (this.changesOnDevice < changes) await this.uploads;
    return Math.max(this.changesOnDevice, this.changesInCloud) >= changes;
  }

  async saveChanges(): Promise<void> {
    if (!this.isCloudCurrent) this.save();
    await this.uploads;
  }

  /** Finds out whether another device has the player, and tells the cloud nothing new. */
  async look(): Promise<void> {
    if (!this.mayWrite) return;
    const { successful, state } = await services.storage.saveState.fetch(this.blobName);
    if (!successful || this.giveWayTo(state)) return;
    // An earlier save of this device may have arrived late, over a newer one.
    if (fingerprintOf(state?.payLoad) !== this.lineage[0]) this.save();
  }

  /** The cloud misses nothing that happened in this run. */
  private get isCloudCurrent(): boolean {
    return this.changesInCloud === playerChanges.peek();
  }

  private tick(): void {
    this.catchUpOnDevice();
    const isDue = runtime.monotonic() >= this.uploadDueAt;
    if (isDue && !this.uploads && !this.isCloudCurrent) this.save();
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

  /** Saves that are made in one go, or while an upload runs, share the next one. */
  private async runUploads(): Promise<void> {
    await Promise.resolve();
    while (this.next && !this.isOver) {
      const save = this.next;
      this.next = undefined;
      const hasArrived = await this.upload(save).catch((error) => reportFailure("cloud", error));
      this.uploadDueAt = runtime.monotonic() + (hasArrived ? REMOTE_SAVE_INTERVAL_MS : RETRY_INTERVAL_MS);
    }
    this.uploads = undefined;
  }

  private async upload({ bytes, changes, isOnDevice }: Save): Promise<boolean> {
    const { saveState } = services.storage;
    const hasArrived = await saveState.save(this.blobName, bytes, (current) => {
      if (this.giveWayTo(current)) return false;
      // Before it leaves: it may arrive though its answer gets lost.
      this.extendLineage(fingerprintOf(bytes), fingerprintOf(current?.payLoad));
      if (isOnDevice) writeLineage(gameState.player.id, this.blobName, this.lineage);
      return true;
    });
    if (!hasArrived) {
      Log.Warn("[SimulationManager] cloud save returned false — leaving state pending");
      return false;
    }
    this.isInCloud = true;
    this.changesInCloud = changes;
    this.lastRemoteSave = runtime.now();
    if (!this.hasArchived && !this.isOver) {
      this.hasArchived = true;
      await saveState.archive(this.blobName, bytes);
    }
    Log.Info("[SimulationManager] cloud save complete");
    return true;
  }

  /** Whoever is played on last has the player: where another device has saved since, this one stops. */
  private giveWayTo(current: SaveState | undefined): boolean {
    const inCloud = fingerprintOf(current?.payLoad);
    if (inCloud && !this.lineage.includes(inCloud)) this.onOvertaken();
    // A store that finds nothing where something was is mistaken.
    const isMistaken = this.isInCloud && !inCloud;
    return isMistaken || this.isOver;
  }

  private extendLineage(...latest: string[]): void {
    this.lineage = [...new Set([...latest, ...this.lineage])].filter(Boolean).slice(0, LONGEST_LINEAGE);
  }
}

function reportFailure(place: "local" | "cloud", error: unknown): void {
  const message = `${place} save failed: ${error instanceof Error ? error.message : error}`;
  Log.Warn(`[SimulationManager] ${message}`);
  Stats.Count(StatsAction.panic, { [StatsProp.message]: message });
}
