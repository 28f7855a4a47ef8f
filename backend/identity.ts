/*
 * Creates, opens, extends and deletes accounts. A credential record, stored under its type and
 * key, leads to an account id, while the account lists the types and keys that belong to it, so a
 * change to one side has to reach the other. Credentials in a request pass through readEntry
 * before they are looked up; requests with a session token go through requireAccount instead.
 * Successful sign-ins end in answerWith, which also adds the calling game to the account.
 */
import { randomBytes, scryptSync, timingSafeEqual } from "node:crypto";
import {
  type Account,
  CredentialType,
  createAccount,
  describeAccount,
  ErrorCode,
  gameFolder,
  newId,
  readAccount,
  requireAccount,
  writeAccount,
} from "./accounts";
import {
  type Body,
  isRecord,
  numberOf,
  Refusal,
  recordsOf,
  type Service,
  serviceOf,
  textOf,
} from "./service";
import type { World } from "./world";

/** One way into an account, found by its type and key. */
interface Credential {
  accountId: number;
  /**
   * Set for email credentials only; a device gets in by its key alone.
   */
  password?: { salt: string; hash: string };
}

export function identityService(world: World): Service {
  // Adds a game with a new id when the account has none for this appId, and writes the account
  // only then. A second call with the same appId leaves the store alone.
  const answerWith = (account: Account, appId: number) => {
    if (!account.games.some((game) => game.appId === appId)) {
      account.games.push({ id: newId(), appId });
      writeAccount(world, account);
    }
    return { Account: describeAccount(world, account) };
  };

  const acknowledgeOwner = (body: Body) => {
    requireAccount(world, textOf(body, "userSessionToken"));
    return {};
  };

  return serviceOf({
    CreateAccount(body) {
      const appId = numberOf(body, "appId");
      const entries = recordsOf(body, "credentials").map(readEntry);
      const types = new Set(entries.map((entry) => entry.type));
      // A device entry is required and no type may occur twice: one device and two emails make 2
      // types for 3 entries and are refused.
      if (!types.has(CredentialType.Device) || types.size < entries.length) throw new Refusal();
      for (const entry of entries) {
        if (findCredential(world, entry)) throw new Refusal(ErrorCode.DuplicateEmail);
      }
      const account = createAccount();
      // This has to come before answerWith, which does the only write of the new account here. The
      // password stays out of the account and goes into the credential record alone.
      account.credentials = entries.map(({ type, key }) => ({ type, key }));
      const answer = answerWith(account, appId);
      for (const entry of entries) writeCredential(world, entry, account.id);
      return answer;
    },

    CreateGameAccount: (body) =>
      answerWith(requireAccount(world, textOf(body, "sessionToken")), numberOf(body, "appId")),

    Login(body, { origin }) {
      if (!isRecord(body.credentials)) throw new Refusal();
      const entry = readEntry(body.credentials);
      const credential = findCredential(world, entry);
      const isEmail = entry.type === CredentialType.Email;
      if (!credential) throw new Refusal(isEmail ? ErrorCode.UnknownEmail : answerStranger(origin));
      if (isEmail && !isPassword(credential, entry.value)) throw new Refusal(ErrorCode.WrongPassword);
      const account = readAccount(world, credential.accountId);
      // A deleted account's device credential still leads to its id, so the device ends up here,
      // while its email no longer finds a credential at all.
      if (!account || account.deleted) throw new Refusal(ErrorCode.AccountDeleted);
      return answerWith(account, numberOf(body, "appId"));
    },

    RefreshAccount: (body) => ({
      ...answerWith(requireAccount(world, textOf(body, "sessionToken")), numberOf(body, "appId")),
      overrides: "",
    }),

    AttachCredentials(body) {
      const account = requireAccount(world, textOf(body, "sessionToken"));
      if (!isRecord(body.credentials)) throw new Refusal();
      const entry = readEntry(body.credentials);
      if (entry.type !== CredentialType.Email) throw new Refusal();
      const credential = findCredential(world, entry);
      // A repeated request, whose first answer was lost, succeeds again.
      const isRepeated = credential?.accountId === account.id && isPassword(credential, entry.value);
      if (credential && !isRepeated) throw new Refusal(ErrorCode.DuplicateEmail);
      const linked = account.credentials.find(({ type }) => type === CredentialType.Email);
      // An account holds one email, so a second address is refused. The same address passes, and
      // the steps below add only what is still missing.
      if (linked && linked.key !== entry.key) throw new Refusal();
      if (!credential) writeCredential(world, entry, account.id);
      if (!linked) {
        account.credentials.push({ type: entry.type, key: entry.key });
        writeAccount(world, account);
      }
      return answerWith(account, numberOf(body, "appId"));
    },

    DeleteAccount(body) {
      const account = requireAccount(world, textOf(body, "userSessionToken"));
      // Game ids and credential keys are known only from the account, so folders and records must
      // go before the write below empties both lists.
      for (const game of account.games) world.store.removeFolder(gameFolder(game.id));
      for (const { type, key } of account.credentials) {
        // The device's own key keeps leading here, so that the device learns of the deletion.
        if (type !== CredentialType.Device) world.store.remove("credentials", `${type}:${key}`);
      }
      writeAccount(world, { id: account.id, deleted: true, credentials: [], games: [] });
      return {};
    },

    BindAdvertisingId: acknowledgeOwner,
    BindAdId: acknowledgeOwner,
  });
}

