/*
 * Runs the log with a fixed clock and a fetch that records requests instead of sending them. The
 * first test follows three entries to the console, the reporters and the shipped batch; the second
 * pushes the memory over its bounds. Each test builds its own LogManager, so no buffers or
 * settings carry over between them.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { replaceService } from "../platform/replaceService";
import { runtime } from "../platform/runtime";
import { LogLevel, LogManager } from "./log";

let sent: { address: string; body: string }[];
let restore: () => void;

beforeEach(() => {
  sent = [];
  vi.spyOn(console, "log");
  restore = replaceService(runtime, {
    // A clock at zero gives each entry the timestamp 1970-01-01T00:00:00.000Z, which the
    // expectations can spell out.
    now: () => 0,
    fetch: async (address, init) => {
      sent.push({ address, body: String(init?.body) });
      return new Response();
    },
  });
});
afterEach(() => {
  restore();
  vi.restoreAllMocks();
});

const messages = (log: LogManager) => log.getMemoryLogs().map((entry) => entry.message);

test("entries go to the console, the memory and the reporters; only warnings and worse are shipped", () => {
  const log = new LogManager();
  const crumbs: string[] = [];
  const errors: string[] = [];
  log.registerBreadcrumbReporter((message, level) => crumbs.push(`${level} ${message}`));
  log.registerErrorReporter((entry) => errors.push(entry.message));
  log.init({ logglyToken: "token", logglyTag: "tag" });
  log.Info("a");
  log.Warn("b");
  // Set after "b" was written, yet expected on "b" as well, since metadata is joined at the flush.
  log.setMetadata("Player_Id", "7");
  log.Fatal("c");
  expect(console.log).toHaveBeenCalledWith("[1970-01-01T00:00:00.000Z] [INFO] a");
  expect(crumbs).toEqual([`${LogLevel.Info} a`, `${LogLevel.Warn} b`, `${LogLevel.Fatal} c`]);
  expect(errors).toEqual(["c"]);
  expect(sent).toHaveLength(1);
  expect(sent[0]!.address).toMatch(/^https:\/\/[^/]+\/bulk\/token\/tag\/tag$/);
  expect(sent[0]!.body.split("\n").map((line) => JSON.parse(line))).toEqual([
    { timestamp: "1970-01-01T00:00:00.000Z", level: "WARN", message: "b", Player_Id: "7" },
    { timestamp: "1970-01-01T00:00:00.000Z", level: "FATAL", message: "c", Player_Id: "7" },
  ]);
  // Fatal has already emptied the buffer, so the closing flush finds nothing to send.
  log.destroy();
  expect(sent).toHaveLength(1);
});

test("the memory is bounded: 500 entries before the start, as many as asked for after it", () => {
  const log = new LogManager();
  for (let i = 0; i < 501; i++) log.Info(String(i));
  expect([messages(log).length, messages(log)[0]]).toEqual([500, "1"]);
  log.init({ maxMemoryEntries: 2 });
  // The second init is ignored and the limit stays 2: "last" makes 501 entries, of which the
  // oldest 499 go.
  log.init({ maxMemoryEntries: 99 });
  log.Info("last");
  expect(messages(log)).toEqual(["500", "last"]);
  log.flush();
  expect(sent).toEqual([]);
});
