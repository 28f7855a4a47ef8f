// npm run phone android (or ios): makes the native project below phone/app, from nothing each time.
// npm run phone test: makes both, and plays the game in the bridge between page and phone.
// All other words go to Capacitor's own tool: npm run phone open android.
import { existsSync } from "node:fs";
import { join } from "node:path";
import { install, prepare, root, run } from "../scripts/prepare.mjs";
import { app, capacitor, isPlatform, platform } from "./capacitor.mjs";

const words = process.argv.slice(2);
const [command] = words;
if (!isPlatform(command) && command !== "test" && !(platform && existsSync(app))) {
  console.error(
    "First make a project: npm run phone android, or npm run phone ios. Then name it: npm run phone open ios",
  );
  process.exit(1);
}
prepare();
install(join(root, "phone"));
if (command === "test") {
  run("npx", ["vitest", "run", "--config", "e2e/phone/vitest.config.ts"]);
} else if (isPlatform(command)) {
  const { makeProject } = await import("./project.mjs");
  await makeProject();
} else {
  capacitor(words);
}
