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
/** So long a page may still save after another one took the player: that one reads them later. */
const LETTING_GO_MS = 500;
/** Enough for some 30 matches: where a store goes back to a backup, its players go on from their devices. */
const LONGEST_LINEAGE = 1000;

interface Save {
  bytes: Uint8Array;
  /** `playerChanges` as it stood. What changes while the save is on its way is left for the next one. */
  changes: number;
  isOnDevice: boolean;
}

/**
 * Keeps the player in two places. The device has each change a moment later, so a page that dies loses nothing that was
 * seen. The cloud gets at once what somebody wants to be safe, and from time to time all else.
 *
 * The player belongs to the device that was played on last. So each upload looks first: a save from which the player
 * here descends is replaced, but any other was made elsewhere, and ends all saving here.
 */
export class PlayerSaver {
  /** Off while a scripted match is played. What was saved before still goes to the cloud. */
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
  /** How much of `playerChanges` either place has. */
  private changesOnDevice = 0;
  private changesInCloud = 0;
  private toUpload?: Save;
  private uploads?: Promise<void>;
  /** When the cloud gets what it misses though nobody asks for it, by `runtime.monotonic`. */
  private uploadDueAt = 0;
  private hasArchived = false;
  private cloudHasSave = false;
  /** Fingerprints of the cloud saves from which the player here descends, the latest first. */
  private lineage: string[] = [];

  /** `cloudSave` is what the player was loaded from; `onOvertaken` hears when another device has gone on with them. */
  start(blobName: string, cloudSave: Uint8Array, onOvertaken: () => void): void {
    this.blobName = blobName;
    this.onOvertaken = onOvertaken;
    this.cloudHasSave = cloudSave.length > 0;
    this.lineage = readLineage(gameState.player.id, blobName);
    this.extendLineage(cloudSave);
    this.uploadDueAt = runtime.monotonic() + REMOTE_SAVE_INTERVAL_MS;
    this.changesOnDevice = this.changesInCloud = playerChanges.peek();
    this.timer = setInterval(() => this.tick(), LOCAL_SAVE_INTERVAL_MS);
    this.ignoreChanges = playerChanges.subscribe(() => {
      this.soon ??= setTimeout(() => this.followChanges());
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
    this.toUpload = this.saveOnDevice() ?? this.toUpload;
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

  /** Finds out whether another device has the player. The cloud gets nothing unless it lacks the last save from here. */
  async look(): Promise<void> {
    if (!this.mayWrite) return;
    const { successful, state } = await services.storage.saveState.fetch(this.blobName);
    if (!successful) return;
    const owner = this.ownerOf(state);
    if (owner === "another's") this.onOvertaken();
    // It got lost, or an earlier one has arrived after it.
    if (owner === "ours" && fingerprintOf(state?.payLoad) !== this.lineage[0]) this.save();
  }

  private followChanges(): void {
    this.soon = undefined;
    this.catchUpOnDevice();
    if (!this.isDeviceCurrent) this.save(); // the device has no room
  }

  private tick(): void {
    this.catchUpOnDevice();
    const isDue = runtime.monotonic() >= this.uploadDueAt;
    if (isDue && !this.uploads && !this.isCloudCurrent) this.save();
  }

  // On the device

  private get isDeviceCurrent(): boolean {
    return this.changesOnDevice === playerChanges.peek();
  }

  private catchUpOnDevice(): void {
    if (this.mayWrite && !this.isDeviceCurrent) this.saveOnDevice();
  }

  /** Answers with the save for the cloud, also when the device has no room for it. */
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

  // In the cloud

  /** The cloud misses nothing that happened in this run. */
  private get isCloudCurrent(): boolean {
    return this.changesInCloud === playerChanges.peek();
  }

  /** Saves that are made in one go, or while an upload runs, share the next one. */
  private async runUploads(): Promise<void> {
    await Promise.resolve();
    while (this.toUpload && !this.isOver) {
      const save = this.toUpload;
      this.toUpload = undefined;
      const hasArrived = await this.upload(save).catch((error) => reportFailure("cloud", error));
      this.uploadDueAt = runtime.monotonic() + (hasArrived ? REMOTE_SAVE_INTERVAL_MS : RETRY_INTERVAL_MS);
    }
    this.uploads = undefined;
  }

  private async upload(save: Save): Promise<boolean> {
    const { saveState } = services.storage;
    const hasArrived = await saveState.save(this.blobName, save.bytes, (current) =>
      this.prepare(save, current),
    );
    if (!hasArrived) {
      Log.Warn("[SimulationManager] cloud save returned false — leaving state pending");
      return false;
    }
    this.cloudHasSave = true;
    this.changesInCloud = save.changes;
    this.lastRemoteSave = runtime.now();
    if (!this.hasArchived && !this.isOver) {
      this.hasArchived = true;
      await saveState.archive(this.blobName, save.bytes);
    }
    Log.Info("[SimulationManager] cloud save complete");
    return true;
  }

  /** Before each attempt to replace what the cloud holds. False calls it off. */
  private prepare({ bytes, isOnDevice }: Save, current?: SaveState): boolean {
    const owner = this.ownerOf(current);
    if (owner === "another's") this.onOvertaken();
    if (owner !== "ours" || this.isOver) return false;
    // The cloud may hold either afterwards, whatever it answers: both stay among the latest.
    this.extendLineage(bytes, current?.payLoad);
    if (isOnDevice) writeLineage(gameState.player.id, this.blobName, this.lineage);
    return true;
  }

  // Who has the player

  private get mayWrite(): boolean {
    return this.enabled && !this.isOver;
  }

  private get isOver(): boolean {
    return this.stopped || isPlayerTaken(LETTING_GO_MS);
  }

  /** Whose save the cloud holds. Where there never was one, the place is ours. */
  private ownerOf(inCloud: SaveState | undefined): "ours" | "another's" | "unknown" {
    const fingerprint = fingerprintOf(inCloud?.payLoad);
    if (fingerprint) return this.lineage.includes(fingerprint) ? "ours" : "another's";
    // A store that finds nothing where something was is mistaken.
    return this.cloudHasSave ? "unknown" : "ours";
  }

  private extendLineage(...latest: (Uint8Array | undefined)[]): void {
    const fingerprints = new Set([...latest.map(fingerprintOf), ...this.lineage]);
    this.lineage = [...fingerprints].filter(Boolean).slice(0, LONGEST_LINEAGE);
  }
}

function reportFailure(place: "local" | "cloud", error: unknown): void {
  const message = `${place} save failed: ${error instanceof Error ? error.message : error}`;
  Log.Warn(`[SimulationManager] ${message}`);
  Stats.Count(StatsAction.panic, { [StatsProp.message]: message });
}
