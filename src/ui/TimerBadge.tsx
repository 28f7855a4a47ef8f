import { formatTime, formatTimeLeft } from "./duration";
import { gameNow } from "./gameClock";
import styles from "./TimerBadge.module.css";

interface TimerBadgeProps {
  /** Game time in milliseconds at which it runs out. */
  until: number;
  /** What it is the time of. */
  label?: string;
  small?: boolean;
  format?: (ms: number) => string;
}

/** The time left, counted down by itself; nothing once it is over. */
export function TimerBadge({ until, label, small, format = formatTime }: TimerBadgeProps) {
  const text = format(until - gameNow.value);
  if (!text) return null;
  return (
    <span class={`${styles.timer} ${small ? styles.small : ""}`} role="timer">
      <img loading="lazy" src="/assets/common/timer_red.png" alt="" />
      {label && <span>{label}</span>}
      {text}
    </span>
  );
}

/** The same to the second, and still there when the time is over. */
export const Countdown = (props: { until: number; label: string }) => (
  <TimerBadge {...props} format={formatTimeLeft} />
);
