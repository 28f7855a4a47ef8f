import { Log } from "../../core/log";
import { services } from "../../core/services";
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import { runtime } from "../../platform/runtime";
import { gameState } from "../gameState";
import { playerChanges } from "../playerChanges";
import { noteArrival, noteUpload, writeDeviceCopy } from "./deviceSaves";
import { isPlayerTaken } from "./ownerPage";
import { encrypt } from "./saveFormat";

export const LOCAL_SAVE_INTERVAL_MS = 10_000;
export const REMOTE_SAVE_INTERVAL_MS = 300_000;
const LONGEST_WAIT_FOR_CLOUD_MS = 3000;
/** The page that takes the player needs longer until it reads them, and longer still until it changes them. */
const LETTING_GO_MS = 500;

interface Snapshot {
  /** Grows with each snapshot: a later one holds a later state. */
  order: number;
  /** `playerChanges` as it stood. What changes while the save is on its way is left for the next one. */
  changes: number;
  bytes: Uint8Array;
}

/** Writes the player to the device and to the cloud, and knows what either still misses. */
export class PlayerSaver {
  enabled = true;
  /** 0 before the first. */
  lastLocalSave = 0;
  lastRemoteSave = 0;
  private startedAt = 0;
  private blobName = "";
  private timer?: ReturnType<typeof setInterval>;
  private stopped = false;
  private snapshots = 0;
  private newestOnDevice = 0;
  private changesOnDevice = 0;
  private changesInCloud = 0;
  private hasArchived = false;
  private upload?: Promise<void>;
  private uploadAgain = false;
  /** Over when the upload that runs has taken too long for the game to wait. */
  private patience?: Promise<void>;

  start(blobName: string): void {
    this.blobName = blobName;
    this.startedAt = runtime.now();
    this.changesOnDevice = this.changesInCloud = playerChanges.peek();
    this.timer = setInterval(() => this.tick(), LOCAL_SAVE_INTERVAL_MS);
  }

  stopTimer(): void {
    clearInterval(this.timer);
  }

  /** Nothing is written any more, not even what is being encrypted. */
  stop(): void {
    this.stopTimer();
    this.stopped = true;
  }

  /** Another page has taken the player: it is to find all that was done here. */
  async letGo(): Promise<void> {
    if (this.changesOnDevice !== playerChanges.peek()) await this.saveLocal();
    this.stop();
  }

  /** Now, on the device and in the cloud, whether or not anything changed. Answers whether either has it all. */
  async saveNow(): Promise<boolean> {
    const changes = playerChanges.peek();
    const snapshot = await this.saveLocal();
    await this.saveCloud(true, snapshot);
    return Math.max(this.changesOnDevice, this.changesInCloud) >= changes;
  }

  /** The same, but a slow network doesn't hold up the game: the upload goes on while it does. */
  async saveInTime(): Promise<void> {
    const snapshot = await this.saveLocal();
    await Promise.race([this.saveCloud(true, snapshot), this.patience]);
  }

  async saveChanges(): Promise<void> {
    if (this.changesOnDevice !== playerChanges.peek()) await this.saveLocal();
    if (this.changesInCloud !== playerChanges.peek()) await this.saveCloud(true);
  }

  private async tick(): Promise<void> {
    const isDue = (lastSave: number, interval: number) =>
      runtime.now() - (lastSave || this.startedAt) >= interval;
    if (this.changesOnDevice !== playerChanges.peek() && isDue(this.lastLocalSave, LOCAL_SAVE_INTERVAL_MS)) {
      await this.saveLocal();
    }
    if (this.changesInCloud !== playerChanges.peek() && isDue(this.lastRemoteSave, REMOTE_SAVE_INTERVAL_MS)) {
      await this.saveCloud(false);
    }
  }

  private get mayWrite(): boolean {
    return this.enabled && !this.isOver;
  }

  private get isOver(): boolean {
    return this.stopped || isPlayerTaken(LETTING_GO_MS);
  }

  private async takeSnapshot(): Promise<Snapshot> {
    const order = ++this.snapshots;
    const changes = playerChanges.peek();
    return { order, changes, bytes: await encrypt(gameState.player.toJson()) };
  }

  private async saveLocal(): Promise<Snapshot | undefined> {
    if (!this.mayWrite) return;
    try {
      const snapshot = await this.takeSnapshot();
      if (!this.isOver && this.writeToDevice(snapshot)) {
        Log.Info("[SimulationManager] local save complete (localStorage)");
      }
      return snapshot;
    } catch (error) {
      reportFailure("local", error);
    }
  }

  /** An older state never takes the place of a newer one. */
  private writeToDevice({ order, changes, bytes }: Snapshot): boolean {
    if (order <= this.newestOnDevice) return true;
    if (!writeDeviceCopy(gameState.player.id, this.blobName, bytes)) {
      Log.Warn("[SimulationManager] localStorage write failed — will retry");
      return false;
    }
    this.newestOnDevice = order;
    this.changesOnDevice = changes;
    this.lastLocalSave = runtime.now();
    return true;
  }

  /** While an upload runs, a forced save waits for it and for one more with the state of then; another is left out. */
  private async saveCloud(force: boolean, snapshot?: Snapshot): Promise<void> {
    if (!this.mayWrite) return;
    if (this.upload) {
      if (!force) return;
      this.uploadAgain = true;
    } else {
      this.upload = this.runCloudSave(snapshot);
      this.patience = new Promise((resolve) => setTimeout(resolve, LONGEST_WAIT_FOR_CLOUD_MS));
    }
    await this.upload;
  }

  private async runCloudSave(snapshot?: Snapshot): Promise<void> {
    try {
      do {
        this.uploadAgain = false;
        await this.uploadSnapshot(snapshot ?? (await this.takeSnapshot()));
        snapshot = undefined;
      } while (this.uploadAgain && this.mayWrite);
    } catch (error) {
      reportFailure("cloud", error);
    } finally {
      this.upload = undefined;
    }
  }

  private async uploadSnapshot(snapshot: Snapshot): Promise<void> {
    if (this.isOver) return;
    const upload = [gameState.player.id, this.blobName, snapshot.bytes] as const;
    const isOnDevice = this.writeToDevice(snapshot);
    if (isOnDevice) noteUpload(...upload);
    const { saveState } = services.storage;
    if (!(await saveState.save(this.blobName, snapshot.bytes))) {
      Log.Warn("[SimulationManager] cloud save returned false — leaving state pending");
      return;
    }
    if (this.isOver) return;
    if (isOnDevice) noteArrival(...upload);
    this.changesInCloud = snapshot.changes;
    this.lastRemoteSave = runtime.now();
    if (!this.hasArchived) {
      this.hasArchived = true;
      await saveState.archive(this.blobName, snapshot.bytes);
    }
    Log.Info("[SimulationManager] cloud save complete");
  }
}

function reportFailure(place: "local" | "cloud", error: unknown): void {
  const message = `${place} save failed: ${error instanceof Error ? error.message : error}`;
  Log.Warn(`[SimulationManager] ${message}`);
  Stats.Count(StatsAction.panic, { [StatsProp.message]: message });
}
