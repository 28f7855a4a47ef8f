/*
 * Shows the game's time and shifts it by fixed steps or back to no offset. The offset lives in the
 * time service; the dialog keeps no copy and reads it again at each drawing and each press, so
 * steps add up: "+1d" and then "-1h" leave 23 hours.
 */
import { services } from "../../core/services";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { gameNow } from "../../ui/gameClock";
import { Buttons, Fact, Facts, formatUnits, type ToolProps, useRefresh } from "../kit";

/**
 * Offsets and steps are in milliseconds.
 */
const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

const steps = {
  "-7d": -7 * DAY,
  "-1d": -DAY,
  "-1h": -HOUR,
  "-10m": -10 * MINUTE,
  "+10m": 10 * MINUTE,
  "+1h": HOUR,
  "+1d": DAY,
  "+7d": 7 * DAY,
};

/** Moves the game's clock. It stays so, also for the next start. */
export function TimeOffsetDialog({ open }: ToolProps) {
  // Read only to subscribe: the dialog is drawn again whenever this signal changes.
  gameNow.value;
  const refresh = useRefresh();
  const { now, timeOffsetMs } = services.time;
  const setOffset = (ms: number) => {
    services.time.setTimeOffset(ms);
    // Shows the new offset at once, without waiting for the clock signal.
    refresh();
  };
  return (
    <Dialog open={open} title="Time Offset">
      <Facts>
        <Fact label="Game (UTC):">{now.toISOString().replace("T", " ").replace(/\..*/, " UTC")}</Fact>
        <Fact label="Local:">{now.toLocaleString()}</Fact>
        <Fact label="Offset:">{formatOffset(timeOffsetMs)}</Fact>
      </Facts>
      <Buttons width="4rem">
        {Object.entries(steps).map(([label, step]) => (
          <Button
            key={label}
            size="small"
            look={step < 0 ? "delete" : "buy"}
            onClick={() => setOffset(services.time.timeOffsetMs + step)}
          >
            {label}
          </Button>
        ))}
      </Buttons>
      <Button wide haptic="medium" onClick={() => setOffset(0)}>
        Reset
      </Button>
    </Dialog>
  );
}

/**
 * The sign is put in front by hand, because the units are counted from a positive number. Less
 * than a minute is dropped but keeps its sign: 59,999 ms gives "+0m".
 */
export function formatOffset(ms: number): string {
  if (ms === 0) return "None";
  return (ms < 0 ? "-" : "+") + formatUnits(Math.abs(ms) / 1000, "m");
}
