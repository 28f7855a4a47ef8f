import { type CrashReport, crashKit } from "../platform/crashKit";
import { pageStays } from "../platform/pageStays";
import type { LogEntry, LogLevel } from "./log";
import { buildSettings } from "./settings/buildSettings";
import { fetchSettings } from "./settings/settingsFile";

declare module "./services" {
  interface Services {
    bugsnag: BugsnagManager;
  }
}

export interface CrashReporterConfig {
  releaseStage: string;
  appVersion: string;
  registerErrorReporter(reporter: (entry: LogEntry) => void): void;
  registerBreadcrumbReporter(reporter: (message: string, level: LogLevel) => void): void;
}

/**
 * Crash reports with what the game knows of build and player. It speaks to the console and never to the
 * logger, whose errors end up here.
 */
export class BugsnagManager {
  private appVersion = "";
  private user = { id: "", email: "", name: "" };
  private place = { country: "", ip: "", city: "" };
  private locale = "";
  private earlyStart = Promise.resolve();
  started = false;
  configured = false;

  /** Before anything else of the game runs. `configure` waits for it. */
  startFromSettings(): Promise<void> {
    this.earlyStart = readEarlySettings().then((settings) => this.startEarly(...settings));
    return this.earlyStart;
  }

  async startEarly(apiKey: string, appVersion: string | undefined, releaseStage: string): Promise<void> {
    if (this.started || !apiKey) return;
    if (appVersion) this.appVersion = appVersion;
    try {
      const onReport = async (report: CrashReport) => {
        await pageStays();
        this.complete(report);
      };
      await crashKit.start({ apiKey, appVersion: appVersion || undefined, releaseStage, onReport });
      this.started = true;
    } catch (error) {
      console.warn("[BugsnagManager] failed to start", error);
    }
  }

  async configure(config: CrashReporterConfig): Promise<void> {
    await this.earlyStart;
    if (!this.started || this.configured) return;
    this.appVersion = config.appVersion;
    crashKit.addMetadata("app", { releaseStage: config.releaseStage, version: config.appVersion });
    config.registerErrorReporter((entry) => this.notify(new Error(entry.message)));
    config.registerBreadcrumbReporter((message) => this.leaveBreadcrumb(message));
    this.configured = true;
  }

  setUser(id: string, email: string, name: string): void {
    this.user = { id, email, name };
    if (this.started) crashKit.setUser(id, email, name);
  }

  setGeoMetadata(country: string, ip: string, city: string): void {
    this.place = { country, ip, city };
  }

  setLocale(locale: string): void {
    this.locale = locale;
  }

  notify(error: Error, metadata?: Record<string, unknown>): void {
    if (!this.started) {
      console.warn("[BugsnagManager] notify() skipped — not started");
      return;
    }
    console.log("[BugsnagManager] notify():", error.message);
    crashKit.notify(error, metadata);
  }

  leaveBreadcrumb(message: string): void {
    if (this.started) crashKit.leaveBreadcrumb(message);
  }

  private complete(report: CrashReport): void {
    const { id, email, name } = this.user;
    const { country, ip, city } = this.place;
    if (this.appVersion) report.setAppVersion(this.appVersion);
    if (id) report.setUser(id, email, name);
    if (!country && !ip && !city) return;
    report.addMetadata("account", {
      player_id: id,
      email,
      screenName: name,
      country,
      ip,
      city,
      locale: this.locale,
    });
  }
}

/**
 * By rules of its own: the first line of a key counts, nothing is trimmed, and only "true" means a release. A file that
 * can't be had is as good as empty: no key means no reports, but without a version they come all the same.
 */
async function readEarlySettings(): Promise<Parameters<BugsnagManager["startEarly"]>> {
  const [constants, environment] = await Promise.all(
    ["/gameconstants.txt", "/environment.txt"].map((path) => fetchSettings(path).catch(() => "")),
  );
  const value = (text = "", key: string) => text.match(new RegExp(`^${key}=([^\\r\\n]+)`, "m"))?.[1] ?? "";
  const isRelease = buildSettings.isRelease || value(constants, "IS_RELEASE_BUILD") === "true";
  return [
    value(constants, "BUGSNAG_API_KEY"),
    value(environment, "VERSION"),
    isRelease ? "production" : "dev",
  ];
}
