/*
 * Draws falling pieces of paper, each an element whose random size, place, timing and drift are
 * handed to the stylesheet as inline styles. Decoration only, so it is hidden from screen readers.
 */
import { useMemo } from "preact/hooks";
import { runtime } from "../platform/runtime";
import styles from "./Confetti.module.css";

const CELEBRATION_COLORS = [
  "#f8be00",
  "#22c55e",
  "#3b82f6",
  "#ec4899",
  "#8b5cf6",
  "#ef4444",
  "#06b6d4",
  "#fbbf24",
  "#a3e635",
  "#f472b6",
];

/** Fills the nearest positioned element, behind what follows it. */
export function Confetti({ pieces = 80 }: { pieces?: number }) {
  // Kept between renders: rolling the dice again would make pieces jump in the middle of their
  // fall.
  const fall = useMemo(() => Array.from({ length: pieces }, piece), [pieces]);
  return (
    <div class={styles.confetti} aria-hidden="true">
      {fall.map((style, index) => (
        <i key={index} style={style} />
      ))}
    </div>
  );
}

const between = (from: number, to: number) => from + runtime.random() * (to - from);

/**
 * Colours go round by index, so piece 10 has the colour of piece 0 again.
 */
function piece(_: unknown, index: number) {
  const width = between(5, 13);
  return {
    left: `${between(0, 100)}%`,
    width: `${width}px`,
    height: `${width * 1.6}px`,
    background: CELEBRATION_COLORS[index % CELEBRATION_COLORS.length],
    animationDelay: `${between(0, 3)}s`,
    animationDuration: `${between(2, 5)}s`,
    "--drift": `${between(-60, 60)}px`,
    "--turn": `${between(0, 720)}deg`,
  };
}
