import { readdirSync, readFileSync } from "node:fs";
import { describe, expect, test } from "vitest";
import en from "./en";
import fixedTexts from "./fixedTexts.json";
import { supportedLanguages, type Texts } from "./loc";

const english = flat(en);

/** Words that a language shares with English. */
const sharedWords: Record<string, string> = {
  all: "vennmoor korvane facebook apple google freecash vip xp sdk id ok",
};

/** Purchase diagnostics, for developers only. */
const englishOnly = (key: string) =>
  /^Scraped\.scraped_(last_purchase_attempt|when|product|outcome|receipt_len|tx_id|verify|server|granted|payload)$/.test(
    key,
  );

test("English says word for word what screens, guides and support rely on", () => {
  const fixed = flat(fixedTexts);
  expect(Object.fromEntries(Object.keys(fixed).map((key) => [key, english[key]]))).toEqual(fixed);
});

test("every text that the code asks for by name exists", () => {
  const source = readdirSync("src", { recursive: true, encoding: "utf8" })
    .filter((file) => /\.tsx?$/.test(file) && !file.includes(".test.") && !file.includes("generated"))
    .map((file) => readFileSync(`src/${file}`, "utf8"))
    .join();
  const asked = [...source.matchAll(/\bLoc\.get\(\s*"(\w+)",\s*"(\w+)"/g)].map(
    ([, sheet, key]) => `${sheet}.${key}`,
  );
  expect(asked.filter((key) => !(key in english))).toEqual([]);
});

describe.each(supportedLanguages)("%s", async (language) => {
  const texts = flat((await import(`./${language}.ts`)).default);
  const keys = Object.keys(texts);

  test("has every text, and none besides", () => {
    const expected = Object.keys(english).filter((key) => /en|es/.test(language) || !englishOnly(key));
    expect(expected.filter((key) => !texts[key]?.trim())).toEqual([]);
    expect(keys.filter((key) => !(key in english))).toEqual([]);
  });

  test("keeps placeholders, markup and line breaks", () => {
    const marks = (text: string) =>
      (text.match(/\{\w+\}|<\/?\w+>|&#?\w+;|%APP_NAME%|\n|\\n/g) ?? []).sort().join(" ");
    expect(keys.filter((key) => marks(texts[key]) !== marks(english[key]))).toEqual([]);
  });

  test.skipIf(language === "en")("is translated", () => {
    const shared = `${sharedWords.all} ${sharedWords[language]}`.split(" ");
    const words = (text: string) =>
      text
        .replace(/\{\w+\}|<\/?\w+>|&#?\w+;|%APP_NAME%/g, "")
        .toLowerCase()
        .match(/\p{L}{2,}/gu) ?? [];
    const left = keys.filter(
      (key) => texts[key] === english[key] && words(texts[key]).some((word) => !shared.includes(word)),
    );
    expect(left.map((key) => `${key}: ${texts[key]}`)).toEqual([]);
  });
});

function flat(texts: Texts): Record<string, string> {
  return Object.fromEntries(
    Object.entries(texts).flatMap(([sheet, keys]) =>
      Object.entries(keys).map(([key, text]) => [`${sheet}.${key}`, text]),
    ),
  );
}
