/*
 * Turns a trigger signal into one short burst of dots, whose targets are worked out here and
 * passed to the style sheet as --x and --y. The signal is shared: the caller sets it to true, and
 * a timer here sets it back, which makes room for the next burst.
 */
import type { Signal } from "@preact/signals";
import { useEffect, useMemo } from "preact/hooks";
import { runtime } from "../../platform/runtime";
import styles from "./ParticleBurst.module.css";

interface ParticleBurstProps {
  /** Fires a burst when it turns true, and is false again when that has ended. */
  trigger: Signal<boolean>;
  count?: number;
  colors?: readonly string[];
  size?: number;
  spread?: number;
  duration?: number;
}

const COLORS = ["#f8be00", "#fff", "#fbbf24", "#f472b6", "#8b5cf6"];

/** A ring of dots that bursts out of the middle of the nearest positioned element. */
export function ParticleBurst({
  trigger,
  count = 12,
  colors = COLORS,
  size = 6,
  spread = 60,
  duration = 600,
}: ParticleBurstProps) {
  const isBursting = trigger.value;
  useEffect(() => {
    if (!isBursting) return;
    // Lasts as long as the dots' own animation, so they go when it ends.
    const timer = setTimeout(() => {
      trigger.value = false;
    }, duration);
    return () => clearTimeout(timer);
  }, [isBursting]);
  // Tied to isBursting, so a render in mid-burst keeps the random distances and no dot jumps.
  const particles = useMemo(
    () =>
      Array.from({ length: isBursting ? count : 0 }, (_, i) => {
        // Spaces the dots evenly: of 12, number 3 sits a quarter of the way round.
        const angle = (2 * Math.PI * i) / count;
        // Between 60 and 100 percent of spread: 36 to 60 px for 60.
        const distance = spread * (0.6 + 0.4 * runtime.random());
        return {
          "--x": `${Math.cos(angle) * distance}px`,
          "--y": `${Math.sin(angle) * distance}px`,
          width: `${size}px`,
          height: `${size}px`,
          background: colors[i % colors.length],
          animationDuration: `${duration}ms`,
        };
      }),
    [isBursting],
  );
  return (
    <div class={styles.burst} aria-hidden="true">
      {particles.map((style, i) => (
        <i key={i} style={style} />
      ))}
    </div>
  );
}
