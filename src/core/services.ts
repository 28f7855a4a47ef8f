/**
 * The managers of the game, by name. Each manager adds its own member beside its class:
 *
 *     declare module "../core/services" { interface Services { match: MatchManager } }
 *
 * and the start-up steps put it in place with `provide`. Read members where they are used, never while a
 * module loads.
 */
export interface Services {
  /** True once every manager has started. */
  initialized: boolean;
  /** False while events are still to be dropped. */
  readonly analyticsReady: boolean;
}

const notLoaded = (name: string) => `ServiceLocator not initialized. ${name} not loaded yet.`;
const notStarted = "ServiceLocator not initialized. Call services.init() first.";

/** What reading a member says before its start-up step has made it, where its class isn't called as it is. */
const whileAbsent: Record<string, string | undefined> = {
  environment: notStarted,
  gameConstants: notStarted,
  userAccount: notStarted,
  discovery: notStarted,
  content: notStarted,
  manifest: notLoaded("Manifest"),
  storage: notLoaded("Storage"),
  simulation: notLoaded("SimulationManager"),
  requirements: notLoaded("RequirementManager"),
  social: notLoaded("SocialManager"),
  match: notLoaded("MatchManager"),
  league: notLoaded("LeagueManager"),
  events: notLoaded("EventManager"),
  remoteConfig: notLoaded("RemoteConfigManager"),
  experiments: notLoaded("ExperimentManager"),
  analytics: notLoaded("AnalyticsManager"),
  orders: notLoaded("OrderManager"),
  iap: notLoaded("IAPManager"),
  session: notLoaded("SessionManager"),
  achievements: notLoaded("AchievementsManager"),
  interstitialPlanner: notLoaded("InterstitialPlanner"),
  compliance: notLoaded("ComplianceManager"),
  collectionLevel: notLoaded("CollectionLevelManager"),
  levels: notLoaded("LevelManager"),
  turnProgressChest: notLoaded("TurnProgressChestManager"),
  random: notLoaded("RandomManager"),
  ftue: notLoaded("FtueManager"),
  duelJourney: notLoaded("DuelJourneyManager"),
  suggestedMatches: notLoaded("SuggestedMatchesManager"),
};

let initialized = false;
let announceStart: () => void;

/** Resolves once every manager has started. */
export const whenInitialized = new Promise<void>((resolve) => {
  announceStart = resolve;
});

const present = {
  get initialized() {
    return initialized;
  },
  set initialized(started) {
    initialized = started;
    if (started) announceStart();
  },
  get analyticsReady() {
    return isProvided("analytics");
  },
} as Services;

export const isProvided = (name: keyof Services) => Object.hasOwn(present, name);

export const services: Services = new Proxy(present, {
  get(_, name: keyof Services) {
    if (isProvided(name) || typeof name === "symbol") return present[name];
    throw new Error(whileAbsent[name] ?? notLoaded(name));
  },
});

/** Puts a manager in its place; before its `init` is awaited, for others may ask it meanwhile. */
export function provide<Name extends keyof Services>(name: Name, manager: Services[Name]): void {
  Object.defineProperty(present, name, { value: manager, configurable: true });
}

/** Takes managers out again, so that one test does not meet those of another. */
export function withdraw(...names: (keyof Services)[]): void {
  for (const name of names) delete (present as Partial<Services>)[name];
}
