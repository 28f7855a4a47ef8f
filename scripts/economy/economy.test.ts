/*
 * Holds simulated players and bots against the tables of content/CURVE.md, which readPromises
 * takes out of the Markdown, and against bounds written here. Players come from live, which stops
 * at a moment, or from play, which goes on day after day until the loop breaks off. The tests
 * share one global gameState and one set of services, which createPlayer and startGame replace, so
 * each test makes its own player before it looks at anything.
 */
import { readFileSync } from "node:fs";
import { expect, test } from "vitest";
import { upgradePrices } from "../../content/diceSets";
import { templateIds } from "../../content/ids";
import { sources } from "../../content/sources";
import { services } from "../../src/core/services";
import { playBotMatch } from "../../src/match/rules/playMatch";
import { getShotsFiredBy } from "../../src/match/rules/shots";
import { readBotSetup, readMatchConfig } from "../../src/match/tuning";
import { runtime } from "../../src/platform/runtime";
import { GrantType } from "../../src/schema/generated/game_pb";
import { KnownETs } from "../../src/schema/knownTemplates";
import { isFeatureOpen } from "../../src/simulation/featureGate";
import { gameState } from "../../src/simulation/gameState";
import { rollLootTableWithReport } from "../../src/simulation/grants";
import { SETS_UNLOCKED } from "../../src/simulation/progression/collectionTrack";
import { createPlayer, startGame } from "./game";
import { upgradeDice } from "./habits";
import { live, medians, play } from "./life";

/** The curve's table under this heading: for each row its name, and the numbers by their column. */
function readPromises(heading: string): [name: string, promised: Record<string, number>][] {
  // The section ends at the next heading of the same rank. If the heading is not there, the second
  // split is called on undefined and throws, so a renamed section fails the test.
  const text = readFileSync("content/CURVE.md", "utf8").split(`## ${heading}\n`)[1]!.split("\n## ")[0]!;
  const [headings, , ...rows] = text
    .split("\n")
    .filter((line) => line.startsWith("|"))
    .map((line) => line.split("|").map((cell) => cell.trim()));
  return rows.map((cells) => {
    const numbers = cells.map((cell, column) => [headings![column], Number(cell)]);
    // A line begins and ends with a bar, so "| a | 5 |" splits into an empty cell, a, 5 and
    // another empty cell. The slice drops the first, the name and the last, and leaves the 5.
    return [cells[1]!, Object.fromEntries(numbers.slice(2, -1))];
  });
}

test("no match of the first hour tells of progress ten times", { timeout: 60_000 }, async () => {
  for (let seed = 1; seed <= 10; seed++) {
    // The toasts are the highest count of one match so far, so the look after match 13 also covers
    // the matches between the looks.
    for await (const { moment, toasts } of live(seed, "first hour")) {
      expect(toasts, `${moment} of player ${seed}`).toBeLessThan(10);
    }
  }
});

test("new players get on as the curve promises", { timeout: 120_000 }, async () => {
  const found = await medians(5, "first month");
  const promises = readPromises("What a player has").filter(([moment]) => moment in found);
  // There are five moments up to the first month. Without this count, a row whose name matches no
  // moment would drop out of the filter unnoticed.
  expect(promises).toHaveLength(5);
  for (const [moment, promised] of promises) {
    for (const [what, value] of Object.entries(promised)) {
      // Small numbers may be off by 2, larger ones by 15 percent: 10 allows 2, and 100 allows 15.
      // The matches must be exact.
      const tolerance = what === "matches" ? 0 : Math.max(2, value * 0.15);
      const difference = Math.abs(found[moment]![what]! - value);
      expect(difference, `${moment}: ${what}, ${found[moment]![what]}`).toBeLessThanOrEqual(tolerance);
    }
  }
  const { coins, victories, matches } = found["first month"]!;
  expect(coins).toBeLessThan(upgradePrices.at(-1)!);
  // One digit means less than 0.05 away, so between 0.55 and 0.65.
  expect(victories! / matches!).toBeCloseTo(0.6, 1);
});

test("bots play as well as the curve promises, and hit twice in a row", { timeout: 60_000 }, async () => {
  await createPlayer(1, Date.now());
  await startGame();
  const { playerStats } = gameState.player;
  const config = readMatchConfig();
  const difficulties = ["default", "default", "dj_easy", "dj_medium", "dj_hard", "dj_very_hard"];
  const promises = readPromises("Victories");
  expect(promises).toHaveLength(difficulties.length);
  for (const [row, [opponent, { victories }]] of promises.entries()) {
    // The first two rows share the default difficulty, and the games played set them apart. Rows
    // and difficulties are paired by index, so both must keep the same order.
    playerStats.gamesPlayed = row === 0 ? 2 : 3;
    const setup = readBotSetup(`e_bot_difficulty_${difficulties[row]}`, config);
    const matches = Array.from({ length: 500 }, () => playBotMatch(runtime.random, config, setup));
    // Of 500 matches, a fifth of the count is the percentage: 300 won give 60.
    const won = matches.filter(({ winner }) => winner === "player").length / 5;
    expect(Math.abs(won - victories!), `${opponent}: ${won}`).toBeLessThan(6);
    const hittingOn = matches.filter(({ state }) => {
      const shots = getShotsFiredBy(state, state.players[1]!.playerId);
      // The outcomes are joined without a gap, so the pattern needs two hits in direct succession.
      return /(impact){2}/.test(shots.map(({ outcome }) => outcome).join(""));
    });
    expect(hittingOn.length, opponent).toBeGreaterThan(250);
  }
});

