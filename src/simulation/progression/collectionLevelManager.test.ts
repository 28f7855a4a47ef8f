/*
 * Checks which rewards stand at which collection levels, and how cards become dice and dice become
 * levels. The first tests call `buildCollectionTrack` directly with small tunings and compare
 * thresholds or rewards. The others run commands in a game from `startCollection`: a chest is a
 * loot table with a single grant of cards, the manager books those on the player, and completed
 * dice raise the collection level. The manager reads templates and the player's level in `setup`,
 * so the game has to be started before that call.
 */
import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { expect, test } from "vitest";
import {
  CollectionTilePartGrantType as Chance,
  CollectionLevelTuningComponentSchema,
  GrantType,
  RequirementCheckType,
  RequirementType,
} from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { createClaimCollectionLevelCommand, createRewardGrantsCommand } from "../commands";
import { reportedGrants } from "../grants";
import { startTestGame } from "../handlers/testGame";
import { CollectionLevelManager } from "./collectionLevelManager";
import { buildCollectionTrack } from "./collectionTrack";

/**
 * Init shapes let a case name just the fields it cares about; `create` fills in the defaults.
 * Without `dynamicThresholds` the track therefore ends at the last listed threshold.
 */
type Tuning = MessageInitShape<typeof CollectionLevelTuningComponentSchema>;

const { CollectionLevel, CollectionLevelTuning, TileUpgrade: COINS } = KnownETs;
const SET = 100;
const rewardCycle = ["wood", "gold"].map((chestType) => ({ chestType, grant: {} }));

/**
 * `tuning` is spread last, so that a case can replace the reward cycle, as `rewardCycle: []` does.
 * A set has an empty `chestType`, which is why `||` falls through to its id.
 */
const track = (tuning: Tuning, collectionLevel = 0, sets = new Map<number, number>()) =>
  buildCollectionTrack(
    create(CollectionLevelTuningComponentSchema, { rewardCycle, ...tuning }),
    sets,
    collectionLevel,
  ).map((reward) => [reward.collectionLevelThreshold, reward.chestType || reward.tileSetUnlockEtid]);

test.each<[string, Tuning, Map<number, number>, unknown[]]>([
  ["chests and a set of dice", {}, new Map([[1, SET]]), ["wood", SET, "gold"]],
  ["a chest where no set is left", {}, new Map(), ["wood", "gold", "wood"]],
  ["sets only", { rewardCycle: [] }, new Map([[1, SET]]), [SET]],
])("on the way of the collection level wait %s", (_, tuning, sets, rewards) => {
  // Level 10 is the one place for a set. With a set at hand, levels 5, 10 and 20 give wood, the
  // set and gold, so a set uses up no turn of the chest cycle. Without one, level 10 falls to the
  // next chest; without a cycle, 5 and 20 give nothing.
  const levels = { initialThresholds: [5, 10, 20], setsUnlockedByCollectionLevelVariant: { 10: true } };
  expect(track({ ...levels, ...tuning }, 0, sets).map(([, reward]) => reward)).toEqual(rewards);
});

test.each<[string, Tuning["dynamicThresholds"], level: number, first: number[], last: number]>([
  ["at least a hundred levels ahead", [{ frequency: 25 }], 430, [20, 45, 70], 545],
  [
    "at other distances from a cap on",
    [{ frequency: 10, cap: 40 }, { frequency: 50 }],
    0,
    [20, 30, 40, 90],
    540,
  ],
  ["nowhere without a distance", [{ frequency: 0 }], 0, [20], 20],
])("the way goes on %s", (_, dynamicThresholds, level, first, last) => {
  // From level 430 the way must reach 530: steps of 25 from 20 pass 520 and end at 545. In the
  // second case the cap ends the steps of 10 at 40, and steps of 50 then pass 490 and end at 540,
  // the first level not below 500.
  const levels = track({ initialThresholds: [20], dynamicThresholds }, level).map(([threshold]) => threshold);
  expect(levels.slice(0, first.length)).toEqual(first);
  expect(levels.at(-1)).toBe(last);
});

const [BLUE, RED, PEAR, TROPHY, CHEST] = [1, 2, 3, 4, 5] as const;
const cards = (grantAmount: number, grantSubjectId = 0) => ({
  grantType: GrantType.TilePartGrant,
  grantSubjectId,
  grantAmount,
});

