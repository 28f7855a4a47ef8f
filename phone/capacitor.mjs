import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { root, run } from "../scripts/prepare.mjs";

/** Where the operator's files lie. Tests have their own. */
export const folder = process.env.PHONE_FOLDER ?? join(root, "phone");

/** The built game and its native projects, which are made anew each time. */
export const app = join(folder, "app");

/** Capacitor's tool wants a newer Node.js than everything else. */
const newerNode = Number.parseInt(process.versions.node, 10) < 22 ? ["-p", "node@22"] : [];

export const capacitor = (words) => run("npx", ["-y", ...newerNode, "cap", ...words], app);

/** Fails when the template no longer has what is to be replaced. */
export function changeTemplate(path, replacements) {
  const file = join(app, path);
  let text = readFileSync(file, "utf8");
  for (const [from, to] of replacements) {
    if (text.search(from) < 0) throw new Error(`${file} has no ${from}`);
    text = text.replace(from, to);
  }
  writeFileSync(file, text);
}
