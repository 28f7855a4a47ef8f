/** Where the tutorial's holes and arrows are, from where the highlighted things stand. All in window coordinates. */

import type { UXHighlightElement } from "../../schema/generated/game_pb";
import { ftueHighlightRegistry } from "../../ui/highlightRegistry";
import type { Rect } from "../events";

const MARGIN = 4;
const HOLE_RADIUS = 8;

const ARROW = { width: 120, height: 80, distance: 12 };

/** An arrow lies on its side: without rotation it points right. */
export interface Arrow {
  left: number;
  top: number;
  rotation: 0 | 90 | -90 | 180;
}

export interface Spots {
  holes: Rect[];
  arrows: Arrow[];
  /** A dialog lies over them. There are no holes and arrows until it is closed. */
  areCovered: boolean;
}

export const noSpots: Spots = { holes: [], arrows: [], areCovered: false };

/** What nobody has registered, or what has no size, is left out. */
export function findSpots(elements: readonly UXHighlightElement[], windowHeight: number): Spots {
  const spots: Spots = { holes: [], arrows: [], areCovered: false };
  for (const { name, hideArrow, arrowTargetKeys, arrowDirection } of elements) {
    const rect = ftueHighlightRegistry.getRect(name);
    if (!rect?.width || !rect.height) continue;
    if (isCovered(name, rect)) return { ...noSpots, areCovered: true };
    const hole = widen(rect);
    spots.holes.push(hole);
    if (hideArrow) continue;
    const parts = arrowTargetKeys.flatMap((key) => window.__ftueGetArrowSubRect?.(name, key) ?? []);
    const targets = parts.length > 0 ? parts.map(widen) : [hole];
    spots.arrows.push(...targets.map((target) => pointAt(target, arrowDirection, windowHeight)));
  }
  return spots;
}

function isCovered(name: string, { x, y, width, height }: Rect): boolean {
  const things = document.elementsFromPoint(x + width / 2, y + height / 2);
  const dialog = things.find((thing) => thing.matches("[aria-modal]"));
  return dialog !== undefined && !dialog.contains(ftueHighlightRegistry.getElement(name) ?? null);
}

const widen = ({ x, y, width, height }: Rect): Rect => ({
  x: x - MARGIN,
  y: y - MARGIN,
  width: width + 2 * MARGIN,
  height: height + 2 * MARGIN,
});

/** Unless told otherwise an arrow comes from the middle of the window. */
function pointAt(target: Rect, direction: string, windowHeight: number): Arrow {
  const { width, height, distance } = ARROW;
  const middle = { x: target.x + target.width / 2, y: target.y + target.height / 2 };
  const beside = middle.y - height / 2;
  const across = middle.x - width / 2;
  switch (direction) {
    case "right":
      return { left: target.x - width - distance, top: beside, rotation: 0 };
    case "left":
      return { left: target.x + target.width + distance, top: beside, rotation: 180 };
    case "up":
    case "down":
      break;
    default:
      direction = middle.y > windowHeight / 2 ? "down" : "up";
  }
  return direction === "down"
    ? { left: across, top: target.y - height - distance, rotation: 90 }
    : { left: across, top: target.y + target.height + distance, rotation: -90 };
}

/** Everything but the hole, for `clip-path`. What is cut off takes no taps either. */
export function cutOut({ x, y, width, height }: Rect): string {
  const r = Math.min(HOLE_RADIUS, width / 2, height / 2);
  const corner = (dx: number, dy: number) => `a${r} ${r} 0 0 1 ${dx * r} ${dy * r}`;
  const [across, down] = [width - 2 * r, height - 2 * r];
  const hole = `M${x + r} ${y}h${across}${corner(1, 1)}v${down}${corner(-1, 1)}h${-across}${corner(-1, -1)}v${-down}${corner(1, -1)}z`;
  return `path(evenodd, "M0 0H99999V99999H0z${hole}")`;
}
