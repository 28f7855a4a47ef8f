import type { Grant } from "../../schema/generated/game_pb";
import { gameState } from "../../simulation/gameState";

// What a paid spin of the infinite wheel has won stays with the player until they have decided about it: the page may
// not live to see the wheel stop.

/** As the wheel's command names it. */
export type Prize = Pick<Grant, "grantSubjectId" | "grantAmount">;

export function keepPaidSpin(wheelEtid: number, { grantSubjectId, grantAmount }: Prize): void {
  const { player } = gameState;
  player.setFlag("paid_spin_wheel", wheelEtid);
  player.setFlag("paid_spin_prize", grantSubjectId);
  player.setFlag("paid_spin_amount", grantAmount);
}

/** Of this wheel, or of any. */
export function getPaidSpin(wheel?: number): (Prize & { wheelEtid: number }) | undefined {
  const { paid_spin_wheel: wheelEtid, paid_spin_prize, paid_spin_amount } = gameState.player.proto.flags;
  if (!wheelEtid || (wheel ?? wheelEtid) !== wheelEtid) return;
  return { wheelEtid, grantSubjectId: paid_spin_prize ?? 0, grantAmount: paid_spin_amount ?? 0 };
}

export function forgetPaidSpin(wheel: number): void {
  if (getPaidSpin(wheel)) gameState.player.setFlag("paid_spin_wheel", 0);
}
