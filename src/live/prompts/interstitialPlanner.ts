/*
 * Picks the next prompt for the lobby or for the moment after a turn, and displays it on request.
 * Both getters run their own list of checkers through `runChain`, which first rules out an active
 * tutorial and the cooldown. The caller passes the prompt it got to `display`, which starts the
 * cooldown, waits for the player and records the prompt as seen. Asking alone starts no cooldown
 * and records nothing.
 */
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { runtime } from "../../platform/runtime";
import { gameState } from "../../simulation/gameState";
import { type Checker, type EligiblePrompt, lobbyCheckers, turnCheckers } from "./checkers";
import { recordSeen } from "./frequency";

declare module "../../core/services" {
  interface Services {
    interstitialPlanner: InterstitialPlanner;
  }
}

const GLOBAL_COOLDOWN_MS = 5000;

enum InterstitialContext {
  LobbyAuto = "lobby_auto_pop",
  TurnSubmitted = "turn_submit",
}

interface PlannerPrompt extends EligiblePrompt {
  context: InterstitialContext;
}

/** Decides what the game shows the player between two screens without being asked: the first that is eligible. */
export class InterstitialPlanner {
  /** By the device's clock. */
  private lastPromptTime = 0;

  async init(): Promise<void> {
    Log.Info("[InterstitialPlanner] initialized");
  }

  getLobbyPrompt(): PlannerPrompt | undefined {
    return this.runChain(lobbyCheckers, InterstitialContext.LobbyAuto);
  }

  getTurnPrompt(): PlannerPrompt | undefined {
    return this.runChain(turnCheckers, InterstitialContext.TurnSubmitted);
  }

  /** Answers whether the player took it up. */
  async display({ etid, context, display }: PlannerPrompt): Promise<boolean> {
    Log.Info(`[InterstitialPlanner] displaying etid=${etid} context=${context}`);
    // Set before the wait, so the cooldown runs from the opening of a prompt and not from its end.
    // It holds even if `display` fails.
    this.lastPromptTime = runtime.now();
    const engaged = await display();
    // Recorded whether or not the player took it up, but only once the prompt has ended: if
    // `display` throws, it doesn't count as seen.
    recordSeen(etid, gameState.player, services.time.now);
    Log.Info(`[InterstitialPlanner] result etid=${etid} engaged=${engaged}`);
    return engaged;
  }

  private runChain(checkers: readonly Checker[], context: InterstitialContext): PlannerPrompt | undefined {
    if (services.ftue.isScriptActive) {
      Log.Info(`[InterstitialPlanner] FTUE active, skipping ${context}`);
      return;
    }
    // The clock may have been set back since.
    if (Math.abs(runtime.now() - this.lastPromptTime) < GLOBAL_COOLDOWN_MS) {
      Log.Info(`[InterstitialPlanner] global cooldown active, skipping ${context}`);
      return;
    }
    // The order of the list is the order of importance. Checkers behind the first match aren't
    // called at all, which matters for those that do something in passing.
    for (const check of checkers) {
      const prompt = check();
      if (prompt) return { ...prompt, context };
    }
    Log.Info(`[InterstitialPlanner] no prompt matched for context=${context}`);
  }
}
