import { randomInt } from "node:crypto";
import { type Body, Refusal, textOf } from "./service";
import { DAY, secondsOf, type World } from "./world";

export const CredentialType = { Device: 1, Email: 2 } as const;

export const ErrorCode = {
  DuplicateEmail: 1100,
  NoEmailProvided: 1102,
  WrongPassword: 1104,
  InvalidEmail: 1105,
  UnknownEmail: 1108,
  AccountNotFound: 1112,
  AccountDeleted: 1114,
};

export interface Account {
  id: number;
  deleted: boolean;
  credentials: { type: number; key: string }[];
  games: { id: number; appId: number }[];
}

export interface GameOwner {
  accountId: number;
  gameId: number;
  appId: number;
}

const USER_SESSION_SECONDS = 30 * DAY;
/** The game neither knows an end of these nor renews them while it is open. */
const GAME_SESSION_SECONDS = 365 * DAY;

export function readAccount(world: World, id: string | number): Account | undefined {
  return world.store.read<Account>("accounts", id);
}

export function writeAccount(world: World, account: Account): void {
  world.store.write("accounts", account.id, account);
}

export function createAccount(): Account {
  return { id: newId(), deleted: false, credentials: [], games: [] };
}

/** Also the player's id in the social service, hence far above the ids of the bots. */
export const newId = (): number => randomInt(100_000_000, 2 ** 31);

/** The folder that holds everything a player has in one game. */
export const gameFolder = (gameId: number): string => `games/${gameId}`;

/** The account as its owner receives it, with fresh session tokens. Older tokens live on until they expire. */
export function describeAccount(world: World, account: Account): object {
  const expiresOn = secondsOf(world) + USER_SESSION_SECONDS;
  const gameExpiresOn = secondsOf(world) + GAME_SESSION_SECONDS;
  return {
    AccountId: account.id,
    sessionToken: world.seal.write(expiresOn, "user", account.id),
    sessionTokenExpires: expiresOn,
    gameAccounts: account.games.map((game) => ({
      GameAccountId: game.id,
      sessionToken: world.seal.write(gameExpiresOn, "game", account.id, game.id),
      AppId: game.appId,
    })),
    credentials: account.credentials.map((credential, index) => ({
      credentialId: index + 1,
      credentialType: credential.type,
      credentialKey: credential.key,
      verified: true,
    })),
  };
}

/** The account of a user session token. Where that leads nowhere, the game tries the key of its device. */
export function requireAccount(world: World, token: string): Account {
  const [kind, accountId] = world.seal.read(token);
  const account = kind === "user" ? readAccount(world, accountId!) : undefined;
  if (!account) throw new Refusal(ErrorCode.AccountNotFound);
  if (account.deleted) throw new Refusal(ErrorCode.AccountDeleted);
  return account;
}

/** Who sends a request of the storage, orders or social service: the owner of its game session token. */
export function requireGame(world: World, body: Body): GameOwner {
  const [kind, accountId, gameId] = world.seal.read(textOf(body, "GameSessionToken"));
  const account = kind === "game" ? readAccount(world, accountId!) : undefined;
  const game = account?.games.find((candidate) => candidate.id === gameId);
  if (!account || account.deleted || !game) throw new Refusal();
  return { accountId: account.id, gameId: game.id, appId: game.appId };
}
