import { isGuard } from "../../ui/pressGuard";
import type { Point } from "../events";

/** In page coordinates. */
export function middleOf(element: Element): Point {
  const { x, y, width, height } = element.getBoundingClientRect();
  return { x: x + width / 2, y: y + height / 2 };
}

/** What a finger in the middle of this would touch; nothing where that is off the screen. */
export function touchedAt(element: Element): Element | null {
  const { x, y } = middleOf(element);
  const touched = document.elementFromPoint(x, y);
  return isGuard(touched) ? document.elementsFromPoint(x, y)[1]! : touched;
}

/** A tap in the middle of this, for a key: whatever lies there takes it, or keeps it off. */
export function tapOn(element: Element): void {
  const touched = touchedAt(element);
  const { x: clientX, y: clientY } = middleOf(element);
  for (const type of ["pointerdown", "mousedown", "pointerup", "mouseup"]) {
    touched?.dispatchEvent(new PointerEvent(type, { clientX, clientY, isPrimary: true, bubbles: true }));
  }
}
