/*
 * Puts functions on window that pass calls on to the tutorial events, the highlight registry and,
 * outside release builds, quickFinish. They are removed when the match closes. In a scripted match
 * a flag on window also follows the tutorial's current action.
 */
import { effect } from "@preact/signals";
import { services } from "../../core/services";
import { ftueHighlightRegistry } from "../../ui/highlightRegistry";
import { emitMatchEvent } from "../events";
import type { MatchSession } from "./matchSession";

/** What a script must wait for before the boards of a scripted match take taps. */
const BOARD_EVENTS = ["ShotTaken", "RepairUsed", "ScanTargetSelected", "BombUsed"];

/** Gives scene, tutorial and developers their window functions, for as long as the match is open. */
export function openBorder(match: MatchSession, container: HTMLElement): void {
  const functions = {
    __ftueEmit: (type, id) => services.ftueEvents.emit({ type, id }),
    __ftueRegisterRect: (key, rect) => ftueHighlightRegistry.registerRect(key, rect, container),
    __ftueUpdateRect: (key, rect) => ftueHighlightRegistry.updateRect(key, rect, container),
    __ftueUnregisterRect: (key) => ftueHighlightRegistry.unregister(key),
    ...(!services.gameConstants.isReleaseBuild && {
      __devQuickFinishMatch: (result) => quickFinish(match, result),
    }),
  } satisfies Partial<Window>;
  Object.assign(window, functions);
  match.whenClosed(() => {
    // The names come from the same object that was assigned, so the developer function is deleted
    // just when it was added.
    for (const name of Object.keys(functions)) delete window[name as keyof typeof functions];
    // What it still waits for won't come.
    services.ftue.forceComplete();
  });
  if (match.isFtueMatch) guardBoards(match);
}

function guardBoards(match: MatchSession): void {
  // effect returns its own disposer, which whenClosed calls.
  match.whenClosed(
    effect(() => {
      const driver = services.ftue.activeDriver;
      const awaited = driver?.currentAction?.AdvancementCriteria.value?.events ?? [];
      const isAwaited = awaited.some(({ eventName }) => BOARD_EVENTS.includes(eventName));
      // An active script that awaits "ShotTaken" gives false; one that awaits no board event gives
      // true. Without an active driver, taps aren't blocked.
      window.__ftueBoardClicksBlocked = driver?.isActive === true && !isAwaited;
    }),
  );
  // Disposing the effect leaves its last value standing, hence this separate reset.
  match.whenClosed(() => {
    window.__ftueBoardClicksBlocked = undefined;
  });
}

function quickFinish(match: MatchSession, result: "win" | "lose"): void {
  const canvas = match.canvas.peek();
  if (match.end.peek()) return;
  // A win without a canvas, and any loss, skips the play and only reports the final turn of the
  // side that wins.
  if (result === "win" && canvas) canvas.winPerfectly();
  else emitMatchEvent(result === "win" ? "playerTurnComplete" : "opponentTurnComplete", { gameOver: true });
}
