// Every picture of the characters, by its path under public/assets.
import { avatars } from "./avatars";
import { backdrop } from "./backdrop";
import { bosses } from "./bosses";
import { help } from "./help";
import { bestMoments, pip, poses } from "./narrator";
import { group, inside } from "./pen";
import { scenes } from "./scenes";

export interface Frame {
  path: string;
  /** The drawing's own measures, and the width of the file in pixels. */
  width: number;
  height: number;
  size: number;
  /** Of a PNG. */
  colors?: number;
}

export interface Still extends Frame {
  /** Made of even colours, so no dots are mixed between them. */
  even?: boolean;
  content: () => string;
}

export interface Film extends Frame {
  frames: number;
  /** Hundredths of a second between two frames. */
  pause: number;
  /** The drawing at a moment of the loop, 0 to 1. */
  content: (time: number) => string;
}

/** For the page on which players choose one: six in a row. */
const allAvatars = () =>
  avatars
    .map((drawn, i) =>
      group(inside("M0 0H512V512H0Z", drawn), `translate(${512 * (i % 6)} ${512 * Math.floor(i / 6)})`),
    )
    .join("");

const portrait = { width: 512, height: 512, size: 256 };
const narrator = { width: 560, height: 560, size: 280 };
const poseNames = Object.keys(poses) as (keyof typeof poses)[];

const practiceBot = () =>
  backdrop("rays", "#f39c12") +
  group(pip({ ...poses.idle(0), die: undefined, smile: "open" }), "translate(-12 12) scale(1.04)");

export const stills: readonly Still[] = [
  ...avatars.map((drawn, i) => ({
    ...portrait,
    path: `avatars/avatar_${`${i + 1}`.padStart(2, "0")}.png`,
    colors: 144,
    content: () => drawn,
  })),
  { path: "avatars/all.webp", width: 3072, height: 2560, size: 960, content: allAvatars },
  ...Object.entries(bosses).map(([name, content]) => ({
    ...portrait,
    path: `duel-journey/${name}.png`,
    size: 440,
    colors: 160,
    content,
  })),
  ...Object.entries(scenes).map(([name, content]) => ({
    path: `duel-journey/${name}Bkg.png`,
    width: 720,
    height: 1280,
    size: 960,
    colors: 96,
    even: true,
    content,
  })),
  ...help.map((content, i) => ({
    path: `duel-journey/help/Help0${i + 1}.png`,
    width: 720,
    height: 480,
    size: 480,
    colors: 128,
    content,
  })),
  { ...portrait, path: "common/practice_bot.png", colors: 144, content: practiceBot },
  ...poseNames.map((name) => ({
    ...narrator,
    path: `common/narrator/narrator_${name}.png`,
    size: 320,
    colors: 128,
    content: () => pip(poses[name](bestMoments[name])),
  })),
];

export const films: readonly Film[] = poseNames.map((name) => ({
  ...narrator,
  path: `common/narrator/narrator_${name}.gif`,
  colors: 80,
  frames: 24,
  pause: 8,
  content: (time) => pip(poses[name](time)),
}));
