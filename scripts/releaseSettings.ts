import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { loadEnv, type Plugin } from "vite";

const EXAMPLE = ".env.release.example";

/**
 * A build for players takes what the game's services and partners gave from .env.release, or from the environment, and
 * isn't made without: some of it can never be changed once a player has it.
 */
export function releaseSettings(): Plugin {
  let settings: Record<string, string>;
  return {
    name: "release-settings",
    apply: (config, { command, mode }) =>
      command === "build" && mode === "release" && config.build?.write !== false,
    configResolved({ root, mode }) {
      settings = loadEnv(mode, root, "");
      const needed = readFileSync(join(root, EXAMPLE), "utf8").matchAll(/^(\w+)=/gm);
      const missing = [...needed].map(([, name]) => name!).filter((name) => !settings[name]);
      if (missing.length === 0) return;
      throw new Error(`A release needs these in .env.release (see ${EXAMPLE}):\n  ${missing.join("\n  ")}\n`);
    },
    writeBundle({ dir }) {
      const change = (file: string, by: (text: string) => string) =>
        writeFileSync(join(dir!, file), by(readFileSync(join(dir!, file), "utf8")));
      change("gameconstants.txt", (text) =>
        text.replace(/^(\w+)=.*$/gm, (line, key) => (settings[key] ? `${key}=${settings[key]}` : line)),
      );
      change("ad_configuration.json", (text) => JSON.stringify(withIds(JSON.parse(text), settings)));
    },
  };
}

interface Document {
  [key: string]: string | Document;
}

/** Settings whose names have dots lead to a text in the document. */
function withIds(document: Document, settings: Record<string, string>): Document {
  for (const [path, id] of Object.entries(settings)) {
    const keys = path.split(".");
    if (!id || keys.length === 1 || !(keys[0]! in document)) continue;
    const last = keys.pop()!;
    const place = keys.reduce<Document | undefined>((at, key) => at?.[key] as Document | undefined, document);
    if (typeof place?.[last] !== "string") throw new Error(`ad_configuration.json has no ${path}`);
    place[last] = id;
  }
  return document;
}
