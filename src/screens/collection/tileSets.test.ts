/*
 * Checks how content and player state become the sections of the collection and the details of a
 * die. `startCollection` starts a game with the same small world of six dice and four sets, and
 * only the player differs. Calling it again within a test shows the same content to another
 * player.
 */
import type { MessageInitShape } from "@bufbuild/protobuf";
import { beforeAll, expect, test } from "vitest";
import { Loc } from "../../core/texts/loc";
import { type PlayerSchema, RequirementCheckType, RequirementType } from "../../schema/generated/game_pb";
import { startTestGame } from "../../simulation/handlers/testGame";
import { buildTileDetail, buildTileSetSections } from "./tileSets";

beforeAll(() => Loc.load());

const [RED, BLUE, SECRET, FREE, PEAR, GEM] = [1, 2, 3, 4, 5, 6] as const;
const atLeast = (checkSubject: string, checkAmount: number) => ({
  requirementType: RequirementType.CounterRequirement,
  checkSubject,
  checkAmount,
  checkType: RequirementCheckType.GreaterThanOrEqualTo,
});
/**
 * Two prices for three levels: 100 from level 1 to 2, 300 from 2 to 3.
 */
const upgradeLevels = [100, 300].map((tileUpgradeCurrencyCost) => ({ tileUpgradeCurrencyCost }));

function startCollection(player: MessageInitShape<typeof PlayerSchema> = {}) {
  const world = {
    templates: {
      [RED]: { tileStyle: { numTileParts: 10, upgradeLevels } },
      [BLUE]: { tileStyle: { numTileParts: 2, upgradeLevels } },
      [SECRET]: { tileStyle: { visibleRequirements: [atLeast("secrets", 1)] } },
      [FREE]: { tileStyle: { isDefaultTile: true } },
      [PEAR]: { tileStyle: {} },
      [GEM]: { tileStyle: { isExclusiveTile: true } },
      11: { tileSet: { tileStyleEtids: [PEAR], requirementSet: { unlock: [atLeast("sets", 1)] } } },
      12: { tileSet: { tileStyleEtids: [RED, 404, BLUE, SECRET, FREE], sortPriority: 5 } },
      13: { tileSet: { tileStyleEtids: [GEM], sortPriority: 1, isPremiumSet: true } },
      14: { tileSet: { tileStyleEtids: [FREE] } },
    },
    tags: { TileSet: [11, 12, 13, 14] },
    player,
  };
  // Three entries make 3 the highest level; `buildTileDetail` uses their number, not their values.
  startTestGame(world, {
    collectionLevel: { collectionLevelTuning: { collectionLevelIncreases: [1, 1, 2] } },
  });
}

const listed = () =>
  buildTileSetSections().map(({ etid, unlocked, tiles }) => [etid, unlocked, tiles.map((tile) => tile.etid)]);

test("free dice come first and locked sets last; trophies and secrets show to who has them", () => {
  startCollection();
  // FREE is listed by sets 12 and 14, so it comes twice. Set 14 has no other dice and falls away,
  // 404 has no template, SECRET needs a counter, and the premium set 13 needs an owned die.
  expect(listed()).toEqual([
    [0, true, [-1, FREE, FREE]],
    [12, true, [RED, BLUE]],
    [11, false, [PEAR]],
  ]);
  startCollection({
    counters: { sets: 1 },
    cosmeticsState: { tileStates: { [GEM]: { level: 1 }, [SECRET]: { level: 1 } } },
  });
  // All sets are open now, so priority decides: 11 names none and comes before 13 with 1 and 12
  // with 5.
  expect(listed().slice(1)).toEqual([
    [11, true, [PEAR]],
    [13, true, [GEM]],
    [12, true, [RED, BLUE, SECRET]],
  ]);
});

test("who has put nothing on plays with the white die", () => {
  const equipped = () =>
    buildTileSetSections().flatMap(({ tiles }) =>
      tiles.filter((tile) => tile.equipped).map(({ etid }) => etid),
    );
  // Without a stored choice the equipped etid counts as 0, and everything up to 0 means the white
  // die.
  startCollection();
  expect(equipped()).toEqual([-1]);
  startCollection({ cosmeticsState: { equippedTileEtid: RED, tileStates: { [RED]: { level: 1 } } } });
  expect(equipped()).toEqual([RED]);
});

// Each row gives the dice, their stored level with 0 for none, and the part of the detail that
// matters. RED at level 1 costs `upgradeLevels[0]`, 100; at level 3 no upgrade is left and the
// cost is 0. A missing die is described at level 1, but without a price.
test.each<[string, number, level: number, object]>([
  [
    "missing",
    RED,
    0,
    { owned: false, partsOwned: 9, partsNeeded: 10, levelName: "Level 1 Basic", upgradeCost: 0 },
  ],
  ["new", RED, 1, { owned: true, maxLevel: false, upgradeCost: 100 }],
  ["upgraded", RED, 2, { levelName: "Level 2 Glowing", maxLevel: false, upgradeCost: 300 }],
  ["at their best", RED, 3, { levelName: "Level 3 Shiny", maxLevel: true, upgradeCost: 0 }],
  ["trophies", GEM, 1, { maxLevel: true, levelName: "Level 1 Basic" }],
  ["free", FREE, 1, { maxLevel: true, levelName: "" }],
  ["white", -1, 0, { owned: true, equipped: true, maxLevel: true, levelName: "" }],
])("dice that are %s say what can be done with them", (_, etid, level, detail) => {
  const tileStates = level > 0 ? { [etid]: { level } } : {};
  startCollection({ cosmeticsState: { tileStates, tilePartsByTileEtid: { [RED]: 9 } } });
  expect(buildTileDetail(etid)).toMatchObject(detail);
  // 11 is a tile set, not a tile.
  expect(buildTileDetail(11)).toBeUndefined();
});
