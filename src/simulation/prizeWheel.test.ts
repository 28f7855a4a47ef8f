/*
 * Checks the prize wheel from its layout up to whole spins. The first tests call the layout, the
 * number sequence and the choice of a slot directly, with fixed inputs whose results can be worked
 * out by hand. The spin tests send commands through a test game and read the prize from the event
 * that comes back, so that they also cover the first prize, forced and avoided prizes, and
 * refusals.
 */
import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { beforeEach, describe, expect, test } from "vitest";
import { services } from "../core/services";
import {
  PrizeWheelComponentSchema,
  type PrizeWheelItem,
  type PrizeWheelItemSchema,
  RequirementType,
} from "../schema/generated/game_pb";
import { createSpinPrizeWheelCommand } from "./commands";
import { NOW, startTestGame } from "./handlers/testGame";
import type { Player } from "./player";
import { chooseWinningPrize, getPrizeWheelItems, seedRandom } from "./prizeWheel";

type ItemInit = MessageInitShape<typeof PrizeWheelItemSchema>;
type WheelInit = MessageInitShape<typeof PrizeWheelComponentSchema>;

const WHEEL = 1;
const GEMS = 2;
const item = (itemId: string, more: ItemInit = {}): ItemInit => ({ itemId, ...more });
const closed = { requirements: [{ requirementType: RequirementType.Unachieveable }] };
const first = { firstSpinReward: true };
const letters = (text: string) => [...text].map((letter) => item(letter));

describe("a wheel", () => {
  let player: Player;
  beforeEach(() => {
    player = startTestGame().player;
  });
  const layOut = (wheel: WheelInit) => {
    const layout = getPrizeWheelItems(create(PrizeWheelComponentSchema, wheel), player, new Date(NOW));
    // Ids are single letters here, so a position in the joined text is also the index of the slot.
    return { ...layout, ids: layout.items.map(({ itemId }) => itemId).join("") };
  };

  // The cut to three comes before the check of requirements: the first table gives a, b and c,
  // then loses b, and d doesn't move up. `picks` counts per table, which is why four prizes
  // remain.
  test("in order has the first prizes of each table, without those that are closed", () => {
    const tables = [
      { items: [item("a"), item("b", closed), item("c"), item("d")] },
      { items: [item("e"), item("f", first)] },
    ];
    expect(layOut({ tables, picks: 3, pickAllInOrder: true })).toMatchObject({
      ids: "acef",
      firstRewardIndex: -1,
    });
  });

  // f is closed and still gets its slot, because the first prize is placed before requirements are
  // looked at. The other four slots are then filled around it, so its index has to be searched for
  // at the end.
  test("in disorder is the same each time, and says where its first prize stands", () => {
    const tables = [{ items: letters("abcd") }, { items: [item("e"), item("f", { ...first, ...closed })] }];
    const wheel = layOut({ tables, picks: 5 });
    expect(wheel).toEqual(layOut({ tables, picks: 5 }));
    expect(new Set(wheel.ids).size).toBe(5);
    expect(wheel.ids.indexOf("f")).toBe(wheel.firstRewardIndex);
    expect(wheel.firstRewardIndex).toBeGreaterThanOrEqual(0);
  });

  // Minimums win over `picks`: two from each table make four slots where three were asked for. A
  // full table or a closed item leaves the wheel short instead: with `maxPicks` 1 the first table
  // gives one prize and the second its two, three in place of four. In the third case the first
  // prize alone fills its table, so b stays out.
  test.each<[WheelInit["tables"], picks: number, slots: string]>([
    [
      [
        { items: letters("abc"), minPicks: 2 },
        { items: letters("de"), minPicks: 2 },
      ],
      3,
      "aadd",
    ],
    [[{ items: letters("abc"), maxPicks: 1 }, { items: letters("de") }], 4, "add"],
    [[{ items: [item("a", first), item("b")], maxPicks: 1 }, { items: letters("d") }], 4, "ad"],
    [[{ items: [item("a"), item("b", closed)] }], 4, "a"],
  ])("keeps to the bounds of its tables (%#)", (tables, picks, slots) => {
    // Only the number of slots per table is fixed here, so each id is reduced to its table and the
    // order is sorted away.
    const tableOf = (id: string) => (id < "d" ? "a" : "d");
    expect([...layOut({ tables, picks }).ids].map(tableOf).sort().join("")).toBe(slots);
  });
});

