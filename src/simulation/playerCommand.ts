/*
 * Builds player commands and the results that answer them. A command gets a new header and one
 * payload; passing that header to either kind of result, as `forCommand`, ties the answer to its
 * command.
 */
import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { services } from "../core/services";
import { randomUuid } from "../platform/runtime";
import {
  type PlayerCommand,
  type PlayerCommandHeader,
  PlayerCommandHeaderSchema,
  type PlayerCommandResult,
  PlayerCommandResultSchema,
  PlayerCommandSchema,
} from "../schema/generated/game_pb";
import { timestampFromMs } from "../schema/timestamp";

type Internal = PlayerCommand["PlayerCommandInternal"];
type InternalInit = NonNullable<MessageInitShape<typeof PlayerCommandSchema>["PlayerCommandInternal"]>;

/** The kinds of player command, by the name of their field in `PlayerCommand`. */
export type CommandCase = NonNullable<Internal["case"]>;
export type Payload<Case extends CommandCase> = Extract<Internal, { case: Case }>["value"];
type PayloadInit<Case extends CommandCase> = Extract<InternalInit, { case: Case }>["value"];

const createHeader = (): PlayerCommandHeader =>
  create(PlayerCommandHeaderSchema, {
    commandId: randomUuid(),
    createdOn: timestampFromMs(services.time.nowMs),
  });

/**
 * `commandCase` fixes the type of `payload`, so a payload of another kind doesn't compile. Each
 * call makes its own id and reads the clock again.
 */
export function createCommand<Case extends CommandCase>(
  commandCase: Case,
  payload: PayloadInit<Case>,
): PlayerCommand {
  // The cast is needed because TypeScript can't pair case and value while `Case` is still generic;
  // the parameter types have paired them already.
  return create(PlayerCommandSchema, {
    header: createHeader(),
    PlayerCommandInternal: { case: commandCase, value: payload } as InternalInit,
  });
}

/** What a handler may add to its success. */
export type ResultFields = Pick<
  MessageInitShape<typeof PlayerCommandResultSchema>,
  "modelEvents" | "PlayerCommandResultInternal"
>;

/**
 * `fields` is spread last, but its type has neither `successful` nor `forCommand`, so a handler
 * can't overturn them.
 */
export const successResult = (header?: PlayerCommandHeader, fields: ResultFields = {}): PlayerCommandResult =>
  create(PlayerCommandResultSchema, { forCommand: header, successful: true, ...fields });

export const errorResult = (
  header: PlayerCommandHeader | undefined,
  errorMessage: string,
): PlayerCommandResult =>
  create(PlayerCommandResultSchema, { forCommand: header, successful: false, errorMessage });
