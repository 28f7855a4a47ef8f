import { isProvided, services } from "../core/services";
import type { Player as PlayerState } from "../schema/generated/game_pb";

/** Marks the rewards of the levels just reached, for the player to collect. */
export function onCollectionLevelIncreased(state: PlayerState, oldLevel: number, newLevel: number): void {
  if (!isProvided("collectionLevel")) return;
  for (let level = oldLevel + 1; level <= newLevel; level++) {
    const reward = services.collectionLevel.collectionLevelUnlocksByLevel.get(level);
    if (!reward) continue;
    if (reward.tileSetUnlockEtid > 0) {
      // The counter opens the dice set at once; collecting the reward only shows it.
      const { grantSubject, grantAmount } = reward.grant;
      state.counters[grantSubject] = (state.counters[grantSubject] ?? 0) + grantAmount;
    }
    state.collectionLevelThresholdsUncollected[level] = true;
  }
}
