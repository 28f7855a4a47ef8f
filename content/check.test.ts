/*
 * Tries the checks on the game's real content: a test changes one template or file, reads the
 * sources again and looks for the fault in what faultsOf returns. This works because the unchanged
 * content has no faults, which the first test makes sure of. Some changes must be refused with an
 * exact message, others must pass without any. The last test encodes the content, decodes it again
 * and looks the templates up as a reader of the archive would.
 */
import { fromBinary } from "@bufbuild/protobuf";
import { describe, expect, it } from "vitest";
import { ContentSetSchema, GrantType, ShopItemViewType } from "../src/schema/generated/game_pb";
import { ET_NAME_TO_ID } from "../src/schema/knownTemplates";
import { encodeContent } from "./archive";
import { faultsOf } from "./check";
import { readEntries } from "./entries";
import { between, chest, coins, diceCards, gems } from "./grants";
import { id, type TemplateName } from "./ids";
import { gamesPlayed } from "./requirements";
import { sources } from "./sources";
import type { Components, Templates } from "./templates";

/** The faults of the game's content with one template changed. */
function faultsWith(name: TemplateName, change: (was: Components) => Components): string[] {
  // The change gets a deep copy, so that it can't alter the sources that the other tests share.
  // What it returns replaces the whole template and isn't merged with it: a change that means to
  // keep the other fields must spread them itself.
  const changed = Object.entries(sources).map(([file, templates]): [string, Templates] => [
    file,
    templates[name] ? { ...templates, [name]: change(structuredClone(templates[name])) } : templates,
  ]);
  // All files are read again, not just the changed one, since a change in one template can show as
  // a fault in another that refers to it.
  return faultsOf(readEntries(Object.fromEntries(changed)));
}

/**
 * The smallest loot table: one roll with one outcome, which holds all the grants given. Used as
 * the whole change, it drops the other rolls of the chest.
 */
const gives = (...grants: ReturnType<typeof chest>[]) => ({
  lootTable: { rolls: [{ outcomes: [{ grants }] }] },
});
/**
 * A catalog with a single item. Its faults begin with its itemId, which is why the messages
 * expected below say "new" after the name of the template.
 */
const sells = (item: object) => ({ shopCatalog: { contents: [{ itemId: "new", ...item }] } });

