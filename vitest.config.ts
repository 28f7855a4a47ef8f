import { defineConfig } from "vitest/config";

/** Where Node.js has a localStorage of its own, the page that a test stands in for would get that one. */
const withoutStorage = "--no-experimental-webstorage";

export default defineConfig({
  test: {
    include: ["{src,backend,content,art,scripts}/**/*.test.{ts,tsx}"],
    execArgv: process.allowedNodeEnvironmentFlags.has(withoutStorage) ? [withoutStorage] : [],
    silent: "passed-only",
    testTimeout: 30_000,
    hookTimeout: 30_000,
  },
});
