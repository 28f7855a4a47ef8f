import { defineConfig } from "vitest/config";

export default defineConfig({
  test: {
    include: ["{src,backend,content,art,scripts}/**/*.test.{ts,tsx}"],
    silent: "passed-only",
    testTimeout: 30_000,
    hookTimeout: 30_000,
  },
});
