/*
 * Draws the chest bar, labelled with progress such as 3/10, or with the time until the reset once
 * the chest is capped. The numbers come from the shared TurnChest, which this component also asks
 * to refresh when the reset time has passed.
 */
import { useEffect } from "preact/hooks";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { HOUR_MS, MINUTE_MS } from "../../core/timeUnits";
import { gameState } from "../../simulation/gameState";
import { Button } from "../../ui/Button";
import { formatTime } from "../../ui/duration";
import { gameNow } from "../../ui/gameClock";
import { ProgressBar } from "../../ui/ProgressBar";
import { Chest } from "../../ui/Reward";
import styles from "./TurnChestProgressBar.module.css";
import type { TurnChest } from "./turnChest";

interface TurnChestProgressBarProps {
  chest: TurnChest;
  onClick: () => unknown;
}

/** The daily chest: how many ships it still takes, or when the next one comes. */
export function TurnChestProgressBar({ chest, onClick }: TurnChestProgressBarProps) {
  const { chestType, progress, threshold, isCapped } = chest.shown.value;
  const timeLeft = isCapped
    ? services.turnProgressChest.getNextResetTime(gameState.player).getTime() - gameNow.value
    : 0;
  // Needs isCapped as well, because timeLeft is also 0 for a chest that is still being filled.
  const isNewDay = isCapped && timeLeft <= 0;
  // Depends on the flag and not on the time, so one passing of the reset causes one refresh
  // instead of one per clock change.
  useEffect(() => {
    if (isNewDay) chest.refresh();
  }, [isNewDay]);
  const title = Loc.get("PlatformGame", "chest_help_title");
  const label = isCapped ? untilReset(timeLeft) : `${progress}/${threshold}`;
  return (
    <Button look="plain" aria-label={`${title}: ${label}`} onClick={onClick}>
      <div class={`${styles.bar} ${chest.isSwollen.value ? styles.swollen : ""}`}>
        <ProgressBar of={title} value={progress} max={threshold} label={label} color="brass" />
        <Chest type={chestType} size={38} />
      </div>
    </Button>
  );
}

/**
 * Whole minutes only: 5 h 12 min 40 s is formatted as 5 h 12 min. Below an hour, and also past the
 * reset, a fixed text stands instead.
 */
const untilReset = (ms: number) =>
  ms < HOUR_MS ? Loc.get("Time", "timer_soon") : formatTime(ms - (ms % MINUTE_MS));