/** What a player can tell from one another: features, dice sets, and lists of daily goals. */
function countWhatIsOpen(): number {
  const { achievements } = services;
  const features = [
    KnownETs.FeatureEvents,
    KnownETs.FeatureLto,
    KnownETs.FeatureDuelJourney,
    KnownETs.FeaturePrizeWheel,
  ].filter((feature) => isFeatureOpen(feature));
  const groups = achievements.getAllGroups().filter(({ etid }) => achievements.areGroupRequirementsMet(etid));
  return features.length + groups.length + gameState.player.getCounter(SETS_UNLOCKED);
}

test("three or four matches a day bring something new every third day", { timeout: 60_000 }, async () => {
  for (let seed = 1; seed <= 3; seed++) {
    await createPlayer(seed, Date.UTC(2026, 0, 5, 19));
    let open = 0;
    let newsOn = 0;
    for await (const { day } of play((day) => 4 - (day % 2))) {
      if (day === 14) break;
      // This comes before the current match can move newsOn. After news on day 0 the next must
      // come by day 3, as the first match of day 4 fails here.
      expect(day - newsOn, `days since the last news of player ${seed}, on day ${day}`).toBeLessThan(4);
      if (countWhatIsOpen() > open) newsOn = day;
      open = countWhatIsOpen();
    }
  }
});

test.each([2, 3, 8])("with %i matches a day, both daily goals are reached on most days", async (perDay) => {
  await createPlayer(1, Date.UTC(2026, 0, 5, 19));
  const goals = templateIds.e_achievement_group_daily_goals;
  let reached = 0;
  for await (const { day, matches } of play(() => perDay)) {
    if (day === 24) break;
    // On the first days the goals don't know yet how much somebody plays.
    const isEvening = day >= 4 && matches % perDay === 0;
    // Days 4 to 23 count, 20 in all, and each once: only after a day's last match is the total a
    // multiple of perDay.
    if (isEvening && services.achievements.areAllGroupAchievementsComplete(goals)) reached++;
  }
  expect(reached, "of 20 days").toBeGreaterThan(16);
});

test.each([
  ["with", true],
  ["without", false],
])(
  "whoever has all dice at their best %s trophies has no use for coins and cards",
  async (_, hasTrophies) => {
    await createPlayer(1, Date.now());
    await startGame();
    const { player } = gameState;
    const { content, collectionLevel } = services;
    for (const { proto, components } of content.getTemplatesByTag("TileStyle")) {
      const { isExclusiveTile, numTileParts } = components.tileStyle!;
      if (hasTrophies || !isExclusiveTile) player.grantTilePart(proto.entityTemplateId, numTileParts, 1);
    }
    const openChests = () =>
      Object.keys(sources["chests.ts"]!)
        .filter((name) => /_(turns|collection)_chest_/.test(name))
        .flatMap((name) => content.getTemplateByName(name)?.components.lootTable ?? [])
        .map((table) => {
          const loot = rollLootTableWithReport(player, table, 1, services.time.now, "LootTable");
          return new Set(
            loot.map((grant) => grant.grantType === GrantType.ResourceGrant && grant.grantSubjectId),
          );
        });

    // All but one upgrade, and then that one.
    player.setResourceValue(KnownETs.TileUpgrade, 49 * 1200 - 1);
    await upgradeDice();
    const before = openChests();
    expect(before).toHaveLength(6);
    for (const loot of before) expect([...loot]).toContain(KnownETs.TileUpgrade);
    // This replaces what is left of the coins and does not add to it, so the balance of 0 below
    // means that the last upgrade took exactly this sum.
    player.setResourceValue(KnownETs.TileUpgrade, 800);
    await upgradeDice();
    expect(player.getWalletBalance(KnownETs.TileUpgrade)).toBe(0);
    for (const loot of openChests()) {
      expect([...loot]).toContain(KnownETs.Swap);
      expect([...loot]).not.toContain(KnownETs.TileUpgrade);
    }
    const last = collectionLevel.collectionLevelUnlocks.at(-1)!.collectionLevelThreshold;
    const level = player.getWalletBalance(KnownETs.CollectionLevel);
    expect(level - last).toBe(hasTrophies ? 3 : -2);
  },
);
