import { signal } from "@preact/signals";
import { Log } from "../../core/log";
import { pause, within } from "../../core/pause";
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import { attributionKit } from "../../platform/attributionKit";
import { device } from "../../platform/device";

declare module "../../core/services" {
  interface Services {
    idfa: IdfaManager;
  }
}

/** In the order of the system's own numbers, which are kept as a player flag too. */
const statuses = ["not_determined", "restricted", "denied", "authorized", "not_applicable"] as const;
export type TrackingStatus = (typeof statuses)[number];

export const idfaStatusToInt = (status: TrackingStatus): number => statuses.indexOf(status);

/** The system itself knows only the first four. */
export const attIntToStatus = (answer: number): TrackingStatus =>
  statuses.slice(0, 4)[answer] ?? "not_determined";

interface SoftPromptToggle {
  show(): void;
  hide(): void;
}

let softPrompt: SoftPromptToggle | undefined;

/** The application draws the explanation that stands behind the system's question. */
export function registerSoftPromptToggle(toggle: SoftPromptToggle): void {
  softPrompt = toggle;
}

const TAG = "[IdfaManager]";
const TEST_PROMPT_MS = 3000;
/** The kit may never answer, and the whole start waits for it. */
const PATIENCE_MS = 5000;
/** A player who thinks for longer finds the game behind the question. */
const LONGEST_QUESTION_MS = 60_000;

/** May the game follow the player across apps? Only iOS asks them. */
export class IdfaManager {
  private readonly current = signal<TrackingStatus>("not_determined");

  get status(): TrackingStatus {
    return this.current.value;
  }

  async init(): Promise<TrackingStatus> {
    Log.Info(`${TAG} init() starting — platform=${device.platform}`);
    this.current.value = await this.getNativeStatus();
    if (this.status === "not_applicable") {
      Log.Info(`${TAG} not iOS — skipping ATT prompt`);
      return this.status;
    }
    Log.Info(`${TAG} current ATT status: ${this.status}`);
    if (this.status === "not_determined") await this.askPlayer();
    else Log.Info(`${TAG} ATT already resolved: ${this.status} — skipping prompt`);
    return this.status;
  }

  private async askPlayer(): Promise<void> {
    if (softPrompt) Log.Info(`${TAG} showing soft prompt backdrop...`);
    else Log.Warn(`${TAG} no soft prompt toggle registered — skipping`);
    softPrompt?.show();
    Stats.Count(StatsAction.att_prompt);
    await within(LONGEST_QUESTION_MS, this.hearAnswer());
    if (!softPrompt) return;
    softPrompt.hide();
    Log.Info(`${TAG} soft prompt dismissed`);
  }

  /** A late answer counts too. */
  private async hearAnswer(): Promise<void> {
    const status = await requestAuthorization();
    this.current.value = status;
    Log.Info(`${TAG} ATT result: ${status}`);
    const result = { [StatsProp.status]: status, [StatsProp.accepted]: status === "authorized" };
    Stats.Count(StatsAction.att_native_result, result);
    Stats.Count(StatsAction.att_result, result);
  }

  /** Asks the system, and never the player. */
  async getNativeStatus(): Promise<TrackingStatus> {
    if (device.platform !== "ios") return "not_applicable";
    try {
      return attIntToStatus((await within(PATIENCE_MS, attributionKit.getTrackingAuthorization())) ?? 0);
    } catch (error) {
      Log.Warn(`${TAG} getAppTrackingAuthorizationStatus threw: ${error}`);
      return "not_determined";
    }
  }

  async showPromptForTesting(): Promise<void> {
    if (!softPrompt) {
      Log.Warn(`${TAG} no soft prompt toggle registered`);
      return;
    }
    Log.Info(`${TAG} showing soft prompt for testing...`);
    softPrompt.show();
    await pause(TEST_PROMPT_MS);
    softPrompt.hide();
    Log.Info(`${TAG} soft prompt dismissed (test mode)`);
  }
}

async function requestAuthorization(): Promise<TrackingStatus> {
  try {
    const answer = await attributionKit.requestTrackingAuthorization();
    if (answer === undefined) Log.Warn(`${TAG} Adjust.requestAppTrackingAuthorization unavailable`);
    return attIntToStatus(answer ?? 0);
  } catch (error) {
    Log.Warn(`${TAG} requestAppTrackingAuthorization threw: ${error}`);
    return "denied";
  }
}
