/*
 * Runs the WebKit tests without global setup; they start their own server.
 */
import { defineConfig } from "vitest/config";

export default defineConfig({
  test: { include: ["e2e/webkit/*.test.ts"], testTimeout: 240_000, hookTimeout: 60_000 },
});
