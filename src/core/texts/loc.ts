import { signal } from "@preact/signals";
import { webStorage } from "../../platform/webStorage";
import type { LocalizationKey } from "../../schema/generated/game_pb";
import { twice } from "../pause";
import de from "./loading/de";
import en from "./loading/en";
import es from "./loading/es";
import fr from "./loading/fr";
import ko from "./loading/ko";
import pt from "./loading/pt";
import zh from "./loading/zh";

/** Sheet, then key, then text. */
export type Texts = Record<string, Record<string, string>>;

/** The few texts of the first paint are bundled in every language; all others arrive with `Loc.load`. */
const loadingTexts: Record<string, Texts> = { en, de, es, fr, ko, pt, zh };

export const allTexts: Record<string, () => Promise<{ default: Texts }>> = {
  en: () => import("./en"),
  de: () => import("./de"),
  es: () => import("./es"),
  fr: () => import("./fr"),
  ko: () => import("./ko"),
  pt: () => import("./pt"),
  zh: () => import("./zh"),
};

export const supportedLanguages = Object.keys(allTexts);

/** The sheet names behind the numbers that content carries. */
const LOC_SHEET_NAMES = [
  "General",
  "Resources",
  "Shop",
  "IAP",
  "FTUE",
  "Levels",
  "Events",
  "System",
  "Notifications",
  "Embedded",
  "Screenshots",
  "Achievements",
  "ScreenNames",
  "Collection",
];

export const locSheetName = (sheet: number): string => LOC_SHEET_NAMES[sheet] ?? "General";

/** Reading it inside a component makes the component follow the language. */
export class LocalizationManager {
  private readonly currentLang = signal("en");
  private readonly allData = signal(loadingTexts);

  constructor() {
    const stored = storedLanguage();
    if (stored) this.select(stored);
  }

  get language(): string {
    return this.currentLang.value;
  }

  get languages(): readonly string[] {
    return supportedLanguages;
  }

  /** Brings every text of the current language and of English. Before that, only the loading screen has words. */
  async load(): Promise<void> {
    const held = this.allData.peek();
    const missing = ["en", this.currentLang.peek()].filter((code) => held[code] === loadingTexts[code]);
    const arrived = await Promise.all(
      missing.map(async (code) => [code, (await twice(allTexts[code])).default]),
    );
    if (arrived.length > 0) this.allData.value = { ...this.allData.peek(), ...Object.fromEntries(arrived) };
  }

  setLanguage(code: string): void {
    const known = supportedLanguages.includes(code);
    if (!known) console.warn(`[Localization] Unknown language "${code}", falling back to "en"`);
    this.select(known ? code : "en");
    this.load().catch((error) => console.warn(`[Localization] Could not load "${this.language}": ${error}`));
  }

  has(sheet: string, key: string): boolean {
    return this.find(sheet, key) !== undefined;
  }

  get(sheet: string, key: string, params?: Record<string, string | number>): string {
    const text = this.find(sheet, key);
    if (text === undefined) {
      console.warn(`[Localization] Missing key: "${sheet}.${key}"`);
      return `[${sheet}.${key}]`;
    }
    if (!params) return text;
    return text.replace(/\{(\w+)\}/g, (placeholder, name) => String(own(params, name) ?? placeholder));
  }

  private select(code: string): void {
    this.currentLang.value = code;
    if (typeof document !== "undefined") document.documentElement.lang = code;
  }

  private find(sheet: string, key: string): string | undefined {
    const inLanguage = (code: string) => own(own(this.allData.value[code], sheet), key);
    return inLanguage(this.language) ?? inLanguage("en");
  }
}

/** Keys also come from events and content, so "constructor" must not find anything. */
function own<T>(table: Record<string, T> | undefined, name: string): T | undefined {
  return table && Object.hasOwn(table, name) ? table[name] : undefined;
}

/** The preferences load later; this early look saves a start in the wrong language. */
function storedLanguage(): string | undefined {
  try {
    const language = JSON.parse(webStorage.get("player_preferences") ?? "{}").Language;
    return supportedLanguages.find((code) => code === language);
  } catch {
    return undefined;
  }
}

export const Loc = new LocalizationManager();

/** A text that the content names; empty where it names none. */
export const contentText = (name: LocalizationKey | undefined): string =>
  name?.key ? Loc.get(locSheetName(name.sheet), name.key) : "";
