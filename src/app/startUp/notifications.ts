/*
 * Connects the phone's push messages and local reminders to the player at the start. Push set-up
 * installs a token callback and then asks for permission; once a token arrives, it is registered
 * with the server, the topics are brought in line with the current player and the badge is
 * cleared. The topics joined on this phone are remembered in a preference, so that those of
 * earlier players can be left. Local set-up hands the reminder schedulers to their manager and
 * then plans everything once.
 */
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { RegisterNotificationTokenCommand } from "../../live/social/notificationCommands";
import { messaging } from "../../platform/messaging";
import { gameState } from "../../simulation/gameState";
import { reminderSchedulers } from "./reminders";

/** The preference that keeps the topics of all who play or have played here, with a blank between them. */
const TOPICS = "PushTopics";

export async function initPushNotifications(): Promise<void> {
  Log.Info("[PushNotificationInit] beginning push notification init");
  const { pushNotifications } = services;
  await pushNotifications.init();
  // Set before permission is requested, so a token that arrives during registration finds its
  // callback. The steps run in order, each under its own guard: a failed registration still lets
  // the topics and the badge have their turn.
  pushNotifications.onTokenReceived = async (token) => {
    Log.Info(`[PushNotificationInit] onTokenReceived fired, token length=${token.length}`);
    await guard("server registration", () => registerTokenWithServer(token));
    await guard("topic subscription", subscribeToTopics);
    await guard("post-registration cleanup", clearBadgeCount);
  };
  const granted = await pushNotifications.requestPermissionAndRegister();
  Log.Info(`[PushNotificationInit] permission granted: ${granted}`);
}

async function registerTokenWithServer(token: string): Promise<void> {
  const command = new RegisterNotificationTokenCommand(token);
  const { successful, errorCode } = await services.social.postCommand(command);
  if (successful) Log.Info("[PushNotificationInit] token registered with server");
  else Log.Warn(`[PushNotificationInit] token registration failed: errorCode=${errorCode}`);
}

async function subscribeToTopics(): Promise<void> {
  const { playerId } = gameState.playerProfile;
  // Without a player id only "marketing" is joined and no other topic is left.
  if (playerId) await services.pushNotifications.subscribeTo(String(playerId));
  await services.pushNotifications.subscribeTo("marketing");
  if (playerId) await leaveOtherPlayers(String(playerId));
}

/** Messages for whoever played here before are none of this player's business. */
async function leaveOtherPlayers(topic: string): Promise<void> {
  const { preferences } = services;
  // The step that loads the preferences may not have run yet, as neither step depends on the
  // other.
  await preferences.init();
  // Splitting an empty preference gives one empty string, which the filter drops.
  const known = preferences.GetString(TOPICS, "").split(" ").filter(Boolean);
  const others = known.filter((other) => other !== topic);
  // What can't be left now is left at a later start.
  preferences.SetString(TOPICS, [topic, ...others].join(" "));
  // With "2" stored and player 1 starting, the preference holds "1 2" during this loop and "1"
  // after it. If leaving throws, the longer list stays stored.
  for (const other of others) await messaging.unsubscribeFrom(other);
  preferences.SetString(TOPICS, topic);
}

async function clearBadgeCount(): Promise<void> {
  await services.pushNotifications.removeAllDelivered();
  const { successful } = await services.social.clearBadge();
  if (!successful) Log.Warn("[PushNotificationInit] clear badge failed");
}

async function guard(what: string, work: () => Promise<void>): Promise<void> {
  // Only rejections are caught here, which is enough because the functions passed in are async.
  await work().catch((error) => Log.Warn(`[PushNotificationInit] ${what} failed: ${error}`));
}

export async function initLocalNotifications(): Promise<void> {
  Log.Info("[LocalNotificationInit] beginning local notification init");
  const { localNotifications, gameConstants } = services;
  await localNotifications.init(gameConstants.appDisplayName);
  for (const [name, schedule] of Object.entries(reminderSchedulers)) {
    localNotifications.addScheduler(name, schedule);
  }
  await localNotifications.doFullSchedule();
  Log.Info("[LocalNotificationInit] complete");
}
