/*
 * Keeps vector drawings in a table by name and puts the chosen one into a common svg frame. Two
 * sets of attributes, one for lines and one for softened solid shapes, are spread into many of the
 * paths, while the others carry just a fill. The names that Icon accepts are derived from the
 * table, so adding an entry is enough to make it usable.
 */
import type { ComponentChildren } from "preact";

/**
 * The width is in units of the drawing, not in pixels: 4 becomes 8 pixels in an icon of size 48.
 * Round caps reach half the width past the end of a line, so `cross`, drawn from 6 to 18, covers 4
 * to 20; leave that margin within the 24 units. Without `fill: "none"` an open path such as
 * `chevron` would be filled. `as const` keeps the exact words, which would otherwise widen to
 * string.
 */
const stroked = (width: number) => ({
  fill: "none",
  stroke: "currentColor",
  "stroke-width": width,
  "stroke-linecap": "round" as const,
  "stroke-linejoin": "round" as const,
});

/**
 * Fill and outline have the same colour, so the outline serves to round the corners. It adds 0.8
 * units on the outside: the tip of `star` at 2.9 reaches up to 2.1.
 */
const soft = {
  fill: "currentColor",
  stroke: "currentColor",
  "stroke-width": 1.6,
  "stroke-linejoin": "round" as const,
};

