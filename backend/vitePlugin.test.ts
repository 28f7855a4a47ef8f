import { isFileServingAllowed, resolveConfig } from "vite";
import { expect, test } from "vitest";
import { localBackend } from "./vitePlugin";

test.each([
  [".data/world.mdb", false],
  [".data/world.mdb-lock", false],
  [".env.local", false],
  ["src/main.tsx", true],
])("in development %s is served: %s", async (path, isServed) => {
  const root = "/games/vennmoor (2)";
  const config = await resolveConfig({ configFile: false, root, plugins: [localBackend()] }, "serve");
  expect(isFileServingAllowed(config, `/@fs${root}/${path}`)).toBe(isServed);
});
