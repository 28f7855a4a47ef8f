/*
 * Sends the player's requests to the social service, signs them, and keeps the profiles that come
 * back. `init` stores the sender's details, which `postCommand` puts into every command, so it has
 * to run before other requests that should name their sender. Answers that carry an own profile
 * pass it to `setOwnProfile`, which updates both the signal behind `currentProfile` and the game
 * state. Profiles of other players collect in `knownProfiles`.
 */
import { md5 } from "@noble/hashes/legacy.js";
import { bytesToHex, utf8ToBytes } from "@noble/hashes/utils.js";
import { signal } from "@preact/signals";
import { Log } from "../../core/log";
import type { Json } from "../../core/records";
import { buildSettings } from "../../core/settings/buildSettings";
import {
  getServiceUrl,
  postServiceCommand,
  type ServiceAnswer,
  type ServiceResult,
} from "../../core/transport";
import { gameState } from "../../simulation/gameState";
import { ClearBadgeCommand } from "./notificationCommands";
import type { PlayerProfile } from "./playerProfile";
import {
  type InitAnswer,
  InitSocialCommand,
  ResolveProfilesCommand,
  type UpdateScreenNameAnswer,
  UpdateScreenNameCommand,
} from "./profileCommands";
import { type BaseSocialCommand, SocialErrorCodes } from "./socialCommand";

/**
 * Adds the type of `services.social` only. The instance itself has to be handed over with
 * `provide("social", ...)`.
 */
declare module "../../core/services" {
  interface Services {
    social: SocialManager;
  }
}

/**
 * `clientMeta` and `level` go out with the first request alone; the other settings are repeated in
 * every one.
 */
interface SocialSettings {
  appId: number;
  gameSessionToken: string;
  userSessionToken: string;
  appVersion: string;
  deviceId: string;
  deviceLanguage: string;
  platform: string;
  clientMeta: string;
  level: number;
}

/**
 * The codes for requests that bring no readable answer: 1001 for a failing service or connection,
 * 1003 for a body that can't be read.
 */
const codes = {
  requestTimedOut: SocialErrorCodes.RequestTimedOut,
  responseParseError: SocialErrorCodes.ResponseParseError,
};

/** The one way to the service for everything that players share. */
export class SocialManager {
  private baseArgs: Json = {};
  /**
   * A signal, so that components reading the profile through the getters are drawn again when it
   * changes.
   */
  private readonly ownProfile = signal<PlayerProfile | null>(null);
  /** Other players as the service last told of them. */
  readonly knownProfiles = new Map<number, PlayerProfile>();

  /** True once the service knows the player. */
  get initialized(): boolean {
    return this.currentProfile !== null;
  }

  get currentProfile(): PlayerProfile | null {
    return this.ownProfile.value;
  }

  async init(settings: SocialSettings): Promise<InitAnswer> {
    // The order of these keys is the order in the body that gets sent and signed, ahead of the
    // command's own keys.
    this.baseArgs = {
      DeviceId: settings.deviceId,
      Platform: settings.platform,
      AppId: settings.appId,
      GameSessionToken: settings.gameSessionToken,
      UserSessionToken: settings.userSessionToken,
      AppVersion: settings.appVersion,
      Language: settings.deviceLanguage,
    };
    const command = new InitSocialCommand(settings.clientMeta, settings.level);
    const { errorCode, response } = await this.postCommand(command);
    if (!response) {
      // Has the full shape of an answer, so callers can pass `rawResponse` on or walk through the
      // lists without a check.
      return { successful: false, errorCode, isNew: false, me: null, friends: [], bots: [], rawResponse: {} };
    }
    // The profile counts here, not `successful`. Without one the manager stays uninitialized.
    if (response.me) {
      this.setOwnProfile(response.me);
      const { playerId, screenName } = response.me;
      Log.Info(`[SocialManager] initialized — playerId=${playerId}, screenName=${screenName}`);
    }
    return response;
  }

  async updateScreenName(newScreenName: string, avatarUrl?: string): Promise<UpdateScreenNameAnswer> {
    const command = new UpdateScreenNameCommand(newScreenName, avatarUrl);
    const { errorCode, response } = await this.postCommand(command);
    // An answer without a profile leaves the current one in place.
    if (response?.me) {
      this.setOwnProfile(response.me);
      Log.Info(`[SocialManager] screen name updated — screenName=${response.me.screenName}`);
    }
    return response ?? { successful: false, errorCode, me: null };
  }

  /** Players whom the service doesn't know come as null; none come at all when it can't be reached. */
  async resolveProfiles(playerIds: number[]): Promise<Map<number, PlayerProfile | null>> {
    if (playerIds.length === 0) return new Map();
    const { response } = await this.postCommand(new ResolveProfilesCommand(playerIds));
    const profiles: Map<number, PlayerProfile | null> = response?.profiles ?? new Map();
    // Nulls are returned but not stored, so a profile known from earlier survives when the service
    // no longer finds the player.
    for (const [id, profile] of profiles) if (profile) this.knownProfiles.set(id, profile);
    return profiles;
  }

  clearBadge(): Promise<ServiceResult<ServiceAnswer>> {
    return this.postCommand(new ClearBadgeCommand());
  }

  /** Every new state of the own profile comes through here. */
  setOwnProfile(profile: PlayerProfile): void {
    // Both places get the same object. Setting only one would let the interface and the simulation
    // disagree about the player.
    this.ownProfile.value = profile;
    gameState.playerProfile = profile;
  }

  postCommand<Answer extends ServiceAnswer>(
    command: BaseSocialCommand<Answer>,
  ): Promise<ServiceResult<Answer>> {
    // Filled in at the moment of sending, so a command made before a new `init` still goes out
    // with the latest tokens.
    command.baseArgs = this.baseArgs;
    return postServiceCommand(getServiceUrl("social"), command, codes, "[SocialManager]", {
      query: command.additionalQueryParams,
      // Signs the text that is handed in for sending. Serializing the command a second time could
      // yield other characters and a signature that doesn't match.
      headers: (body) => ({ "Session-Id": sign(body) }),
    });
  }
}

/**
 * The hex digits are in upper case. The body is encoded as UTF-8, so names beyond ASCII are signed
 * by their bytes.
 */
const sign = (body: string) =>
  bytesToHex(md5(utf8ToBytes(`${body}:${buildSettings.socialSigningConstant}`))).toUpperCase();
