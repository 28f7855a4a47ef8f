import { readFileSync } from "node:fs";
import { expect, test } from "vitest";
import { upgradePrices } from "../../content/diceSets";
import { sources } from "../../content/sources";
import { services } from "../../src/core/services";
import { GrantType } from "../../src/schema/generated/game_pb";
import { KnownETs } from "../../src/schema/knownTemplates";
import { gameState } from "../../src/simulation/gameState";
import { rollLootTableWithReport } from "../../src/simulation/grants";
import { createPlayer, startGame } from "./game";
import { upgradeDice } from "./habits";
import { live, medians } from "./life";

/** The table of what a player has: for each moment the numbers by their heading. */
function readPromises(): [moment: string, promised: Record<string, number>][] {
  const text = readFileSync("content/CURVE.md", "utf8").split("## What a player has")[1]!;
  const [headings, , ...rows] = text
    .split("\n")
    .filter((line) => line.startsWith("|"))
    .map((line) => line.split("|").map((cell) => cell.trim()));
  return rows.map((cells) => {
    const numbers = cells.map((cell, column) => [headings![column], Number(cell)]);
    return [cells[1]!, Object.fromEntries(numbers.slice(2, -1))];
  });
}

test("no match of the first hour tells of progress ten times", { timeout: 60_000 }, async () => {
  for (let seed = 1; seed <= 10; seed++) {
    for await (const { moment, toasts } of live(seed, "first hour")) {
      expect(toasts, `${moment} of player ${seed}`).toBeLessThan(10);
    }
  }
});

test("new players get on as the curve promises", { timeout: 120_000 }, async () => {
  const found = await medians(5, "first month");
  const promises = readPromises().filter(([moment]) => moment in found);
  expect(promises).toHaveLength(5);
  for (const [moment, promised] of promises) {
    for (const [what, value] of Object.entries(promised)) {
      const tolerance = what === "matches" ? 0 : Math.max(2, value * 0.15);
      const difference = Math.abs(found[moment]![what]! - value);
      expect(difference, `${moment}: ${what}, ${found[moment]![what]}`).toBeLessThanOrEqual(tolerance);
    }
  }
  const { coins, victories, matches } = found["first month"]!;
  expect(coins).toBeLessThan(upgradePrices.at(-1)!);
  expect(victories! / matches!).toBeCloseTo(0.6, 1);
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
