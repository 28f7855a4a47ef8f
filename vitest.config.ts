import { defineConfig } from "vitest/config";

export default defineConfig({
  test: { include: ["{src,backend,content,art,scripts}/**/*.test.{ts,tsx}"] },
});
