import { isFileServingAllowed, resolveConfig } from "vite";
import { expect, test } from "vitest";
import { localBackend } from "./vitePlugin";

test.each([
  [".data/world.mdb", false],
  [".env.local", false],
  ["src/main.tsx", true],
])("in development %s is served: %s", async (path, isServed) => {
  const config = await resolveConfig({ configFile: false, plugins: [localBackend()] }, "serve");
  expect(isFileServingAllowed(config, `/@fs${process.cwd()}/${path}`)).toBe(isServed);
});
