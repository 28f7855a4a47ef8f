/*
 * Tests the bot at two scales: bounds that must hold over hundreds of whole matches, and exact
 * results of single turns from prepared states. playMany runs the matches through playBotMatch,
 * while take builds a bot and plays one turn with it. The last group checks the plain functions
 * that choose the win rate and the planned number of turns.
 */
import { create } from "@bufbuild/protobuf";
import { describe, expect, it } from "vitest";
import { BotDifficultyComponentSchema, BotTuningTurnsComponentSchema } from "../../schema/generated/game_pb";
import { type BotSetup, botWantsToWin, createBot, getBotTargetWinRate, playBotTurn } from "./bot";
import { resolveTargetRange } from "./botStrategies";
import { boardCells, cellsEqual } from "./fleet";
import { getMatchConfig } from "./matchConfig";
import { isPlayerDefeated, removeDamagedCell } from "./matchFleets";
import { playBotMatch } from "./playMatch";
import { fireShot, getShotsFiredBy, getTurnsOf } from "./shots";
import { BOT, ME, seededRandom, startMatch } from "./testMatch";

const config = { ...getMatchConfig(), freeRerollsPerTurn: 1 };
const modes = [0, 1, 2].map((variant) => getMatchConfig(undefined, variant));

function playMany(count: number, setup: Partial<BotSetup> = {}, mode = config) {
  // One generator serves all matches of a run; a new one for each would start every match from the
  // same seed.
  const random = seededRandom(7);
  return Array.from({ length: count }, () => playBotMatch(random, mode, setup));
}

describe("over many matches", () => {
  it.each([40, 50])("the player wins the %i percent that the difficulty wants", (target) => {
    const random = seededRandom(target);
    let won = 0;
    for (let played = 0; played < 500; played++) {
      // Each result feeds into the next match: as soon as the player's share is above the target,
      // the bot plays to win.
      const wantsToWin = botWantsToWin(target, played, won);
      if (playBotMatch(random, config, { wantsToWin }).winner === "player") won++;
    }
    // Of 500 matches, won / 5 is the percentage. For a target of 40, between 191 and 209 wins
    // pass.
    expect(Math.abs(won / 5 - target)).toBeLessThan(2);
  });

  it("a bot lets no run of hits or misses grow beyond its limits", () => {
    const difficulty = create(BotDifficultyComponentSchema, {
      maxConsecutiveImpacts: 2,
      maxConsecutiveMisses: 5,
    });
    for (const { state } of playMany(300, { difficulty })) {
      const outcomes = getShotsFiredBy(state, BOT).map((shot) => (shot.outcome === "impact" ? "+" : "-"));
      // Runs of exactly two hits or five misses are allowed, so the pattern looks for three and
      // six. Near misses count as misses here, as they do in the bot's streaks.
      expect(outcomes.join("")).not.toMatch(/\+{3}|-{6}/);
    }
  });

  it("a bot that keeps to a plan wins after as many turns as planned", () => {
    const tuning = create(BotTuningTurnsComponentSchema, {
      matches: [{ matchMin: 1, matchMax: 3, turnsMin: 20, turnsMax: 24 }],
    });
    // Match number 2 falls into the listed range of 1 to 3. Only matches that the bot won count,
    // since the others end when the player is done.
    const turns = playMany(500, { turnTarget: { tuning, matchNumber: 2 } })
      .filter(({ winner }) => winner === "opponent")
      .map(({ state }) => getTurnsOf(state, BOT).length)
      .sort((a, b) => a - b);
    expect(turns.at(-1)).toBeLessThanOrEqual(24);
    // The lower bound is checked on the median because hits are drawn by chance, and a single
    // match may end sooner.
    expect(turns[Math.floor(turns.length / 2)]).toBeGreaterThanOrEqual(20);
  });

  // wantsToWin raises the bot's hit rate, so the player is saved only by neverWins, which a target
  // of 100 sets.
  it.each(modes)("a bot against whom everybody is to win never does (%o)", (mode) => {
    const matches = playMany(200, { targetWinRate: 100, wantsToWin: true }, mode);
    expect(matches.every(({ winner }) => winner === "player")).toBe(true);
  });
});

