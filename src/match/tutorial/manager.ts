/*
 * Picks the tutorial script to run for a given context and keeps hold of its driver. The list read
 * by init() is searched in content order, and the first script that fits the context, is not
 * complete and meets its requirements gets a new driver. That driver sits in a signal, so whoever
 * reads it is redrawn when a script begins or ends. Completion is kept in player flags rather than
 * here: the driver sets its own when it ends, and this class can set or clear those of all listed
 * scripts.
 */
import { signal } from "@preact/signals";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import type { RequirementSet, UxScriptContext } from "../../schema/generated/game_pb";
import { gameState } from "../../simulation/gameState";
import { setPlayerFlag } from "../../simulation/setPlayerFlag";
import { FtueDriver, type TutorialDriver } from "./engine";
import { completionFlag, type FtueScriptEntry, readScripts, startsIn } from "./scripts";

/**
 * Gives the Tutorial interface the public members of this class, so code that knows only that
 * interface can use them. It affects types alone.
 */
declare module "../../simulation/outside" {
  interface Tutorial extends FtueManager {}
}

/** Decides which tutorial script starts, one at a time, and remembers those that are over. */
export class FtueManager {
  private readonly driver = signal<TutorialDriver | null>(null);
  /**
   * Empty until init() has run; before that no script can start.
   */
  private scripts: FtueScriptEntry[] = [];
  /** Set by the overlay while it is shown: looks again, at once, for what is highlighted. */
  flushElevation: (() => void) | null = null;

  async init(): Promise<void> {
    this.scripts = readScripts();
    const contexts = new Set(
      this.scripts.flatMap(({ script }) => script.contexts.map((each) => each.context)),
    );
    Log.Info(`[FtueManager] indexed ${this.scripts.length} scripts across ${contexts.size} contexts`);
  }

  get activeDriver(): TutorialDriver | null {
    return this.driver.value;
  }
  /**
   * Lets a driver be put in from outside, without a script from the list. The checks for a running
   * script then ask that one.
   */
  set activeDriver(driver: TutorialDriver | null) {
    this.driver.value = driver;
  }

  get isScriptActive(): boolean {
    return this.activeDriver?.isActive ?? false;
  }

  /** Whether this script leads the player now. */
  isRunning(scriptEtid: string): boolean {
    return this.isScriptActive && this.activeDriver?.scriptEtid === scriptEtid;
  }

  /** Starts the first script that is due here. The modifier names the occasion. */
  lookForScripts(context: UxScriptContext, modifier = 0): void {
    // A running script is never replaced or queued behind: the call is simply dropped.
    if (this.isScriptActive) return;
    const due = this.scripts
      .filter((entry) => startsIn(entry, context, modifier))
      .find((entry) => {
        const obstacle = this.findObstacle(entry);
        if (obstacle) Log.Info(`[FtueManager] "${entry.etid}" skipped: ${obstacle}`);
        return !obstacle;
      });
    if (due) this.beginScript(due);
    else Log.Info(`[FtueManager] no eligible scripts found for context ${context}, modifier ${modifier}`);
  }

  /** Takes the name of a script's template, or its id. */
  isScriptComplete(script: string | number): boolean {
    const etid = typeof script === "number" ? services.content.resolveEntityName(script) : script;
    // An id that resolves to no name counts as not complete.
    return etid !== undefined && gameState.player.checkFlag(completionFlag(etid));
  }

  forceComplete(): void {
    this.activeDriver?.forceComplete();
  }

  /**
   * Only the flags are changed; a script that is running goes on.
   */
  resetAllProgress(): void {
    this.setAllFlags(0);
    Log.Info("[FtueManager] all FTUE progress reset");
  }

  skipAll(): void {
    // Comes first, so that the running script goes through its own ending, which also turns
    // persistence back on if it was suspended.
    this.forceComplete();
    this.setAllFlags(1);
    Log.Info("[FtueManager] all FTUE scripts marked complete");
  }

  private setAllFlags(value: number): void {
    for (const { etid, script } of this.scripts) {
      // The same flags that a driver sets at its end, so skipping leaves the same marks as
      // playing.
      for (const flag of [completionFlag(etid), ...script.onCompleteFlags]) setPlayerFlag(flag, value);
    }
  }

  /** Why a script doesn't start. */
  private findObstacle(entry: FtueScriptEntry): string | undefined {
    // Asked first, which spares finished scripts the requirement checks.
    if (this.isScriptComplete(entry.etid)) return "already complete";
    return this.meetsVisibilityRequirements(entry) ? undefined : "requirements not met";
  }

  private meetsVisibilityRequirements({ etid, script }: FtueScriptEntry): boolean {
    const isVisible = (set: RequirementSet | undefined) =>
      services.requirements.checkVisibility(set, gameState.player, services.time.now).success;
    try {
      return isVisible(script.requirements) && isVisible(script.viewRequirements);
    } catch (error) {
      Log.Warn(`[FtueManager] requirement check failed for "${etid}": ${error}`);
      // A check that throws keeps the script from starting, without stopping the search for
      // another.
      return false;
    }
  }

  private beginScript({ etid, script }: FtueScriptEntry): void {
    const driver = new FtueDriver(etid, script);
    // Both this and onComplete must be set before start(): a script whose actions wait for nothing
    // is over before start() returns, and its driver would otherwise stay here after its end.
    this.driver.value = driver;
    driver.onComplete = () => {
      // Another script may have started while this one told of its end.
      if (this.driver.value === driver) this.driver.value = null;
      // These scripts count as complete without having run. An id without a name is passed over.
      for (const id of script.onCompleteOtherUxScriptsToCompleteEtids) {
        const other = services.content.resolveEntityName(id);
        if (other) setPlayerFlag(completionFlag(other));
      }
    };
    driver.start();
  }
}
