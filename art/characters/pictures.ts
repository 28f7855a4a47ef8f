// Every still picture of the characters, by its path under public/assets.
import { avatars } from "./avatars";

export interface Still {
  path: string;
  /** The drawing's own measures, and the width of the file in pixels. */
  width: number;
  height: number;
  size: number;
  colors: number;
  content: () => string;
}

const square = (path: string, content: () => string, colors: number): Still => ({
  path,
  content,
  colors,
  width: 512,
  height: 512,
  size: 256,
});

export const stills: readonly Still[] = [
  ...avatars.map((drawn, i) => square(`avatars/avatar_${`${i + 1}`.padStart(2, "0")}.png`, () => drawn, 96)),
];
