/*
 * Builds the requests sent to the match service and reads its answers into typed records. Each
 * command fixes its action and body when it is made, and fills in every field that the caller left
 * out. The match manager then sets `formats` and posts the command, and `parseResponse` reads the
 * answer with those formats. Most commands share one way of reading, which yields a match,
 * participants and profiles; a refresh hands its state on unparsed for the manager to merge.
 */
import { Log } from "../../core/log";
import { type Json, safeDict } from "../../core/records";
import type { ServiceAnswer } from "../../core/transport";
import { type PlayerProfile, profilesById } from "../social/playerProfile";
import { BaseSocialCommand, readVerdict } from "../social/socialCommand";
import { type MatchParticipant, parseMatchParticipant } from "./matchParticipant";
import { type Formats, type Match, parseMatch } from "./matchRecords";

export abstract class MatchServiceCommand<Answer extends ServiceAnswer> extends BaseSocialCommand<Answer> {
  /** By which returned matches are read. The match manager puts its own here. */
  formats: Formats = new Map();

  /**
   * The action is also kept as a property, because warnings about unreadable answers name it.
   */
  constructor(
    readonly matchAction: string,
    ownBody: Json = {},
  ) {
    super("Match", ownBody, [["MatchAction", matchAction]]);
  }
}

export interface MatchAnswer extends ServiceAnswer {
  /**
   * Null both when the answer has no such record and when the record can't be parsed.
   */
  newMatch: Match | null;
  /** The player's own standing. */
  myParticipant: MatchParticipant | null;
  /** Only of a new match. */
  opponent: MatchParticipant | null;
  matchProfiles: Map<number, PlayerProfile>;
}

/** Also a refusal may tell how things stand. */
export abstract class BaseMatchCommand extends MatchServiceCommand<MatchAnswer> {
  parseResponse(answer: Json): MatchAnswer {
    // A missing record gives null in silence, an unreadable one gives null with a warning. Either
    // way the other parts of the answer are still read.
    const read = <T>(key: string, parse: (record: Json) => T | null): T | null => {
      const record = safeDict(answer, key);
      const value = record && parse(record);
      if (record && !value) Log.Warn(`[${this.matchAction}] failed to parse ${key}`);
      return value;
    };
    // `this.formats` is looked up only now, so formats set after construction count. Posting
    // without setting them would parse the match against an empty map.
    return {
      ...readVerdict(answer),
      newMatch: read("NewMatch", (record) => parseMatch(record, this.formats)),
      myParticipant: read("MyState", parseMatchParticipant),
      opponent: read("Opponent", parseMatchParticipant),
      matchProfiles: profilesById(safeDict(answer, "MatchProfiles")),
    };
  }
}

export interface FindMatchOptions {
  scoreName?: string;
  gameMeta?: string;
  queueName?: string;
  isBotMatch?: boolean;
  botMoveFirst?: boolean;
  difficulty?: string;
  format?: string;
  isActiveMatch?: boolean;
  /** Only opponents with a picture of their own. */
  requireNotCanned?: boolean;
  stakes?: number;
  locale?: string;
}

export class FindMatchCommand extends BaseMatchCommand {
  constructor(options: FindMatchOptions) {
    // `??` replaces only what is missing: an `isActiveMatch` of false stays false, where `||`
    // would turn it into true. With no options at all this asks for a normal, active match against
    // no bot in the default queue.
    super("FindMatch", {
      ScoreName: options.scoreName ?? "",
      GameMeta: options.gameMeta ?? "",
      QueueName: options.queueName ?? "Default",
      IsBotMatch: options.isBotMatch ?? false,
      BotMoveFirst: options.botMoveFirst ?? false,
      Difficulty: options.difficulty ?? "Normal",
      Format: options.format ?? "Default",
      IsActiveMatch: options.isActiveMatch ?? true,
      RequireNotCanned: options.requireNotCanned ?? false,
      Stakes: options.stakes ?? 0,
      Locale: options.locale ?? "",
    });
  }
}

export interface CustomMatchOptions {
  opponentPlayerId: number;
  isBotMatch?: boolean;
  /** Where it was made: "rematch" or "suggested_lobby". */
  source?: string;
  format?: string;
  /** The finished match that is played again. */
  rematchId?: string;
}

