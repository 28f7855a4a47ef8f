/*
 * Keeps the active person and game account in memory, gets them from the identity service and
 * stores them through the driver for the platform. Call `init` first, since commands carry its
 * client data, then `identify`, which loads the stored state and either creates an account, opens
 * the stored one or reports why it can't. Answers that change who plays go through `enter`, which
 * completes and checks them before `updateActiveGameAccount` changes the shared state and saves
 * it. The session tokens for later commands are read from the active accounts, so the order in
 * which these are set matters.
 */
import { device } from "../../platform/device";
import { keyValueStore } from "../../platform/keyValueStore";
import { randomUuid } from "../../platform/runtime";
import { Log } from "../log";
import { Stats, StatsAction, StatsProp } from "../stats/stats";
import { getServiceUrl, postServiceCommand, type ServiceAnswer, type ServiceResult } from "../transport";
import {
  CredentialType,
  createEmptyState,
  type GameAccount,
  getAccountsByAppId,
  getActiveNonDeviceCredential,
  getFirstCredential,
  isTokenExpired,
  type LocalAccountState,
  type UserAccount,
} from "./accounts";
import { type IdentifyUserResult, IdentifyUserResultCode, identifyResult } from "./identifyResult";
import {
  type AccountCommandResponse,
  AppleConnectCommand,
  AttachCredentialsCommand,
  type BaseAccountCommand,
  BindAdjustIdCommand,
  BindAdvertisingIdCommand,
  type Client,
  type ConnectResponse,
  CreateGameAccountCommand,
  CreateUserAccountCommand,
  createDeviceRecoveryCommand,
  createEmailLoginCommand,
  DeleteUserAccountCommand,
  FacebookConnectCommand,
  type LoginResponse,
  RefreshAccountCommand,
  type RefreshAccountResponse,
  type SessionTokens,
  UserAccountErrorCodes,
} from "./identityRequests";
import { pickStorageDriver } from "./identityStorage";

/**
 * Adds the manager to the Services type from here. This is type information only; nothing is
 * registered at run time.
 */
declare module "../services" {
  interface Services {
    userAccount: UserAccountManager;
  }
}

const DEVICE_ID_KEY = "__device_id";

const errorCodes = {
  requestTimedOut: UserAccountErrorCodes.RequestTimedOut,
  responseParseError: UserAccountErrorCodes.ResponseParseError,
};

/** Knows who plays, and speaks for them with the identity service. */
export class UserAccountManager {
  /**
   * Chosen once, when the manager is constructed, so the platform has to be known by then.
   */
  private readonly storage = pickStorageDriver();
  private state = createEmptyState();
  /**
   * Blank until `init` fills it in. A command built earlier would carry an empty device id.
   */
  private client: Client = { deviceId: "", platform: "", appId: 0, appVersion: "", experimentState: "" };
  activeAccount: UserAccount | null = null;
  activeGameAccount: GameAccount | null = null;
  initialized = false;

  async init(appId: number, appVersion: string, experimentState: string): Promise<void> {
    const { platform } = device;
    const deviceId = await readDeviceId();
    this.client = { deviceId, platform, appId, appVersion, experimentState };
    this.storage.init();
    this.initialized = true;
    Log.Info("[UserAccountManager] initialized");
  }

  get userSessionToken(): string | null {
    return this.activeAccount?.sessionToken ?? null;
  }
  get gameSessionToken(): string | null {
    return this.activeGameAccount?.sessionToken ?? null;
  }
  get userId(): string | null {
    return this.activeAccount ? String(this.activeAccount.userAccountId) : null;
  }
  get deviceId(): string {
    return this.client.deviceId;
  }
  get platform(): string {
    return this.client.platform;
  }
  /** Whether the player can come back from another device. */
  get hasNonDeviceAuth(): boolean {
    // Goes by the ids in the saved state, not by the credentials the account lists at the moment.
    // `rememberLinkedAccount` adds an id when a refresh shows a linked credential.
    const { activeAccount, state } = this;
    return activeAccount !== null && state.authenticatedUserAccountIds.has(activeAccount.userAccountId);
  }

