/*
 * Runs BugsnagManager against settings files and a crash kit that exist only in memory. withFiles
 * swaps both services and hands back what was started and notified, and the hook after each test
 * puts the real ones back. The tests follow the order of a real start: settings first, then
 * configure with a log, then errors.
 */
import { afterEach, expect, test, vi } from "vitest";
import { type CrashKitOptions, type CrashReport, crashKit } from "../platform/crashKit";
import { replaceService } from "../platform/replaceService";
import { runtime } from "../platform/runtime";
import { BugsnagManager } from "./bugsnagManager";
import { LogManager } from "./log";

const undo: (() => void)[] = [];
afterEach(() => {
  vi.useRealTimers();
  // splice(0) empties the list as it hands it over, so no restore runs again after the next test.
  for (const restore of undo.splice(0)) restore();
});

function withFiles(constants: string) {
  const started: CrashKitOptions[] = [];
  const notified: string[] = [];
  undo.push(
    replaceService(runtime, {
      // The line ends with \r\n to show that the carriage return doesn't get into the version.
      fetch: async (path) => new Response(path === "/environment.txt" ? "VERSION=1.0.107\r\n" : constants),
    }),
    replaceService(crashKit, {
      start: async (options) => void started.push(options),
      notify: (error) => void notified.push(error.message),
    }),
  );
  return { started, notified };
}

/**
 * The methods are handed over loose, so they need bind to keep their log.
 */
const config = (log: LogManager) => ({
  releaseStage: "dev",
  appVersion: "1.0.107",
  registerErrorReporter: log.registerErrorReporter.bind(log),
  registerBreadcrumbReporter: log.registerBreadcrumbReporter.bind(log),
});

test("errors of the log become reports that carry player and place", async () => {
  // "TRUE" in capitals isn't "true", so the stage expected below is "dev".
  const { started, notified } = withFiles("IS_RELEASE_BUILD=TRUE\r\nBUGSNAG_API_KEY=abc\r\n");
  const reporter = new BugsnagManager();
  reporter.startFromSettings();
  const log = new LogManager();
  // Both calls wait for the early start. The first then registers the reporters and sets
  // configured, so the second returns, and one error is notified once.
  await Promise.all([reporter.configure(config(log)), reporter.configure(config(log))]);
  expect(started).toMatchObject([{ apiKey: "abc", appVersion: "1.0.107", releaseStage: "dev" }]);
  log.Warn("a warning");
  log.Error("[X] an error");
  expect(notified).toEqual(["[X] an error"]);

  reporter.setGeoMetadata("Germany", "127.0.0.1", "Berlin");
  const report = { setAppVersion: vi.fn(), setUser: vi.fn(), addMetadata: vi.fn() } satisfies CrashReport;
  await started[0]!.onReport(report);
  // Without an id no user is set, but a known place is enough for the account metadata.
  expect(report.setUser).not.toHaveBeenCalled();
  expect(report.addMetadata.mock.calls[0]).toMatchObject(["account", { player_id: "", city: "Berlin" }]);
});

test("faults are reported though the version can't be had", async () => {
  const { started } = withFiles("BUGSNAG_API_KEY=abc");
  const { fetch } = runtime;
  runtime.fetch = async (path) => (path === "/environment.txt" ? Promise.reject("lost") : fetch(path));
  vi.useFakeTimers();
  new BugsnagManager().startFromSettings();
  await vi.runAllTimersAsync();
  // The lost file reads as empty text, and the empty version is passed on as undefined.
  expect(started).toMatchObject([{ apiKey: "abc", appVersion: undefined }]);
});

test("a build without a key reports nothing and leaves the log alone", async () => {
  // A value needs at least one character before the line ends, so this key is empty. The kit never
  // starts, and configure returns before it registers a reporter.
  const { started, notified } = withFiles("BUGSNAG_API_KEY=\nIS_RELEASE_BUILD=true");
  const reporter = new BugsnagManager();
  reporter.startFromSettings();
  const log = new LogManager();
  await reporter.configure(config(log));
  log.Error("an error");
  expect([started, notified]).toEqual([[], []]);
});
