import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { root, run } from "../scripts/prepare.mjs";

/** Where the operator's files lie. Tests have their own. */
export const folder = process.env.PHONE_FOLDER ?? join(root, "phone");

export const isPlatform = (word) => word === "android" || word === "ios";

/** The one that the command names. */
export const platform = process.argv.find(isPlatform);

/** The built game and its native project, which are made anew each time. Each platform has its own settings. */
export const app = join(folder, "app", platform ?? "");

/** Capacitor's tool wants a newer Node.js than everything else. Once fetched, it is there without a network too. */
const newerNode =
  Number.parseInt(process.versions.node, 10) < 22 ? ["--prefer-offline", "-p", "node@22"] : [];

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
