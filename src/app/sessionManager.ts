import { onlyTheTime } from "../core/discoveryManager";
import { Log } from "../core/log";
import { shared } from "../core/once";
import { pause } from "../core/pause";
import { services } from "../core/services";
import { DAY_MS } from "../core/timeUnits";
import { appState } from "../platform/appState";
import { runtime } from "../platform/runtime";
import { createBankSessionTimeCommand, createStartSessionCommand } from "../simulation/commands";
import { gameState } from "../simulation/gameState";
import { playerChanges } from "../simulation/playerChanges";

declare module "../core/services" {
  interface Services {
    session: SessionManager;
  }
}

const BANK_INTERVAL_MS = 60_000;
const CLOCK_INTERVAL_MS = 3000;
const CLOCK_RETRY_MS = 60_000;
/** Whoever stays away for so long finds the game started anew, with today's settings and content. */
const SUSPEND_RELOAD_MS = 15 * 60_000;

/** Follows the player as they leave and come back, and counts the time that they play. */
export class SessionManager {
  private suspended = true;
  /** By the device's clock, and by the one that the player can't set. */
  private left?: { at: number; tick: number };
  private bankTimer?: ReturnType<typeof setInterval>;
  private clockTimer?: ReturnType<typeof setInterval>;
  private subscriptions: (() => void)[] = [];

  async init(): Promise<void> {
    this.subscriptions = [
      await appState.onSuspend(() => this.onSuspend()),
      await appState.onResume(() => this.onResume()),
    ];
    this.startSession();
    // Nobody tells a page that stays in sight while the device sleeps.
    this.clockTimer = setInterval(() => this.checkClock(), CLOCK_INTERVAL_MS);
    Log.Info("[SessionManager] initialized");
  }

  startSession(): void {
    if (!gameState.isPlayerLoaded) return;
    this.suspended = false;
    gameState.sessionStartedAt = services.time.nowMs;
    start("startSession command", () => services.simulation.enqueue(createStartSessionCommand()));
    // From now on a device on which the game was left open knows that the player is here.
    start("save on start", () => services.simulation.forceSaveNow());
    start("bid floor reset", () => services.rtbf.resetSession());
    start("app open event", () => services.adMediation.axon.trackAxonAppOpen());
    this.clearBadgeOnResume();
    this.startBankInterval();
  }

  onSuspend(): void {
    this.left = { at: runtime.now(), tick: runtime.monotonic() };
    this.bankSession();
    this.suspended = true;
    this.stopBankInterval();
    start("ad flush on suspend", () => services.adMediation.flushInventory());
    if (services.localNotifications.initialized) {
      start("doFullSchedule on suspend", () => services.localNotifications.doFullSchedule());
    }
    start("save on suspend", () => services.simulation.forceSaveNow());
  }

  onResume(): void {
    if (isElsewhere()) return;
    const { at, tick } = this.left ?? { at: runtime.now(), tick: runtime.monotonic() };
    this.left = undefined;
    const ticked = runtime.monotonic() - tick;
    const away = Math.max(runtime.now() - at, ticked);
    if (away >= SUSPEND_RELOAD_MS) {
      startAnew("suspended", away);
      return;
    }
    start("ad reload on resume", () => services.adMediation.reloadAllAds());
    this.startSession();
    this.checkClock();
    // The player may have gone on with another device.
    start("match refresh", () => services.match.refreshMatches());
    start("Freecash reward check", () => services.freecash.checkAndGrantReward());
  }

  /**
   * For a page that is never out of sight: events, offers and settings come with a start, and run out. Answers whether
   * the game starts anew, for which the backend must be there and the player still in the lobby.
   */
  async startAnewDaily(isInLobby: () => boolean): Promise<boolean> {
    const age = runtime.monotonic();
    if (age < DAY_MS || !services.network.isOnline) return false;
    const { loadedSuccessfully } = await services.discovery.discover(
      services.gameConstants.appId,
      onlyTheTime,
    );
    if (!loadedSuccessfully || isElsewhere() || !isInLobby()) return false;
    this.bankSession();
    startAnew("open", age);
    return true;
  }

  private checkClock(): void {
    const isNeeded = !this.suspended && !isElsewhere() && services.time.mayHaveStood;
    if (isNeeded && services.network.isOnline) start("clock check", this.setClock);
  }

  /** Time that the player has slept through isn't played, and after much of it the game starts anew. */
  private readonly setClock = shared(async () => {
    const { time, discovery } = services;
    const { currentTimeNano } = await discovery.discover(services.gameConstants.appId, onlyTheTime);
    // Until this is over nobody asks again.
    if (!currentTimeNano) return pause(CLOCK_RETRY_MS);
    this.bankSession();
    const before = time.nowMs;
    time.synchronize(currentTimeNano);
    const slept = time.nowMs - before;
    if (slept >= SUSPEND_RELOAD_MS) {
      // A device may wake without anybody there, while another one is played on.
      await services.simulation.findOutWhoPlays();
      return isElsewhere() ? undefined : startAnew("suspended", slept);
    }
    gameState.sessionStartedAt += slept;
    gameState.player.setSessionTime(time.now);
  });

  bankSession(): void {
    if (this.suspended || !gameState.isPlayerLoaded) return;
    start("bankSession command", () => services.simulation.enqueue(createBankSessionTimeCommand()));
  }

  clearBadgeOnResume(): void {
    services.pushNotifications.clearBadge();
    start("ClearBadgeCommand on resume", async () => {
      if (services.social.initialized) await services.social.clearBadge();
    });
  }

  startBankInterval(): void {
    this.stopBankInterval();
    let seen = playerChanges.peek();
    this.bankTimer = setInterval(() => {
      if (seen !== playerChanges.peek()) this.bankSession();
      // While nobody plays here, another device may be in use: it is looked for, and not told anything new.
      else start("look for other devices", () => services.simulation.findOutWhoPlays());
      seen = playerChanges.peek(); // banking is a change too
    }, BANK_INTERVAL_MS);
  }

  stopBankInterval(): void {
    clearInterval(this.bankTimer);
  }

  dispose(): void {
    this.bankSession();
    this.stopBankInterval();
    clearInterval(this.clockTimer);
    for (const end of this.subscriptions.splice(0)) end();
    Log.Info("[SessionManager] disposed");
  }
}

/** Whoever goes on with the player keeps them until somebody asks for them here. */
const isElsewhere = () => services.simulation.stopped === "elsewhere";

function startAnew(state: "suspended" | "open", ms: number): void {
  Log.Info(`[SessionManager] ${state} for ${Math.round(ms / 1000)}s — reloading app`);
  appState.restart();
}

/** Nobody waits for what is started here, and what fails keeps nothing else from being done. */
function start(what: string, work: () => unknown): void {
  (async () => work())().catch((error) => Log.Warn(`[SessionManager] ${what} failed: ${error}`));
}
