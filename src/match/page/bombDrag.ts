import { emitMatchEvent, type MatchEvents } from "../events";
import type { MatchSession } from "./matchSession";

/** A press that moves less is a tap. */
const TAP_REACH_PX = 10;

/** Follows the finger that carries the bomb, from its button or over the board. */
export function followBombDrag(match: MatchSession): void {
  let drop: (() => void) | null = null;

  function begin({ x, y, pointerId, fromButton }: MatchEvents["bombDragStart"]): void {
    if (drop) return;
    // Presses on the board are numbered otherwise than by the page.
    const isOther = (event: PointerEvent) => fromButton && event.pointerId !== pointerId;
    const move = (event: PointerEvent) => {
      if (!isOther(event)) emitMatchEvent("bombDragMove", { x: event.clientX, y: event.clientY });
    };
    const end = (event: PointerEvent) => {
      if (isOther(event)) return;
      drop?.();
      const { clientX, clientY } = event;
      const wasTap = (clientX - x) ** 2 + (clientY - y) ** 2 < TAP_REACH_PX ** 2;
      emitMatchEvent("bombDragEnd", { x: clientX, y: clientY, wasTap, fromButton });
    };
    const following = new AbortController();
    const { signal } = following;
    window.addEventListener("pointermove", move, { signal });
    window.addEventListener("pointerup", end, { signal });
    window.addEventListener("pointercancel", end, { signal });
    drop = () => {
      following.abort();
      drop = null;
    };
  }

  match.on("bombDragStart", begin);
  match.on("bombState", ({ active }) => {
    if (!active) drop?.();
  });
  match.whenClosed(() => drop?.());
}
