import { promptEvery } from "./features";
import { coins, type Grant, gems, swaps } from "./grants";
import { gamesPlayed, opens } from "./requirements";
import type { Templates } from "./templates";

type Slot = [prize: Grant, chance: number, first?: "first spin"];

/** Eight slots, clockwise from the top; the jackpot stands on top. Chances are parts of 64. */
const wheel = (...slots: [Slot, Slot, Slot, Slot, Slot, Slot, Slot, Slot]) => ({
  prizeWheel: {
    picks: 8,
    pickAllInOrder: true,
    tables: [
      {
        items: slots.map(([grant, chance, first]) => ({
          grant,
          chance: chance / 64,
          firstSpinReward: first !== undefined,
        })),
      },
    ],
  },
});

/** What every wheel has, `times` as much of it. */
const usualWheel = (times: number) =>
  wheel(
    [gems(100 * times), 1],
    [coins(50 * times), 16],
    [gems(5 * times), 14],
    [swaps(1 * times), 11],
    [gems(25 * times), 2],
    [coins(100 * times), 9],
    [gems(10 * times), 7, "first spin"],
    [swaps(3 * times), 4],
  );

export const wheels: Templates = {
  e_prize_wheel_default: usualWheel(1),
  // The wheel for a video that pays well; also the gate of the wheel that opens by itself in the lobby.
  e_feature_prize_wheel: {
    ...usualWheel(2),
    feature: opens(gamesPlayed(26)),
    adTuning: promptEvery(4, 1),
  },
  e_prize_wheel_game_finish: usualWheel(1),
  e_prize_wheel_variant_normal: usualWheel(2),
  e_prize_wheel_variant_higcpm: usualWheel(3),
  e_prize_wheel_iap_non_payer: usualWheel(4),
  e_prize_wheel_iap_payer: usualWheel(6),
};
