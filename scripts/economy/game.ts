// The game without a screen: the real content, commands and managers, under a clock and a chance of our own.
import { encodeContent } from "../../content/archive";
import { readEntries } from "../../content/entries";
import { sources } from "../../content/sources";
import { ContentManager } from "../../src/core/content/contentManager";
import { Log } from "../../src/core/log";
import { Preferences } from "../../src/core/preferences";
import { provide, services } from "../../src/core/services";
import { Loc } from "../../src/core/texts/loc";
import { TimeManager } from "../../src/core/timeManager";
import { FtueManager } from "../../src/match/tutorial/manager";
import { replaceService } from "../../src/platform/replaceService";
import { runtime } from "../../src/platform/runtime";
import type { PlayerCommand } from "../../src/schema/generated/game_pb";
import { createLogDAUCommand, createStartSessionCommand } from "../../src/simulation/commands";
import { gameState } from "../../src/simulation/gameState";
import { Player } from "../../src/simulation/player";
import { AchievementsManager } from "../../src/simulation/progression/achievementsManager";
import { CollectionLevelManager } from "../../src/simulation/progression/collectionLevelManager";
import { LevelManager } from "../../src/simulation/progression/levelManager";
import { TurnProgressChestManager } from "../../src/simulation/progression/turnProgressChestManager";
import { RandomManager, Xorshift } from "../../src/simulation/random";
import { RequirementManager } from "../../src/simulation/requirements";
import { SimulationManager } from "../../src/simulation/simulationManager";
import { setInitialResources } from "../../src/simulation/wallet";

export const MINUTE = 60_000;
export const DAY = 1440 * MINUTE;

/**
 * The one clock of the simulation, in milliseconds. Only createPlayer sets it and only pass moves
 * it, so matches and commands take no time by themselves.
 */
let now = 0;

/** Takes time and chance into our hands: the same seed gives the same player. */
export async function createPlayer(seed: number, birth: number): Promise<void> {
  // Each player gets a new generator, so the draws of the one before have no effect on the next.
  const chance = new Xorshift(seed * 2_654_435_761);
  replaceService(runtime, { now: () => now, random: () => chance.generate() / 2 ** 32 });
  replaceService(Log, { Info: () => {}, Warn: () => {} });
  // The birth must be set before the content is encoded and the player is created, since both read
  // the clock.
  now = birth;
  await Loc.load();
  const content = new ContentManager();
  content.deserializeContentSet(encodeContent(readEntries(sources), now));
  provide("content", content);
  // Nothing is tried out on them, and no event runs.
  provide("experiments", { getVariant: () => 0 } as never);
  // The cast lets an object with a single member stand in for the whole service. Code that calls
  // another member of it fails at run time, not in the type check.
  provide("duelJourney", { getCurDuelJourneyEvent: () => null } as never);
  provide("userAccount", { platform: "ios" } as never);
  provide("time", new TimeManager());
  provide("preferences", new Preferences());
  gameState.player = Player.create(seed, services.time.now);
}

/**
 * Callers use it to fill up a day: 16 matches of 4.5 minutes take 72 minutes, so 1368 more bring
 * the next day to the same hour.
 */
export const pass = (ms: number) => {
  now += ms;
};

/** What the start of the game does each time. It goes on from what the last one has saved. */
export async function startGame(): Promise<void> {
  // The player is a new object from here on. A reference taken before the call still points to the
  // old one, so callers read gameState.player afterwards.
  gameState.player = Player.fromJson(gameState.player.toJson());
  const { player } = gameState;
  provide("time", new TimeManager());
  const simulation = new SimulationManager();
  simulation.persistenceEnabled = false;
  provide("simulation", simulation);
  provide("requirements", new RequirementManager());
  const random = new RandomManager();
  random.init(player.proto);
  provide("random", random);
  const collectionLevel = new CollectionLevelManager();
  provide("collectionLevel", collectionLevel);
  provide("turnProgressChest", new TurnProgressChestManager());
  collectionLevel.setup(player);
  const levels = new LevelManager();
  // Levels, and the tutorial and achievements below, are provided before their init is awaited, so
  // that init can already find them and the services before them.
  provide("levels", levels);
  await levels.init();
  const ftue = new FtueManager();
  provide("ftue", ftue);
  await ftue.init();
  const achievements = new AchievementsManager();
  provide("achievements", achievements);
  await achievements.init();
  setInitialResources(player.proto);
  const today = services.time.dayNumber;
  // The commands come last because run needs the simulation service. This one is left out when the
  // player's saved day is already today; the session command runs at each start.
  if (player.dauDate !== today) await run(createLogDAUCommand(today));
  await run(createStartSessionCommand());
}

/** Nothing that a player does here is ever refused. */
export async function run(command: PlayerCommand) {
  // A refusal comes back as a result and not as an exception. Throwing here stops the simulation
  // at the command that failed, before its numbers go wrong unnoticed.
  const result = await services.simulation.enqueue(command);
  if (!result.successful) throw new Error(`${command.PlayerCommandInternal.case}: ${result.errorMessage}`);
  return result;
}
