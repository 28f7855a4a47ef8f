import type { ComponentChildren } from "preact";
import { Button } from "../../ui/Button";
import { formatClock } from "../../ui/duration";
import { gameNow } from "../../ui/gameClock";
import { VideoIcon } from "../../ui/Reward";
import { TimerBadge } from "../../ui/TimerBadge";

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
      <VideoIcon size={22} />
      {children}
    </Button>
  );
