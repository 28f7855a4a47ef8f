/*
 * Draws a prize wheel from the signals of a SpinningWheel, which decides where it stops and moves
 * the angle; nothing here changes them. The slots stand in a circle on the background, and the
 * deluxe variant adds a sign for the jackpot. The pointer takes one more class while the wheel
 * spins.
 */
import { useComputed } from "@preact/signals";
import { Loc } from "../../core/texts/loc";
import type { PrizeWheelItem } from "../../schema/generated/game_pb";
import { resourceIcon, resourceName } from "../../ui/resourceIcons";
import styles from "./PrizeWheel.module.css";
import type { SpinningWheel } from "./spinningWheel";

interface PrizeWheelProps {
  wheel: SpinningWheel;
  variant?: "standard" | "deluxe";
}

const art = (name: string) => `/assets/prize-wheel/${name}.png`;

export function PrizeWheel({ wheel, variant = "standard" }: PrizeWheelProps) {
  // The angle is read inside the computed signal and not in the render, so a new angle on each
  // frame updates the style without drawing the slots again.
  const turn = useComputed(() => `--angle: ${wheel.angle.value}deg`);
  const slots = wheel.slots.value;
  return (
    <div class={styles.wheel} style={turn}>
      <div class={styles.turning}>
        <img src={art(`wheel_background_${variant}`)} alt="" />
        {slots.map((slot, index) => (
          <Slot key={index} slot={slot} angle={(index * 2 * Math.PI) / slots.length} />
        ))}
      </div>
      <img class={styles.frame} src={art(`wheel_frame_${variant}`)} alt="" />
      {variant === "deluxe" && (
        <div class={styles.turning}>
          <div class={styles.jackpot}>
            <img src={art("jackpot_indicator")} alt="" />
            {Loc.get("PlatformGame", "prize_wheel_jackpot")}
          </div>
        </div>
      )}
      <img
        class={`${styles.pointer} ${wheel.isSpinning.value ? styles.rocking : ""}`}
        src={art("arrow_pointer")}
        alt=""
      />
    </div>
  );
}

/**
 * The angle is in radians, clockwise from the top: of eight slots, index 2 gets π/2, hence left
 * 84% and top 50%. Without a grant no amount is shown.
 */
function Slot({ slot: { grant }, angle }: { slot: PrizeWheelItem; angle: number }) {
  const icon = resourceIcon(grant?.grantSubjectId ?? 0, "gem");
  return (
    <div
      class={styles.slot}
      style={{ left: `${50 + 34 * Math.sin(angle)}%`, top: `${50 - 34 * Math.cos(angle)}%` }}
    >
      <img src={icon} alt={resourceName(icon)} />
      {grant && <b>x{grant.grantAmount}</b>}
    </div>
  );
}
