import { appInfo } from "../../platform/appInfo";
import { device } from "../../platform/device";
import { keyValueStore } from "../../platform/keyValueStore";
import { type IdentityBridge, type IdentityEnvelope, siblingApps } from "../../platform/siblingApps";
import { Log } from "../log";
import { serializeLocalState } from "./accounts";
import { openEnvelope, writeLocal } from "./identityEnvelope";

const DELETED_ACCOUNTS = "__deleted_accounts";

const NoopBridge: IdentityBridge = {
  queryAllSiblings: async () => ({ candidates: [] }),
  publish: async () => {},
  clearPublished: async () => {},
};

let bridge: IdentityBridge | undefined;

/** The same for the life of the page. */
function ensureBridge(): IdentityBridge {
  bridge ??= findBridge();
  return bridge;
}

function findBridge(): IdentityBridge {
  if (device.platform === "web") return NoopBridge;
  if (!siblingApps.isAvailable()) {
    Log.Info("[ZembrakIdentity] native plugin not available on this platform; cross-app sharing disabled");
    return NoopBridge;
  }
  try {
    return siblingApps.connect();
  } catch (error) {
    Log.Warn(`[ZembrakIdentity] failed to register plugin: ${error}`);
    return NoopBridge;
  }
}

async function queryAllSiblings(): Promise<IdentityEnvelope[]> {
  const answer = await attempt("queryAllSiblings", () => ensureBridge().queryAllSiblings());
  return Array.isArray(answer?.candidates) ? answer.candidates : [];
}

export async function publish(envelope: IdentityEnvelope): Promise<void> {
  await attempt("publish", () => ensureBridge().publish(envelope));
}

export async function clearPublished(): Promise<void> {
  await attempt("clearPublished", () => ensureBridge().clearPublished());
}

async function attempt<T>(operation: string, action: () => Promise<T>): Promise<T | undefined> {
  try {
    return await action();
  } catch (error) {
    Log.Warn(`[ZembrakIdentity] ${operation} failed: ${error}`);
    return undefined;
  }
}

/** An account that a person can sign in to beats any guest; among equals the one used last. */
function resolveWinner(candidates: IdentityEnvelope[]): IdentityEnvelope | null {
  const linked = candidates.filter((candidate) => candidate.hasLinkedCredential);
  const [winner] = (linked.length > 0 ? linked : [...candidates]).sort(
    (a, b) => b.lastActiveAt - a.lastActiveAt || (a.sourcePackage ?? "").localeCompare(b.sourcePackage ?? ""),
  );
  return winner ?? null;
}

/** What this app or a sibling knows, whichever counts most. A sibling's identity becomes this app's own. */
export async function chooseAmongSiblings(local: IdentityEnvelope | null): Promise<IdentityEnvelope | null> {
  const ownPackage = await appInfo.packageId().catch(() => "");
  const deleted = await readDeleted();
  const candidates = (await queryAllSiblings()).filter((candidate) => {
    const state = openEnvelope(candidate);
    return state !== null && !deleted.includes(state.activeUserAccount);
  });
  if (local && !candidates.some(({ sourcePackage }) => sourcePackage === ownPackage)) {
    candidates.push({ ...local, sourcePackage: ownPackage });
  }
  const winner = resolveWinner(candidates);
  if (winner && winner.sourcePackage !== ownPackage) {
    const { sourcePackage, hasLinkedCredential, lastActiveAt } = winner;
    Log.Info(
      `[Identity] adopted identity from sibling ${sourcePackage} (hasLinkedCredential=${hasLinkedCredential}, lastActiveAt=${lastActiveAt})`,
    );
    const adopted = local ? withAccountsOf(local, winner) : winner;
    await writeLocal(adopted);
    await publish(adopted);
    return adopted;
  }
  return winner;
}

/** The key of a guest's account exists only here: without it nobody could ever bring their progress back. */
function withAccountsOf(local: IdentityEnvelope, winner: IdentityEnvelope): IdentityEnvelope {
  const state = openEnvelope(winner)!;
  for (const [id, account] of openEnvelope(local)!.knownUserAccounts) {
    if (!state.knownUserAccounts.has(id)) state.knownUserAccounts.set(id, account);
  }
  return { ...winner, blob: JSON.stringify(serializeLocalState(state)) };
}

async function readDeleted(): Promise<number[]> {
  try {
    return JSON.parse((await keyValueStore.get(DELETED_ACCOUNTS)) || "[]");
  } catch {
    return [];
  }
}

/** A sibling may go on publishing an account that no longer exists. */
export async function rememberDeleted(userAccountId: number): Promise<void> {
  const deleted = JSON.stringify([...(await readDeleted()), userAccountId]);
  await keyValueStore.set(DELETED_ACCOUNTS, deleted).catch(() => {});
}
