import { isProvided, type Services, services } from "../core/services";
import {
  type PlayerCommand,
  type PlayerCommandResult,
  PlayerCommandSchema,
} from "../schema/generated/game_pb";
import type { CommandContext, CommandHandler } from "./commandHandler";
import { grantResource } from "./handlers/grantResource";
import { setFlag } from "./handlers/setFlag";
import { setPlayerTurnState } from "./handlers/setPlayerTurnState";
import { type CommandCase, errorResult, successResult } from "./playerCommand";

interface CommandEntry<Case extends CommandCase> {
  handler: CommandHandler<Case>;
  /** The player is saved here and in the cloud before the next command runs. */
  urgent?: boolean;
  /** Managers without which the command is refused. */
  needs?: (keyof Services)[];
  /** May come while the game still starts, and then waits: what is paid for must not get lost. */
  waitsForStart?: boolean;
}

type CommandTable = { [Case in CommandCase]?: CommandEntry<Case> };

/** Every command that this game knows. The schema declares more: they belong to other games. */
const commandTable: CommandTable = {
  grantResource: { handler: grantResource },
  setFlag: { handler: setFlag, urgent: true },
  setPlayerTurnState: { handler: setPlayerTurnState, urgent: true },
};

/** Puts a handler in the place of the one that stood there. */
export function registerCommand<Case extends CommandCase>(
  commandCase: Case,
  handler: CommandHandler<Case>,
  options: Omit<CommandEntry<Case>, "handler"> = {},
): void {
  commandTable[commandCase] = { handler, ...options } as CommandTable[Case];
}

export const getHandler = <Case extends CommandCase>(commandCase: Case): CommandTable[Case] | undefined =>
  commandTable[commandCase];

const entryOf = ({ PlayerCommandInternal: { case: commandCase } }: PlayerCommand) =>
  commandCase && (getHandler(commandCase) as CommandEntry<CommandCase> | undefined);

export const isUrgent = (command: PlayerCommand): boolean => entryOf(command)?.urgent ?? false;

export const waitsForStart = (command: PlayerCommand): boolean => entryOf(command)?.waitsForStart ?? false;

/** The number of a command's case in the schema; 0 for a command without one. */
export const caseNumber = (command: PlayerCommand): number => caseField(command)?.number ?? 0;

const caseField = ({ PlayerCommandInternal }: PlayerCommand) =>
  PlayerCommandSchema.fields.find((field) => field.localName === PlayerCommandInternal.case);

export function executeCommand(command: PlayerCommand, context: CommandContext): PlayerCommandResult {
  const { header, PlayerCommandInternal: internal } = command;
  const entry = entryOf(command);
  if (!entry) return errorResult(header, `No handler registered for command case ${caseNumber(command)}`);
  if (!internal.value) {
    const name = caseField(command)?.message?.name.replace(/Command$/, "");
    return errorResult(header, `${name} payload missing`);
  }
  const absent = entry.needs?.find((name) => !isProvided(name));
  if (absent) return errorResult(header, whyAbsent(absent));

  const outcome = entry.handler(internal.value as never, context);
  return outcome && "refused" in outcome
    ? errorResult(header, outcome.refused)
    : successResult(header, outcome);
}

function whyAbsent(name: keyof Services): string {
  try {
    return `${name}: ${services[name]}`;
  } catch (error) {
    return (error as Error).message;
  }
}
