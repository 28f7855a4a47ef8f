/*
 * Builds the requests to the identity service and turns its answers into typed results. Each
 * command gives the base class an action name, a body and a reader, and `parseResponse` runs that
 * reader on the answer. The readers build on one another: the verdict is part of the accounts
 * answer, that of the login answer, and that of the connect answer. Nothing is sent or stored
 * here, so keeping an updated account is left to the caller.
 */
import { device } from "../../platform/device";
import { randomUuid } from "../../platform/runtime";
import { type Json, safeDict, safeNumber, safeString } from "../records";
import type { ServiceAnswer, ServiceCommand } from "../transport";
import {
  CredentialType,
  type GameAccount,
  getMostRecentGameAccount,
  parseUserAccount,
  type UserAccount,
} from "./accounts";

export enum UserAccountErrorCodes {
  UnknownError = 1000,
  RequestTimedOut = 1001,
  ResponseParseError = 1003,
  DuplicateEmail = 1100,
  NoEmailProvided = 1102,
  NoPasswordProvided = 1104,
  InvalidEmailProvided = 1105,
  UnknownEmail = 1108,
  AccountBanned = 1109,
  AccountSuspended = 1110,
  AccountLocked = 1111,
  AccountNotFound = 1112,
  AccountRecoveryFailed = 1113,
  AccountDeleted = 1114,
}

/** What requests say about the game that sends them. */
export interface Client {
  deviceId: string;
  platform: string;
  appId: number;
  appVersion: string;
  experimentState: string;
}

/** The tokens of the accounts in use; empty while there are none. */
export interface SessionTokens {
  user: string;
  game: string;
}

export interface AccountCommandResponse extends ServiceAnswer {
  updatedUserAccount: UserAccount | null;
  /** The newest account of this game in it. */
  newGameAccount: GameAccount | null;
}

export interface LoginResponse extends AccountCommandResponse {
  /** Another account was in use before: the page must start anew. */
  didSwitchAccounts: boolean;
}

export interface ConnectResponse extends LoginResponse {
  isNewAccount: boolean;
}

export interface RefreshAccountResponse extends AccountCommandResponse {
  playerOverrides: string;
}

/**
 * An answer without an `ErrorCode` gets 1000, even a successful one. So `successful` decides, and
 * the code means something only when that is false.
 */
const readVerdict = (answer: Json): ServiceAnswer => ({
  successful: Boolean(answer.Successful),
  errorCode: safeNumber(answer, "ErrorCode", UserAccountErrorCodes.UnknownError),
});

/**
 * The app id is fixed when the command is built, because the service's account may hold games of
 * several apps. With game accounts 11 (app 1), 12 (app 2) and 13 (app 1), app 1 gets 13, the last
 * of its own. Without an `Account` both members are null.
 */
const readAccounts =
  (appId: number) =>
  (answer: Json): AccountCommandResponse => {
    const account = safeDict(answer, "Account");
    const updatedUserAccount = account && parseUserAccount(account);
    const newGameAccount = updatedUserAccount && getMostRecentGameAccount(updatedUserAccount, appId);
    return { ...readVerdict(answer), updatedUserAccount, newGameAccount };
  };

/**
 * `didSwitchAccounts` isn't read from the answer. It starts as false, and only code that knows
 * which account was in use before can set it.
 */
const readLogin =
  (appId: number) =>
  (answer: Json): LoginResponse => ({ ...readAccounts(appId)(answer), didSwitchAccounts: false });

const readConnection =
  (appId: number) =>
  (answer: Json): ConnectResponse => ({
    ...readLogin(appId)(answer),
    isNewAccount: Boolean(answer.NewAccount),
  });

/** A request to the identity service, its body in the order that the service knows. */
export class BaseAccountCommand<Answer extends ServiceAnswer> implements ServiceCommand<Answer> {
  constructor(
    readonly actionName: string,
    readonly postBody: Json,
    private readonly read: (answer: Json) => Answer,
  ) {}

  /**
   * The cast checks nothing at run time: the readers expect an object, so null or undefined must
   * be ruled out before.
   */
  parseResponse(answer: unknown): Answer {
    return this.read(answer as Json);
  }
}

/**
 * Mostly spread at the start of a body. Objects keep such keys in the order of insertion, and so
 * does their JSON, so moving the spread changes the order that is sent.
 */
const deviceOf = ({ deviceId, platform }: Client) => ({ deviceId, platform, deviceModel: device.userAgent });

/** A random password closes an address for which none was chosen. */
const emailCredential = (email: string, password = "") => ({
  credentialType: CredentialType.Email,
  credentialKey: email,
  credentialValue: password || randomUuid(),
});

/**
 * Every new account gets a device credential, with an email credential before it if an address is
 * given. The device key is drawn anew for each command and isn't returned separately, so the
 * caller can learn it from `postBody` or from the credentials in the answer.
 */
export class CreateUserAccountCommand extends BaseAccountCommand<AccountCommandResponse> {
  constructor(client: Client, email?: string, password?: string) {
    const { appVersion, experimentState, appId } = client;
    const deviceCredential = { credentialType: CredentialType.Device, credentialKey: randomUuid() };
    const credentials = email ? [emailCredential(email, password), deviceCredential] : [deviceCredential];
    const body = { ...deviceOf(client), appVersion, experimentState, appId, credentials };
    super("CreateAccount", body, readAccounts(appId));
  }
}

/**
 * Adds a game account to the user account that the token belongs to. Here `appId` comes before
 * `experimentState`, unlike in `CreateAccount`, so merging the two bodies would change an order.
 */
