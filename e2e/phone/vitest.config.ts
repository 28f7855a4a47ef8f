/*
 * Runs the phone tests after one setup shared by all.
 */
import { defineConfig } from "vitest/config";

export default defineConfig({
  test: {
    include: ["e2e/phone/*.test.ts"],
    globalSetup: "e2e/phone/setup.ts",
    testTimeout: 120_000,
    hookTimeout: 60_000,
  },
});
