import { runtime } from "../../platform/runtime";
import { type Json, recordReader, safeDict, safeDictList, safeNumArray, safeNumber } from "../records";

// The identity service sends accounts in the same JSON form in which the device keeps them.

export enum CredentialType {
  Unknown = 0,
  /** Its key alone opens the account. */
  Device = 1,
  Email = 2,
  Apple = 3,
  Facebook = 4,
}

export interface GameAccount {
  gameAccountId: number;
  appId: number;
  sessionToken: string;
}

export interface AccountCredential {
  credentialId: number;
  credentialType: CredentialType;
  credentialKey: string;
  credentialValue: string;
  isVerified: boolean;
}

export interface UserAccount {
  userAccountId: number;
  sessionToken: string;
  /** Seconds since 1970. */
  sessionTokenExpires: number;
  gameAccounts: Map<number, GameAccount>;
  accountCredentials: Map<number, AccountCredential>;
}

/** Everything that this device knows of accounts. */
export interface LocalAccountState {
  knownUserAccounts: Map<number, UserAccount>;
  /** -1 while there is none. */
  activeUserAccount: number;
  /** The game account in use, for each app. */
  activeGameAccounts: Map<number, number>;
  /** Accounts that a person can reach again from another device. */
  authenticatedUserAccountIds: Set<number>;
}

// This service's values are converted: a number may come as a text, and a text as a number.
const textOf = (json: Json, key: string) => String(json[key] ?? "");
const flagOf = (json: Json, key: string) => Boolean(json[key]);

const parseGameAccount = recordReader({
  gameAccountId: [safeNumber, "GameAccountId"],
  appId: [safeNumber, "AppId"],
  sessionToken: [textOf, "sessionToken"],
});

const serializeGameAccount = (account: GameAccount) => ({
  GameAccountId: account.gameAccountId,
  sessionToken: account.sessionToken,
  AppId: account.appId,
});

const parseCredentials = recordReader({
  credentialId: [safeNumber, "credentialId"],
  credentialType: [safeNumber, "credentialType"],
  credentialKey: [textOf, "credentialKey"],
  credentialValue: [textOf, "credentialValue"],
  isVerified: [flagOf, "verified"],
});

/** Without the value: no password is ever stored. */
const serializeCredentials = (credential: AccountCredential) => ({
  credentialId: credential.credentialId,
  credentialType: credential.credentialType,
  credentialKey: credential.credentialKey,
  verified: credential.isVerified,
});

export const parseUserAccount = (json: Json): UserAccount => ({
  userAccountId: safeNumber(json, "AccountId"),
  sessionToken: textOf(json, "sessionToken"),
  sessionTokenExpires: safeNumber(json, "sessionTokenExpires"),
  gameAccounts: byId(safeDictList(json, "gameAccounts").map(parseGameAccount), (game) => game.gameAccountId),
  accountCredentials: byId(
    safeDictList(json, "credentials").map(parseCredentials),
    (entry) => entry.credentialId,
  ),
});

const serializeUserAccount = (account: UserAccount) => ({
  AccountId: account.userAccountId,
  sessionToken: account.sessionToken,
  sessionTokenExpires: account.sessionTokenExpires,
  gameAccounts: [...account.gameAccounts.values()].map(serializeGameAccount),
  credentials: [...account.accountCredentials.values()].map(serializeCredentials),
});

export function parseLocalState(json: Json): LocalAccountState {
  const knownUserAccounts = byId(
    safeDictList(json, "KnownUserAccounts").map(parseUserAccount),
    (account) => account.userAccountId,
  );
  let authenticated = safeNumArray(json.AuthenticatedUserAccountIds).filter((id) => id > 0);
  if (authenticated.length === 0) {
    // Older states have no such list.
    authenticated = [...knownUserAccounts.values()]
      .filter(getActiveNonDeviceCredential)
      .map((account) => account.userAccountId);
  }
  const games = Object.entries(safeDict(json, "ActiveGameAccounts") ?? {});
  return {
    knownUserAccounts,
    activeUserAccount: safeNumber(json, "ActiveUserAccount", -1),
    activeGameAccounts: new Map(games.map(([appId, gameId]) => [Number(appId), Number(gameId)])),
    authenticatedUserAccountIds: new Set(authenticated),
  };
}

export const serializeLocalState = (state: LocalAccountState) => ({
  KnownUserAccounts: [...state.knownUserAccounts.values()].map(serializeUserAccount),
  ActiveUserAccount: state.activeUserAccount,
  ActiveGameAccounts: Object.fromEntries(state.activeGameAccounts),
  AuthenticatedUserAccountIds: [...state.authenticatedUserAccountIds],
});

export const createEmptyState = (): LocalAccountState => parseLocalState({});

/** By the device's clock, for there is no other before the account is known. */
export const isTokenExpired = (account: UserAccount) => runtime.now() / 1000 > account.sessionTokenExpires;

export const getFirstCredential = (account: UserAccount, type: CredentialType) =>
  [...account.accountCredentials.values()].find((entry) => entry.credentialType === type) ?? null;

const getEmail = (account: UserAccount) =>
  getFirstCredential(account, CredentialType.Email)?.credentialKey ?? null;

/** A credential by which a person can sign in on any device. */
export const getActiveNonDeviceCredential = (account: UserAccount) =>
  [...account.accountCredentials.values()].find(
    ({ credentialType }) =>
      credentialType !== CredentialType.Device && credentialType !== CredentialType.Unknown,
  ) ?? null;

/** How the player recognises the account. */
export function getAccountDescription(account: UserAccount): string | null {
  const provider = [CredentialType.Apple, CredentialType.Facebook].find((type) =>
    getFirstCredential(account, type),
  );
  return getEmail(account) ?? (provider ? CredentialType[provider] : null);
}

export const getAccountsByAppId = (account: UserAccount, appId: number) =>
  [...account.gameAccounts.values()].filter((game) => game.appId === appId);

export const getMostRecentGameAccount = (account: UserAccount, appId: number) =>
  getAccountsByAppId(account, appId).at(-1) ?? null;

const byId = <T>(records: T[], idOf: (record: T) => number) =>
  new Map(records.map((record) => [idOf(record), record]));