export class CreateGameAccountCommand extends BaseAccountCommand<AccountCommandResponse> {
  constructor(client: Client, sessionToken: string) {
    const { appVersion, appId, experimentState } = client;
    const body = { ...deviceOf(client), sessionToken, appVersion, appId, experimentState };
    super("CreateGameAccount", body, readAccounts(appId));
  }
}

/**
 * Not exported: the two functions below build it, each with its own form of credentials.
 */
class LoginToAccountCommand extends BaseAccountCommand<LoginResponse> {
  /**
   * A login opens an account that already exists. The commands that create something carry no such
   * mark.
   */
  readonly mayRepeat = true;

  constructor(client: Client, credentials: Json, sessionToken?: string) {
    const { appId } = client;
    // An empty token counts as none, and the key is then missing from the body instead of being
    // sent empty.
    const body = { ...deviceOf(client), appId, credentials, ...(sessionToken ? { sessionToken } : {}) };
    super("Login", body, readLogin(appId));
  }
}

/**
 * The password goes out as given. `emailCredential` would replace an empty one with a random text,
 * which makes sense for a new credential but could never match an existing one.
 */
export const createEmailLoginCommand = (
  client: Client,
  email: string,
  password: string,
  sessionToken: string,
) =>
  new LoginToAccountCommand(
    client,
    { credentialType: CredentialType.Email, credentialKey: email, credentialValue: password },
    sessionToken,
  );

/**
 * A device key opens the account alone, so neither a value nor a session token is sent.
 */
export const createDeviceRecoveryCommand = (client: Client, credentialKey: string) =>
  new LoginToAccountCommand(client, { credentialType: CredentialType.Device, credentialKey });

/**
 * Sends no device details, just the token, the app and the experiment state. Besides the account,
 * the answer brings the overrides, which stay an unparsed text here.
 */
export class RefreshAccountCommand extends BaseAccountCommand<RefreshAccountResponse> {
  readonly mayRepeat = true;

  constructor({ appId, experimentState }: Client, sessionToken: string) {
    super("RefreshAccount", { sessionToken, appId, experimentState }, (answer) => ({
      ...readAccounts(appId)(answer),
      playerOverrides: safeString(answer, "overrides"),
    }));
  }
}

/**
 * Adds an address to the account that the token belongs to. `credentials` is a single object here,
 * while `CreateAccount` sends a list. Without a password a random one is sent, which the caller
 * doesn't get back separately.
 */
export class AttachCredentialsCommand extends BaseAccountCommand<AccountCommandResponse> {
  constructor(client: Client, sessionToken: string, email: string, password?: string) {
    const { appId } = client;
    const credentials = emailCredential(email, password);
    super(
      "AttachCredentials",
      { ...deviceOf(client), appId, sessionToken, credentials },
      readAccounts(appId),
    );
  }
}

/**
 * The connect actions use capitalised keys, so `deviceOf` can't be reused here. `authorization`
 * lands between the app id and the tokens.
 */
const connectBody = (client: Client, tokens: SessionTokens, authorization: Json) => ({
  DeviceId: client.deviceId,
  Platform: client.platform,
  DeviceModel: device.userAgent,
  AppVersion: client.appVersion,
  AppId: client.appId,
  ...authorization,
  GameSessionToken: tokens.game,
  UserSessionToken: tokens.user,
});

/**
 * The parameter is capitalised because the shorthand `{ AuthToken }` makes its name the key in the
 * body; renaming it would change the request.
 */
export class AppleConnectCommand extends BaseAccountCommand<ConnectResponse> {
  constructor(client: Client, tokens: SessionTokens, AuthToken: string) {
    super("AppleConnect", connectBody(client, tokens, { AuthToken }), readConnection(client.appId));
  }
}

export class FacebookConnectCommand extends BaseAccountCommand<ConnectResponse> {
  constructor(client: Client, tokens: SessionTokens, AuthToken: string, FacebookUserId: string) {
    const body = connectBody(client, tokens, { AuthToken, FacebookUserId });
    super("FacebookConnect", body, readConnection(client.appId));
  }
}

/**
 * Both tokens are sent, the user's first. Only the verdict is read, so removing the account from
 * the local state is up to the caller.
 */
export class DeleteUserAccountCommand extends BaseAccountCommand<ServiceAnswer> {
  constructor(client: Client, { user, game }: SessionTokens) {
    const { appVersion, appId } = client;
    const body = {
      ...deviceOf(client),
      appVersion,
      appId,
      userSessionToken: user,
      gameSessionToken: game,
    };
    super("DeleteAccount", body, readVerdict);
  }
}

/**
 * `id` holds the one key that differs between the bind requests, and keeps its place before the
 * tokens.
 */
const bindBody = (client: Client, tokens: SessionTokens, id: Json) => ({
  ...deviceOf(client),
  appVersion: client.appVersion,
  ...id,
  gameSessionToken: tokens.game,
  userSessionToken: tokens.user,
});

export class BindAdvertisingIdCommand extends BaseAccountCommand<ServiceAnswer> {
  constructor(client: Client, tokens: SessionTokens, advertisingId: string) {
    super("BindAdvertisingId", bindBody(client, tokens, { advertisingId }), readVerdict);
  }
}

/**
 * The action is called `BindAdId` and the key `adId`; neither follows the name of the class.
 */
export class BindAdjustIdCommand extends BaseAccountCommand<ServiceAnswer> {
  constructor(client: Client, tokens: SessionTokens, adId: string) {
    super("BindAdId", bindBody(client, tokens, { adId }), readVerdict);
  }
}
