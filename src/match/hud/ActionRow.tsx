/*
 * Shows the controls for rolling and turns presses into match events, which others act on.
 * buttons.roll decides between the first roll and the choice after it, where RerollButton works
 * out what another roll takes and RollAgain guards the press. Outside the props, the row follows
 * the tutorial, which can hide buttons, and a wiggle hint, which makes one of them move for a
 * moment.
 */
import { useSignal } from "@preact/signals";
import type { ComponentChildren } from "preact";
import { useContext, useEffect } from "preact/hooks";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { openShopDialog } from "../../live/dialogRequests";
import { Button } from "../../ui/Button";
import { formatCountdownShort } from "../../ui/duration";
import { FtueHighlightable } from "../../ui/FtueHighlightable";
import { gameNow } from "../../ui/gameClock";
import { requireGems } from "../../ui/payGems";
import { Picture } from "../../ui/Reward";
import { RESOURCE_ICONS } from "../../ui/resourceIcons";
import { TimerBadge } from "../../ui/TimerBadge";
import { emitMatchEvent, onMatchEvent, type PlayButtons } from "../events";
import { GamePageContext } from "../page/matchSession";
import { isWelcoming } from "../tutorial/scripts";
import styles from "./ActionRow.module.css";
import { TurnRvRewardButton } from "./TurnRvRewardButton";

const WIGGLE_MS = 600;

const text = (key: string) => Loc.get("Game", key);

/** Roll; and then roll again, or give the turn away. */
export const ActionRow = ({ buttons }: { buttons: PlayButtons }) => (
  <div class={styles.row}>{buttons.roll ? <BeforeRoll /> : <AfterRoll buttons={buttons} />}</div>
);

/**
 * The first roll, with a rewarded extra beside it while the match offers one. Setting offersReward
 * to false after the claim takes that button away.
 */
function BeforeRoll() {
  const { offersReward } = useContext(GamePageContext);
  const roll = () => {
    // The hook on window may be absent, in which case the roll goes ahead without it.
    window.__ftueEmit?.("ButtonClicked", "RollButton");
    emitMatchEvent("rollClick");
  };
  return (
    <>
      <FtueHighlightable highlightKey="RollButton" class={styles.roll}>
        <Button look="primary" wide haptic="medium" onClick={roll}>
          {text("roll")}
        </Button>
      </FtueHighlightable>
      {offersReward.value && <TurnRvRewardButton onClaimed={() => (offersReward.value = false)} />}
    </>
  );
}

/**
 * During the welcome there is no pass button, and the re-roll is hidden as well while the tutorial
 * points at the dice or a target cell. Outside the welcome both are shown.
 */
function AfterRoll({ buttons }: { buttons: PlayButtons }) {
  const wiggling = useWiggleHint();
  const isWelcome = isWelcoming();
  return (
    <>
      {!isWelcome && (
        <div class={`${styles.pass} ${wiggling === "pass" ? styles.wiggling : ""}`}>
          <Button look="cancel" wide haptic="light" onClick={() => emitMatchEvent("passClick")}>
            {text("pass")}
          </Button>
        </div>
      )}
      {!(isWelcome && isAiming()) && (
        <FtueHighlightable
          highlightKey="RerollButton"
          class={`${styles.reroll} ${wiggling === "reroll" ? styles.wiggling : ""}`}
        >
          <RerollButton buttons={buttons} />
        </FtueHighlightable>
      )}
    </>
  );
}

/** A free re-roll comes before those that the player has in stock, and these before gems. */
function RerollButton({ buttons }: { buttons: PlayButtons }) {
  // Without an expiry the stock never runs out, and without swaps the player has none.
  const { cost, swaps = 0, swapExpiry = Number.POSITIVE_INFINITY } = buttons;
  // The clock is read only if there is an expiry, so a button without one doesn't render again
  // with each tick.
  const timeLeft = swapExpiry === Number.POSITIVE_INFINITY ? swapExpiry : swapExpiry - gameNow.value;
  // Already true at the very moment of expiry, when timeLeft is 0.
  const hasExpired = swaps > 0 && timeLeft <= 0;
  // Runs when hasExpired changes, not on every render, so the request for fresh numbers goes out
  // once for each expiry.
  useEffect(() => {
    if (hasExpired) emitMatchEvent("refreshSwapState");
  }, [hasExpired]);

  // A cost of 0 skips the stock, so a free roll doesn't use up a swap.
  if (cost > 0 && swaps > 0) {
    // With a running expiry the label carries the number, as in "3 ROLLS", and the badge the time.
    // Otherwise the number stands where the badge would be.
    const isTimed = timeLeft !== Number.POSITIVE_INFINITY && timeLeft > 0;
    return (
      <RollAgain event="swapClick" label={isTimed ? `${swaps} ${text("rolls_label")}` : text("re_roll")}>
        <Picture src={RESOURCE_ICONS.swap} />
        {isTimed ? <TimerBadge until={swapExpiry} small format={formatCountdownShort} /> : swaps}
      </RollAgain>
    );
  }
  // Reached when the roll is free or the stock is empty. Only here is a cost handed on; the swap
  // button leaves it at 0 and needs no gems.
  return (
    <RollAgain event="rerollClick" label={text("re_roll")} cost={cost}>
      {cost > 0 ? <Picture src={RESOURCE_ICONS.gem} /> : text("free")}
      {cost > 0 && cost}
    </RollAgain>
  );
}

interface RollAgainProps {
  event: "rerollClick" | "swapClick";
  label: string;
  cost?: number;
  /** What it takes. */
  children: ComponentChildren;
}

function RollAgain({ event, label, cost = 0, children }: RollAgainProps) {
  const { told } = useContext(GamePageContext);
  const isRolling = told.actionChanged.value.action === "Rolling";
  // Marks a press that uses something up, be it gems or a swap. A free roll isn't marked, nor is
  // anything while the dice are rolling.
  const buys = !isRolling && (cost > 0 || event === "swapClick");
  const press = () => {
    // The button isn't disabled during a roll; the press is just ignored, so a double tap can't
    // ask for two rolls.
    if (isRolling) return;
    window.__ftueEmit?.("RerollTapped");
    // Short of gems, the player is sent to the shop and no event goes out, so the button has to be
    // pressed again afterwards.
    if (requireGems(cost, openShopDialog)) emitMatchEvent(event);
  };
  return (
    <Button look="primary" buys={buys} wide haptic="medium" onClick={press}>
      <span class={styles.label}>
        {label}
        <small>{children}</small>
      </span>
    </Button>
  );
}

/** The tutorial leads the player's eyes to the dice or to the board. */
function isAiming(): boolean {
  // Without an active driver the list is empty and the answer is false.
  const keys = services.ftue.activeDriver?.highlightKeys ?? [];
  return keys.includes("DiceArea") || keys.includes("TargetCell");
}

/** The button that is to catch the player's eye for a moment. */
function useWiggleHint() {
  const target = useSignal<"reroll" | "pass" | null>(null);
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const stop = onMatchEvent("wiggleHint", (hint) => {
      target.value = hint.target;
      // A new hint drops the old timer and gets its full time: after hints at 0 and 400 ms, the
      // wiggle ends at 1000 ms, not at 600.
      clearTimeout(timer);
      timer = setTimeout(() => {
        target.value = null;
      }, WIGGLE_MS);
    });
    // Stops both the listening and a timer still running, so nothing sets the target after the row
    // has gone.
    return () => {
      stop();
      clearTimeout(timer);
    };
  }, []);
  return target.value;
}
