import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import { Loc } from "../../core/texts/loc";
import { pageStays } from "../../platform/pageStays";
import { runtime } from "../../platform/runtime";

/** One step of the start. */
export interface InitAction {
  id: string;
  /** What the loading screen says meanwhile: a key of the sheet "System". */
  description: string;
  /** The steps that have to be complete before. */
  dependencies?: readonly string[];
  /** In whole seconds; 30 if not given. */
  timeoutMs?: number;
  /** While they think, the time does not count. */
  isWaitingForPlayer?(): boolean;
  /** False when the game also starts without it. */
  critical?: boolean;
  execute(): unknown;
  startTime?: number;
  completeTime?: number;
}

export interface InitProgress {
  completedCount: number;
  totalCount: number;
  percentage: number;
  currentAction: InitAction;
  statusText: string;
}

export interface InitRunResult {
  succeeded: boolean;
  totalTimeMs: number;
  /** In the order in which they ended. */
  completedActions: InitAction[];
  failedAction?: InitAction;
  failureMessage?: string;
  /** What the failed step threw. */
  error?: unknown;
}

const SECOND = 1000;
const DEFAULT_TIMEOUT_MS = 30 * SECOND;

/** Starts every step as soon as those before it are complete. One that can't be done without ends the run. */
export class DependencyExecutor {
  private readonly queue: InitAction[] = [];
  private readonly inProgress = new Set<InitAction>();
  private readonly completed = new Set<string>();
  private readonly completedActions: InitAction[] = [];
  private totalCount = 0;
  private startTime = 0;
  private ended = false;
  private onProgress?: (progress: InitProgress) => void;
  private end!: (result: InitRunResult) => void;

  add(action: InitAction): void {
    this.queue.push(action);
  }

  execute(onProgress?: (progress: InitProgress) => void): Promise<InitRunResult> {
    this.onProgress = onProgress;
    this.totalCount = this.queue.length;
    this.startTime = runtime.now();
    return new Promise((resolve) => {
      this.end = resolve;
      this.goOn();
    });
  }

  private goOn(): void {
    const ready = this.queue.filter((action) => this.canRun(action));
    for (const action of ready) {
      this.queue.splice(this.queue.indexOf(action), 1);
      this.inProgress.add(action);
    }
    for (const action of ready) this.runAction(action);
    if (this.ended || this.inProgress.size > 0) return;
    const ids = this.queue.map(({ id }) => id).join(", ");
    const failureMessage = `Deadlock: unable to execute [${ids}] — check dependency wiring`;
    this.finish(ids ? { succeeded: false, failureMessage } : { succeeded: true });
  }

  private canRun({ dependencies = [] }: InitAction): boolean {
    return dependencies.every((id) => this.completed.has(id));
  }

  private async runAction(action: InitAction): Promise<void> {
    action.startTime = runtime.now();
    this.report(action);
    const failure = await outcomeOf(action);
    if (failure) await pageStays();
    if (this.ended) return;
    if (failure) {
      const { reason, error } = failure;
      if (action.critical ?? true) return this.fail(action, `${action.id} ${reason}`, error);
      console.warn(`[Init] ${action.id} ${reason} — non-critical, continuing load`);
      countFailure(action, `${reason} (non-critical — load continued)`);
    }
    this.complete(action);
  }

  private complete(action: InitAction): void {
    this.inProgress.delete(action);
    action.completeTime = runtime.now();
    this.completed.add(action.id);
    this.completedActions.push(action);
    const duration = action.completeTime - action.startTime!;
    console.log(`[Init] ${action.id} completed in ${duration}ms`);
    count(StatsAction.load_step_complete, { [StatsProp.action]: action.id, [StatsProp.load_time]: duration });
    this.report(action);
    this.goOn();
  }

  private fail(action: InitAction, failureMessage: string, error: unknown): void {
    console.error(`[Init] ${failureMessage}`);
    countFailure(action, failureMessage);
    this.finish({ succeeded: false, failedAction: action, failureMessage, error });
  }

  private finish(result: Omit<InitRunResult, "totalTimeMs" | "completedActions">): void {
    this.ended = true;
    const { completedActions } = this;
    this.end({ ...result, totalTimeMs: runtime.now() - this.startTime, completedActions });
  }

  private report(currentAction: InitAction): void {
    const { totalCount } = this;
    const completedCount = this.completed.size;
    this.onProgress?.({
      completedCount,
      totalCount,
      percentage: Math.round((completedCount / totalCount) * 100),
      currentAction,
      statusText: Loc.get("System", currentAction.description),
    });
  }
}

interface Failure {
  reason: string;
  error?: unknown;
}

/**
 * Nothing when the step was done. One that takes too long is left to itself. Seconds are counted, for a phone may put the
 * game aside meanwhile: a timer of the whole length would be over when the player returns.
 */
function outcomeOf(action: InitAction): Promise<Failure | undefined> {
  const { timeoutMs = DEFAULT_TIMEOUT_MS, isWaitingForPlayer } = action;
  return new Promise((resolve) => {
    let left = timeoutMs;
    const settle = (failure?: Failure) => {
      clearInterval(timer);
      resolve(failure);
    };
    const timer = setInterval(() => {
      if (!isWaitingForPlayer?.()) left -= SECOND;
      if (left <= 0) settle({ reason: `timed out after ${timeoutMs}ms` });
    }, SECOND);
    (async () => action.execute())().then(
      () => settle(),
      (error) => settle({ reason: `failed: ${textOf(error)}`, error }),
    );
  });
}

const textOf = (error: unknown) =>
  error instanceof Error ? [error.message, error.stack].filter(Boolean).join("\n") : String(error);

const countFailure = ({ id }: InitAction, message: string) =>
  count(StatsAction.load_step_failed, {
    [StatsProp.action]: id,
    [StatsProp.message]: message.slice(0, 500),
  });

/** The game starts whether it is counted or not. */
function count(...event: Parameters<typeof Stats.Count>): void {
  try {
    Stats.Count(...event);
  } catch {
    // nobody misses it
  }
}
