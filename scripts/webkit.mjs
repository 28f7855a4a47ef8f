// npm run webkit: a match in the engine of all iPhones, which Debian has as a package. Elsewhere it is skipped.
import { spawnSync } from "node:child_process";
import { prepare, run } from "./prepare.mjs";

const LONGEST = { install: "300", match: "300" };

const shell = (command) =>
  spawnSync(command, { shell: true, stdio: ["ignore", "ignore", "inherit"] }).status === 0;
const isInstalled = () => shell("which WebKitWebDriver xvfb-run xauth timeout");

if (!isInstalled() && process.getuid?.() === 0 && shell("which apt-get")) {
  console.log("Installing WebKit ...");
  const packages = "webkit2gtk-driver xvfb xauth";
  shell(
    `timeout ${LONGEST.install} sh -c "apt-get update -qq && apt-get install -y -qq --no-install-recommends ${packages}"`,
  );
}
if (!isInstalled()) {
  console.log("Skipped: it takes WebKitWebDriver and xvfb-run, and they can't be installed here.");
  process.exit();
}
prepare();
run("npx", ["vite", "build", "--logLevel", "warn"]);
const match = "xvfb-run -a npx vitest run --config e2e/webkit/vitest.config.ts";
// Whatever was started by then ends with it.
run("timeout", ["--kill-after=10", LONGEST.match, ...match.split(" ")]);
