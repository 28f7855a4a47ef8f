/*
 * Provides and initializes the managers that hold the rules of play, in stages. Remote
 * configuration and experiments come first, then the progression managers together with offers and
 * prompts, and the tutorial last. The stages share the services registry: a manager has to be
 * provided before another can look it up there. The player's state must be loaded before
 * initServices, which passes it on to several of them.
 */
import { Log } from "../../core/log";
import { isProvided, provide, services } from "../../core/services";
import { RemoteConfigManager } from "../../core/settings/remoteConfigManager";
import { DuelJourneyManager } from "../../live/journey/duelJourneyManager";
import { InterstitialPlanner } from "../../live/prompts/interstitialPlanner";
import { FtueManager } from "../../match/tutorial/manager";
import { ExperimentManager } from "../../simulation/experiments/experimentManager";
import { gameState } from "../../simulation/gameState";
import { AchievementsManager } from "../../simulation/progression/achievementsManager";
import { CollectionLevelManager } from "../../simulation/progression/collectionLevelManager";
import { LevelManager } from "../../simulation/progression/levelManager";
import { TurnProgressChestManager } from "../../simulation/progression/turnProgressChestManager";
import { RandomManager } from "../../simulation/random";
import { RequirementManager } from "../../simulation/requirements";

export async function initRemoteConfig(): Promise<void> {
  provide("remoteConfig", new RemoteConfigManager());
  services.remoteConfig.init(services.discovery.remoteConfig);
  initRequirements();
  provide("experiments", new ExperimentManager());
  await services.experiments.init();
}

/** The game goes on without remote configuration, but not without these. */
function initRequirements(): void {
  // Remote configuration is a step that may fail, perhaps before it gets here, so initServices
  // calls this again. If the first call succeeded, the check keeps that instance instead of
  // replacing it.
  if (!isProvided("requirements")) provide("requirements", new RequirementManager());
}

export async function initServices(): Promise<void> {
  initRequirements();
  provide("random", new RandomManager());
  provide("collectionLevel", new CollectionLevelManager());
  provide("turnProgressChest", new TurnProgressChestManager());
  provide("levels", new LevelManager());
  provide("duelJourney", new DuelJourneyManager());
  Log.Info("[ServiceLocator] DuelJourneyManager initialized");
  provide("achievements", new AchievementsManager());
  provide("interstitialPlanner", new InterstitialPlanner());

  // The managers created above are all provided before the first init runs, so an init can find
  // the others. From here on they are initialized one after another, and a rejection stops those
  // that follow.
  services.random.init(gameState.player.proto);
  services.turnProgressChest.init();
  services.collectionLevel.setup(gameState.player);
  await services.levels.init();
  services.ugc.init(services.discovery.universalGameConfig);
  await services.achievements.init();
  await services.lto.init();
  Log.Info("[ServiceLocator] LTOManager initialized");
  await services.interstitialPlanner.init();
  Log.Info("[ServiceLocator] InterstitialPlanner initialized");
  // Reached only when the awaited inits above have succeeded.
  services.initialized = true;
  Log.Info("[ServiceLocator] all services initialized");
}

export async function initTutorial(): Promise<void> {
  provide("ftue", new FtueManager());
  // As a step of its own after initServices, this finds the managers of that stage in place.
  await services.ftue.init();
  Log.Info("[ServiceLocator] FtueManager initialized");
}