  /** Finds out at start-up who plays here. */
  async identify(appId: number, createIfMissing: boolean): Promise<IdentifyUserResult> {
    // Changes the shared client, so later commands are for this game too.
    this.client.appId = appId;
    // An empty state stands for nothing stored. A load that fails is not caught here, so no new
    // account is made while a stored one may still be readable.
    this.state = (await this.storage.loadUserAccount()) ?? createEmptyState();
    const { knownUserAccounts, activeUserAccount } = this.state;
    // Also true when accounts are known but none is active, as after closing one. These stay in
    // the state, and the new account is saved beside them.
    if (createIfMissing && !hasPlayer(this.state)) return this.welcomeNewcomer(appId);
    if (knownUserAccounts.size === 0) return identifyResult(IdentifyUserResultCode.NewInstall);

    const stored = knownUserAccounts.get(activeUserAccount);
    // Reached with the active id -1 when no account may be created, or when the active id is not
    // among the known ones.
    if (!stored) {
      const localAccountState = this.state;
      return identifyResult(IdentifyUserResultCode.HasUserAccountButNoneActive, { localAccountState });
    }
    return this.openStored(stored);
  }

  private async welcomeNewcomer(appId: number): Promise<IdentifyUserResult> {
    // Only sent here, not entered: until storage has been read again, neither the state nor the
    // saved identity may change.
    const created = await this.send(new CreateUserAccountCommand(this.client));
    // Another page may have made the player's account meanwhile.
    const kept = await this.storage.loadUserAccount();
    // The account just created is then left unused. The second pass loads the state afresh and
    // finds a player, so it opens that account instead of creating another.
    if (kept && hasPlayer(kept)) return this.identify(appId, true);
    const { successful, errorCode } = await this.enter(created);
    return identifyResult(
      IdentifyUserResultCode.NewInstall,
      successful ? this.activeAccounts : { errorCode },
    );
  }

  /** A guest who signs up keeps their account and all that is in it. */
  async createUserAccount(appId: number, email?: string, password?: string): Promise<AccountCommandResponse> {
    // A guest is an active account without an active credential beyond the device's. With nobody
    // active there is nothing to keep, so a new account is made.
    const isGuest = this.activeAccount !== null && !getActiveNonDeviceCredential(this.activeAccount);
    if (email && isGuest) return this.attachEmail(email, password);
    const command = new CreateUserAccountCommand({ ...this.client, appId }, email, password);
    return this.enter(await this.send(command));
  }

  /**
   * Hands back the answer without entering it. The token can be passed in because `enter` needs a
   * game account for a person who isn't active yet; otherwise the active person's is used.
   */
  createGameAccount(sessionToken = this.tokens.user): Promise<AccountCommandResponse> {
    return this.send(new CreateGameAccountCommand(this.client, sessionToken));
  }

  /**
   * Gives the bare answer. `openStored` refreshes the recovered account before anything is
   * entered.
   */
  recoverUserAccount(deviceCredentialKey: string): Promise<AccountCommandResponse> {
    return this.send(createDeviceRecoveryCommand(this.client, deviceCredentialKey));
  }

  refreshAccount(): Promise<RefreshAccountResponse> {
    return this.send(new RefreshAccountCommand(this.client, this.tokens.user));
  }

  loginToUserAccount(email: string, password: string): Promise<LoginResponse> {
    // The current token goes along, or an empty string when nobody is active.
    return this.signIn("email", createEmailLoginCommand(this.client, email, password, this.tokens.user));
  }

  connectWithApple(identityToken: string): Promise<ConnectResponse> {
    return this.signIn("apple", new AppleConnectCommand(this.client, this.tokens, identityToken));
  }

  connectWithFacebook(accessToken: string, facebookUserId: string): Promise<ConnectResponse> {
    const command = new FacebookConnectCommand(this.client, this.tokens, accessToken, facebookUserId);
    return this.signIn("facebook", command);
  }

  async attachEmail(email: string, password?: string): Promise<AccountCommandResponse> {
    const command = new AttachCredentialsCommand(this.client, this.tokens.user, email, password);
    // The answer has to be about the active account: attaching an address must not switch players.
    // With nobody active, an answer that names an account is turned into a failure.
    return this.enter(about(this.activeAccount, await this.send(command)), { isAuthenticated: true });
  }

  /** The device forgets the account only when the service has: otherwise all stays, and the caller is told. */
  async deleteUserAccount(): Promise<ServiceAnswer> {
    const { successful, errorCode } = await this.send(new DeleteUserAccountCommand(this.client, this.tokens));
    // An account that the service says is already deleted counts as success, so a repeated attempt
    // still clears the device.
    const isGone = successful || errorCode === UserAccountErrorCodes.AccountDeleted;
    if (!successful) {
      const next = isGone ? "; continuing with local cleanup" : "";
      Log.Warn(`[UserAccountManager] deleteUserAccount server call failed (errorCode=${errorCode})${next}`);
    }
    // The id goes along so that on Android a sibling app that still publishes this account can't
    // bring it back.
    if (isGone) await this.storage.deleteLocalState(this.activeAccount?.userAccountId);
    return { successful: isGone, errorCode };
  }

