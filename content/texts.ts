import en from "../src/core/texts/en";
import { LocalizationSheet } from "../src/schema/generated/game_pb";

type Sheet = "Achievements" | "Collection" | "Events" | "FTUE";

/** A text of the game by sheet and key; the builder refuses a key that no text has. */
export const text = (sheet: Sheet, key: string) => ({ sheet: LocalizationSheet[sheet], key });

export const hasText = (sheet: string, key: string): boolean =>
  Object.hasOwn((en as Record<string, object>)[sheet] ?? {}, key);
