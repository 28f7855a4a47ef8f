import type { Rect } from "../events";

/** The style of an element that covers just this. */
export const placeAt = ({ x, y, width, height }: Rect) => ({
  left: `${x}px`,
  top: `${y}px`,
  width: `${width}px`,
  height: `${height}px`,
});
