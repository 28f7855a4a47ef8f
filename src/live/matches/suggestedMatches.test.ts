/*
 * Checks which bots are suggested for a match and when there are none. Each test sets up a world
 * with tuned content, hands the manager a list of bots through init and looks at what
 * getSuggestedMatches offers. The choice is random, so the tests compare sets, sorted lists or
 * slices of the first answer and not fixed bots.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { ContentManager } from "../../core/content/contentManager";
import { Log } from "../../core/log";
import { provide, services } from "../../core/services";
import { KnownETs } from "../../schema/knownTemplates";
import { gameState } from "../../simulation/gameState";
import { startTestWorld } from "../../simulation/testWorld";
import { SuggestedMatchesManager } from "./suggestedMatchesManager";

let warnings: string[];
beforeEach(() => {
  warnings = [];
  vi.spyOn(Log, "Warn").mockImplementation((text) => void warnings.push(text));
  // Gives a profile for every id asked for, so each suggestion can be matched with the profile of
  // its own bot.
  const resolveProfiles = async (ids: number[]) => new Map(ids.map((id) => [id, { playerId: id }]));
  provide("social", { resolveProfiles } as never);
});

/**
 * The last argument sets the amount in the feature's unlock requirement. With the default of 0 the
 * feature is open from the start.
 */
const tune = (numActiveGames: number, stats: number[], minimumGames = 0) =>
  startTestWorld({
    templates: {
      [KnownETs.FeatureSuggestedMatches]: {
        suggestedMatches: { numActiveGames, stats },
        feature: {
          requirements: { unlock: [{ requirementType: 100, checkType: 4, checkAmount: minimumGames }] },
        },
      },
    },
  });

// Seven bots are offered and five are wanted. With four backgrounds the fifth suggestion starts
// over, as 4 % 4 is 0, and shares the first one's. The two stats alternate, so the first two
// suggestions always show both, and sorting them makes the shuffled order irrelevant.
test("suggestions fill the lobby up to its number of matches, and go once they are played", async () => {
  tune(5, [1000, 7]);
  const manager = new SuggestedMatchesManager();
  await manager.init([1, 2, 3, 4, 5, 6, 7]);
  const all = manager.getSuggestedMatches(0);
  expect(new Set(all.map(({ botId }) => botId)).size).toBe(5);
  expect(new Set(all.map(({ backgroundId }) => backgroundId))).toEqual(new Set([1, 2, 3, 4]));
  expect(all[4]!.backgroundId).toBe(all[0]!.backgroundId);
  expect(
    all
      .slice(0, 2)
      .map(({ stat, statSheet }) => `${statSheet}.${stat}`)
      .sort(),
  ).toEqual(["Game.SuggestedMatchStat_BingoRate", "PlatformGame.SuggestedMatchStat_7"]);
  expect(all.every(({ botId, profile }) => profile?.playerId === botId)).toBe(true);

  // With 3 matches running there is room for 5 - 3 = 2.
  expect(manager.getSuggestedMatches(3)).toEqual(all.slice(0, 2));
  // Known opponents are taken out before the list is cut, so the next suggestion moves up and
  // there are still two.
  expect(manager.getSuggestedMatches(3, [all[0]!.botId])).toEqual(all.slice(1, 3));
  // More matches than the lobby holds means no room, not a negative count that would cut from the
  // end of the list.
  expect(manager.getSuggestedMatches(6)).toEqual([]);
  manager.removeSuggestedMatch(all[0]!.botId);
  expect(manager.getSuggestedMatches(3)).toEqual(all.slice(1, 3));
});

// In the last case the number 0 falls back to 3, which two bots can't fill. Whatever the reason,
// init must not throw, and exactly one warning is given.
test.each([
  ["without content of their own", () => startTestWorld(), "template e_feature_suggested_matches not found"],
  ["without anything to say", () => tune(3, []), "no stats configured"],
  ["with too few bots", () => tune(0, [0]), "not enough bots (2 < 3)"],
])("there are none %s", async (_, prepare, reason) => {
  prepare();
  const manager = new SuggestedMatchesManager();
  await manager.init([1, 2]);
  expect([manager.initialized, manager.getSuggestedMatches(0)]).toEqual([false, []]);
  expect(warnings).toEqual([`[SuggestedMatches] ${reason}`]);
});

test("content that comes after the bots is waited for, and a locked feature shows nothing", async () => {
  tune(3, [0], 1);
  const { content } = services;
  // A fresh manager has nothing loaded, so init can't choose yet and returns without suggestions.
  // The loaded one is put back below, before the game counts as started.
  provide("content", new ContentManager());
  const manager = new SuggestedMatchesManager();
  await manager.init([1, 2, 3]);
  expect(manager.initialized).toBe(false);
  provide("content", content);
  services.initialized = true;
  // The postponed choice isn't part of the promise that init returned, so the test has to watch
  // for its result.
  await vi.waitUntil(() => manager.initialized);
  expect(manager.getSuggestedMatches(0)).toEqual([]);
  // The lock is checked at each call and not when the bots are chosen. One played game therefore
  // opens the feature without another init.
  gameState.player.playerStats.gamesPlayed = 1;
  expect(manager.getSuggestedMatches(0)).toHaveLength(3);
});