  bindAdvertisingId(advertisingId: string): Promise<ServiceAnswer> {
    return this.send(new BindAdvertisingIdCommand(this.client, this.tokens, advertisingId));
  }

  bindAdjustId(adId: string): Promise<ServiceAnswer> {
    return this.send(new BindAdjustIdCommand(this.client, this.tokens, adId));
  }

  /** The next start is that of a new player. */
  dangerFlushLocalIdentity(): Promise<void> {
    return this.storage.deleteLocalState();
  }

  /** Stored with the next change of the active accounts. */
  markAuthenticated(userAccountId: number): void {
    // A set, so marking the same account twice changes nothing. Nothing is written here; the
    // caller has to see to the save.
    const ids = this.state.authenticatedUserAccountIds;
    const before = ids.size;
    ids.add(userAccountId);
    Log.Info(`[Identity] markAuthenticated user=${userAccountId} (set size ${before} → ${ids.size})`);
  }

  async updateActiveGameAccount(userAccount: UserAccount, gameAccount: GameAccount): Promise<boolean> {
    // Checked before anything is changed, so a refused update leaves both memory and storage as
    // they were.
    if (!userAccount.sessionToken) {
      Log.Warn("[Identity] tried to update with invalid session token");
      return false;
    }
    const { knownUserAccounts, activeGameAccounts } = this.state;
    const id = userAccount.userAccountId;
    const known = knownUserAccounts.get(id)?.accountCredentials;
    // Some answers list no credentials. Storing such an account as it is would lose the device key
    // that `recoverStored` needs once the token expires. This has to happen before the known
    // account is overwritten below.
    if (known?.size && userAccount.accountCredentials.size === 0) {
      userAccount.accountCredentials = known;
      Log.Info(
        `[Identity] preserved ${known.size} existing credentials on user ${id} (incoming response had none)`,
      );
    }
    this.activeAccount = userAccount;
    this.activeGameAccount = gameAccount;
    knownUserAccounts.set(id, userAccount);
    // One game account is remembered for each app, so choosing one here leaves the other games'
    // choices alone.
    activeGameAccounts.set(gameAccount.appId, gameAccount.gameAccountId);
    this.state.activeUserAccount = id;
    // False means that the change holds in memory but was not kept for the next start.
    return this.storage.saveUserAccount(this.state);
  }

  postCommand<Answer extends ServiceAnswer>(
    command: BaseAccountCommand<Answer>,
  ): Promise<ServiceResult<Answer>> {
    return postServiceCommand(getServiceUrl("identity"), command, errorCodes, "[Identity]");
  }

  /** What came back. A request without an answer reads like one that was refused. */
  private async send<Answer extends ServiceAnswer>(command: BaseAccountCommand<Answer>): Promise<Answer> {
    const { errorCode, response } = await this.postCommand(command);
    // The command builds its usual answer from the bare error code, so callers can read
    // `successful` and `errorCode` without handling a missing response.
    return response ?? command.parseResponse({ ErrorCode: errorCode });
  }

  /**
   * Takes the accounts of an answer into use. A person who never played this game gets a game account first. An
   * answer that leaves nothing to play with is a failure, whatever it says, and changes nothing.
   */
  private async enter<Answer extends AccountCommandResponse>(
    answer: Answer,
    { isAuthenticated = false } = {},
  ): Promise<Answer> {
    let entered = answer;
    const person = answer.updatedUserAccount;
    // The person's own token is used, since the active account may still be another player or
    // nobody. The second answer is laid over the first: its result counts, while fields it doesn't
    // have, such as player overrides, remain.
    if (answer.successful && person && !answer.newGameAccount) {
      entered = { ...answer, ...about(person, await this.createGameAccount(person.sessionToken)) };
    }
    const { successful, updatedUserAccount: account, newGameAccount: game } = entered;
    if (!successful) return entered;
    // A success without a token or a game account would leave a player who can't send anything, so
    // it becomes an error before any state changes.
    if (!account?.sessionToken || !game) {
      return { ...entered, successful: false, errorCode: UserAccountErrorCodes.ResponseParseError };
    }
    // Marked before the update, so the id is written by the same save.
    if (isAuthenticated) this.markAuthenticated(account.userAccountId);
    // The result of the save is not passed on: the player can go on in this session even if
    // nothing was kept.
    await this.updateActiveGameAccount(account, game);
    return entered;
  }

