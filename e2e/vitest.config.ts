/*
 * Runs the tests directly in e2e, after one shared global setup.
 */
import { defineConfig } from "vitest/config";

export default defineConfig({
  test: {
    include: ["e2e/*.test.ts"],
    globalSetup: "e2e/server.ts",
    testTimeout: 120_000,
    hookTimeout: 60_000,
  },
});