/** Two sets of dice: blue and red are open, the pear opens with collection level 4. */
function startCollection({ chance = Chance.CollectionTilePartGrantType_Even, chest = cards(1) } = {}) {
  const collectionLevel = new CollectionLevelManager();
  // `numTileParts` is the number of cards that complete the dice.
  const dice = (numTileParts: number) => ({ tileStyle: { numTileParts } });
  // The amount of 1 makes this the first set on the track. It lands on level 4, since level 1
  // isn't marked for sets and gets the chest.
  const secondSet = {
    requirementType: RequirementType.CounterRequirement,
    checkSubject: "collection_set_unlocked",
    checkAmount: 1,
    checkType: RequirementCheckType.GreaterThanOrEqualTo,
  };
  const game = startTestGame(
    {
      templates: {
        [CollectionLevel]: { resource: {} },
        [COINS]: { resource: {} },
        [CollectionLevelTuning]: {
          collectionLevelTuning: {
            collectionLevelIncreases: [2],
            initialThresholds: [1, 4],
            setsUnlockedByCollectionLevelVariant: { 4: true },
            rewardCycle: [{ chestType: "wood", grant: { grantSubjectId: CHEST } }],
            tilePartGrantType: chance,
          },
        },
        [SET]: { tileSet: { tileStyleEtids: [BLUE, RED] } },
        [SET + 1]: { tileSet: { tileStyleEtids: [PEAR], requirementSet: { unlock: [secondSet] } } },
        [SET + 2]: { tileSet: { tileStyleEtids: [TROPHY], isPremiumSet: true } },
        [BLUE]: dice(1),
        [RED]: dice(3),
        [PEAR]: dice(9),
        [TROPHY]: dice(1),
        [CHEST]: { lootTable: { rolls: [{ outcomes: [{ grants: [chest] }] }] } },
      },
      tags: { TileSet: [SET, SET + 1, SET + 2] },
    },
    { collectionLevel },
  );
  collectionLevel.setup(game.player);
  const openChest = () =>
    game.run(createRewardGrantsCommand([{ grantType: GrantType.LootTableGrant, grantSubjectId: CHEST }]));
  const held = () => game.player.cosmeticsState?.tilePartsByTileEtid;
  return { ...game, collectionLevel, openChest, held };
}

test("cards complete dice, dice raise the collection level, and the level opens the next set", async () => {
  const { player, collectionLevel, openChest, held, run } = startCollection();
  // The draws are random but the outcome isn't: owned dice get no more lots, so four cards must
  // fill blue (1) and red (3). Two completed dice at 2 levels each make 4, which reaches both
  // thresholds.
  for (let chests = 0; chests < 4; chests++) await openChest();
  expect(held()).toEqual({ [BLUE]: 1, [RED]: 3 });
  expect(player.getWalletBalance(CollectionLevel)).toBe(4);
  expect(collectionLevel.getClaimableCount(player)).toBe(2);
  // The pear's set is open before anything has been claimed, and with blue and red owned and the
  // trophy premium, the card can only be a pear.
  await openChest();
  expect(held()).toMatchObject({ [PEAR]: 1 });

  const { PlayerCommandResultInternal: shown } = await run(createClaimCollectionLevelCommand(1));
  expect(shown.value).toMatchObject({ grants: [cards(1, PEAR)] });
  expect(held()).toMatchObject({ [PEAR]: 2 });
  expect(collectionLevel.getClaimableCount(player)).toBe(1);
});

test.each([
  ["once each, when all are alike", Chance.CollectionTilePartGrantType_Even, 2],
  ["until all are complete, when most are missing", Chance.CollectionTilePartGrantType_New, 4],
])("one chest gives cards of the same dice %s", async (_, chance, given) => {
  // Nine cards are more than there are lots. Even makes one lot each for blue and red, so 2 cards
  // are given; New makes 1 and 3 lots, so 4. The other cards lapse.
  const { openChest, held } = startCollection({ chance, chest: cards(9) });
  await openChest();
  expect(Object.values(held() ?? {}).reduce((sum, count) => sum + count)).toBe(given);
});

test("cards of chosen dice are given as they are, also without a chest", async () => {
  const { player, held, run } = startCollection();
  // The trophy belongs to a premium set, which the draw leaves out, but a grant that names its
  // dice skips the draw.
  await run(createRewardGrantsCommand([cards(1, TROPHY)]));
  expect(held()).toEqual({ [TROPHY]: 1 });
  expect(player.cosmeticsState?.tileStates[TROPHY]?.level).toBe(1);
});

test("a chest shows the dice that it was made for, but not to who has them", async () => {
  const { player, run } = startCollection({ chest: cards(1, TROPHY) });
  player.proto.collectionLevelThresholdsUncollected = { 1: true };
  const shown = async () => reportedGrants(await run(createClaimCollectionLevelCommand(1)));
  expect(await shown()).toMatchObject([cards(1, TROPHY)]);
  // The first claim used up the entry, so it is put back. By now the trophy is owned, and the same
  // chest has nothing new to report.
  player.proto.collectionLevelThresholdsUncollected = { 1: true };
  expect(await shown()).toEqual([]);
});

test("who has all dice gets coins for a card", async () => {
  const { player, openChest } = startCollection();
  // Nine cards are enough even for the pear, and an increase of 0 keeps the collection level out
  // of the result.
  for (const dice of [BLUE, RED, PEAR]) player.grantTilePart(dice, 9, 0);
  await openChest();
  expect(player.getWalletBalance(COINS)).toBe(10);
});