  private async signIn<Answer extends LoginResponse>(
    provider: string,
    command: BaseAccountCommand<Answer>,
  ): Promise<Answer> {
    // Read before `enter`, which replaces the active account; afterwards there would be nothing to
    // compare with.
    const previous = this.activeAccount;
    // Unlike `attachEmail`, this accepts an answer about another account, since signing in may
    // switch players.
    const answer = await this.enter(await this.send(command), { isAuthenticated: true });
    if (!answer.successful) {
      Stats.Count(StatsAction.auth_login_failed, {
        [StatsProp.auth_provider]: provider,
        [StatsProp.error]: String(answer.errorCode),
      });
      return answer;
    }
    // With nobody active before, this is false: going from nobody to account 5 is no switch, going
    // from 3 to 5 is one.
    const didSwitchAccounts =
      previous !== null && previous.userAccountId !== answer.updatedUserAccount?.userAccountId;
    Stats.Count(StatsAction.auth_login_succeeded, {
      [StatsProp.auth_provider]: provider,
      [StatsProp.switched_accounts]: didSwitchAccounts,
    });
    return { ...answer, didSwitchAccounts };
  }

  /**
   * Opens the stored account with its token, or with the key of this device. A clock that is set wrong makes a token
   * look good that is not.
   */
  private async openStored(stored: UserAccount): Promise<IdentifyUserResult> {
    // The expiry check uses the device's clock, so it only saves a request that is bound to fail.
    // The service has the last word.
    if (stored.sessionToken && !isTokenExpired(stored)) {
      const answer = await this.enter(await this.refreshStored(stored));
      // AccountNotFound is the one error that leads on to recovery. Others, a timeout among them,
      // end the attempt here and don't use the device key.
      if (answer.errorCode !== UserAccountErrorCodes.AccountNotFound) return this.conclude(stored, answer);
    }
    const { successful, errorCode, updatedUserAccount: recovered } = await this.recoverStored(stored);
    // A failed recovery reports ErrorOccurred, whereas a failed refresh reports `giveUp`'s
    // default, NewInstall.
    if (!successful || !recovered) {
      return this.giveUp(stored, errorCode, IdentifyUserResultCode.ErrorOccurred);
    }
    // The recovered account has a new token, but it is saved only after this second refresh has
    // also succeeded.
    return this.conclude(stored, await this.enter(await this.refreshStored(recovered)));
  }

  private async conclude(stored: UserAccount, answer: RefreshAccountResponse): Promise<IdentifyUserResult> {
    const { successful, errorCode, playerOverrides } = answer;
    if (!successful) return this.giveUp(stored, errorCode);
    // Comes after `enter` has made the refreshed account active, because it looks at that
    // account's credentials.
    await this.rememberLinkedAccount();
    return identifyResult(IdentifyUserResultCode.ActiveAccount, {
      ...this.activeAccounts,
      localAccountState: this.state,
      playerOverrides,
    });
  }

  private async recoverStored(stored: UserAccount): Promise<AccountCommandResponse> {
    Log.Warn(`[Identity] session token for account ${stored.userAccountId} expired, attempting recovery`);
    // A device credential is preferred; one of unknown type is tried when there is none. Without
    // either no request is sent, and the result reads like a failed recovery.
    const credential =
      getFirstCredential(stored, CredentialType.Device) ?? getFirstCredential(stored, CredentialType.Unknown);
    if (!credential) {
      Log.Warn("[Identity] no suitable credentials found for recovery");
      return noAccounts(UserAccountErrorCodes.AccountRecoveryFailed);
    }
    // An answer that names another account is rejected, so a device key can't quietly change who
    // plays.
    return about(stored, await this.recoverUserAccount(credential.credentialKey));
  }

  /** The account as the service knows it today, with the game account that was last in use. */
  private async refreshStored(account: UserAccount): Promise<RefreshAccountResponse> {
    const { appId } = this.client;
    const { activeGameAccounts } = this.state;
    // Has to come before `refreshAccount`, which takes its token from the active account. For a
    // recovered account this puts the new token in place of the expired one.
    this.activeAccount = account;
    for (const game of account.gameAccounts.values()) {
      // Fills gaps only: if an app has game accounts 11 and 12 and no choice yet, the first one
      // listed is taken, and an existing choice stays.
      if (!activeGameAccounts.has(game.appId)) activeGameAccounts.set(game.appId, game.gameAccountId);
    }
    // There is no game account here to refresh. The success without a game account makes `enter`
    // create one for this person.
    if (getAccountsByAppId(account, appId).length === 0) {
      return {
        successful: true,
        errorCode: 0,
        updatedUserAccount: account,
        newGameAccount: null,
        playerOverrides: "",
      };
    }
    const answer = about(account, await this.refreshAccount());
    const refreshed = answer.updatedUserAccount;
    // Looked up in the refreshed account, since the remembered game account may be gone from it.
    // The first one for this app is taken then, and with none left the null makes `enter` create
    // one.
    const lastUsed = refreshed?.gameAccounts.get(activeGameAccounts.get(appId) ?? 0);
    return {
      ...answer,
      newGameAccount: lastUsed ?? (refreshed && getAccountsByAppId(refreshed, appId)[0]) ?? null,
    };
  }

