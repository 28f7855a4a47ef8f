/*
 * Plans reminders on the device by rebuilding the whole set. Other code registers schedulers;
 * doFullSchedule checks the permission, clears what is pending or delivered and runs the
 * schedulers in the order they were added. They call back into scheduleNotification or
 * scheduleNotificationAt, which refuse what is past or too near. The permission, the id counter
 * and the chain of runs are shared state, so full schedules run one after another.
 */
import { reminders } from "../../platform/reminders";
import { runtime } from "../../platform/runtime";
import { Log } from "../log";
import { Loc } from "../texts/loc";

declare module "../services" {
  interface Services {
    localNotifications: LocalNotificationManager;
  }
}

const MIN_DELAY_SECONDS = 120;

/** May schedule as many reminders as it likes, each time anew. */
type Scheduler = () => unknown;

/**
 * Reminders that the phone shows later. They are never kept up to date one by one: every full schedule throws
 * all of them away and asks each scheduler again.
 */
export class LocalNotificationManager {
  private readonly schedulers: [name: string, schedule: Scheduler][] = [];
  /**
   * Starts out resolved, so the first full schedule has something to follow.
   */
  private lastFullSchedule: Promise<void> = Promise.resolve();
  private nextId = 1;
  private permissionGranted = false;
  private appDisplayName = "";
  initialized = false;

  async init(appDisplayName: string): Promise<void> {
    this.appDisplayName = appDisplayName;
    this.permissionGranted = (await reminders.requestPermission()) === "granted";
    Log.Info(`[LocalNotifications] permission granted: ${this.permissionGranted}`);
    if (this.permissionGranted) this.clearBadgeCount();
    this.initialized = true;
    Log.Info("[LocalNotifications] initialized");
  }

  addScheduler(name: string, schedule: Scheduler): void {
    this.schedulers.push([name, schedule]);
  }

  /** Begins when the one before it has ended. */
  doFullSchedule(): Promise<void> {
    const schedule = () => this.scheduleAll();
    // Given for both outcomes, so a run that failed doesn't keep the next from starting. Its own
    // caller still gets the failure.
    this.lastFullSchedule = this.lastFullSchedule.then(schedule, schedule);
    return this.lastFullSchedule;
  }

  async scheduleNotification(delaySeconds: number, body: string, title?: string): Promise<void> {
    if (!this.permissionGranted) {
      Log.Info(`[LocalNotifications] not scheduling "${body}" — notifications not enabled`);
      return;
    }
    if (delaySeconds < MIN_DELAY_SECONDS) {
      const why = `delay ${delaySeconds}s < min ${MIN_DELAY_SECONDS}s`;
      Log.Warn(`[LocalNotifications] not scheduling "${body}" — ${why}`);
      return;
    }
    // The id is taken before the wait below, so schedulers that don't await each call still get
    // distinct ids. An empty title counts as none and falls back to the app's name.
    const reminder = {
      id: this.nextId++,
      title: title || this.appDisplayName || Loc.get("App", "app_name"),
      body,
      at: new Date(runtime.now() + delaySeconds * 1000),
    };
    await reminders.schedule(reminder);
    const said = `${reminder.title}: ${body}`;
    Log.Info(`[LocalNotifications] scheduled id=${reminder.id} in ${delaySeconds}s: "${said}"`);
  }

  /** By the device's clock, for it is the device that shows the reminder. */
  async scheduleNotificationAt(moment: Date, body: string, title?: string): Promise<void> {
    const milliseconds = moment.getTime() - runtime.now();
    if (milliseconds < 0) {
      Log.Error(`[LocalNotifications] requested notification in the past: ${moment.toISOString()}`);
      return;
    }
    // Rounded down to whole seconds before the minimum is checked: 119,999 ms become 119 s and are
    // refused, 120,999 ms become 120 s and pass.
    await this.scheduleNotification(Math.floor(milliseconds / 1000), body, title);
  }

  async clearAllScheduled(): Promise<void> {
    const pending = await reminders.getPendingIds();
    // Nothing is cancelled when no reminder is pending, but delivered ones are removed either way.
    if (pending.length > 0) await reminders.cancel(pending);
    await reminders.removeAllDelivered();
    Log.Info("[LocalNotifications] cleared all scheduled and delivered");
  }

  async getPendingCount(): Promise<number> {
    return (await reminders.getPendingIds()).length;
  }

  clearBadgeCount(): void {
    Log.Info("[LocalNotifications] clearBadgeCount (delegated to push notifications)");
  }

  /** For developers who want to see some arrive. */
  async scheduleTestNotifications(): Promise<void> {
    for (let count = 1; count <= 10; count++) {
      // Beginning at two minutes puts the first test at 120 seconds, just the least that
      // scheduleNotification accepts.
      const minutes = count + 1;
      await this.scheduleNotification(
        minutes * 60,
        `Test notification ${count} of 10 (~${minutes} min)`,
        "Test",
      );
    }
    Log.Info("[LocalNotifications] scheduled 10 test notifications");
  }

  private async scheduleAll(): Promise<void> {
    // Asked anew on each run, since the player may have changed it in the phone's settings.
    // Without permission the run ends before the clearing, so reminders already pending stay.
    this.permissionGranted = (await reminders.checkPermission()) === "granted";
    if (!this.permissionGranted) {
      Log.Info("[LocalNotifications] notifications not enabled — skipping full schedule");
      return;
    }
    await this.clearAllScheduled();
    // Ids may start over only because the pending reminders have just been cancelled.
    this.nextId = 1;
    for (const [name, schedule] of this.schedulers) {
      try {
        // Awaited one by one, so a scheduler should return a promise that covers all its
        // scheduling; otherwise its reminders could fall into the next run. A throw or a rejection
        // is logged and the others still run.
        await schedule();
      } catch (error) {
        Log.Error(`[LocalNotifications] scheduler '${name}' failed: ${error}`);
      }
    }
    Log.Info(`[LocalNotifications] full schedule complete — ${this.schedulers.length} schedulers ran`);
  }
}
