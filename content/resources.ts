import { id, type TemplateName } from "./ids";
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

/** The player state has room for them, but nothing gives or takes them. */
export const unusedResources: TemplateName[] = [
  "e_resource_coin",
  "e_resource_star",
  "e_resource_smarts",
  "e_resource_coin_spray",
  "e_resource_letter_spray",
  "e_resource_bullseye",
  "e_resource_letter_reveal",
  "e_resource_decorate",
  "e_resource_test_regen",
];

export const resources: Templates = {
  e_resource_premium_currency: { resource: { initialValue: 100 } },
  // The coins of the interface: they upgrade dice.
  e_resource_tile_upgrade: { resource: { initialValue: 200, ...costsGems(0.125, 1) } },
  // Re-rolls in stock. None at first, so that the first match teaches the free ones.
  e_resource_swap: { resource: costsGems(10, 10) },
  e_resource_xp: { resource: {} },
  e_resource_collection_level: { resource: {} },
  ...Object.fromEntries(unusedResources.map((name) => [name, { resource: {} }])),
};
