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

/** What reading a member says before its start-up step has made it. */
const whileAbsent: Record<string, string> = {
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

const present = new Set<string>();

let initialized = false;
let announceStart: () => void;

/** Resolves once every manager has started. */
export const whenInitialized = new Promise<void>((resolve) => {
  announceStart = resolve;
});

export const services = {
  get initialized() {
    return initialized;
  },
  set initialized(started) {
    initialized = started;
    if (started) announceStart();
  },
} as Services;

Object.defineProperty(services, "analyticsReady", { get: () => present.has("analytics") });
for (const [member, message] of Object.entries(whileAbsent)) clear(member, message);

function clear(member: string, message: string) {
  Object.defineProperty(services, member, {
    configurable: true,
    get() {
      throw new Error(message);
    },
  });
}

/** Puts a manager in its place; before its `init` is awaited, for others may ask it meanwhile. */
export function provide<Name extends keyof Services>(name: Name, manager: Services[Name]): void {
  Object.defineProperty(services, name, { value: manager, configurable: true, enumerable: true });
  present.add(name);
}

export const isProvided = (name: keyof Services) => present.has(name);

/** Takes managers out again, so that one test does not meet those of another. */
export function withdraw(...names: (keyof Services)[]): void {
  for (const name of names) {
    present.delete(name);
    if (name in whileAbsent) clear(name, whileAbsent[name]!);
    else delete (services as Partial<Services>)[name];
  }
}
