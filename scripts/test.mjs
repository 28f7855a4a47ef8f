// npm test: everything that must hold before a change lands. What doesn't depend on each other runs side by side.
import { spawn } from "node:child_process";
import { prepare, root } from "./prepare.mjs";

const lowerFloors = ["simulation", "monetization", "live"];

/**
 * The production build has to stay last, for its result decides below whether the browser test
 * runs.
 */
const checks = [
  ["format and lint", "npx biome ci --colors=off --error-on-warnings && node scripts/floors.mjs"],
  ["types", "npx tsc"],
  [
    "types of the lower floors by themselves",
    lowerFloors.map((floor) => `npx tsc -p src/${floor}`).join(" && "),
  ],
  ["unit tests", "npx vitest run"],
  ["production build", "npx vite build --logLevel warn"],
];
const afterTheBuild = ["the built game in a browser", "npx vitest run --config e2e/vitest.config.ts"];

/**
 * Resolves to false on failure instead of rejecting, so that one failed check doesn't cut the
 * others short. Output is held back and shown only for a failure, since checks that run side by
 * side would mix theirs.
 */
function check([name, command]) {
  const begun = Date.now();
  return new Promise((resolve) => {
    const output = [];
    const child = spawn(command, { cwd: root, shell: true, stdio: ["ignore", "pipe", "pipe"] });
    for (const stream of [child.stdout, child.stderr]) stream.on("data", (chunk) => output.push(chunk));
    child.on("close", (code) => {
      const seconds = ((Date.now() - begun) / 1000).toFixed(1);
      if (code !== 0) process.stdout.write(`\n${Buffer.concat(output)}\n`);
      console.log(`${code === 0 ? "passed" : "FAILED"}  ${name} (${seconds} s)`);
      resolve(code === 0);
    });
  });
}

prepare();
const results = await Promise.all(checks.map(check));
// Promise.all keeps the order of the checks, so the last result is the build's. If that failed,
// the browser test is left out of the count too: 4 passed, 1 failed.
if (results.at(-1)) results.push(await check(afterTheBuild));
const passed = results.filter(Boolean).length;
console.log(`\n${passed} passed, ${results.length - passed} failed`);
process.exit(passed === results.length ? 0 : 1);
