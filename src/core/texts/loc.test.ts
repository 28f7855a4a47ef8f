/*
 * Checks how `LocalizationManager` picks its language and finds its texts, mostly on fresh
 * instances. The constructor reads the stored preference, so a test stubs the globals before it
 * creates one. Texts beyond the loading screen need an awaited `load`.
 */
import { effect } from "@preact/signals";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { LocalizationManager, locSheetName } from "./loc";

const storePreferences = (document: string | null) =>
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => (key === "player_preferences" ? document : null),
  });

/**
 * Watches `console.warn`, since several tests demand silence and others an exact warning.
 */
let warn: ReturnType<typeof vi.spyOn>;
beforeEach(() => {
  warn = vi.spyOn(console, "warn");
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test("the loading screen has words at once, in the stored language, and the rest follows", async () => {
  storePreferences('{"Language":"de"}');
  vi.stubGlobal("document", { documentElement: { lang: "" } });
  const loc = new LocalizationManager();
  expect(document.documentElement.lang).toBe("de");
  expect(loc.get("System", "loading_ready")).toBe("Fertig!");
  expect(loc.has("Auth", "log_in_button")).toBe(false);
  await loc.load();
  expect(loc.get("Auth", "log_in_button")).toBe("Anmelden");
});

// "null" parses well, but reading a member of it throws, which is caught just like broken JSON.
// The number 5 equals no language code.
test.each([
  ["no document", null],
  ["an unknown language", '{"Language":"xx"}'],
  ["a member every object has", '{"Language":"constructor"}'],
  ["no text", '{"Language":5}'],
  ["an empty document", "null"],
  ["broken JSON", '{"Language":'],
])("%s leaves English, silently", (_, document) => {
  storePreferences(document);
  expect(new LocalizationManager().language).toBe("en");
  expect(warn).not.toHaveBeenCalled();
});

test("a change of language shows at once in what reads a text", async () => {
  const loc = new LocalizationManager();
  await loc.load();
  const shown: string[] = [];
  // Runs at once and again whenever a signal it read changes, so `shown` collects each text in
  // turn.
  const stop = effect(() => {
    shown.push(loc.get("App", "buttontext_cancel"));
  });
  loc.setLanguage("de");
  // `setLanguage` starts loading without waiting; this call makes sure that German has arrived.
  await loc.load();
  loc.setLanguage("EN");
  // How often the effect runs in between is left open, so only the first, the last and the
  // presence of the German text are checked. Codes are case-sensitive, which makes "EN" unknown.
  expect([shown.at(0), shown.includes("Abbrechen"), shown.at(-1)]).toEqual(["Cancel", true, "Cancel"]);
  expect(warn).toHaveBeenCalledExactlyOnceWith('[Localization] Unknown language "EN", falling back to "en"');
  stop();
});

test("a text that a language lacks comes in English, one that nobody has as a mark", async () => {
  const loc = new LocalizationManager();
  loc.setLanguage("de");
  await loc.load();
  expect(loc.get("Scraped", "scraped_receipt_len")).toBe("Receipt length");
  expect(warn).not.toHaveBeenCalled();
  // A missing key, a sheet in the wrong case, and a name that objects inherit.
  for (const [sheet, key] of [
    ["Shop", "coming_soon"],
    ["auth", "saving"],
    ["App", "constructor"],
  ]) {
    expect(loc.has(sheet, key)).toBe(false);
    expect(loc.get(sheet, key, { coming_soon: "x" })).toBe(`[${sheet}.${key}]`);
    expect(warn).toHaveBeenLastCalledWith(`[Localization] Missing key: "${sheet}.${key}"`);
  }
});

// Replacement is a single pass, so a "{level}" that comes in through `name` stays as it is. An
// absent parameter leaves its placeholder, while "" and 0 count as values.
test.each([
  ["Collection", "tile_level_name", { level: 2, name: "{level}" }, "Level 2 {level}"],
  ["Collection", "tile_level_name", { name: "Shiny" }, "Level {level} Shiny"],
  ["Collection", "tile_level_name", undefined, "Level {level} {name}"],
  ["Events", "event_time_remaining", { time: "" }, "Ends in "],
  ["Achievements", "01_turn_played_desc", { score: 0 }, "Play 0 turns"],
])("%s.%s with %o", async (sheet, key, params, text) => {
  const loc = new LocalizationManager();
  await loc.load();
  expect(loc.get(sheet, key, params as Record<string, string | number> | undefined)).toBe(text);
});

test("content names its sheets by number", () => {
  // The names end at 13, so 25 and 99 fall back to "General".
  expect([3, 11, 25, 99].map(locSheetName)).toEqual(["IAP", "Achievements", "General", "General"]);
});