/** All on a square of 24 units, in the colour of the text around them. */
const drawings = {
  cross: <path d="M6 6l12 12M18 6L6 18" {...stroked(4)} />,
  plus: <path d="M12 5v14M5 12h14" {...stroked(3)} />,
  back: <path d="M15 5l-7 7 7 7" {...stroked(4)} />,
  arrow: <path d="M4 12h15M13 6l6 6-6 6" {...stroked(3.2)} />,
  chevron: <path d="M6 9.5l6 6 6-6" {...stroked(3.6)} />,
  check: <path d="M5 12.5l5 5L19.5 7" {...stroked(4)} />,
  refresh: <path d="M20 12a8 8 0 1 1-2.5-5.8" {...stroked(3)} />,
  star: <path d="M12 2.9l2.7 5.7 6.2.8-4.6 4.3 1.2 6.2L12 16.9l-5.5 3 1.2-6.2L3.1 9.4l6.2-.8z" {...soft} />,
  home: (
    <path
      transform="translate(1 2.8) scale(.2038)"
      fill="currentColor"
      d="M53.98 26 17 57v27c0 3.3 2.7 6 6 6h19V66c0-3.3 2.7-6 6-6h12c3.3 0 6 2.7 6 6v24h19c3.3 0 6-2.7 6-6V57zM50.1 1.5a6 6 0 0 1 7.76 0l47.9 41a6 6 0 0 1-7.8 9.12L53.98 14 10 51.62a6 6 0 0 1-7.8-9.12z"
    />
  ),
  dice: (
    <path
      fill="currentColor"
      fill-rule="evenodd"
      d="M6.5 2.5h11a4 4 0 0 1 4 4v11a4 4 0 0 1-4 4h-11a4 4 0 0 1-4-4v-11a4 4 0 0 1 4-4zM8 6a2 2 0 1 0 0 4 2 2 0 0 0 0-4zm4 4a2 2 0 1 0 0 4 2 2 0 0 0 0-4zm4 4a2 2 0 1 0 0 4 2 2 0 0 0 0-4z"
    />
  ),
  medal: (
    <>
      <path d="M7 2.5h3.6L12 6l1.4-3.5H17l-2.6 6.4H9.6z" {...soft} />
      <path
        fill="currentColor"
        fill-rule="evenodd"
        d="M12 8.5a7 7 0 1 1 0 14 7 7 0 0 1 0-14zm0 3l-1.3 2.6-2.8.4 2 2-.5 2.9 2.6-1.4 2.6 1.4-.5-2.9 2-2-2.8-.4z"
      />
    </>
  ),
  calendar: (
    <path
      fill="currentColor"
      fill-rule="evenodd"
      d="M8 1.5c.9 0 1.5.6 1.5 1.5v.5h5V3a1.5 1.5 0 0 1 3 0v.5h.5a4 4 0 0 1 4 4v10.5a4 4 0 0 1-4 4H6a4 4 0 0 1-4-4V7.5a4 4 0 0 1 4-4h.5V3c0-.9.6-1.5 1.5-1.5zM5 10v8c0 .6.4 1 1 1h12c.6 0 1-.4 1-1v-8zm7 1l1 2.2 2.4.3-1.8 1.6.5 2.4-2.1-1.2-2.1 1.2.5-2.4-1.8-1.6 2.4-.3z"
    />
  ),
  cup: (
    <path
      fill="currentColor"
      fill-rule="evenodd"
      d="M7.5 2h9A1.5 1.5 0 0 1 18 3.5V4h2.5A1.5 1.5 0 0 1 22 5.5V7a5.5 5.5 0 0 1-5 5.5 5.7 5.7 0 0 1-3.3 2.3V18h1.8a2 2 0 0 1 2 2v.7c0 .7-.6 1.3-1.3 1.3H7.8c-.7 0-1.3-.6-1.3-1.3V20a2 2 0 0 1 2-2h1.8v-3.2A5.7 5.7 0 0 1 7 12.5 5.5 5.5 0 0 1 2 7V5.5A1.5 1.5 0 0 1 3.5 4H6v-.5A1.5 1.5 0 0 1 7.5 2zM4.7 6.6V7c0 1.1.6 2 1.5 2.5A10 10 0 0 1 6 7.5v-.9zm13.3 0v.9a10 10 0 0 1-.2 2c.9-.5 1.5-1.4 1.5-2.5v-.4z"
    />
  ),
  bag: (
    <path
      fill="currentColor"
      fill-rule="evenodd"
      d="M12 1.5A5.5 5.5 0 0 1 17.5 7h1.3a2 2 0 0 1 2 1.8l1 11A2.5 2.5 0 0 1 19.3 22.5H4.7a2.5 2.5 0 0 1-2.5-2.7l1-11a2 2 0 0 1 2-1.8h1.3A5.5 5.5 0 0 1 12 1.5zm0 2.7A2.8 2.8 0 0 0 9.2 7h5.6A2.8 2.8 0 0 0 12 4.2zM8 10.2a1.3 1.3 0 0 0-1.3 1.3 5.3 5.3 0 0 0 10.6 0 1.3 1.3 0 0 0-2.6 0 2.7 2.7 0 0 1-5.4 0A1.3 1.3 0 0 0 8 10.2z"
    />
  ),
  infinity: (
    <path
      d="M12 12c-2-2.8-3.6-4-5.5-4a4 4 0 0 0 0 8c1.9 0 3.5-1.2 5.5-4s3.6-4 5.5-4a4 4 0 0 1 0 8c-1.9 0-3.5-1.2-5.5-4z"
      {...stroked(3)}
    />
  ),
  envelope: (
    <path
      d="M4.5 5h15A1.5 1.5 0 0 1 21 6.5v11a1.5 1.5 0 0 1-1.5 1.5h-15A1.5 1.5 0 0 1 3 17.5v-11A1.5 1.5 0 0 1 4.5 5zM3.5 7l8.5 6 8.5-6"
      {...stroked(2)}
    />
  ),
  google: (
    <path
      fill="currentColor"
      d="M12.48 10.92v3.28h7.84c-.24 1.84-.853 3.187-1.787 4.133-1.147 1.147-2.933 2.4-6.053 2.4-4.827 0-8.6-3.893-8.6-8.72s3.773-8.72 8.6-8.72c2.6 0 4.507 1.027 5.907 2.347l2.307-2.307C18.747 1.44 16.133 0 12.48 0 5.867 0 .307 5.387.307 12s5.56 12 12.173 12c3.573 0 6.267-1.173 8.373-3.36 2.16-2.16 2.84-5.213 2.84-7.667 0-.76-.053-1.467-.173-2.053z"
    />
  ),
  apple: (
    <path
      fill="currentColor"
      d="M12.152 6.896c-.948 0-2.415-1.078-3.96-1.04-2.04.027-3.91 1.183-4.961 3.014-2.117 3.675-.546 9.103 1.519 12.09 1.013 1.454 2.208 3.09 3.792 3.039 1.52-.065 2.09-.987 3.935-.987 1.831 0 2.35.987 3.96.948 1.637-.026 2.676-1.48 3.676-2.948 1.156-1.688 1.636-3.325 1.662-3.415-.039-.013-3.182-1.221-3.22-4.857-.026-3.04 2.48-4.494 2.597-4.559-1.429-2.09-3.623-2.324-4.39-2.376-2-.156-3.675 1.09-4.61 1.09zM15.53 3.83c.843-1.012 1.4-2.427 1.245-3.83-1.207.052-2.662.805-3.532 1.818-.78.896-1.454 2.338-1.273 3.714 1.338.104 2.715-.688 3.559-1.701z"
    />
  ),
  facebook: (
    <path
      fill="currentColor"
      d="M14 13.5h2.5l1-4H14v-2c0-1.03 0-2 2-2h1.5V2.14C17.174 2.097 15.943 2 14.643 2 11.928 2 10 3.657 10 6.7v2.8H7v4h3V22h4z"
    />
  ),
} satisfies Record<string, ComponentChildren>;

/**
 * Stays a union of the exact names because the table uses `satisfies`; with a Record<string, ...>
 * annotation it would be any string, and typing errors would go unnoticed.
 */
export type IconName = keyof typeof drawings;

/**
 * The frame is hidden from screen readers, so a button that holds just an icon needs a name of its
 * own. `size` alters the outer measure while the viewBox stays at 24, so a drawing made on another
 * grid has to convert itself: `home` moves its middle from 53.98 to 53.98 × .2038 + 1, about 12.
 */
export const Icon = ({ name, size = 24 }: { name: IconName; size?: number }) => (
  <svg width={size} height={size} viewBox="0 0 24 24" aria-hidden="true">
    {drawings[name]}
  </svg>
);
