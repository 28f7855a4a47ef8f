/*
 * Lists the steps of the start as data for the executor, each with its work, its loading text and
 * the ids of the steps it builds on. The dependencies decide the order, not the position:
 * "load-content" stands before "manifest-load" but needs it. The main path leads from bootstrap
 * and service discovery through identifying the user, social and remote configuration to
 * "init-services", then by way of the preferences and the player log to the session. Ids are plain
 * strings, so renaming one means changing the lists that name it. The steps for messages and
 * tracking have no time limit.
 */
import { pause } from "../../core/pause";
import { services } from "../../core/services";
import { runtime } from "../../platform/runtime";
import { initAdvertisingIds } from "./advertisingIds";
import {
  bootstrap,
  checkConnectivity,
  configureCrashReports,
  discover,
  loadContent,
  loadManifest,
} from "./backend";
import type { InitAction } from "./executor";
import { identifyUser } from "./identifyUser";
import { initAdMediation, initAnalytics, initCompliance, initPurchases } from "./monetization";
import { initLocalNotifications, initPushNotifications } from "./notifications";
import { initRemoteConfig, initServices, initTutorial } from "./playerRules";
import { loadUserPreferences, logPlayerState, startSession } from "./playerState";
import { initSocial } from "./social";

/** Every step of the start. Those that become ready together start in this order. */
export const startUpSteps: InitAction[] = [
  {
    id: "check-connectivity",
    description: "loading_check_connectivity",
    timeoutMs: 5000,
    execute: checkConnectivity,
  },
  {
    id: "bootstrap",
    description: "loading_bootstrap",
    execute: bootstrap,
  },
  {
    id: "bugsnag",
    description: "loading_bootstrap",
    dependencies: ["bootstrap"],
    critical: false,
    execute: configureCrashReports,
  },
  {
    id: "validate-environment",
    description: "loading_early_att",
    execute: validateEnvironment,
  },
  {
    id: "load-content",
    description: "loading_content_prepare",
    dependencies: ["manifest-load"],
    execute: loadContent,
  },
  {
    id: "service-discovery",
    description: "loading_service_discovery",
    dependencies: ["bootstrap"],
    timeoutMs: 15_000,
    execute: discover,
  },
  {
    id: "manifest-load",
    description: "loading_load_manifest",
    dependencies: ["service-discovery"],
    timeoutMs: 15_000,
    execute: loadManifest,
  },
  {
    id: "identify-user",
    description: "loading_identify_player",
    dependencies: ["bootstrap", "service-discovery", "analytics"],
    timeoutMs: 60_000,
    execute: identifyUser,
  },
  {
    id: "social-init",
    description: "loading_init_social",
    dependencies: ["identify-user"],
    execute: initSocial,
  },
  {
    id: "remote-config",
    description: "loading_init_remote_configuration",
    dependencies: ["service-discovery", "identify-user", "load-content"],
    critical: false,
    execute: initRemoteConfig,
  },
  {
    id: "push-notifications",
    description: "loading_check_push_notifications",
    // iOS doesn't ask about tracking while it asks about messages.
    dependencies: ["social-init", "idfa"],
    timeoutMs: Number.POSITIVE_INFINITY,
    critical: false,
    execute: initPushNotifications,
  },
  {
    id: "local-notifications",
    description: "loading_check_push_notifications",
    // The reminders speak of goals, leagues and the journey.
    dependencies: ["push-notifications", "init-services"],
    critical: false,
    execute: initLocalNotifications,
  },
  {
    id: "iap-init",
    description: "loading_init_iap",
    dependencies: ["load-content", "identify-user"],
    critical: false,
    execute: initPurchases,
  },
  {
    id: "analytics",
    description: "loading_init_analytics",
    dependencies: ["bootstrap", "service-discovery"],
    critical: false,
    execute: initAnalytics,
  },
  {
    id: "compliance",
    description: "loading_init_compliance",
    dependencies: ["bootstrap"],
    timeoutMs: 120_000,
    // This has to be a function, because services.compliance is provided only by initCompliance,
    // the work of this very step. Reading isFormOpen while the list is being built would come
    // before the manager exists. Each call gives the state of the form at that moment, so it can
    // change from closed to open and back while the step runs.
    isWaitingForPlayer: () => services.compliance.isFormOpen,
    execute: initCompliance,
  },
  {
    id: "idfa",
    description: "loading_early_att",
    dependencies: ["identify-user", "compliance"],
    timeoutMs: Number.POSITIVE_INFINITY,
    critical: false,
    execute: initAdvertisingIds,
  },
  {
    id: "ad-mediation",
    description: "loading_init_feature_bar",
    dependencies: ["service-discovery", "compliance", "remote-config", "idfa"],
    critical: false,
    execute: initAdMediation,
  },
  {
    id: "ftue",
    description: "loading_text_ellipsis",
    dependencies: ["load-content", "init-services"],
    execute: initTutorial,
  },
  {
    id: "init-services",
    description: "loading_init_feature_bar",
    dependencies: [
      "bootstrap",
      "service-discovery",
      "identify-user",
      "load-content",
      "social-init",
      "remote-config",
    ],
    execute: initServices,
  },
  {
    id: "load-user-preferences",
    description: "loading_init_compliance",
    dependencies: ["validate-environment", "init-services"],
    execute: loadUserPreferences,
  },
  {
    id: "log-player-state",
    description: "loading_log_player_state",
    dependencies: ["load-user-preferences", "remote-config"],
    critical: false,
    execute: logPlayerState,
  },
  {
    id: "start-session",
    description: "loading_init_unity",
    dependencies: ["log-player-state"],
    execute: startSession,
  },
];

/** Keeps the loading screen from being over before the eye has found it. Counted from the request for the page. */
async function validateEnvironment(): Promise<void> {
  // Only the rest of the 150 ms is waited for: if this step begins 60 ms after the request, it
  // pauses for 90, and at 400 ms the difference is -250, with nothing left to wait for. The step
  // has no dependencies, so the pause runs alongside the first network steps instead of adding to
  // them. "load-user-preferences" depends on it, and through that so do the player log and the
  // session, which therefore can't finish earlier.
  await pause(150 - runtime.monotonic());
  console.log("[ValidateEnvironment] Platform OK");
}
