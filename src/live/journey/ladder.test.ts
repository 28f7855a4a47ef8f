/*
 * Checks the path from a configuration's JSON to a finished ladder, with fixed seeds and exact
 * expected values. The parser feeds the generator through levelsOf, so the tests cover both
 * together. The drawn names and pictures depend on the number and order of random draws, and any
 * change to those shows up here.
 */
import { create } from "@bufbuild/protobuf";
import { expect, test } from "vitest";
import { DuelJourneyLocalComponentSchema } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { startTestGame } from "../../simulation/handlers/testGame";
import { parseDuelJourneyConfiguration } from "./journeyConfiguration";
import { generateLadder, pickLevelConfig } from "./ladder";
import { SeededRandom } from "./seededRandom";

const USUAL = KnownETs.BotDifficultyDefault;
const HARD = KnownETs.BotDifficultyDjVeryHard;

const tuning = create(DuelJourneyLocalComponentSchema, {
  botNames: ["Ann", "Ben", "Cleo"],
  bossCharacters: [
    { id: "sal", name: "Salty Sal", botIcon: "SaltySal" },
    { id: "hook", name: "Iron Hook", botIcon: "IronHook" },
  ],
});

/**
 * Boards is filled in because the parser insists on it; a record can override it, as the "no
 * boards" case does.
 */
const levelsOf = (record: object) =>
  parseDuelJourneyConfiguration({ Boards: [], ...record } as Record<string, unknown>)?.levels;

test("a ladder is drawn from the id of its event, the same on every device", () => {
  // Only these two templates exist, so the "forgotten" band fits levels 1 to 5 but resolves to
  // nothing, and the search goes on to the next band.
  startTestGame({ templates: { [USUAL]: {}, [HARD]: {} } });
  const options = levelsOf({
    Levels: [
      {
        PickChance: 100,
        NumLevels: 6,
        BotDifficulties: [
          { MaxLevel: 9, BotDifficultyEtid: "forgotten" },
          { MinLevel: 1, MaxLevel: 3, BotDifficultyEtid: "bot_difficulty_default" },
          { MinLevel: 4, BotDifficultyEtid: "e_bot_difficulty_dj_very_hard" },
        ],
      },
    ],
  })!;
  const ladder = generateLadder(1, options, tuning, tuning.bossCharacters[1]!)!;
  // The boss isn't drawn: Iron Hook stands at index 1 of the list, which gives picture 2.
  expect(ladder.map(({ opponentName, opponentAvatar }) => [opponentName, opponentAvatar])).toEqual([
    ["Ann", 25],
    ["Ben", 8],
    ["Cleo", 24],
    ["Cleo", 6],
    ["Ben", 12],
    ["Iron Hook", 2],
  ]);
  const difficulties = ladder.map(({ botDifficultyEtid }) => botDifficultyEtid);
  // Levels 4 and 5 are hard by their band, which has no upper end; level 6 is hard because it is
  // the boss.
  expect(difficulties).toEqual([USUAL, USUAL, USUAL, HARD, HARD, HARD]);
  expect(ladder.at(-1)?.bossIconId).toBe("IronHook");
});

test("a ladder without names and boss can be climbed all the same", () => {
  startTestGame();
  // With a chance of 0 no roll reaches the option, so it is taken as the first one.
  const options = levelsOf({ Levels: [{ PickChance: 0, NumLevels: 2 }] })!;
  const ladder = generateLadder(7, options, create(DuelJourneyLocalComponentSchema), null)!;
  expect(ladder.map(({ opponentName }) => opponentName)).toEqual(["Opponent 1", "Boss"]);
  expect(ladder[0]).toMatchObject({ botDifficultyEtid: 0, difficultyName: "" });
});

test("chances are parts of a hundred, and the first option takes what they leave", () => {
  const random = new SeededRandom(1);
  expect([random.next(1, 101), random.next(1, 101), random.next(1, 101)]).toEqual([72, 95, 87]);
  // NumLevels is set to the option's index, so the result tells which option was picked.
  const pick = (roll: number, ...chances: number[]) => {
    const options = levelsOf({
      Levels: chances.map((PickChance, index) => ({ PickChance, NumLevels: index })),
    })!;
    return pickLevelConfig(options, { next: () => roll } as never)?.numLevels;
  };
  // 30 - 30 is 0 and takes the first; 31 - 30 leaves 1, which the second takes; 50 - 10 - 10
  // leaves 30, which falls back to the first.
  expect([pick(30, 30, 70), pick(31, 30, 70), pick(50, 10, 10)]).toEqual([0, 1, 0]);
});

// The last column counts the level options that remain; undefined means that the whole
// configuration was refused.
test.each([
  ["numbers written as texts", { Levels: [{ PickChance: "60", NumLevels: "7" }] }, 1],
  [
    "entries that can't be read",
    { Levels: [{ PickChance: "many", NumLevels: 7 }, null, { PickChance: 1, NumLevels: 1 }] },
    1,
  ],
  ["no ladder", { Levels: [{ PickChance: 100 }] }, undefined],
  ["no list of ladders", { Levels: {} }, undefined],
  ["no boards", { Levels: [{ PickChance: 100, NumLevels: 7 }], Boards: null }, undefined],
])("a configuration with %s", (_, record, count) => {
  startTestGame();
  expect(levelsOf(record)?.length).toBe(count);
});
