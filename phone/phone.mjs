// npm run phone android (or ios): makes the native project in phone/app, from nothing each time.
// All other words go to Capacitor's own tool: npm run phone open android.
import { join } from "node:path";
import { install, prepare, root } from "../scripts/prepare.mjs";
import { capacitor } from "./capacitor.mjs";

const words = process.argv.slice(2);
if (words.length === 0) {
  console.error("npm run phone android, or npm run phone ios");
  process.exit(1);
}
prepare();
install(join(root, "phone"));
if (["android", "ios"].includes(words.join(" "))) {
  const { makeProject } = await import("./project.mjs");
  await makeProject(words[0]);
} else {
  capacitor(words);
}