// A message is made of the file, the name of the template and the fault. The rows spell it out in
// full, so moving a template to another file or rewording a fault means changing its row here.
describe("the builder", () => {
  // The basis for the rest: if this fails, the rows that expect an empty list fail with it,
  // whatever their own change does.
  it("finds no fault in the game's content", () => {
    expect(faultsOf(readEntries(sources))).toEqual([]);
  });

  // Each row has the expected message, the template to change and the change. The message is also
  // the title of the test, through the %s below.
  it.each<[fault: string, TemplateName, (was: Components) => Components]>([
    [
      "content/chests.ts, e_loot_turns_chest_wood: gives whole dice, which nobody delivers",
      "e_loot_turns_chest_wood",
      () => gives({ grantType: GrantType.TileStyleGrant, grantSubjectId: id("e_tile_premium_gem") }),
    ],
    [
      "content/chests.ts, e_loot_turns_chest_wood: names dice that cards can complete",
      "e_loot_turns_chest_wood",
      () => gives(diceCards(1, "e_tile_fruits_pear")),
    ],
    [
      "content/chests.ts, e_loot_turns_chest_gold: contains itself",
      "e_loot_turns_chest_gold",
      () =>
        gives({ grantType: GrantType.LootGrant, loot: gives(chest("e_loot_turns_chest_gold")).lootTable }),
    ],
    [
      "content/chests.ts, e_loot_turns_chest_gold: a random amount from 9 to 3",
      "e_loot_turns_chest_gold",
      () => gives(between(9, 3, coins)),
    ],
    [
      "content/features.ts, e_lobby_pills: featureEtids 4711 is no template",
      "e_lobby_pills",
      () => ({ lobbyPills: { upperLeft: { featureEtids: [4711] } } }),
    ],
    [
      "content/purchases.ts, e_iap_gems_01: no text Shop/pot_of_gold",
      "e_iap_gems_01",
      ({ iap }) => ({ iap: { ...iap, locKeys: { title: "pot_of_gold" } } }),
    ],
    [
      "content/duelJourney.ts, e_duel_journey_local_base: no text Events/toString",
      "e_duel_journey_local_base",
      () => ({ duelJourneyLocal: { bossCharacters: [{ wonText: { sheet: 6, key: "toString" } }] } }),
    ],
    [
      "content/progression.ts, e_collection_level_tuning: has 3 increases for the 4 levels of e_tile_fruits_pear",
      "e_collection_level_tuning",
      ({ collectionLevelTuning }) => ({
        collectionLevelTuning: { ...collectionLevelTuning, collectionLevelIncreases: [1, 1, 1] },
      }),
    ],
    [
      "content/tutorial/firstMatch.ts, e_match_tuning_ftue_01: has lists of targets of different lengths: each is read by the number of the turn",
      "e_match_tuning_ftue_01",
      ({ matchTuning }) => ({
        matchTuning: { ...matchTuning, playerFtueCuratedTargetCellShot2: [{ row: 1, col: 2 }] },
      }),
    ],
    [
      "content/wheels.ts, e_prize_wheel_default: must begin with its largest prize of gems",
      "e_prize_wheel_default",
      ({ prizeWheel }) => ({
        prizeWheel: { ...prizeWheel, tables: [{ items: prizeWheel!.tables![0]!.items!.toReversed() }] },
      }),
    ],
    [
      "content/matches.ts, e_feature_powerup_scan: is paid in e_resource_gold, which is no resource",
      "e_feature_powerup_scan",
      ({ powerup }) => ({ powerup: { ...powerup, costEtid: "e_resource_gold" } }),
    ],
    [
      "content/matches.ts, e_bot_difficulty_default: names no rate of victories for everybody else",
      "e_bot_difficulty_default",
      () => ({ botDifficulty: { tuning: [{ requirements: [gamesPlayed(9)], playerWinRate: 100 }] } }),
    ],
    [
      "content/chests.ts, e_feature_turn_progress_chest: has no chest for a video",
      "e_feature_turn_progress_chest",
      ({ turnProgressChest }) => ({ turnProgressChest: { ...turnProgressChest, shopRvChest: undefined } }),
    ],
    [
      "content/progression.ts, e_collection_level_tuning: has a loot table without a chest",
      "e_collection_level_tuning",
      ({ collectionLevelTuning }) => ({
        collectionLevelTuning: {
          ...collectionLevelTuning,
          rewardCycle: [{ grant: chest("e_loot_collection_chest_wood") }],
        },
      }),
    ],
    [
      "content/matches.ts, e_feature_powerup_bomb: cannot encode field game.PowerupComponent.costAmount to binary: invalid int32: 2.5",
      "e_feature_powerup_bomb",
      ({ powerup }) => ({ powerup: { ...powerup, costAmount: 2.5 } }),
    ],
    [
      "content/offers.ts, e_lto_starter: ends on Wensday, which is no weekday",
      "e_lto_starter",
      ({ lto }) => ({ lto: { ...lto, endTimeDayOfWeek: "Wensday" } }),
    ],
    [
      "content/shop.ts, e_shop_catalog_gems: new shows contents of its own, but gives those of the purchase",
      "e_shop_catalog_gems",
      () => sells({ iapEntityTemplateId: id("e_iap_gems_01"), contents: [gems(500)] }),
    ],
    [
      "content/shop.ts, e_shop_catalog_coins: new is charged for contents that it may not show",
      "e_shop_catalog_coins",
      () =>
        sells({
          viewType: ShopItemViewType.SHOP_VIEW_BUNDLE,
          contents: [coins(80), { ...coins(80), requirements: [gamesPlayed(9)] }],
        }),
    ],
  ])("refuses: %s", (fault, name, change) => {
    // Looks for the one message among others, since a change may cause more than one. Three
    // increases, for example, give a line for each die that isn't exclusive and has another number
    // of levels, and the row names only the pear.
    expect(faultsWith(name, change)).toContain(fault);
  });

  // Cases close to those above that must stay allowed, so that a stricter rule doesn't refuse them
  // by mistake: a cost may be left out or given as an id in digits, a grant may carry its table
  // instead of naming one, and a reward that isn't a loot table needs no chest.
  it.each<[what: string, TemplateName, (was: Components) => Components]>([
    [
      "a power-up without a named price",
      "e_feature_powerup_scan",
      ({ powerup }) => ({ powerup: { ...powerup, costEtid: undefined } }),
    ],
    [
      "a power-up whose price names its resource in digits",
      "e_feature_powerup_scan",
      ({ powerup }) => ({ powerup: { ...powerup, costEtid: String(id("e_resource_swap")) } }),
    ],
    [
      "a chest that brings its own table",
      "e_loot_turns_chest_gold",
      () => gives({ grantType: GrantType.LootTableGrant, loot: gives(coins(9)).lootTable }),
    ],
    [
      "a resource on the way of the collection level",
      "e_collection_level_tuning",
      ({ collectionLevelTuning }) => ({
        collectionLevelTuning: { ...collectionLevelTuning, rewardCycle: [{ grant: gems(20) }] },
      }),
    ],
  ])("takes what the game plays: %s", (_, name, change) => {
    // Here the list must be empty: the change may cause no fault in its own template, nor in any
    // other.
    expect(faultsWith(name, change)).toEqual([]);
  });

  // The two faults that show only across files: a name in ids.ts that no entry has, and a name or
  // id that two entries share.
  it("refuses a template that is missing, and one that two files have", () => {
    const { "wheels.ts": wheels, ...others } = sources;
    // Looks for one message among others again, as the file is taken out with all that it holds.
    expect(faultsOf(readEntries(others))).toContain(
      "content/ids.ts, e_prize_wheel_default: no file says what it is",
    );
    // The copy is added last, so wheels.ts is read first. The fault therefore stands at the copy
    // and points back to wheels.ts.
    expect(faultsOf(readEntries({ ...sources, "copy.ts": wheels! }))).toContain(
      "content/copy.ts, e_prize_wheel_default: content/wheels.ts has e_prize_wheel_default with the id 166257",
    );
  });
});

