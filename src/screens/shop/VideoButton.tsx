import type { ComponentChildren } from "preact";
import { Button } from "../common/Button";
import { formatClock } from "../common/duration";
import { gameNow } from "../common/gameClock";
import { TimerBadge } from "../common/TimerBadge";

interface VideoButtonProps {
  /** Game time in milliseconds until which there is only a clock to see. */
  restsUntil: number;
  onClick: () => Promise<unknown>;
  children: ComponentChildren;
}

/** Pays with a video. */
export const VideoButton = ({ restsUntil, onClick, children }: VideoButtonProps) =>
  restsUntil > gameNow.value ? (
    <TimerBadge until={restsUntil} format={formatClock} />
  ) : (
    <Button look="buy" size="small" onClick={onClick}>
      <img src="/assets/currency/RVIcon.svg" alt="" width={22} height={22} />
      {children}
    </Button>
  );
