import { KeptMap } from "../core/keptMap";
import { fromJsonText, toJsonText } from "../schema/forms";
import { type PlayerCommand, PlayerCommandSchema } from "../schema/generated/game_pb";
import { gameState } from "./gameState";
import { playerSeal } from "./playerSeal";

/**
 * A save lacks only what was given here since the two last agreed: never so many. What the player has received they
 * remember for good, so nothing comes again because its note is gone.
 */
const MOST_NOTES = 100;

/**
 * What this device was to give the player, by debt: commands as text. Stores and services forget what they have handed
 * out, but another device on which the game was left open may yet save the player without it.
 */
function openBook(): KeptMap<string, string> {
  const book = new KeptMap<string, string>(playerSeal);
  book.open(`__player_${gameState.player.id}_debts`);
  return book;
}

export const isNoted = (debt: string): boolean => openBook().has(debt);

export function noteDebt(debt: string, command: PlayerCommand): void {
  const book = openBook();
  const noted = JSON.parse(toJsonText(PlayerCommandSchema, command), withoutReceipt);
  book.set(debt, JSON.stringify(noted));
  for (const old of [...book.keys()].slice(0, -MOST_NOTES)) book.delete(old);
}

/** It may be very long, and has been judged by now. */
const withoutReceipt = (name: string, value: unknown) => (name === "receiptContents" ? undefined : value);

/** What the player lacks, though this device has given it to them. */
export const findUnpaid = (): [debt: string, command: PlayerCommand][] =>
  [...openBook()]
    .filter(([debt]) => !gameState.player.hasReceived(debt))
    .map(([debt, text]) => [debt, fromJsonText(PlayerCommandSchema, text)]);