// Goes by the ids that the game itself knows: a known template that the archive lacks fails here,
// while one that only the archive has goes unnoticed.
it("the archive has every template under its id, its name and its tags", () => {
  const { entityTemplates, index } = fromBinary(ContentSetSchema, encodeContent(readEntries(sources), 0));
  for (const [name, templateId] of Object.entries(ET_NAME_TO_ID)) {
    expect(index?.entityIdToName[templateId]).toBe(name);
    expect(entityTemplates[templateId]?.entityTemplateId).toBe(templateId);
  }
  // Turns the ids under a tag back into names, so that a failure can be read. The result is
  // undefined, not an empty list, for a tag that no template has.
  const tagged = (tag: string) =>
    index?.entityTemplateByTag[tag]?.entityTemplateIds.map((each) => index.entityIdToName[each]);
  // An exact list, unlike the ones below: a second template with a levelConfig would fail here.
  expect(tagged("LevelConfig")).toEqual(["e_level_config_main"]);
  expect(tagged("IAP")).toContain("e_iap_basic_bundle_02");
  // This tag comes from the list of unused resources and not from a component, so one resource
  // that is on the list and one that isn't are tried.
  expect(tagged("Abstract")).toContain("e_resource_star");
  expect(tagged("Abstract")).not.toContain("e_resource_premium_currency");
});
