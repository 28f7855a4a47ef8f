import { signal } from "@preact/signals";
import { Log } from "../core/log";
import { services, whenInitialized } from "../core/services";
import { Stats, StatsAction, StatsProp } from "../core/stats/stats";
import type { Grant, PlayerCommand, PlayerCommandResult } from "../schema/generated/game_pb";
import { caseNumber, executeCommand, isUrgent, waitsForStart } from "./commandTable";
import { findUnpaid, noteDebt } from "./debts";
import { gameState } from "./gameState";
import { reportedGrants } from "./grants";
import { changeAsOne } from "./playerChanges";
import { errorResult, successResult } from "./playerCommand";
import { isPlayerTaken, onPlayerTaken } from "./saves/ownerPage";
import { PlayerSaver } from "./saves/playerSaver";

declare module "../core/services" {
  interface Services {
    simulation: SimulationManager;
  }
}

interface QueuedCommand {
  command: PlayerCommand;
  /** What somebody owes the player and the command pays. */
  debt?: string;
  resolve(result: PlayerCommandResult): void;
  reject(error: Error): void;
}

/** A command broke down, another page or device has the player, or their data are about to be wiped. */
type StopReason = "panicked" | "elsewhere" | "abandoned";

/** The one place where commands change the player: one after the other, in the order in which they came. */
export class SimulationManager {
  private readonly queue: QueuedCommand[] = [];
  private readonly saver = new PlayerSaver();
  private processing = false;
  private sequenceId = 0;
  private readonly stopReason = signal<StopReason | null>(null);

  /** Why nothing changes or saves the player here any more, and nobody should play on. */
  get stopped(): StopReason | null {
    return this.stopReason.value;
  }

  /** `cloudSave` is what the player was loaded from. */
  async init(cloudSave: Uint8Array = new Uint8Array()): Promise<void> {
    const blobName = `PlayerState-${services.gameConstants.gameDataVersion}`;
    this.saver.start(blobName, cloudSave, () => this.letGo());
    onPlayerTaken(() => this.letGo());
    whenInitialized.then(() => this.payAgain());
    Log.Info("[SimulationManager] initialized");
  }

  /** Fails only when a command breaks down; a refused one has its result. A debt is paid once, however often it comes. */
  enqueue(command: PlayerCommand, debt?: string): Promise<PlayerCommandResult> {
    // Nobody tells a page that was frozen meanwhile.
    if (isPlayerTaken()) this.letGo();
    // Where another page or device has the player by now, the next start here gives it.
    const stopped = this.stopReason.peek();
    if (debt && (!stopped || stopped === "elsewhere")) noteDebt(debt, command);
    if (stopped) {
      return Promise.resolve(errorResult(command.header, "SimulationManager is in panicked state"));
    }
    if (!services.initialized && waitsForStart(command)) {
      return whenInitialized.then(() => this.enqueue(command, debt));
    }
    if (command.header) command.header.sequenceId = ++this.sequenceId;
    return new Promise((resolve, reject) => {
      this.queue.push({ command, debt, resolve, reject });
      this.processQueue();
    });
  }

  /** Answers whether the player's state is safe, with all that was enqueued before. */
  forceSaveNow(): Promise<boolean> {
    return this.saver.saveNow();
  }

  /** Afterwards `stopped` tells whether another device has the player, if the cloud can be reached. */
  findOutWhoPlays(): Promise<void> {
    return this.saver.look();
  }

  /** Answers with what the player got now, once that is safe and the debt can be forgotten. */
  async payDebt(debt: string, command: PlayerCommand): Promise<Grant[] | undefined> {
    const result = await this.enqueue(command, debt);
    return result.successful && (await this.forceSaveNow()) ? reportedGrants(result) : undefined;
  }

  /** What a save of another device lacks. */
  private payAgain(): void {
    for (const [debt, command] of findUnpaid()) {
      Log.Warn(`[SimulationManager] the player lacks ${debt} and gets it again`);
      this.enqueue(command, debt).catch(() => {});
    }
  }

  /** Before the player's data are wiped: nothing of it may be written again. */
  abandonAndStop(): void {
    this.stopReason.value ??= "abandoned";
    this.saver.stop();
    Log.Info("[SimulationManager] abandoned (no final save)");
  }

  private letGo(): void {
    if (this.stopReason.peek()) return;
    this.saver.letGo();
    this.stopReason.value = "elsewhere";
    Log.Info("[SimulationManager] another page or device goes on with the player");
  }

  async dispose(): Promise<void> {
    this.saver.stopTimers();
    await this.saver.saveChanges();
    Log.Info("[SimulationManager] disposed");
  }

  get persistenceEnabled(): boolean {
    return this.saver.enabled;
  }
  set persistenceEnabled(enabled: boolean) {
    this.saver.enabled = enabled;
    Log.Info(`[SimulationManager] persistenceEnabled = ${enabled}`);
  }

  get lastLocalSaveTime(): number {
    return this.saver.lastLocalSave;
  }

  get lastRemoteSaveTime(): number {
    return this.saver.lastRemoteSave;
  }

  /** Nobody hears of an urgent command before it is saved on the device. */
  private processQueue(): void {
    if (this.processing) return;
    this.processing = true;
    for (let entry = this.queue.shift(); entry; entry = this.queue.shift()) {
      if (!this.run(entry)) break;
      if (isUrgent(entry.command)) this.saver.save();
    }
    this.processing = false;
  }

  /** False when the command broke down. */
  private run(entry: QueuedCommand): boolean {
    try {
      entry.resolve(this.execute(entry));
      return true;
    } catch (error) {
      this.panic(error instanceof Error ? error : new Error(String(error)), entry);
      return false;
    }
  }

  private execute({ command, debt }: QueuedCommand): PlayerCommandResult {
    const { player } = gameState;
    if (debt && player.hasReceived(debt)) return successResult(command.header);
    const context = { player, currentTime: services.time.now, header: command.header };
    const result = changeAsOne(() => {
      const outcome = executeCommand(command, context);
      if (debt && outcome.successful) player.noteReceived(debt);
      return outcome;
    });
    if (!result.successful) {
      Log.Warn(`[SimulationManager] command failed: ${result.errorMessage}`);
      Stats.Count(StatsAction.command_failed, {
        [StatsProp.command_type]: String(caseNumber(command)),
        [StatsProp.message]: result.errorMessage,
      });
    }
    return result;
  }

  private panic(error: Error, { reject }: QueuedCommand): void {
    Log.Error(`[SimulationManager] panic — command execution threw: ${error}`);
    this.stopReason.value = "panicked";
    this.saver.stop();
    Stats.Count(StatsAction.panic, { [StatsProp.message]: error.message });
    reject(error);
    for (const waiting of this.queue.splice(0)) waiting.reject(new Error("SimulationManager panicked"));
  }
}
