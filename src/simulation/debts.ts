import { KeptMap } from "../core/keptMap";
import { fromJsonText, toJsonText } from "../schema/forms";
import { type PlayerCommand, PlayerCommandSchema } from "../schema/generated/game_pb";
import { gameState } from "./gameState";

/**
 * What this device was to give the player, by debt: commands as text. Stores and services forget what they have handed
 * out, but another device on which the game was left open may yet save the player without it.
 */
function openBook(): KeptMap<string, string> {
  const book = new KeptMap<string, string>();
  book.open(`__player_${gameState.player.id}_debts`);
  return book;
}

export const isNoted = (debt: string): boolean => openBook().has(debt);

export function noteDebt(debt: string, command: PlayerCommand): void {
  const noted = JSON.parse(toJsonText(PlayerCommandSchema, command), withoutReceipt);
  openBook().set(debt, JSON.stringify(noted));
}

/** It may be very long, and has been judged by now. */
const withoutReceipt = (name: string, value: unknown) => (name === "receiptContents" ? undefined : value);

/** What the player lacks, though this device has given it to them. */
export const findUnpaid = (): [debt: string, command: PlayerCommand][] =>
  [...openBook()]
    .filter(([debt]) => !gameState.player.hasReceived(debt))
    .map(([debt, text]) => [debt, fromJsonText(PlayerCommandSchema, text)]);