// Multiplying by 2 ** 31 - 1 and rounding brings back the inner state. The third number comes from
// a product of about 1.5e18, beyond what a double holds exactly, so a rewrite in exact integers
// would fail here and lay out other wheels.
test("its disorder comes from a fixed sequence", () => {
  const random = seedRandom(0);
  expect(Array.from({ length: 4 }, () => Math.round(random() * (2 ** 31 - 1)))).toEqual([
    12345, 1406932606, 654583808, 1358247936,
  ]);
});

test.each([
  { chances: [0.5, 0.25], won: [0, 1, 0] },
  { chances: [0.5, 0, 0], won: [0, 1, 2] },
  { chances: [0.5, 1.5, 0], won: [1, 1, 1] },
])("with chances $chances", ({ chances, won }) => {
  const slots = chances.map((chance) => ({ chance }) as PrizeWheelItem);
  expect([0.3, 0.6, 0.9].map((drawn) => chooseWinningPrize(slots, () => drawn))).toEqual(won);
});

describe("a spin", () => {
  const gems = (grantAmount: number, chance: number, firstSpinReward = false): ItemInit => ({
    grant: { grantSubjectId: GEMS, grantAmount },
    chance,
    firstSpinReward,
  });
  // The two halves use up the whole chance, so the 25 and the empty prize share 0 and can't be
  // drawn. A 25 can therefore only come from the rule for the first spin.
  const items = [gems(5, 0.5), gems(10, 0.5), gems(25, 0, true), item("none")];
  const startWheel = () => {
    const templates = { [WHEEL]: { prizeWheel: { tables: [{ items }], picks: 4, pickAllInOrder: true } } };
    const game = startTestGame({ templates });
    /** Amount of the prize won. */
    const spin = async (force?: number, amount?: number, avoid?: number, avoidQty?: number) => {
      const { modelEvents } = await game.run(
        createSpinPrizeWheelCommand(WHEEL, force, amount, avoid, avoidQty),
      );
      const event = modelEvents[0]?.ModelEventType;
      if (event?.case !== "prizeWheelRewardGranted") throw new Error("nothing won");
      return event.value.prizes[event.value.prizeIndex]?.grant?.grantAmount;
    };
    return { ...game, spin };
  };

  test("wins the first prize first, then by chance, and gives nothing yet", async () => {
    const { player, spin } = startWheel();
    expect(await spin()).toBe(25);
    const won = [];
    for (let count = 0; count < 20; count++) won.push(await spin());
    // Without a compare function `sort` goes by text, which puts 10 before 5.
    expect([...new Set(won)].sort()).toEqual([10, 5]);
    // The first spin and the twenty after it make 21.
    expect(player.proto).toMatchObject({ wallet: {}, counters: { template_1_spins: 21 } });
  });

  // The forced 10 takes the place of the first prize and uses it up, as no 25 follows. No slot has
  // 999, so the later spins fall back to drawing, and with 10 avoided only 5 is left.
  test("wins what it is told to, and not what it is told to avoid", async () => {
    const { spin } = startWheel();
    expect(await spin(GEMS, 10)).toBe(10);
    for (let count = 0; count < 10; count++) expect(await spin(GEMS, 999, GEMS, 10)).toBe(5);
  });

  test("draws a hundred times at most", async () => {
    const { spin } = startWheel();
    await spin();
    // With a fixed roll each new draw lands on the same slot, here the one to avoid. The spin has
    // to give up at some point and hand that prize out, or it would never end.
    services.random.rollExclusive = () => 1;
    expect(await spin(0, 0, GEMS, 5)).toBe(5);
  });

  // A wheel without tables and a template that doesn't exist are refused with different messages.
  test("is refused where there is nothing to win", async () => {
    const templates = { [WHEEL]: { prizeWheel: { picks: 3 } } };
    const { refusal } = startTestGame({ templates });
    expect(await refusal(createSpinPrizeWheelCommand(WHEEL))).toBe("PrizeWheel etid=1 has no prizes");
    expect(await refusal(createSpinPrizeWheelCommand(404))).toBe(
      "PrizeWheel component not found for etid=404",
    );
  });
});
