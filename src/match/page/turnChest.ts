import { signal } from "@preact/signals";
import { pause } from "../../core/pause";
import { services } from "../../core/services";
import { SfxId } from "../../core/sound/sfxId";
import { gameState } from "../../simulation/gameState";
import { playSfx } from "../../ui/pressFeedback";
import { viewTurnChest } from "../rules/turnChest";

/** How the daily chest stands now. */
export function readTurnChest() {
  const { turnProgressChest } = services;
  const { player } = gameState;
  const state = turnProgressChest.isStateExpired(player) ? undefined : player.proto.turnProgressChestState;
  const isCapped = state !== undefined && turnProgressChest.isStateCapped(player);
  return { ...viewTurnChest(turnProgressChest.tuningList, state, isCapped), isCapped };
}

/** The daily chest in the top bar. It shows a ship that was sunk only once the match has time for it. */
export class TurnChest {
  readonly isUnlocked = services.turnProgressChest.isFeatureUnlocked();
  readonly shown = signal(readTurnChest());
  readonly isSwollen = signal(false);

  refresh(): void {
    this.shown.value = readTurnChest();
  }

  /** A chest that is full now is shown full. */
  async animateTurnProgress(): Promise<void> {
    const state = gameState.player.proto.turnProgressChestState;
    if (!this.isUnlocked || !state) return;
    this.isSwollen.value = true;
    playSfx(SfxId.PopupOpen);
    await pause(200);
    this.shown.value = {
      ...this.shown.value,
      progress: state.currentProgress,
      threshold: state.currentThreshold,
    };
    await pause(500);
    this.isSwollen.value = false;
    playSfx(SfxId.PopupClose);
    await pause(200);
  }
}