describe("a bot's turn", () => {
  // The default state is made anew for each call, so turns build on each other only when a state
  // is passed. Spreading runs the generator to its end, and a null shot reads as "pass".
  const take = (bot: Partial<BotSetup>, mode = config, state = startMatch()) => {
    const created = createBot({ playerId: BOT, targetId: ME, random: seededRandom(1), ...bot });
    return [...playBotTurn(state, created, mode, () => 0)].map((shot) => shot?.outcome ?? "pass");
  };

  it("brings what the script says, or nothing", () => {
    const state = startMatch();
    const curatedResults = ["nearMiss", "hit", "none"];
    const turns = curatedResults.map(() => take({ curatedResults }, config, state));
    // The number of turns already taken picks the script entry, which is why all three share one
    // state. "none" maps to no outcome, so no cell is found and the turn passes.
    expect(turns).toEqual([["nearMiss"], ["impact"], ["pass"]]);
    expect(state.turns.at(-1)).toMatchObject({ playerId: BOT, passed: true });
  });

  it("fires at a repaired cell again only when no other is left, and can win then", () => {
    const state = startMatch();
    const [repaired, last] = [0, 1].map((col) => ({ row: 1, col: col + 1 }));
    const cells = boardCells(config.boardSize).filter((cell) => !cellsEqual(cell, last!));
    // Every cell but the last is shot at, including the one that is repaired next. The bot's first
    // turn can then only take the last cell.
    for (const cell of cells) fireShot(state, BOT, cell, config, 0);
    removeDamagedCell(state, ME, repaired!);
    take({}, config, state);
    expect(getShotsFiredBy(state, BOT).at(-1)!.cell).toEqual(last);
    // With no untouched cell left, the repaired one is the only candidate, and it would win. A bot
    // that never wins therefore passes; the next one hits it, whatever outcome its strategy wants.
    expect(take({ targetWinRate: 100 }, config, state)).toEqual(["pass"]);
    expect(take({}, config, state)).toEqual(["impact"]);
    expect(isPlayerDefeated(state, ME)).toBe(true);
  });

  it("ends a chain of hits when the run has grown long enough, also over several turns", () => {
    const state = startMatch();
    state.botHitStreak = 3;
    state.botMissStreak = 9;
    const difficulty = create(BotDifficultyComponentSchema, { maxConsecutiveImpacts: 4 });
    // The streak of 3 is below 4, and 9 misses force an impact. That makes 4, so the chained
    // second shot is aimed beside the ships. Under the default difficulty's name the strategy's
    // limit would be 3, and the first shot wouldn't be an impact.
    expect(take({ difficulty, difficultyName: "hard" }, modes[2], state)).toEqual(["impact", "miss"]);
    expect(state).toMatchObject({ botHitStreak: 0, botMissStreak: 1 });
  });
});

describe("the difficulty", () => {
  it("takes the first target that suits the player, or else the first", () => {
    const newcomers = { requirements: [{ checkSubject: "newcomer" }], playerWinRate: 100 };
    const open = create(BotDifficultyComponentSchema, { tuning: [newcomers, { playerWinRate: 60 }] });
    const closed = create(BotDifficultyComponentSchema, { tuning: [newcomers] });
    expect(getBotTargetWinRate(open, () => true)).toBe(100);
    expect(getBotTargetWinRate(open, () => false)).toBe(60);
    // No entry applies here, so the first one is used although its requirement isn't met.
    expect(getBotTargetWinRate(closed, () => false)).toBe(100);
    expect(getBotTargetWinRate(undefined, () => true)).toBeNull();
  });

  it("makes a bot play to win only above the target", () => {
    // Without any games there is no rate to compare. 3 of 5 is exactly 60 percent and not above
    // it; 4 of 5 is 80.
    expect([botWantsToWin(60, 0, 0), botWantsToWin(60, 5, 3), botWantsToWin(60, 5, 4)]).toEqual([
      false,
      false,
      true,
    ]);
  });

  it("plans hard matches in a cycle, after those that are listed", () => {
    const tuning = create(BotTuningTurnsComponentSchema, {
      matches: [{ matchMin: 1, matchMax: 10, turnsMin: 8, turnsMax: 10 }],
      loopStartMatch: 11,
      loopBaseDuration: 3,
      loopBaseTurnsMin: 20,
      loopHardDuration: 1,
      loopHardTurnsMin: 15,
    });
    // Match 10 is still listed. The cycle from 11 on has 3 + 1 matches: 11 and 13 are at positions
    // 0 and 2, 14 at the hard position 3, and 15 starts over at 0.
    const planned = [10, 11, 13, 14, 15].map((match) => resolveTargetRange(tuning, match)[0]);
    expect(planned).toEqual([8, 20, 20, 15, 20]);
  });
});
