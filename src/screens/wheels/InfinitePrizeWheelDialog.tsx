/*
 * Runs a prize wheel that can be spun again and again until the player claims a prize or leaves.
 * The free spin sets `prize`, which swaps the free button for the choices: claim or spin again,
 * each for a video or gems. `payFor` puts the payment before the chosen action and remembers a
 * payment whose action failed. The prize of a paid spin is also kept outside the dialog, under the
 * wheel's `etid`, until it is claimed or given up.
 */
import { useSignal } from "@preact/signals";
import { useMemo, useRef } from "preact/hooks";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { infinitePrizeWheelStore } from "../../live/dialogRequests";
import { forgetPaidSpin, getPaidSpin, keepPaidSpin } from "../../live/prompts/paidSpin";
import type { Grant } from "../../schema/generated/game_pb";
import { Button } from "../../ui/Button";
import { FullScreenOverlay } from "../../ui/Overlay";
import { gemBalance, payGems } from "../../ui/payGems";
import { VideoIcon } from "../../ui/Reward";
import { showRewards } from "../../ui/showRewards";
import { useBusy } from "../../ui/useBusy";
import { useDialogRequest } from "../../ui/useDialogRequest";
import styles from "./InfinitePrizeWheelDialog.module.css";
import { PrizeWheel } from "./PrizeWheel";
import { PrizeWheelLayout } from "./PrizeWheelLayout";
import { deliverPrize, watchVideo } from "./prizes";
import { SpinningWheel, type SpinOptions } from "./spinningWheel";

const COST = 20;

const text = (key: string) => Loc.get("PlatformGame", key, { cost: COST });

/** The first spin is free; its prize, or another spin, costs a video or some gems. */
export function InfinitePrizeWheelDialog() {
  const { request, answer } = useDialogRequest(infinitePrizeWheelStore);
  return (
    <FullScreenOverlay open={request !== null} label={text("prize_wheel_title")}>
      {request && <InfiniteWheel key={request} etid={request.etid} onclose={answer} />}
    </FullScreenOverlay>
  );
}

interface InfiniteWheelProps {
  etid: number;
  onclose: (paid: boolean) => void;
}

function InfiniteWheel({ etid, onclose }: InfiniteWheelProps) {
  const wheel = useMemo(() => new SpinningWheel(etid), []);
  const prize = useSignal<Grant | undefined>(undefined);
  const hasPaid = useRef(false);
  /** Paid for, and not yet delivered. */
  const isOwed = useRef(false);
  const { busy, run } = useBusy();

  const spin = async (options: SpinOptions) => {
    // Without a slot the spin has failed: the earlier prize stays on offer and the answer is
    // false.
    const slot = await wheel.spin(options);
    if (slot) prize.value = slot.grant;
    return slot !== undefined;
  };
  /** Both answer whether the player got what they paid for. */
  const spinAgain = () =>
    spin({
      avoid: prize.peek(),
      // Keeps the new prize instead of handing it out, for it has yet to be claimed. If the dialog
      // opens again while it is still kept, the free spin is given it as `force`.
      deliver: async (won) => {
        keepPaidSpin(etid, won);
        return true;
      },
    });
  const claim = async () => {
    const won = prize.peek()!;
    // The prize is forgotten only once it is delivered, so a failed delivery leaves it kept and on
    // offer.
    if (!(await deliverPrize(won))) return false;
    forgetPaidSpin(etid);
    await showRewards([won]);
    onclose(true);
    return true;
  };
  const leave = () => {
    // Leaving with a prize on show gives it up. Before the first spin nothing is forgotten, so a
    // prize kept from earlier waits for the next opening.
    if (prize.peek()) forgetPaidSpin(etid);
    onclose(hasPaid.current);
  };
  const payFor = (action: () => Promise<boolean>, pay: () => Promise<boolean>) => () =>
    run(async () => {
      // Say 20 gems are paid for a claim and the delivery fails: the action answers false,
      // `isOwed` stays true, and the next choice, even a different one, goes ahead without paying.
      // Once an action succeeds, the next press pays again. An action that throws leaves the debt
      // standing too.
      isOwed.current ||= await pay();
      if (!isOwed.current) return;
      hasPaid.current = true;
      isOwed.current = !(await action());
    });
  const canVideo = services.adMediation.isDefaultRewardedReady();
  // Exactly 20 gems are enough. With fewer, the gem buttons change their look but keep their
  // handlers, and `payGems` decides what a press does.
  const canAfford = gemBalance.value >= COST;
  const choices = (
    <>
      {canVideo && (
        <Button look="primary" buys size="large" haptic="heavy" onClick={payFor(claim, payWithVideo)}>
          <VideoIcon />
          {text("prize_wheel_claim_rv")}
        </Button>
      )}
      <Button look={canAfford ? "buy" : "unaffordable"} haptic="heavy" onClick={payFor(claim, payWithGems)}>
        {text("prize_wheel_claim_coins")}
      </Button>
      {canVideo && (
        <Button buys haptic="medium" onClick={payFor(spinAgain, payWithVideo)}>
          <VideoIcon />
          {text("prize_wheel_spin_again_rv")}
        </Button>
      )}
      <Button
        look={canAfford ? "secondary" : "unaffordable"}
        buys
        haptic="medium"
        onClick={payFor(spinAgain, payWithGems)}
      >
        {text("prize_wheel_spin_again_coins")}
      </Button>
    </>
  );
  const freeSpin = (
    <Button
      look="primary"
      size="large"
      haptic="heavy"
      onClick={() => run(() => spin({ force: getPaidSpin(etid) }))}
    >
      {text("prize_wheel_free_spin")}
    </Button>
  );
  return (
    <PrizeWheelLayout
      title={text("prize_wheel_title")}
      busy={busy}
      onclose={leave}
      buttons={<div class={styles.choices}>{busy ? "..." : prize.value ? choices : freeSpin}</div>}
    >
      <PrizeWheel wheel={wheel} />
    </PrizeWheelLayout>
  );
}

const payWithVideo = () => watchVideo("prize_wheel", "[InfinitePrizeWheelDialog] Ad failed");

const payWithGems = () => payGems(COST, "prize_wheel", () => {});
