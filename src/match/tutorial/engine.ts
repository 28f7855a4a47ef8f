/*
 * Walks the player through one script, state by state and action by action. Starting enters the
 * first state that is not skipped, then a loop begins actions until one waits for an event or a
 * delay, or the states run out. A matching event from services.ftueEvents, or a delay that ends on
 * an action with nothing to wait for, clears the current step and resumes the loop at the next
 * action. The two indices hold the position, while the signals tell the screen what to show. Every
 * ending goes through one routine, which restores persistence, sets the flags and calls onComplete
 * last.
 */
import { signal } from "@preact/signals";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { Stats, StatsAction, StatsProp, type StatsProps } from "../../core/stats/stats";
import { runtime } from "../../platform/runtime";
import type {
  UXHighlightElement,
  UXScriptAction,
  UXScriptState,
  UxScriptComponent,
} from "../../schema/generated/game_pb";
import { gameState } from "../../simulation/gameState";
import { setPlayerFlag } from "../../simulation/setPlayerFlag";
import { emitMatchEvent } from "../events";
import { completionFlag } from "./scripts";
import { readSpeech, type Speech } from "./speech";
import { type FtueActionHandler, matches, resolveActionHandler, resolveAdvancementCriteria } from "./steps";

const USUAL_BACKDROP_OPACITY = 0.425;

/** Whatever leads the player now. Developers have one that follows no script. */
export type TutorialDriver = Pick<FtueDriver, keyof FtueDriver>;

/** Leads through one tutorial script. What it reads from signals redraws whoever shows it. */
export class FtueDriver {
  private readonly active = signal(false);
  private readonly action = signal<UXScriptAction | null>(null);
  currentStateIndex = 0;
  currentActionIndex = 0;
  backdropOpacity = 0.35;
  /** Called once, when the script is over. Who wants to know too puts its own in front and calls this one. */
  onComplete: (() => void) | null = null;

  private handler?: FtueActionHandler;
  private stopWatching?: () => void;
  private delayTimer?: ReturnType<typeof setTimeout>;
  /**
   * True from the moment a step is cleared until the next one waits, so an event or handler that
   * calls advance() in between cannot skip an action.
   */
  private isAdvancing = false;
  /**
   * Zero means not begun yet: duration() then reports nothing.
   */
  private startedAt = 0;
  private stepStartedAt = 0;

  constructor(
    readonly scriptEtid: string,
    private readonly script: UxScriptComponent,
  ) {}

  get isActive(): boolean {
    return this.active.value;
  }

  /** None while the script waits before its next action. */
  get currentAction(): UXScriptAction | null {
    return this.action.value;
  }

  /**
   * Empty during a delay as well, because there is no current action then.
   */
  get highlightElements(): readonly UXHighlightElement[] {
    return this.currentAction?.highlightElements ?? [];
  }

  get highlightKeys(): string[] {
    return this.highlightElements.map((element) => element.name);
  }

  get speech(): Speech | null {
    return readSpeech(this.currentAction);
  }

  get showBackdrop(): boolean {
    return this.currentAction?.showUnderlay ?? false;
  }

  start(): void {
    if (this.script.suspendPersistence) services.simulation.persistenceEnabled = false;
    // Must come before proceed(), whose loop runs only while the script is active.
    this.active.value = true;
    this.startedAt = runtime.now();
    Stats.Count(StatsAction.ftue_start, { [StatsProp.name]: this.scriptEtid });
    this.enterState(0);
    this.proceed();
  }

  /** Leaves the current action. Ignored while the script is on its way to the next one already. */
  advance(): void {
    if (!this.isActive || this.isAdvancing) return;
    this.isAdvancing = true;
    try {
      // If this comes during a delay, the timer is cancelled here and the delayed action never
      // begins.
      this.clearCurrentStep();
      this.currentActionIndex++;
      this.proceed();
    } finally {
      this.isAdvancing = false;
    }
  }

  /** Ends the script at once, for good: it counts as complete. */
  forceComplete(): void {
    if (!this.isActive) return;
    Log.Info(`[FtueDriver] force-completing "${this.scriptEtid}"`);
    Stats.Count(StatsAction.ftue_skipped, {
      [StatsProp.name]: this.scriptEtid,
      [StatsProp.step]: this.currentStateIndex,
    });
    this.complete();
  }