  /** An account can turn out to be one that a person can sign in to: it was linked in another app, or just now. */
  private async rememberLinkedAccount(): Promise<void> {
    const { activeAccount: account, state } = this;
    if (!account) return;
    const id = account.userAccountId;
    // An id that is already marked needs no second save.
    if (getActiveNonDeviceCredential(account) && !state.authenticatedUserAccountIds.has(id)) {
      this.markAuthenticated(id);
      // `enter` saved the state before this mark was made, so it takes another save to keep it.
      await this.storage.saveUserAccount(state);
      Log.Info(
        `[Identity] re-marked user ${id} as authenticated after refresh (credentials present in response)`,
      );
    }
    Log.Info(
      `[Identity] boot resolved: userAccountId=${id} hasNonDeviceAuth=${this.hasNonDeviceAuth} credentialsInMap=${account.accountCredentials.size}`,
    );
  }

  /** An account that can't be opened any more makes room, so that the next start is a newcomer's, who can log in. */
  private async giveUp(
    stored: UserAccount,
    errorCode: number,
    resultCode = IdentifyUserResultCode.NewInstall,
  ): Promise<IdentifyUserResult> {
    // Passing the id also stops siblings from bringing the deleted account back.
    if (errorCode === UserAccountErrorCodes.AccountDeleted) {
      await this.storage.deleteLocalState(stored.userAccountId);
    }
    // Closing is for accounts that a person can sign in to again. A guest's account stays active,
    // so the next start tries it once more, and errors such as a timeout leave storage untouched.
    if (errorCode === UserAccountErrorCodes.AccountRecoveryFailed && getActiveNonDeviceCredential(stored)) {
      await this.storage.closeActiveAccount(this.state);
    }
    // This state still names the account as active: closing stores a copy with -1 and leaves the
    // one in memory alone.
    return identifyResult(resultCode, { errorCode, localAccountState: this.state });
  }

  /**
   * Read at the moment of use, so it has to come after `enter` to show the new accounts.
   */
  private get activeAccounts() {
    return { activeAccount: this.activeAccount, activeGameAccount: this.activeGameAccount };
  }

  /**
   * Empty strings stand for missing tokens, so commands can be built before anybody is active.
   */
  private get tokens(): SessionTokens {
    return { user: this.userSessionToken ?? "", game: this.gameSessionToken ?? "" };
  }
}

/**
 * Closing an account stores -1 as the active id, so known accounts alone don't make a player.
 */
const hasPlayer = ({ knownUserAccounts, activeUserAccount }: LocalAccountState) =>
  knownUserAccounts.size > 0 && activeUserAccount >= 0;

const noAccounts = (errorCode: number) => ({
  successful: false,
  errorCode,
  updatedUserAccount: null,
  newGameAccount: null,
});

/** What a service says about somebody else's account is no answer. */
function about<Answer extends AccountCommandResponse>(account: UserAccount | null, answer: Answer): Answer {
  const { updatedUserAccount } = answer;
  // An answer without an account passes unchanged, so refusals keep their own error code.
  if (!updatedUserAccount || updatedUserAccount.userAccountId === account?.userAccountId) return answer;
  // The accounts are emptied as well as the result changed, so nothing of the other person can be
  // taken into use.
  return { ...answer, ...noAccounts(UserAccountErrorCodes.ResponseParseError) };
}

/** Made once for this device, and kept when its accounts are forgotten. */
async function readDeviceId(): Promise<string> {
  // A failed read rejects, and `init` with it, instead of replacing an id that may be there.
  const stored = await keyValueStore.get(DEVICE_ID_KEY);
  if (stored) return stored;
  const deviceId = randomUuid();
  // A failed write is logged and the new id still serves for this run.
  await keyValueStore
    .set(DEVICE_ID_KEY, deviceId)
    .catch((error) => Log.Warn(`[Identity] the device gets a new id each time: ${error}`));
  return deviceId;
}
