// npm run phone android (or ios): makes the native project in phone/app, from nothing each time.
// npm run phone test: makes both, and plays the game in the bridge between page and phone.
// All other words go to Capacitor's own tool: npm run phone open android.
import { join } from "node:path";
import { install, prepare, root, run } from "../scripts/prepare.mjs";
import { capacitor } from "./capacitor.mjs";

const words = process.argv.slice(2);
if (words.length === 0) {
  console.error("npm run phone android, or npm run phone ios");
  process.exit(1);
}
prepare();
install(join(root, "phone"));
if (words[0] === "test") {
  run("npx", ["vitest", "run", "--config", "e2e/phone/vitest.config.ts"]);
} else if (["android", "ios"].includes(words.join(" "))) {
  const { makeProject } = await import("./project.mjs");
  await makeProject(words[0]);
} else {
  capacitor(words);
}
