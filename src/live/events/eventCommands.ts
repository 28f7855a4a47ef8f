/*
 * Builds the requests of the event service and turns its answers into typed records. Each command
 * hands its action name and body to a common base class, which sends them under "Event" and reads
 * the verdict and the player's new state from any answer. Commands whose answers hold more, a
 * refreshed leaderboard or a claimed prize, extend that reading with fields of their own.
 */
import { Log } from "../../core/log";
import { type Json, safeDict, safeNumber } from "../../core/records";
import type { ServiceAnswer } from "../../core/transport";
import { randomUuid } from "../../platform/runtime";
import { BaseSocialCommand, readVerdict } from "../social/socialCommand";
import {
  type EventInstance,
  type EventLeaderboard,
  type EventParticipant,
  parseEventInstance,
  parseEventLeaderboard,
  parseEventParticipant,
} from "./eventRecords";
import { type EventRewardTier, parseEventRewardTier } from "./rewardTiers";

export interface EventAnswer extends ServiceAnswer {
  /**
   * Null when the answer brings no state or an unreadable one. EventManager then goes on with the
   * participant it has.
   */
  updatedParticipant: EventParticipant | null;
}

abstract class BaseEventCommand extends BaseSocialCommand<EventAnswer> {
  constructor(
    readonly eventAction: string,
    ownBody: Json = {},
  ) {
    super("Event", ownBody, [["EventAction", eventAction]]);
  }

  parseResponse(answer: Json): EventAnswer {
    const state = safeDict(answer, "UpdatedState");
    const updatedParticipant = state && parseEventParticipant(state);
    // An absent state is normal and passes silently; only one that is there but can't be read is
    // logged. The verdict counts in both cases.
    if (state && !updatedParticipant) Log.Warn(`[${this.eventAction}] failed to parse UpdatedState`);
    return { ...readVerdict(answer), updatedParticipant };
  }
}

/** With the event service as a whole; single events are joined one by one. */
export class GlobalRegisterEventCommand extends BaseEventCommand {
  constructor() {
    super("GlobalRegister");
  }
}

export class RegisterForEventCommand extends BaseEventCommand {
  constructor(eventId: number) {
    super("EventRegister", { EventId: eventId });
  }
}

export class IncrementScoreEventCommand extends BaseEventCommand {
  constructor(eventId: number, scoreName: string, amount: number, isTeamScoreLimitLeaderboard: boolean) {
    // The token is drawn when the command is built, so two increments of the same amount still
    // carry different ones.
    super("IncrementScore", {
      EventId: eventId,
      ScoreName: scoreName,
      Amount: amount,
      IsTeamScoreLimitLeaderboard: isTeamScoreLimitLeaderboard,
      AdToken: randomUuid(),
    });
  }
}

interface EventLeaderboardAnswer extends EventAnswer {
  leaderboard: EventLeaderboard | null;
  teamLeaderboard: EventLeaderboard | null;
}

export class RefreshEventLeaderboardCommand extends BaseEventCommand {
  /**
   * Only eventId is sent. The other two are kept until the answer comes, because parsing needs
   * them to read the standings from this player's side.
   */
  constructor(
    eventId: number,
    private readonly myPlayerId: number,
    private readonly isOver: boolean,
  ) {
    super("RefreshEventLeaderboard", { EventId: eventId });
  }

  parseResponse(answer: Json): EventLeaderboardAnswer {
    // Each of the two boards may be missing on its own, which leaves just that field empty.
    const read = (key: string) => {
      const record = safeDict(answer, key);
      return record && parseEventLeaderboard(record, this.myPlayerId, this.isOver);
    };
    return {
      ...super.parseResponse(answer),
      leaderboard: read("UpdatedLeaderboard"),
      teamLeaderboard: read("UpdatedTeamLeaderboard"),
    };
  }
}

export interface EventClaimAnswer extends EventAnswer {
  /** Counted from 0; -1 when the service doesn't say. */
  rank: number;
  eventInfo: EventInstance | null;
  /**
   * Null when the answer names no tier. EventManager takes a successful claim without one as a
   * prize with no grants, not as a failure.
   */
  rewardTier: EventRewardTier | null;
}

export class ClaimEventRewardCommand extends BaseEventCommand {
  constructor(eventId: number) {
    super("ClaimRewards", { EventId: eventId });
  }

  parseResponse(answer: Json): EventClaimAnswer {
    const event = safeDict(answer, "FullConfiguration");
    const tier = safeDict(answer, "PrizeTier");
    return {
      ...super.parseResponse(answer),
      rank: safeNumber(answer, "Rank", -1),
      eventInfo: event && parseEventInstance(event),
      rewardTier: tier && parseEventRewardTier(tier),
    };
  }
}

export class ClaimEventThresholdCommand extends BaseEventCommand {
  constructor(eventId: number, threshold: number) {
    super("ClaimThresholdRewards", { EventId: eventId, ThresholdClaimed: threshold });
  }
}
