/*
 * Guards the generated schema against losing definitions, and the template table against ids or
 * names used twice.
 */
import { readdirSync } from "node:fs";
import type { DescMessage } from "@bufbuild/protobuf";
import { expect, test } from "vitest";
import { file_game } from "./generated/game_pb";
import { ET_NAME_TO_ID, KnownETs } from "./knownTemplates";

test("the whole schema is there", () => {
  const withNested = (messages: readonly DescMessage[]): number =>
    messages.reduce((count, message) => count + 1 + withNested(message.nestedMessages), 0);
  const texts = readdirSync("Schema/Game", { recursive: true }).filter((path) =>
    String(path).endsWith(".proto"),
  );
  // This and the counts below are lower bounds, so the schema may grow without an edit here.
  expect(texts.length).toBeGreaterThanOrEqual(223);
  // Leaves out messages of other packages, which would hide a loss.
  const own = file_game.messages.filter(({ typeName }) => typeName.startsWith("game."));
  expect(withNested(own)).toBeGreaterThanOrEqual(390);
  expect(file_game.enums.length).toBeGreaterThanOrEqual(28);
});

test("each template that code addresses has an id and a name of its own", () => {
  expect(new Set(Object.values(KnownETs)).size).toBe(71);
  // A template name used twice would collapse into one entry and shorten the first list.
  expect(Object.values(ET_NAME_TO_ID)).toEqual(Object.values(KnownETs));
  expect(ET_NAME_TO_ID.e_resource_premium_currency).toBe(KnownETs.PremiumCurrency);
});
