// npm run phone android (or ios): makes the native project in phone/app, from nothing each time.
// npm run phone test: makes both, and plays the game in the bridge between page and phone.
// All other words go to Capacitor's own tool: npm run phone open android.
import { existsSync } from "node:fs";
import { join } from "node:path";
import { install, prepare, root, run } from "../scripts/prepare.mjs";
import { app, capacitor } from "./capacitor.mjs";

const words = process.argv.slice(2);
const [command] = words;
const isPlatform = command === "android" || command === "ios";
if (!isPlatform && command !== "test" && !existsSync(app)) {
  console.error("First make a project: npm run phone android, or npm run phone ios");
  process.exit(1);
}
prepare();
install(join(root, "phone"));
if (command === "test") {
  run("npx", ["vitest", "run", "--config", "e2e/phone/vitest.config.ts"]);
} else if (isPlatform) {
  const { makeProject } = await import("./project.mjs");
  await makeProject(command);
} else {
  capacitor(words);
}
