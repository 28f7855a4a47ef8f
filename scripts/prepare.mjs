// Brings a checkout to where the game can be built: packages, message classes, content. Plain Node.js, for on a
// new machine nothing else is there yet.
import { spawnSync } from "node:child_process";
import { existsSync, statSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";

export const root = dirname(dirname(fileURLToPath(import.meta.url)));

/** Runs a command, in the project or a folder of its own, and ends with it when it fails. */
export function run(command, args, cwd = root) {
  const shell = process.platform === "win32";
  // A shell would take a path with a space for two.
  const words = shell ? args.map((word) => `"${word}"`) : args;
  const { status, error } = spawnSync(command, words, { cwd, stdio: "inherit", shell });
  if (status === 0) return;
  console.error(`\n${[command, ...args].join(" ")} failed${error ? `: ${error.message}` : ""}`);
  process.exit(status ?? 1);
}

/** Brings the packages that a folder asks for. */
export function install(folder) {
  const installed = join(folder, "node_modules/.package-lock.json");
  const wanted = join(folder, "package-lock.json");
  if (existsSync(installed) && statSync(installed).mtimeMs >= statSync(wanted).mtimeMs) return;
  console.log("Installing packages ...");
  run("npm", ["ci", "--no-audit", "--no-fund", "--loglevel=error"], folder);
}

/** An older one would install what doesn't fit, and no newer one would mend that. */
function checkNode() {
  const [major, minor] = process.versions.node.split(".").map(Number);
  if (major > 22 || (major === 22 && minor >= 12) || (major === 20 && minor >= 19)) return;
  console.error(`Vennmoor needs Node.js 20.19, 22.12 or newer. This is ${process.versions.node}.`);
  process.exit(1);
}

export function prepare() {
  checkNode();
  install(root);
  run("npm", ["run", "--silent", "schema"]);
  run("npm", ["run", "--silent", "content"]);
}
