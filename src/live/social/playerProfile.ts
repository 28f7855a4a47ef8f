/*
 * Turns the service's player records into read-only profiles. `readProfile` maps the keys of a
 * record to fields and fills in defaults, and `parsePlayerProfile` adds what is derived from them,
 * such as the name without its number and the kind of picture. Missing fields don't make parsing
 * fail; they show in `isValid`, which callers have to check. `profilesById` skips entries that
 * aren't records but keeps invalid profiles, and of two with the same id the later one wins.
 */
import {
  isJson,
  type Json,
  recordReader,
  safeBoolValue,
  safeNumArray,
  safeNumber,
  safeString,
} from "../../core/records";
import { runtime } from "../../platform/runtime";

/**
 * Merges the fields of a profile into the `OwnProfile` of the game state. This is for the compiler
 * only and adds nothing at run time.
 */
declare module "../../simulation/gameState" {
  interface OwnProfile extends PlayerProfile {}
}

/**
 * `safeBoolValue` and `safeNumArray` take the value itself, while the table below calls its
 * readers with record and key. These two adapt them.
 */
const looseFlag = (record: Json, key: string) => safeBoolValue(record[key]);
const ids = (record: Json, key: string) => safeNumArray(record[key]);

/**
 * Each entry names the reader, the key in the record and, where needed, the default. The default
 * of -1 for `playerId` and `appId` matters: `isValid` takes ids from 0 upwards, so a missing one
 * makes the profile invalid.
 */
const readProfile = recordReader({
  playerId: [safeNumber, "PlayerId", -1],
  appId: [safeNumber, "AppId", -1],
  screenName: [safeString, "ScreenName"],
  avatarUrl: [safeString, "AvatarUrl"],
  clientTrustedRawMeta: [safeString, "ClientTrustedMeta"],
  secureRawMeta: [safeString, "SecureMeta"],
  friendCode: [safeString, "FriendCode"],
  level: [safeNumber, "Level", -1],
  country: [safeString, "Country"],
  relevancy: [safeNumber, "Relevancy"],
  platform: [safeString, "Platform"],
  language: [safeString, "Language"],
  appVersion: [safeString, "AppVersion"],
  hasCustomScreenName: [looseFlag, "HasCustomScreenName"],
  lastSeenTime: [safeNumber, "LastSeenTimestamp", -1],
  privateName: [safeString, "PrivateName"],
  customAvatarUrl: [safeString, "CustomAvatarUrl"],
  guildId: [safeNumber, "GuildId"],
  guildEmblem: [safeString, "GuildEmblem"],
  isDeleted: [looseFlag, "IsDeleted"],
  progressionScore: [safeNumber, "ProgressionScore"],
  /** The id of a league tier; empty for a player who takes no part. */
  currentLeague: [safeString, "CurrentLeague"],
  leaguePoints: [safeNumber, "LeaguePoints"],
  leagueSeason: [safeNumber, "LeagueSeason"],
  profilePictureTimestamp: [safeNumber, "ProfilePictureTimestamp"],
  hasAttributedInstall: [looseFlag, "HasAttributedInstall"],
  claimableInstallAttributions: [ids, "InstallAttributions"],
  followerPlayerIds: [ids, "FollowerPlayerIds"],
  followingPlayerIds: [ids, "FollowingPlayerIds"],
});

/** A player as others see them. */
export interface PlayerProfile extends Readonly<ReturnType<typeof readProfile>> {
  /** Device time. */
  readonly loadedOn: Date;
  readonly isBot: boolean;
  /**
   * Needs both ids, a name and a picture. A deleted player always has a name, the replacement, and
   * can thus still be valid.
   */
  readonly isValid: boolean;
  /** The name that screens show: the service makes names unique by a number after "#". */
  readonly screenNameWithoutSuffix: string;
  /** One of the game's own pictures, written "Avatar: 7". */
  readonly isUsingCannedAvatar: boolean;
  /** Its number. */
  readonly cannedAvatarIcon: string;
  readonly isUsingUploadedProfilePicture: boolean;
}

/**
 * Spread over the fields that were read, so neither name of a deleted player gets through.
 * Everything else in the record is kept.
 */
const DELETED = { screenName: "Deleted User", privateName: "Deleted User" };

/**
 * The suffix is cut at the last "#": "Ann#12" becomes "Ann", and "A#b#12" becomes "A#b". A name
 * without "#" stays whole.
 */
export function parsePlayerProfile(record: Json): PlayerProfile {
  const read = readProfile(record);
  const profile = read.isDeleted ? { ...read, ...DELETED } : read;
  const { playerId, appId, screenName, avatarUrl } = profile;
  // For "Avatar: 7" the part after the colon is " 7", trimmed to "7". The text searched for
  // contains the colon itself, so that part is always there when this is true.
  const isUsingCannedAvatar = avatarUrl.includes("Avatar:");
  return {
    ...profile,
    loadedOn: new Date(runtime.now()),
    isBot: profile.country === "BOT",
    isValid: playerId >= 0 && appId >= 0 && screenName !== "" && avatarUrl !== "",
    screenNameWithoutSuffix: screenName.replace(/#[^#]*$/, ""),
    isUsingCannedAvatar,
    cannedAvatarIcon: isUsingCannedAvatar ? avatarUrl.split(":")[1]!.trim() : "",
    isUsingUploadedProfilePicture: avatarUrl === "profile_picture",
  };
}

/** By the ids that the profiles themselves carry. */
export const profilesById = (records: Json | null): Map<number, PlayerProfile> =>
  new Map(
    Object.values(records ?? {})
      .filter(isJson)
      .map(parsePlayerProfile)
      .map((profile) => [profile.playerId, profile]),
  );
