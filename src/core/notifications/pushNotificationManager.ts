/*
 * Registers the phone for push messages and keeps the token, the permission and the last failure
 * in signals that other code reads through getters. init attaches the listeners and has to come
 * before requestPermissionAndRegister, because the token arrives by way of the registered
 * listener: it calls fetchFcmToken, which stores the token and tells onTokenReceived. Received and
 * tapped messages are passed on to their callbacks. Off a native platform, init only marks itself
 * done and registration answers false.
 */
import { signal } from "@preact/signals";
import { device } from "../../platform/device";
import { messaging } from "../../platform/messaging";
import { type PushAction, type PushNotification, push } from "../../platform/push";
import { Log } from "../log";
import { Stats, StatsAction, StatsProp } from "../stats/stats";

declare module "../services" {
  interface Services {
    pushNotifications: PushNotificationManager;
  }
}

/**
 * At most the first ten characters of a token go into the log.
 */
const beginning = (token: string) => `${token.slice(0, 10)}...`;

/** Messages from outside. A phone that may show them gets a token, and the backend writes to that. */
export class PushNotificationManager {
  private readonly currentToken = signal<string | null>(null);
  private readonly granted = signal(false);
  private readonly started = signal(false);
  private readonly failure = signal<string | null>(null);
  /**
   * Read once, when the manager is built; a later change of the device's value isn't seen.
   */
  readonly isNative = device.isNative;

  /** Told each time that a token was fetched, also when it is the same as before. */
  onTokenReceived?: (token: string) => unknown;
  /** A message that came while the game is open. */
  onNotificationReceived?: (notification: PushNotification) => unknown;
  onNotificationTapped?: (action: PushAction) => unknown;

  get token(): string | null {
    return this.currentToken.value;
  }
  get permissionGranted(): boolean {
    return this.granted.value;
  }
  get initialized(): boolean {
    return this.started.value;
  }
  /** The last failure to register or to get a token, until the next token comes. */
  get registrationError(): string | null {
    return this.failure.value;
  }

  async init(): Promise<void> {
    if (!this.isNative) {
      Log.Info("[PushNotifications] not native platform, skipping init");
      this.started.value = true;
      return;
    }
    await push.listen({
      registered: (token) => {
        Log.Info(`[PushNotifications] APNs token received: ${beginning(token)}`);
        // Not awaited, which is fine for a failing getToken: fetchFcmToken catches that itself and
        // keeps it in failure.
        this.fetchFcmToken();
      },
      registrationFailed: (error) => {
        // String would turn a plain object into "[object Object]", so objects are written as JSON.
        const text = typeof error === "object" ? JSON.stringify(error) : String(error);
        Log.Error(`[PushNotifications] registration error: ${text}`);
        this.failure.value = text;
      },
      received: (notification) => {
        Log.Info(`[PushNotifications] foreground notification: ${notification.title}`);
        this.onNotificationReceived?.(notification);
      },
      tapped: (action) => {
        Log.Info(`[PushNotifications] notification tapped: ${action.notification.title}`);
        this.onNotificationTapped?.(action);
      },
    });
    this.started.value = true;
    Log.Info("[PushNotifications] listeners registered");
  }

  /**
   * True means that the player agreed and register went through, not that a token is there yet. A
   * failure of register is passed on to the caller.
   */
  async requestPermissionAndRegister(): Promise<boolean> {
    if (!this.isNative) return false;
    // Counted before the question, so a prompt that is never answered shows up as well.
    Stats.Count(StatsAction.pn_prompt);
    const status = await push.requestPermission();
    const accepted = status === "granted";
    this.granted.value = accepted;
    Stats.Count(StatsAction.pn_prompt_result, { [StatsProp.accepted]: accepted, [StatsProp.status]: status });
    if (accepted) {
      await push.register();
      Log.Info("[PushNotifications] registered successfully");
    } else {
      Log.Info("[PushNotifications] permission denied");
    }
    return accepted;
  }

  async checkPermissions(): Promise<boolean> {
    // Refreshes permissionGranted without counting a prompt or registering.
    this.granted.value = (await push.checkPermission()) === "granted";
    return this.granted.value;
  }

  async fetchFcmToken(): Promise<void> {
    let token: string;
    try {
      token = await messaging.getToken();
    } catch (error) {
      // The token of an earlier fetch is left in place, so a failed renewal doesn't take it away.
      this.failure.value = `FCM getToken failed: ${error}`;
      Log.Error(`[PushNotifications] ${this.failure.value}`);
      return;
    }
    Log.Info(`[PushNotifications] FCM token received: ${beginning(token)}`);
    // Token and failure are set before the callback, so whoever is told already reads the new
    // state from the manager.
    this.currentToken.value = token;
    this.failure.value = null;
    this.onTokenReceived?.(token);
  }

  async subscribeTo(topic: string): Promise<void> {
    try {
      await messaging.subscribeTo(topic);
      Log.Info(`[PushNotifications] subscribed to topic: ${topic}`);
    } catch (error) {
      // A failed subscription is only logged; the caller isn't told and nothing here tries again.
      Log.Warn(`[PushNotifications] subscribe to topic "${topic}" failed: ${error}`);
    }
  }

  async removeAllDelivered(): Promise<void> {
    await push.removeAllDelivered();
  }

  /**
   * Clears by removing the delivered messages. Unlike removeAllDelivered, it turns a failure into
   * a warning, so callers needn't catch it.
   */
  async clearBadge(): Promise<void> {
    try {
      await this.removeAllDelivered();
    } catch (error) {
      Log.Warn(`[PushNotifications] clearBadge: removeAllDelivered failed: ${error}`);
    }
  }
}