export class CreateCustomMatchCommand extends BaseMatchCommand {
  constructor(options: CustomMatchOptions) {
    // Unlike in `FindMatchCommand`, `IsBotMatch` is true unless the caller says otherwise. Stakes,
    // difficulty and meta are fixed, and `CustomMatchOptions` has no place for them.
    super("CreateCustomMatch", {
      OpponentPlayerId: options.opponentPlayerId,
      RematchId: options.rematchId ?? "",
      GameMeta: "",
      Difficulty: "",
      IsBotMatch: options.isBotMatch ?? true,
      Source: options.source ?? "",
      Format: options.format ?? "Default",
      Stakes: 0,
      InvitationId: "",
    });
  }
}

/**
 * Carries the whole serialized state, not a single step, which is why the manager needs to keep
 * only the last unsent move of a match.
 */
export class UpdateMatchStateCommand extends BaseMatchCommand {
  constructor(matchId: string, serializedGameState: string) {
    super("UpdateMatchState", { MatchId: matchId, SerializedGameState: serializedGameState });
  }
}

/**
 * Shared by the two commands that end a match; a plain move goes out without these fields.
 */
const noTurnTexts = { TurnMeta: "", TurnDescription: "", PushNotifText: "", PushNotifTitle: "" };

export class CompleteMatchCommand extends BaseMatchCommand {
  constructor(matchId: string, winningPlayer: number, serializedGameState: string) {
    // `WinningPlayer` goes out as given, while the manager works out a list for its own copy: for
    // player 7 against 8, a -1 becomes `[8]` there.
    super("CompleteMatch", {
      MatchId: matchId,
      ...noTurnTexts,
      WinningPlayer: winningPlayer,
      CompleteDescription: "",
      BotChatMessagePendingText: "",
      BotChatMessageSendDelay: 0,
      SerializedGameState: serializedGameState,
    });
  }
}

/**
 * Takes no game state, since the manager drops a conceded match from its cache instead of updating
 * it.
 */
export class ConcedeMatchCommand extends BaseMatchCommand {
  constructor(matchId: string, isEarlyConcede: boolean) {
    super("ConcedeMatch", { MatchId: matchId, ...noTurnTexts, IsEarlyConcede: isEarlyConcede });
  }
}

/**
 * Names no matches, so the manager first sends the ends that are still waiting and only then this.
 */
export class ClearRecentMatchesCommand extends BaseMatchCommand {
  constructor() {
    super("ClearRecentMatches");
  }
}

export class ScheduleBotMatchCommand extends BaseMatchCommand {
  /** A delay below 0 schedules a match that can be activated at once. */
  constructor(secondDelay: number) {
    // The delay is in seconds. The manager activates only matches whose `firesOn` lies strictly
    // before the current second, so one due exactly now waits for a later pass; the planner
    // therefore uses -10 and not 0 for matches wanted at once.
    super("ScheduleBotMatch", { SecondDelay: secondDelay, RequireNotCanned: false, RequiredBotId: -1 });
  }
}

export class ActivateBotMatchCommand extends BaseMatchCommand {
  /**
   * Expects the `uniqueId` of an entry in the participant's `scheduledBotMatches`, not the id of a
   * running match.
   */
  constructor(pendingBotMatchId: string) {
    super("ActivateBotMatch", {
      ScoreName: "",
      GameMeta: "",
      QueueName: "Default",
      PendingBotMatchId: pendingBotMatchId,
      BotGreeting: "",
    });
  }
}

interface RefreshMatchesAnswer extends ServiceAnswer {
  /**
   * Left raw because the manager must weigh each match against what changed on the device while
   * the request was under way. When it is null the cache stays as it is, yet the service counts as
   * having answered.
   */
  rawMatchState: Json | null;
}

export class RefreshMatchesCommand extends MatchServiceCommand<RefreshMatchesAnswer> {
  constructor() {
    super("RefreshMatches");
  }

  parseResponse(answer: Json): RefreshMatchesAnswer {
    return { ...readVerdict(answer), rawMatchState: safeDict(answer, "MatchState") };
  }
}
