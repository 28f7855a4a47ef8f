/*
 * Flies one icon between two boxes with the browser's own animation instead of rendering again and
 * again. The keyframes are worked out once, when the element is first on the page, so later
 * changes of the props don't bend a flight that has begun. The owner hears of the arrival through
 * `onDone` and takes the icon away itself.
 */
import { useLayoutEffect, useRef } from "preact/hooks";
import { runtime } from "../platform/runtime";
import { RESOURCE_ICONS } from "./resourceIcons";
import styles from "./XpDooberFlight.module.css";

type Box = Pick<DOMRect, "left" | "top" | "width" | "height">;

interface XpDooberFlightProps {
  /** In window coordinates. */
  from: Box;
  to: Box;
  iconSrc?: string;
  delay?: number;
  arcHeight?: number;
  spinDir?: 1 | -1;
  duration?: number;
  onDone(): void;
}

const STEPS = 24;

/** One icon that flies in an arc from where a reward is shown to where it is counted. It stays there. */
export function XpDooberFlight({
  from,
  to,
  iconSrc = RESOURCE_ICONS.xp,
  delay = 0,
  arcHeight = 15,
  spinDir = 1,
  duration = 550,
  onDone,
}: XpDooberFlightProps) {
  const ref = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const start = near(from, 6);
    const end = near(to, 4);
    const frames = Array.from({ length: STEPS + 1 }, (_, step) => {
      // The easing is baked into the frames, between which the browser moves evenly: a quarter of
      // the time covers 0.0625 of the way.
      const p = easeInOutCubic(step / STEPS);
      const x = start.x + (end.x - start.x) * p;
      // Window y grows downwards, so a positive `arcHeight` bends the path below the straight
      // line, most at p = 0.5 and not at all at its ends.
      const y = start.y + (end.y - start.y) * p + arcHeight * Math.sin(Math.PI * p);
      return {
        opacity: 1,
        transform: `translate(${x}px, ${y}px) scale(${1 - 0.35 * p}) rotate(${spinDir * 720 * p}deg)`,
      };
    });
    // Without the forwards fill the icon would lose its place and its final scale of 0.65 on
    // arrival.
    const flight = ref.current!.animate(frames, { delay, duration, fill: "forwards" });
    flight.onfinish = onDone;
    // A cancelled animation doesn't finish, so `onDone` stays silent when the icon is removed in
    // mid-flight.
    return () => flight.cancel();
  }, []);
  return (
    <div ref={ref} class={styles.doober} aria-hidden="true">
      <img src={iconSrc} alt="" width={32} height={32} />
    </div>
  );
}

/** The middle of a box, with some scatter. */
function near({ left, top, width, height }: Box, scatter: number) {
  const offset = () => (runtime.random() * 2 - 1) * scatter;
  return { x: left + width / 2 + offset(), y: top + height / 2 + offset() };
}

const easeInOutCubic = (t: number) => (t < 0.5 ? 4 * t ** 3 : 1 - (2 - 2 * t) ** 3 / 2);
