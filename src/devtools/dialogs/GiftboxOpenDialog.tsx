/*
 * Replays the loot of the last test chest as a gift that opens on a tap. The dialog starts with
 * the wrapped gift; unwrapping sets a local signal, which brings the confetti and swaps the button
 * for the list of contents. That list is read from `lastTestLootResult`, and entity ids are turned
 * into readable names through the content service. A tap on the overlay closes it, so the gift and
 * the card keep their own taps to themselves.
 */
import { useSignal } from "@preact/signals";
import { services } from "../../core/services";
import { SfxId } from "../../core/sound/sfxId";
import { Loc } from "../../core/texts/loc";
import { Button } from "../../ui/Button";
import { Card } from "../../ui/Card";
import { humanize } from "../../ui/humanize";
import { FullScreenOverlay } from "../../ui/Overlay";
import { lastTestLootResult } from "../adminHandler";
import type { ToolProps } from "../kit";
import styles from "./GiftboxOpenDialog.module.css";

const SURPRISE_MS = 200;

/** What the last chest held, as a gift to unwrap. The player gets nothing of it. */
export function GiftboxOpenDialog({ open }: ToolProps) {
  const isUnwrapped = useSignal(false);
  const unwrap = (event: Event) => {
    // Without this the same tap would reach the overlay, whose `onTap` closes the dialog before
    // the contents are seen.
    event.stopPropagation();
    isUnwrapped.value = true;
    // A second, later buzz: the button itself already gives a heavy one when it is tapped.
    setTimeout(() => services.haptics.notification(), SURPRISE_MS);
  };
  const close = () => {
    open.value = false;
  };
  return (
    <FullScreenOverlay
      open={open.value}
      label="Giftbox"
      from={90}
      confetti={isUnwrapped.value && 100}
      onTap={close}
    >
      {isUnwrapped.value ? (
        <Contents onClose={close} />
      ) : (
        <Button
          look="plain"
          class={styles.gift}
          aria-label="Tap to open gift"
          sfx={SfxId.GiftOpen}
          haptic="heavy"
          onClick={unwrap}
        >
          <img src="/assets/icon_gift.png" alt="Gift" />
          {Loc.get("PlatformGame", "tap_to_open")}
        </Button>
      )}
    </FullScreenOverlay>
  );
}

function Contents({ onClose }: { onClose: () => void }) {
  // Before any test chest was opened there is no result, and a result may lack either list. Both
  // cases end in empty lists, so the card shows its heading and button with nothing between them.
  const { flattenedResourceGrants = [], otherGrants = [] } = lastTestLootResult ?? {};
  return (
    <Card class={styles.contents} onClick={(event) => event.stopPropagation()}>
      <h2>{Loc.get("PlatformGame", "you_received")}</h2>
      <ul>
        {[...flattenedResourceGrants, ...otherGrants].map(({ grantSubjectId, grantAmount }, index) => (
          <li key={index}>
            🖼️ <span>{grantName(grantSubjectId)}</span> x{grantAmount}
          </li>
        ))}
      </ul>
      <Button look="primary" onClick={onClose}>
        {Loc.get("PlatformGame", "okay")}
      </Button>
    </Card>
  );
}

function grantName(etid: number): string {
  // The prefix goes before the name is made readable, so "e_resource_gold" is passed on as "gold".
  // An id without a name is shown as a number, such as "#42".
  const name = services.content.resolveEntityName(etid);
  return name ? humanize(name.replace(/^e_resource_/, "")) : `#${etid}`;
}
