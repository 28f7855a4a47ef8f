/*
 * Holds the commands that sign the player in, change their name and look up other players. Each
 * constructor builds the request body, and `parseResponse` turns the answer into a typed result.
 * The service's verdict alone isn't enough for the first two: without a valid profile of the
 * player they report failure. A lookup instead succeeds as a whole and marks single players it has
 * no valid profile for with null.
 */
import { Log } from "../../core/log";
import { isJson, type Json, safeBool, safeDict, safeDictList, safeNumberList } from "../../core/records";
import type { ServiceAnswer } from "../../core/transport";
import { type PlayerProfile, parsePlayerProfile } from "./playerProfile";
import { BaseSocialCommand, readVerdict, SocialErrorCodes } from "./socialCommand";

export interface InitAnswer extends ServiceAnswer {
  /**
   * Taken from the answer as it stands, so it is filled in on failure too, as are the friends, the
   * bots and the raw answer.
   */
  isNew: boolean;
  /**
   * Null exactly when `successful` is false: a profile that was sent but isn't valid is dropped.
   */
  me: PlayerProfile | null;
  friends: PlayerProfile[];
  /** Player ids of the bots that may be challenged. */
  bots: number[];
  /** Also holds what the managers of matches, leagues and events start from. */
  rawResponse: Json;
}

export class InitSocialCommand extends BaseSocialCommand<InitAnswer> {
  readonly mayRepeat = true;

  constructor(clientMeta: string, level: number) {
    super("Init", {
      ClientMeta: clientMeta,
      Level: level,
      DefaultMatchmakingScores: {},
      AllowBotsInLeagues: true,
    });
  }

  /** A player who gets their profile is in, whatever else the answer says. */
  parseResponse(answer: Json): InitAnswer {
    // Only the code is taken from the verdict; whether the command succeeded is decided by the
    // profile below. A successful answer can therefore carry an error code.
    const { errorCode } = readVerdict(answer);
    const record = safeDict(answer, "CurrentPlayer");
    // Stays empty if the record is missing. The log and the error code below need that to tell a
    // missing profile from an invalid one.
    const me = record && parsePlayerProfile(record);
    const read = {
      isNew: safeBool(answer, "IsNew"),
      friends: safeDictList(answer, "Friends").map(parsePlayerProfile),
      bots: safeNumberList(answer, "Bots") ?? [],
      rawResponse: answer,
    };
    if (me?.isValid) return { ...read, successful: true, errorCode, me };
    Log.Warn(`[InitSocial] ${me ? "server returned an invalid profile" : "no CurrentPlayer in response"}`);
    const failure = me
      ? SocialErrorCodes.InvalidPlayerProfileReturned
      : SocialErrorCodes.FailedToRetrievePlayerProfile;
    return { ...read, successful: false, errorCode: failure, me: null };
  }
}

export interface UpdateScreenNameAnswer extends ServiceAnswer {
  me: PlayerProfile | null;
}

export class UpdateScreenNameCommand extends BaseSocialCommand<UpdateScreenNameAnswer> {
  constructor(screenName: string, avatarUrl = "") {
    // The picture's key is left out when no picture is given, so a mere change of name sends no
    // empty `AvatarUrl`.
    super("UpdateScreenName", {
      NewScreenName: screenName,
      ...(avatarUrl ? { AvatarUrl: avatarUrl } : {}),
    });
  }

  parseResponse(answer: Json): UpdateScreenNameAnswer {
    const verdict = readVerdict(answer);
    // A refusal keeps the service's own error code, and the answer isn't searched for a profile.
    if (!verdict.successful) return { ...verdict, me: null };
    const record = safeDict(answer, "CurrentPlayer");
    const me = record && parsePlayerProfile(record);
    if (me?.isValid) return { ...verdict, me };
    Log.Warn(`[UpdateScreenName] ${me ? "failed to parse updated profile" : "no CurrentPlayer in response"}`);
    // Replaces a favourable verdict: the service accepted the name, but without a readable profile
    // there is nothing to show for it. Callers can't conclude from this failure that the name is
    // unchanged.
    return { successful: false, errorCode: SocialErrorCodes.ResponseParseError, me: null };
  }
}

interface ResolveProfilesAnswer extends ServiceAnswer {
  /** By player id; null for one whom the service doesn't know. */
  profiles: Map<number, PlayerProfile | null>;
}

export class ResolveProfilesCommand extends BaseSocialCommand<ResolveProfilesAnswer> {
  constructor(playerIds: number[]) {
    super("ResolveProfiles", { PlayerIds: playerIds });
  }

  parseResponse(answer: Json): ResolveProfilesAnswer {
    const verdict = readVerdict(answer);
    const profiles = new Map<number, PlayerProfile | null>();
    // The map is empty here and not missing, so callers can read it without asking first whether
    // the command succeeded.
    if (!verdict.successful) return { ...verdict, profiles };
    const results = safeDict(answer, "Results");
    if (!results) {
      Log.Warn("[ResolveProfiles] missing Results dict");
      return { successful: false, errorCode: SocialErrorCodes.FailedToRetrievePlayerProfile, profiles };
    }
    for (const [key, record] of Object.entries(results)) {
      // The ids arrive as text, being keys of an object. A key that doesn't begin with a number
      // gives NaN and is skipped, so that one bad key doesn't spoil the rest.
      const playerId = Number.parseInt(key, 10);
      if (Number.isNaN(playerId)) continue;
      const profile = isJson(record) ? parsePlayerProfile(record) : null;
      // The entry goes under the id of the key, not the one in the profile, so an unreadable
      // record still leaves a null for its player. An id that the answer leaves out isn't in the
      // map at all.
      profiles.set(playerId, profile?.isValid ? profile : null);
    }
    return { ...verdict, profiles };
  }
}
