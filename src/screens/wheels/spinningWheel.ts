import { signal } from "@preact/signals";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { ImpactStyle } from "../../core/sound/hapticsManager";
import { SfxId } from "../../core/sound/sfxId";
import type { Prize } from "../../live/prompts/paidSpin";
import { runtime } from "../../platform/runtime";
import type { Grant, PlayerCommandResult, PrizeWheelItem } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { createSpinPrizeWheelCommand } from "../../simulation/commands";
import { gameState } from "../../simulation/gameState";
import { getPrizeWheelItems } from "../../simulation/prizeWheel";

const TURNS = 4;
const DURATION_MS = 3500;

export interface SpinOptions {
  avoid?: Prize;
  /** Where the wheel stops, if it still has that prize. */
  force?: Prize;
  deliver?: (prize: Grant) => Promise<boolean>;
}

/** A wheel as it stands before the player: its slots clockwise, the first on top while the angle is 0. */
export class SpinningWheel {
  readonly slots = signal<PrizeWheelItem[]>([]);
  /** In degrees. The slot at this angle is the one that the pointer shows. */
  readonly angle = signal(0);
  readonly isSpinning = signal(false);

  constructor(
    private readonly etid: number,
    /** Puts the most gems on top, under the sign of the jackpot. */
    private readonly jackpotFirst = false,
  ) {
    const wheel = services.content.getTemplateById(etid)?.components.prizeWheel;
    if (wheel) this.lay(getPrizeWheelItems(wheel, gameState.player, services.time.now).items);
    else Log.Warn(`[PrizeWheel] No PrizeWheelComponent found for etid=${etid}`);
  }

  /**
   * Returns the slot on which the wheel has stopped; nothing when it didn't turn. What is paid for is delivered before
   * it turns, for the page may not live to see it stop.
   */
  async spin({ avoid, force, deliver }: SpinOptions = {}): Promise<PrizeWheelItem | undefined> {
    if (this.isSpinning.peek() || this.slots.peek().length === 0) return;
    this.isSpinning.value = true;
    try {
      const command = createSpinPrizeWheelCommand(
        this.etid,
        force?.grantSubjectId,
        force?.grantAmount,
        avoid?.grantSubjectId,
        avoid?.grantAmount,
      );
      const result = await services.simulation.enqueue(command);
      const { prizes, prizeIndex } = readOutcome(result);
      const won = prizes[prizeIndex];
      if (!won) {
        Log.Warn(`[PrizeWheel] Spin command failed: ${result.errorMessage}`);
        return;
      }
      if (deliver && won.grant && !(await deliver(won.grant))) return;
      // The command has laid out the wheel for itself. Should the two ever differ, the player sees the one that counts.
      this.lay(prizes);
      await this.turnTo(this.slots.peek().indexOf(won));
      return won;
    } finally {
      this.isSpinning.value = false;
    }
  }

  private lay(items: PrizeWheelItem[]): void {
    const slots = [...items];
    const gems = ({ grant }: PrizeWheelItem) =>
      grant?.grantSubjectId === KnownETs.PremiumCurrency ? grant.grantAmount : 0;
    const jackpot = slots.reduce((best, slot, index) => (gems(slot) > gems(slots[best]!) ? index : best), 0);
    if (this.jackpotFirst && jackpot > 0) [slots[0], slots[jackpot]] = [slots[jackpot]!, slots[0]!];
    this.slots.value = slots;
  }

  private async turnTo(index: number): Promise<void> {
    const { haptics, sounds } = services;
    const share = 360 / this.slots.peek().length;
    const from = this.angle.peek() % 360;
    const to = index * share + TURNS * 360;
    const begun = runtime.monotonic();
    let sector = -1;
    haptics.selectionStart();
    sounds.playSfx(SfxId.ChestAppear);
    for (let passed = 0; passed < 1; ) {
      await nextFrame();
      passed = Math.min((runtime.monotonic() - begun) / DURATION_MS, 1);
      this.angle.value = from + (to - from) * (1 - (1 - passed) ** 3);
      const reached = Math.floor((this.angle.peek() % 360) / share);
      if (reached === sector) continue;
      sector = reached;
      haptics.selectionChanged();
      sounds.playSfx(SfxId.WheelTick);
    }
    haptics.selectionEnd();
    haptics.impact(ImpactStyle.Heavy);
    sounds.playSfx(SfxId.AwardPopup);
  }
}

const nextFrame = () => new Promise((resolve) => requestAnimationFrame(resolve));

function readOutcome({ modelEvents }: PlayerCommandResult) {
  for (const { ModelEventType: event } of modelEvents) {
    if (event.case === "prizeWheelRewardGranted") return event.value;
  }
  return { prizes: [], prizeIndex: 0 };
}
