import { id } from "./ids";
import type { Templates } from "./templates";

/** What one unit costs in the shop. Use multipliers that a binary fraction holds exactly, or prices are one off. */
const costsGems = (perUnit: number, atLeast: number) => ({
  conversionOptions: [
    {
      entityTemplateId: id("e_resource_premium_currency"),
      conversionMultiplier: perUnit,
      conversionFloor: atLeast,
    },
  ],
});

export const resources: Templates = {
  e_resource_premium_currency: { resource: { initialValue: 100 } },
  // The coins of the interface: they upgrade dice.
  e_resource_tile_upgrade: { resource: { initialValue: 200, ...costsGems(0.125, 1) } },
  // Re-rolls in stock. None at first, so that the first match teaches the free ones.
  e_resource_swap: { resource: costsGems(10, 10) },
  e_resource_xp: { resource: {} },
  e_resource_collection_level: { resource: {} },

  // Nothing gives or takes these; the player state has room for them.
  e_resource_coin: { resource: {} },
  e_resource_star: { resource: {} },
  e_resource_smarts: { resource: {} },
  e_resource_coin_spray: { resource: {} },
  e_resource_letter_spray: { resource: {} },
  e_resource_bullseye: { resource: {} },
  e_resource_letter_reveal: { resource: {} },
  e_resource_decorate: { resource: {} },
  e_resource_test_regen: { resource: {} },
};

/** Left out of the developers' wallet editor. */
export const unusedResources = Object.keys(resources).slice(5);
