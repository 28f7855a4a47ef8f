import { runtime } from "../../platform/runtime";
import { Log } from "../log";
import { twice } from "../pause";

/** One of the KEY=VALUE files that travel with a build. */
export type SettingsFile = Map<string, string>;

export function parseSettings(text: string): SettingsFile {
  const settings: SettingsFile = new Map();
  for (const line of text.split("\n")) {
    const equals = line.indexOf("=");
    if (equals > 0) settings.set(line.slice(0, equals).trim(), line.slice(equals + 1).trim());
  }
  return settings;
}

const underWay = new Map<string, Promise<string>>();

/** The text of such a file, empty when there is none. Who asks meanwhile gets the same answer. */
export function fetchSettings(path: string): Promise<string> {
  const known = underWay.get(path);
  if (known) return known;
  const request = twice(async (options) => {
    const answer = await runtime.fetch(path, options);
    if (answer.status >= 500) throw new Error(`HTTP ${answer.status}`);
    return answer.ok ? answer.text() : "";
  }).finally(() => underWay.delete(path));
  underWay.set(path, request);
  return request;
}

/** A file that is missing or can't be read leaves every setting at its default. */
export async function loadSettings(path: string, tag: string): Promise<SettingsFile> {
  try {
    return parseSettings(await fetchSettings(path));
  } catch {
    Log.Warn(`[${tag}] Could not load ${path.slice(1)}`);
    return new Map();
  }
}

export const readText = (settings: SettingsFile, key: string, fallback = "") => settings.get(key) || fallback;

/** 0 and anything that is no number count as absent. */
export const readInteger = (settings: SettingsFile, key: string, fallback = 0) =>
  Number.parseInt(settings.get(key) ?? "", 10) || fallback;
