import { Capacitor, registerPlugin } from "@capacitor/core";

/** The last four only once it has started. */
export interface CrashStatus {
  isStarted: boolean;
  platform: string;
  lastRunCrashed?: boolean;
  lastRunCrashedDuringLaunch?: boolean;
  consecutiveLaunchCrashes?: number;
  context?: string;
}

export interface CrashTest {
  checkStatus(): Promise<CrashStatus>;
  sendNativeNotify(options: { timestamp: string }): Promise<{ sent: boolean; reason?: string }>;
  triggerFatalError(): Promise<void>;
  triggerNSException(): Promise<void>;
}

/** The app's own plugin that makes the phone's crash reporter report, or the app crash. Browsers have none. */
export const crashTest = Capacitor.isNativePlatform() ? registerPlugin<CrashTest>("BugsnagTest") : undefined;