/**
 * For a device that nobody here knows. On this machine the data folder was deleted, and the game starts anew. Elsewhere a
 * wrong folder may be in use: told of a deletion, players' devices would forget their account for good.
 */
const answerStranger = (origin: string) =>
  /^https?:\/\/(localhost|127\.0\.0\.1)(:|$)/.test(origin)
    ? ErrorCode.AccountDeleted
    : ErrorCode.AccountNotFound;

/**
 * A credential as sent, after its checks. The value is the plain password, or empty for a device.
 */
interface Entry {
  type: number;
  key: string;
  value: string;
}

/**
 * Device keys keep their case, while email keys are lower-cased, so that one address in two
 * spellings finds the same record. Look up and store the returned key, not the text from the body.
 */
function readEntry(body: Body): Entry {
  const type = numberOf(body, "credentialType");
  const key = textOf(body, "credentialKey").trim();
  if (type === CredentialType.Device) {
    if (!key) throw new Refusal();
    return { type, key, value: "" };
  }
  if (type !== CredentialType.Email) throw new Refusal();
  if (!key) throw new Refusal(ErrorCode.NoEmailProvided);
  if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(key)) throw new Refusal(ErrorCode.InvalidEmail);
  const value = textOf(body, "credentialValue");
  if (!value) throw new Refusal(ErrorCode.WrongPassword);
  return { type, key: key.toLowerCase(), value };
}

function findCredential(world: World, { type, key }: Entry): Credential | undefined {
  return world.store.read<Credential>("credentials", `${type}:${key}`);
}

/**
 * Binds the key to one account. Both callers first make sure that the key is free, as nothing here
 * checks for an earlier owner.
 */
function writeCredential(world: World, { type, key, value }: Entry, accountId: number): void {
  const credential: Credential = { accountId };
  if (type === CredentialType.Email) {
    const salt = randomBytes(16).toString("hex");
    credential.password = { salt, hash: scryptSync(value, salt, 32).toString("hex") };
  }
  world.store.write("credentials", `${type}:${key}`, credential);
}

/**
 * Hashes the given text with the stored salt and compares. The length of 32 must match the one in
 * writeCredential, since timingSafeEqual throws when the lengths differ.
 */
function isPassword({ password }: Credential, value: string): boolean {
  if (!password) return false;
  return timingSafeEqual(scryptSync(value, password.salt, 32), Buffer.from(password.hash, "hex"));
}
