import { useSignal } from "@preact/signals";
import type { ComponentChildren } from "preact";
import { useMemo, useRef } from "preact/hooks";
import { pause } from "../../core/pause";
import { Loc } from "../../core/texts/loc";
import { Button, type ButtonLook } from "../../ui/Button";
import { showRewards } from "../../ui/showRewards";
import { useBusy } from "../../ui/useBusy";
import { PrizeWheel } from "./PrizeWheel";
import { PrizeWheelLayout } from "./PrizeWheelLayout";
import { deliverPrize } from "./prizes";
import { SpinningWheel } from "./spinningWheel";

/** For the player to see where the wheel has stopped. */
const LOOK_MS = 700;

interface OneSpinWheelProps {
  etid: number;
  title: string;
  /** Above the title. */
  eyebrow?: ComponentChildren;
  variant: "standard" | "deluxe";
  jackpotFirst?: boolean;
  look?: ButtonLook;
  /** What the button says. */
  children: ComponentChildren;
  /** Answers whether the player may spin. */
  pay: () => Promise<boolean>;
  onclose: (spun: boolean) => void;
}

/** A wheel that is paid for first, and closes when the player has their prize. */
export function OneSpinWheel(props: OneSpinWheelProps) {
  const { etid, title, eyebrow, variant, jackpotFirst, look = "primary", children, pay, onclose } = props;
  const wheel = useMemo(() => new SpinningWheel(etid, jackpotFirst), []);
  const { busy, run } = useBusy();
  const isClaimed = useSignal(false);
  // Whoever has paid and got nothing for it spins again.
  const hasPaid = useRef(false);

  const spin = async () => {
    hasPaid.current ||= await pay();
    const slot = hasPaid.current ? await wheel.spin({ deliver: deliverPrize }) : undefined;
    if (!slot) return;
    await pause(LOOK_MS);
    if (slot.grant) await showRewards([slot.grant]);
    isClaimed.value = true;
    onclose(true);
  };
  return (
    <PrizeWheelLayout
      title={title}
      eyebrow={eyebrow}
      busy={busy}
      onclose={() => onclose(false)}
      buttons={
        <Button
          look={look}
          size="large"
          haptic="heavy"
          busy={busy && !isClaimed.value}
          disabled={isClaimed.value}
          onClick={() => run(spin)}
        >
          {isClaimed.value ? Loc.get("PlatformGame", "prize_wheel_claimed") : children}
        </Button>
      }
    >
      <PrizeWheel wheel={wheel} variant={variant} />
    </PrizeWheelLayout>
  );
}
