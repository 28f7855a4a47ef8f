import { readFileSync } from "node:fs";
import { expect, test } from "vitest";
import { upgradePrices } from "../../content/diceSets";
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
