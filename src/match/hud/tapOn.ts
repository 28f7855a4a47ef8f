import type { Point } from "../events";

/** In page coordinates. */
export function middleOf(element: Element): Point {
  const { x, y, width, height } = element.getBoundingClientRect();
  return { x: x + width / 2, y: y + height / 2 };
}

/** Does what a finger in the middle of this would: whatever lies there takes the tap, or keeps it off. */
export function tapOn(element: Element): void {
  const { x, y } = middleOf(element);
  const touched = document.elementFromPoint(x, y);
  for (const type of ["pointerdown", "mousedown", "pointerup", "mouseup"]) {
    touched?.dispatchEvent(
      new PointerEvent(type, { clientX: x, clientY: y, isPrimary: true, bubbles: true }),
    );
  }
}
