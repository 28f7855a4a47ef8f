import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { loadEnv, type Plugin } from "vite";

const EXAMPLE = ".env.release.example";

/** Exact lengths, for in an .env file all that follows # or $ may be cut off. */
const secrets: Record<string, RegExp> = {
  VITE_SOCIAL_SIGNING_CONSTANT: /^[0-9a-f]{32}$/,
  VITE_SAVE_PASS_PHRASE: /^[0-9a-f]{32}$/,
  VITE_SAVE_SALT: /^[!-~]{13}$/,
};

/** Has those of the local game, which everybody can read. */
const knownSecrets = readFileSync(new URL("../src/core/settings/buildSettings.ts", import.meta.url), "utf8");

/** What one setting needs beside it. */
const companions: Record<string, string> = {
  FACEBOOK_APP_ID: "FB_CLIENT_TOKEN",
  FB_CLIENT_TOKEN: "FACEBOOK_APP_ID",
  "applovin.Android.MediationKey": "Android.Configuration.AdMob.AppId",
  "applovin.iOS.MediationKey": "iOS.Configuration.AdMob.AppId",
};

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
      settings = { ...loadEnv(mode, root, ""), IS_RELEASE_BUILD: "true" };
      const needed = readFileSync(join(root, EXAMPLE), "utf8").matchAll(/^(\w+)=/gm);
      const faults = findFaults(
        [...needed].map(([, name]) => name!),
        settings,
      );
      if (faults.length === 0) return;
      const message = `A release needs these in .env.release (see ${EXAMPLE}):\n  ${faults.join("\n  ")}\n`;
      // Where in this program it was found helps nobody.
      throw Object.assign(new Error(message), { stack: "" });
    },
    writeBundle({ dir }) {
      const change = (file: string, by: (text: string) => string) =>
        writeFileSync(join(dir!, file), by(readFileSync(join(dir!, file), "utf8")));
      change("gameconstants.txt", (text) =>
        text.replace(/^(\w+)=.*$/gm, (line, key) => (settings[key] ? `${key}=${settings[key]}` : line)),
      );
      change("ad_configuration.json", (text) => {
        const document = JSON.parse(text);
        // Without a key of the operator's own, there are no ads.
        for (const platform of ["Android", "iOS"]) document.applovin[platform].MediationKey = "";
        return JSON.stringify(withIds(document, settings));
      });
    },
  };
}

function findFaults(needed: string[], settings: Record<string, string>): string[] {
  const isSet = (name: string) => Boolean(settings[name]?.trim());
  const together = Object.entries(companions).flatMap(([name, other]) => (isSet(name) ? other : []));
  const missing = [...needed, ...together].filter((name) => !isSet(name));
  const unsafe = Object.entries(secrets)
    .filter(([name, form]) => isSet(name) && (!form.test(settings[name]!) || isKnown(settings[name]!)))
    .map(([name]) => `${name}: as the example says, and not the one of the local game`);
  return [...missing, ...unsafe];
}

const isKnown = (secret: string) => knownSecrets.includes(`"${secret}"`);

interface Document {
  [key: string]: string | Document;
}

/** Settings whose names have dots lead to a text in the document. */
function withIds(document: Document, settings: Record<string, string>): Document {
  for (const [path, id] of Object.entries(settings)) {
    const keys = path.split(".");
    // The machine may have variables of such names too.
    if (!id || keys.length === 1 || (path in process.env && !(keys[0]! in document))) continue;
    const last = keys.pop()!;
    const place = keys.reduce<Document | undefined>((at, key) => at?.[key] as Document | undefined, document);
    if (typeof place?.[last] !== "string") throw new Error(`ad_configuration.json has no ${path}`);
    place[last] = id;
  }
  return document;
}
