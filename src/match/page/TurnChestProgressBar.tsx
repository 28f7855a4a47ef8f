import { useEffect } from "preact/hooks";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { HOUR_MS, MINUTE_MS } from "../../core/timeUnits";
import { gameState } from "../../simulation/gameState";
import { formatTime } from "../../ui/duration";
import { gameNow } from "../../ui/gameClock";
import { ProgressBar } from "../../ui/ProgressBar";
import { Chest } from "../../ui/Reward";
import styles from "./TurnChestProgressBar.module.css";
import type { TurnChest } from "./turnChest";

/** The daily chest: how many ships it still takes, or when the next one comes. */
export function TurnChestProgressBar({ chest }: { chest: TurnChest }) {
  const { chestType, progress, threshold, isCapped } = chest.shown.value;
  const timeLeft = isCapped
    ? services.turnProgressChest.getNextResetTime(gameState.player).getTime() - gameNow.value
    : 0;
  const isNewDay = isCapped && timeLeft <= 0;
  useEffect(() => {
    if (isNewDay) chest.refresh();
  }, [isNewDay]);
  return (
    <div class={`${styles.bar} ${chest.isSwollen.value ? styles.swollen : ""}`}>
      <ProgressBar
        value={progress}
        max={threshold}
        label={isCapped ? untilReset(timeLeft) : undefined}
        color="brass"
      />
      <Chest type={chestType} size={38} />
    </div>
  );
}

const untilReset = (ms: number) =>
  ms < HOUR_MS ? Loc.get("Time", "timer_soon") : formatTime(ms - (ms % MINUTE_MS));
