/*
 * Builds the app for release in memory and checks from the module ids in its chunks that no
 * developer tool got in.
 */
import { build, type Rollup } from "vite";
import { expect, test } from "vitest";

test("a release build leaves the developer tools out", { timeout: 120_000 }, async () => {
  const { output } = (await build({
    mode: "release",
    logLevel: "error",
    build: { write: false, minify: false },
  })) as Rollup.RollupOutput;
  // Assets carry no modules and are skipped.
  const modules = output.flatMap((part) => (part.type === "chunk" ? part.moduleIds : []));
  // Proves that the ids are there in the expected form; with an empty list the next check would
  // pass for nothing.
  expect(modules).toContainEqual(expect.stringMatching(/src\/app\/game\.tsx$/));
  expect(modules.filter((id) => id.includes("/src/devtools/"))).toEqual([]);
});
