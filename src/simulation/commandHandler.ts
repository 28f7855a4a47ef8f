import type { PlayerCommandHeader } from "../schema/generated/game_pb";
import type { Player } from "./player";
import type { CommandCase, Payload, ResultFields } from "./playerCommand";

export interface CommandContext {
  player: Player;
  /** The game clock, read once for the command. */
  currentTime: Date;
  header?: PlayerCommandHeader;
}

export interface Refusal {
  refused: string;
}

/**
 * Changes the player and returns what the success carries, if anything. It checks everything before the first
 * change, so that a refused command leaves no trace; it works at once and never throws: a throw ends all saving.
 */
export type CommandHandler<Case extends CommandCase> = (
  payload: Payload<Case>,
  context: CommandContext,
) => ResultFields | Refusal | undefined;

export const refuse = (message: string): Refusal => ({ refused: message });
