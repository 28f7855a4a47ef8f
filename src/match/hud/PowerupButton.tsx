/*
 * Draws the button of one power-up and turns a press into a match event, provided that using it
 * makes sense and can be paid for. A press is judged in a fixed order: a refusal is explained in a
 * brief text, an affordable use goes ahead, and anything else opens the shop. Scan and repair
 * start with a click, but a bomb starts as soon as the pointer goes down, so that it can be
 * dragged off the button in one movement.
 */
import { useContext } from "preact/hooks";
import { Loc } from "../../core/texts/loc";
import { openShopDialog } from "../../live/dialogRequests";
import { useHighlight } from "../../ui/FtueHighlightable";
import { impact, useJuicyButton } from "../../ui/pressFeedback";
import { Picture } from "../../ui/Reward";
import { RESOURCE_ICONS } from "../../ui/resourceIcons";
import { emitMatchEvent } from "../events";
import { GamePageContext, type MatchSession } from "../page/matchSession";
import { getRepairableDamagedCells } from "../rules/matchFleets";
import type { PowerupKind } from "../rules/powerups";
import styles from "./PowerupButton.module.css";
import { canAfford, priceOf, usesLeft } from "./powerupPrice";
import { tapOn } from "./tapOn";
import { useBriefText } from "./useBriefText";

const text = (key: string) => Loc.get("Game", key);

const BUTTONS = {
  scan: { icon: "/assets/korvane/ScanIcon.png", id: "ScanButton", haptic: "light" },
  repair: { icon: "/assets/korvane/RepairIcon.png", id: "RepairButton", haptic: "medium" },
  bomb: { icon: "/assets/korvane/BombIcon.png", id: "BombButton", haptic: "medium" },
} as const;

export const powerupIcons = Object.values(BUTTONS).map(({ icon }) => icon);

export function PowerupButton({ kind }: { kind: PowerupKind }) {
  const match = useContext(GamePageContext);
  const { icon, id, haptic } = BUTTONS[kind];
  const isBomb = kind === "bomb";
  const place = useHighlight<HTMLDivElement>(id);
  // The bomb goes without this press feedback, though its button can still be used.
  const button = useJuicyButton<HTMLButtonElement>({ haptic, disabled: isBomb });
  const [tooltip, say] = useBriefText();
  // This sets `aria-disabled` and not `disabled`, so a press still arrives and the player is told
  // why nothing happens.
  const isExhausted = usesLeft(match, kind) <= 0;

  const press = (use: () => void) => {
    // The refusal is asked for before the price, so nobody is sent to the shop for a power-up that
    // would be of no use now.
    const refusal = refusalOf(match, kind);
    if (refusal) {
      say(text(refusal));
      impact("medium");
    } else if (canAfford(match, kind)) {
      window.__ftueEmit?.("ButtonClicked", id);
      use();
    } else openShopDialog();
  };
  const carryBomb = (event: PointerEvent) => {
    // Further fingers are ignored, so a second touch can't start another bomb.
    if (!event.isPrimary) return;
    event.preventDefault();
    // The pointer's id goes along with the event, so whoever carries the bomb on can tell this
    // pointer from others.
    const { clientX: x, clientY: y, pointerId } = event;
    press(() => emitMatchEvent("bombDragStart", { x, y, pointerId, fromButton: true }));
  };
  return (
    <div ref={place} class={styles.place}>
      <div role="status">{tooltip && <p class={styles.tooltip}>{tooltip}</p>}</div>
      <button
        ref={button}
        type="button"
        class={`${styles.powerup} ${isBomb && match.told.bombState.value.active ? styles.active : ""}`}
        aria-disabled={isExhausted}
        data-buys
        onPointerDown={isBomb ? carryBomb : undefined}
        onClick={({ detail, currentTarget }) => {
          // A click's `detail` counts presses of a pointer and is 0 when it comes from the
          // keyboard. That is how a bomb's click is told from the one that follows `carryBomb`.
          if (kind !== "bomb") press(() => emitMatchEvent(CLICKS[kind]));
          // A finger has done it already.
          else if (detail === 0) tapOn(currentTarget);
        }}
      >
        <img src={icon} alt="" draggable={false} />
        <span>{text(kind)}</span>
        <Price match={match} kind={kind} isExhausted={isExhausted} />
      </button>
    </div>
  );
}

/**
 * The bomb has no entry, so the check for its kind has to come before the lookup.
 */
const CLICKS = { scan: "scanClick", repair: "repairClick" } as const;

/** Why using it now would be of no use: the key of a text. */
function refusalOf(match: MatchSession, kind: PowerupKind): string | undefined {
  if (usesLeft(match, kind) <= 0) return "powerup_no_uses_left";
  // This is asked at the moment of a press, so the state is read without subscribing to it.
  const state = match.state.peek();
  // Without a state nothing counts as damaged, and a repair is refused.
  const isDamaged = state !== null && getRepairableDamagedCells(state, match.myId).length > 0;
  return kind === "repair" && !isDamaged ? "repair_nothing" : undefined;
}

function Price({
  match,
  kind,
  isExhausted,
}: {
  match: MatchSession;
  kind: PowerupKind;
  isExhausted: boolean;
}) {
  const { costAmount } = priceOf(match, kind);
  // Being used up goes before being free: a power-up that costs 0 but has no uses left doesn't
  // read as free.
  if (isExhausted) return <em class={styles.exhausted}>{text("powerup_uses_left_zero")}</em>;
  if (costAmount <= 0) return <em class={styles.free}>{text("free")}</em>;
  return (
    <em>
      <Picture src={RESOURCE_ICONS.gem} />
      {costAmount}
    </em>
  );
}
