/*
 * Flattens each language's texts into one map keyed "sheet.key" and holds it against the English
 * map. English itself is checked against the fixed wording and against the keys found by scanning
 * the source files as text. Then every supported language is loaded and tested for missing or
 * extra keys, for markup and, where it applies, for untranslated text and French spacing. The
 * paths are relative, so the tests must run from the folder that holds "src".
 */
import { readdirSync, readFileSync } from "node:fs";
import { describe, expect, test } from "vitest";
import en from "./en";
import fixedTexts from "./fixedTexts.json";
import { allTexts, supportedLanguages, type Texts } from "./loc";

const english = flat(en);

/** Words that are the same in English. Every other text that equals the English one was left behind. */
const sharedWords: Record<string, string> = {
  all: "vennmoor korvane facebook apple google freecash vip xp sdk id ok vs jackpot ii iii light avatar premium kiwi chat",
  de: `baseball basketball black bonus boss champion china cupcake diagnose events feedback football friday gold
    grapefruit info japan level lotus mayo name okay online orange retro sandwich scan shop teams tennis update usa
    vibration volleyball`,
  es: "argentina china chocolate india local plumeria popular pro pts retro",
  fr: `bacon badges baseball bonus boss champion collection combat cookie cupcake france fruits go local lotus mayo
    minutes orange pro pts sandwich sports stats tartan tennis usa vibration violet`,
  pt: `argentina bacon black china chocolate cupcake envelope friday local online plumeria popular pro pts
    tag waffle`,
};

/** Purchase diagnostics, for developers: some languages leave them to English. */
const diagnostics =
  /^Scraped\.scraped_(last_purchase_attempt|when|product|outcome|receipt_len|tx_id|verify|server|granted|payload)$/;

test("English says word for word what screens, guides and support rely on", () => {
  const fixed = flat(fixedTexts);
  // Only the keys in the fixed list are compared, so other English texts may change freely.
  expect(Object.fromEntries(Object.keys(fixed).map((key) => [key, english[key]]))).toEqual(fixed);
});

test("every text that the code asks for by name exists", () => {
  const asked = readdirSync("src", { recursive: true, encoding: "utf8" })
    .filter((file) => /\.tsx?$/.test(file) && !/\.test\.|generated/.test(file))
    .flatMap((file) => textsAskedFor(readFileSync(`src/${file}`, "utf8")));
  expect(asked.filter((key) => !(key in english))).toEqual([]);
});

describe.each(supportedLanguages)("%s", async (language) => {
  const texts = flat((await allTexts[language]()).default);
  const keys = Object.keys(texts);

  test("has every text, and none besides", () => {
    // Spanish must have the diagnostics too. The other languages may leave them out, or have them,
    // since the check for extra keys looks only at English.
    const expected = Object.keys(english).filter((key) => language === "es" || !diagnostics.test(key));
    expect(expected.filter((key) => !texts[key]?.trim())).toEqual([]);
    expect(keys.filter((key) => !(key in english))).toEqual([]);
  });

  test("keeps placeholders, markup and line breaks", () => {
    // Sorted, because a translation may move its placeholders: "{a} of {b}" matches "{b} / {a}".
    // The number of each still counts, so a dropped or doubled one fails.
    const marks = (text: string) =>
      (text.match(/\{\w+\}|<\/?\w+>|&#?\w+;|%APP_NAME%|\n|\\n/g) ?? []).sort().join(" ");
    expect(keys.filter((key) => marks(texts[key]) !== marks(english[key]))).toEqual([]);
  });

  if (language !== "en")
    test("is translated", () => {
      const shared = `${sharedWords.all} ${sharedWords[language]}`.split(/\s+/);
      const words = (text: string) =>
        text
          .replace(/\{\w+\}|<\/?\w+>|&#?\w+;|%APP_NAME%/g, "")
          .toLowerCase()
          .match(/\p{L}{2,}/gu) ?? [];
      // A text equal to the English one passes only if all its words of two or more letters are
      // shared. In German "VIP Shop" passes, while "Shop now" fails on "now".
      const left = keys.filter(
        (key) => texts[key] === english[key] && words(texts[key]).some((word) => !shared.includes(word)),
      );
      expect(left.map((key) => `${key}: ${texts[key]}`)).toEqual([]);
    });

  if (language === "fr")
    test("keeps ! ? : and % on the line of their word", () => {
      // Needs a no-break space before the mark, though "?!" may stand together. "12:30" passes, as
      // a digit follows the colon. The app name is taken out first, or its closing % would count
      // as loose.
      const loose = /[^\u00a0?][!?:%](?!\w)/;
      expect(keys.filter((key) => loose.test(texts[key].replaceAll("%APP_NAME%", "")))).toEqual([]);
    });
});

/** Both of a choice: `text(isOver ? "ended" : "running")`. */
function textsAskedFor(source: string): string[] {
  // Most screens name their sheet once, in a `text` of their own, and some with it how their keys begin.
  const own = /\btext = \(key: string.* Loc\.get\("(\w+)", (?:`(\w+))?/.exec(source);
  const calls = source.matchAll(/\b(?:Loc\.get\(\s*"(\w+)",|(?<!\.)text\()([^,)`[]*)/g);
  return [...calls].flatMap(([, sheet, key]) => {
    // A call to `text` gets the file's own sheet and prefix: with "Shop" and `offer_`,
    // `text("title")` asks for "Shop.offer_title".
    const start = sheet ? `${sheet}.` : `${own?.[1]}.${own?.[2] ?? ""}`;
    // Takes a literal only at the start or after ? or :, so the "a" in `kind === "a" ? "b" : "c"`
    // is not taken for a key.
    return [...key.matchAll(/(?:^|[?:])\s*"(\w+)"/g)].map(([, name]) => start + name);
  });
}

function flat(texts: Texts): Record<string, string> {
  return Object.fromEntries(
    Object.entries(texts).flatMap(([sheet, keys]) =>
      Object.entries(keys).map(([key, text]) => [`${sheet}.${key}`, text]),
    ),
  );
}
