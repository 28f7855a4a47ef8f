import type { Event } from "@bugsnag/js";

export interface CrashReport {
  setAppVersion(version: string): void;
  setUser(id: string, email: string, name: string): void;
  addMetadata(section: string, values: Record<string, unknown>): void;
}

export interface CrashKitOptions {
  apiKey: string;
  appVersion?: string;
  releaseStage: string;
  /** Runs for every report, also for those that the kit makes by itself. They are sent after it. */
  onReport(report: CrashReport): void | Promise<void>;
}

const load = () => import("@bugsnag/js").then((module) => module.default);
let kit: Awaited<ReturnType<typeof load>> | undefined;

const reportOf = (event: Event): CrashReport => ({
  setAppVersion: (version) => {
    event.app.version = version;
  },
  setUser: (id, email, name) => event.setUser(id, email, name),
  addMetadata: (section, values) => event.addMetadata(section, values),
});

/** The crash-reporting kit. It is fetched only by a build that has a key for it. */
export const crashKit = {
  async start({ onReport, ...options }: CrashKitOptions): Promise<void> {
    const loaded = await load();
    const say =
      (route: "log" | "warn" | "error") =>
      (...words: unknown[]) =>
        console[route]("[Bugsnag]", ...words);
    loaded.start({
      ...options,
      enabledReleaseStages: ["dev", "staging", "production"],
      autoDetectErrors: true,
      autoTrackSessions: true,
      logger: { debug: say("log"), info: say("log"), warn: say("warn"), error: say("error") },
      onError: (event) => onReport(reportOf(event)),
      // The log says what happened. The kit's own notes of it would crowd that out, and repeat signed addresses.
      enabledBreadcrumbTypes: ["manual", "navigation", "user", "error"],
    });
    kit = loaded;
  },
  addMetadata(section: string, values: Record<string, unknown>): void {
    kit?.addMetadata(section, values);
  },
  setUser(id: string, email: string, name: string): void {
    kit?.setUser(id, email, name);
  },
  notify(error: Error, metadata?: Record<string, unknown>, section = "custom"): void {
    kit?.notify(error, (event) => {
      if (metadata) event.addMetadata(section, metadata);
    });
  },
  leaveBreadcrumb(message: string): void {
    kit?.leaveBreadcrumb(message);
  },
};
