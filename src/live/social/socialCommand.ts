import { type Json, safeBool, safeNumber } from "../../core/records";
import type { ServiceAnswer, ServiceCommand } from "../../core/transport";

export enum SocialErrorCodes {
  UnknownError = 1000,
  RequestTimedOut = 1001,
  ResponseParseError = 1003,
  ScreennameTooShort = 9001,
  ScreennameProfane = 9002,
  ScreennameTaken = 9003,
  ScreennameTooFrequent = 9004,
  ScreennameTooLong = 9005,
  FailedToRetrievePlayerProfile = 9100,
  InvalidPlayerProfileReturned = 9101,
}

/** A request to the social service: its action, its own keys in the service's order, and the reader of its answer. */
export abstract class BaseSocialCommand<Answer extends ServiceAnswer> implements ServiceCommand<Answer> {
  /** Who asks. The social manager fills it in. */
  baseArgs: Json = {};

  constructor(
    readonly actionName: string,
    readonly ownBody: Json = {},
    readonly additionalQueryParams: [name: string, value: string][] = [],
  ) {}

  get postBody(): Json {
    return { ...this.baseArgs, ...this.ownBody };
  }

  abstract parseResponse(answer: Json): Answer;
}

export const readVerdict = (
  answer: Json,
  unknown: number = SocialErrorCodes.UnknownError,
): ServiceAnswer => ({
  successful: safeBool(answer, "Successful"),
  errorCode: safeNumber(answer, "ErrorCode", unknown),
});