  /** Begins the next action that waits for something; the others are done in passing. */
  private proceed(): void {
    // Ends by returning at an action that waits, or when complete() makes the script inactive. An
    // index past the last action means the state is done, and one past the last state means the
    // script is done.
    while (this.isActive) {
      const state = this.script.states[this.currentStateIndex];
      if (!state) {
        this.complete();
        return;
      }
      const action = state.actions[this.currentActionIndex];
      if (!action) {
        // This sets the action index back to 0, so the next round reads the first action of the
        // new state.
        this.enterState(this.currentStateIndex + 1);
        continue;
      }
      if (action.delayMs > 0) {
        // The loop stops here and the timer takes over. With a delayMs of 500 nothing is shown for
        // half a second; then the action begins, and if it awaits no event, advance() goes on to
        // the next one.
        this.delayTimer = setTimeout(() => {
          if (!this.startAction(action)) this.advance();
        }, action.delayMs);
        return;
      }
      if (this.startAction(action)) return;
      // An action without an awaited event is over as soon as it has begun, so its handler gets
      // begin and onComplete one right after the other.
      this.clearCurrentStep();
      this.currentActionIndex++;
    }
  }

  /** Enters this state, or the first after it that is not to be skipped. */
  private enterState(index: number): void {
    const { states } = this.script;
    // If state 1 is to be skipped and state 2 is not, entering 1 ends at 2. If all the rest are
    // skipped, index ends at states.length.
    while (index < states.length && this.isSkipped(states[index]!)) {
      index++;
      Log.Info(`[FtueDriver] skipping state ${index}`);
    }
    this.currentStateIndex = index;
    this.currentActionIndex = 0;
    // No state is left, so no step is counted; proceed() finds nothing at this index and completes
    // the script.
    if (index === states.length) return;

    const now = runtime.now();
    Stats.Count(StatsAction.ftue_step, {
      [StatsProp.name]: this.scriptEtid,
      [StatsProp.step]: index,
      ...duration(this.stepStartedAt, now),
    });
    // The duration counted above runs from the previous state's entry. The first state has none,
    // since stepStartedAt is still 0 then.
    this.stepStartedAt = now;
  }

  private isSkipped({ requirements }: UXScriptState): boolean {
    try {
      return services.requirements.checkSkip(requirements, gameState.player, services.time.now).success;
    } catch {
      // A check that throws does not skip the state: the player sees it.
      return false;
    }
  }

  /** Tells whether the action waits for an event. */
  private startAction(action: UXScriptAction): boolean {
    const awaited = resolveAdvancementCriteria(action);
    const position = `${this.currentStateIndex}:${this.currentActionIndex}`;
    const hasOverlay = action.Action.case === "tutorialOverlay";
    const hasViewEvent = action.AdvancementCriteria.case === "viewEvent";
    Log.Info(`[FtueDriver] action [${position}] hasOverlay=${hasOverlay} hasViewEvent=${hasViewEvent}`);

    const { underlayTransparency } = action;
    // A transparency of 0.3 gives (1 - 0.3) / 2 = 0.35, and zero gives the usual value. The field
    // is not a signal, so it has to be set before the action, whose change causes the redraw.
    this.backdropOpacity = underlayTransparency > 0 ? (1 - underlayTransparency) / 2 : USUAL_BACKDROP_OPACITY;
    this.action.value = action;
    this.handler = resolveActionHandler(action);
    // Runs before the listener below is added, so an event sent from within begin does not end
    // this action.
    this.handler?.begin(action.Action.value!);
    if (awaited.length === 0) return false;
    // One fitting event is enough, whichever of the awaited ones it is.
    this.stopWatching = services.ftueEvents.on((event) => {
      if (awaited.some((each) => matches(event, each))) this.advance();
    });
    return true;
  }

  /**
   * Also called when there is no timer, listener or handler, which does nothing harmful. Listening
   * stops before the handler's onComplete, so an event sent from there cannot end the same step
   * again.
   */
  private clearCurrentStep(): void {
    clearTimeout(this.delayTimer);
    this.stopWatching?.();
    this.stopWatching = undefined;
    this.handler?.onComplete?.();
    this.handler = undefined;
    this.action.value = null;
  }

  private complete(): void {
    if (!this.isActive) return;
    Log.Info(`[FtueDriver] script "${this.scriptEtid}" completed, series "${this.script.seriesId}"`);
    this.clearCurrentStep();
    // Comes before the flags, so that they are set with persistence back on.
    if (this.script.suspendPersistence) services.simulation.persistenceEnabled = true;
    // From here on the script counts as over. Whoever reacts to the flags, the event or onComplete
    // may therefore start another one, and the loop in proceed() ends.
    this.active.value = false;
    for (const flag of [completionFlag(this.scriptEtid), ...this.script.onCompleteFlags]) setPlayerFlag(flag);
    Stats.Count(StatsAction.ftue_complete, {
      [StatsProp.name]: this.scriptEtid,
      ...duration(this.startedAt, runtime.now()),
    });
    emitMatchEvent("playerFlagsChanged");
    this.onComplete?.();
  }
}

/**
 * From 1000 to 4500 gives 3500. Without a start, or when no time has passed, the property is left
 * out rather than sent as 0.
 */
const duration = (from: number, to: number): StatsProps =>
  from > 0 && to > from ? { [StatsProp.duration_ms]: to - from } : {};
