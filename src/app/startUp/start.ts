/*
 * Runs the whole start of the game and reports how it ended. The first managers are put into the
 * registry, then the executor works through the start-up steps while a timer copies the newest
 * progress to the loading view. The result is stored in either case; success is tracked and
 * counted, while failure brings up a failure screen and a panic count. The managers must be
 * provided before runStartUp, because steps use several of them without creating them.
 */
import { setInitResults } from "../../core/initResults";
import { LocalNotificationManager } from "../../core/notifications/localNotificationManager";
import { PushNotificationManager } from "../../core/notifications/pushNotificationManager";
import { Preferences } from "../../core/preferences";
import { provide, services } from "../../core/services";
import { UniversalGameConfig } from "../../core/settings/universalGameConfig";
import { HapticsManager } from "../../core/sound/hapticsManager";
import { SoundManager } from "../../core/sound/soundManager";
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import { TimeManager } from "../../core/timeManager";
import { LTOManager } from "../../live/offers/ltoManager";
import { FtueEventBus } from "../../match/tutorial/eventBus";
import { AdMediationManager } from "../../monetization/ads/adMediationManager";
import { RtbfManager } from "../../monetization/ads/bidFloors/rtbfManager";
import { AdjustManager } from "../../monetization/attribution/adjustManager";
import { IdfaManager } from "../../monetization/consent/idfaManager";
import { FreecashManager } from "../../monetization/offerWall/freecashManager";
import { showStartUpFailure, startUpView } from "../startUpView";
import { DependencyExecutor, type InitProgress, type InitRunResult } from "./executor";
import { AccountDeletedError } from "./identifyUser";
import { startUpSteps } from "./steps";

/** Those that are there from the first moment on, whatever becomes of the start. */
export function provideFirstManagers(): void {
  // These are only constructed here. Their inits follow in the steps that need them: the
  // preferences in loadUserPreferences, for example, and the offers in initServices.
  provide("time", new TimeManager());
  provide("sounds", new SoundManager());
  provide("haptics", new HapticsManager());
  provide("pushNotifications", new PushNotificationManager());
  provide("localNotifications", new LocalNotificationManager());
  provide("preferences", new Preferences());
  provide("adMediation", new AdMediationManager());
  provide("rtbf", new RtbfManager());
  provide("ugc", new UniversalGameConfig());
  provide("adjust", new AdjustManager());
  provide("ftueEvents", new FtueEventBus());
  provide("idfa", new IdfaManager());
  provide("lto", new LTOManager());
  provide("freecash", new FreecashManager());
}

/** Nobody reads faster, and drawing each step would take longer than most of them. */
const LOOK_MS = 250;

/** Answers whether the game can be played. */
export async function runStartUp(): Promise<boolean> {
  const executor = new DependencyExecutor();
  // The order of adding matters, since steps that become ready together start in the order of the
  // list.
  for (const step of startUpSteps) executor.add(step);
  let newest: InitProgress | undefined;
  // Does nothing until the executor has reported for the first time, so the view keeps what it
  // shows.
  const show = () => {
    if (!newest) return;
    startUpView.progress.value = newest.percentage;
    startUpView.statusText.value = newest.statusText;
  };
  // The progress callback only remembers the newest report, and this timer draws it. Of reports
  // after 10, 40 and 200 ms only the last one reaches the screen, at about 250 ms.
  const looks = setInterval(show, LOOK_MS);
  const result = await executor.execute((progress) => {
    newest = progress;
  });
  clearInterval(looks);
  // The last report may have come after the last tick, so it is drawn once more; otherwise the bar
  // would stop short of the final state.
  show();
  // Stored before the outcome is looked at, so a failed start leaves its results as well.
  setInitResults(result);
  if (!result.succeeded) {
    tellOfFailure(result);
    return false;
  }
  console.log(`[App] Init completed in ${result.totalTimeMs}ms`);
  services.adjust.trackEvent("load_complete");
  Stats.Count(StatsAction.load_complete, { [StatsProp.load_time]: result.totalTimeMs });
  Stats.Count(StatsAction.application_start);
  return true;
}

function tellOfFailure({ failedAction, failureMessage, error }: InitRunResult): void {
  // A failure need not belong to a step; the screen and the count then name it "unknown".
  const actionId = failedAction?.id ?? "unknown";
  // An empty message is replaced too, not just a missing one.
  const message = failureMessage || "An unknown error occurred.";
  console.error(`[App] Init failed: ${message}`);
  // A deleted account gets a text and a button of its own. Other errors pass an empty object and
  // so ask for no special wording.
  const isDeleted = error instanceof AccountDeletedError;
  showStartUpFailure(
    actionId,
    message,
    isDeleted ? { text: "account_deleted_body", button: "account_deleted_button" } : {},
  );
  Stats.Count(StatsAction.panic, { [StatsProp.message]: `init failed [${actionId}]: ${message}` });
}
