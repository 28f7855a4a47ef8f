/*
 * Shares one player identity among the apps of the same maker through a native bridge, and decides
 * which identity counts here. Loading gathers the siblings' envelopes, drops the unreadable and
 * refused ones, adds the local one if this app has published none, and ranks the rest. A sibling's
 * winner is then written locally and published as this app's own. Bridge failures are logged and
 * read as no answer, so the local identity still works without siblings.
 */
import { appInfo } from "../../platform/appInfo";
import { device } from "../../platform/device";
import { keyValueStore } from "../../platform/keyValueStore";
import { type IdentityBridge, type IdentityEnvelope, siblingApps } from "../../platform/siblingApps";
import { Log } from "../log";
import { openEnvelope, readLocal, writeLocal } from "./identityEnvelope";

/** No sibling brings these back, though it may go on publishing them. */
const REFUSED_ACCOUNTS = "__deleted_accounts";

/**
 * Lets callers go on without asking whether sharing exists: no candidates come, and publishing
 * does nothing.
 */
const NoopBridge: IdentityBridge = {
  queryAllSiblings: async () => ({ candidates: [] }),
  publish: async () => {},
  clearPublished: async () => {},
};

/**
 * Set at the first use and kept even when it is the NoopBridge, so a failed connection is not
 * tried again.
 */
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
  // The answer comes from native code, so its shape is checked; a failed call gives undefined and
  // ends up here as an empty list.
  return Array.isArray(answer?.candidates) ? answer.candidates : [];
}

export async function publish(envelope: IdentityEnvelope): Promise<void> {
  await attempt("publish", () => ensureBridge().publish(envelope));
}

/** An account that is of no more use here is not taken over from a sibling again. */
export async function withdraw(uselessAccountId?: number): Promise<void> {
  // An id that is missing or 0 adds nothing to the refused list; the published envelope is cleared
  // either way.
  if (uselessAccountId) {
    const refused = JSON.stringify([...(await readRefused()), uselessAccountId]);
    await keyValueStore.set(REFUSED_ACCOUNTS, refused).catch(() => {});
  }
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
  // With any linked candidate there, guests are out whatever their time: linked from 500 beats a
  // guest from 2000.
  const linked = candidates.filter((candidate) => candidate.hasLinkedCredential);
  // Newest first. On equal times the package name decides, so apps that see the same candidates
  // pick the same one. The copy keeps the sort from reordering the caller's array.
  const [winner] = (linked.length > 0 ? linked : [...candidates]).sort(
    (a, b) => b.lastActiveAt - a.lastActiveAt || (a.sourcePackage ?? "").localeCompare(b.sourcePackage ?? ""),
  );
  return winner ?? null;
}

/** What this app or a sibling knows, whichever counts most. A sibling's identity becomes this app's own. */
export async function chooseAmongSiblings(): Promise<IdentityEnvelope | null> {
  const ownPackage = await appInfo.packageId().catch(() => "");
  const isOwn = ({ sourcePackage }: IdentityEnvelope) => sourcePackage === ownPackage;
  const refused = await readRefused();
  const candidates = (await queryAllSiblings()).filter((candidate) => {
    const state = openEnvelope(candidate);
    return state !== null && !refused.includes(state.activeUserAccount);
  });
  // The local envelope is not checked against the refused ids. If it can't be read for now, the
  // error goes up to the caller instead of a sibling's identity winning by default.
  if (!candidates.some(isOwn)) {
    const local = await readLocal();
    if (local) candidates.push({ ...local, sourcePackage: ownPackage });
  }
  const winner = resolveWinner(candidates);
  if (winner && !isOwn(winner)) {
    const { sourcePackage, hasLinkedCredential, lastActiveAt } = winner;
    Log.Info(
      `[Identity] adopted identity from sibling ${sourcePackage} (hasLinkedCredential=${hasLinkedCredential}, lastActiveAt=${lastActiveAt})`,
    );
    await writeLocal(winner);
    await publish(winner);
  }
  return winner;
}

async function readRefused(): Promise<number[]> {
  try {
    return JSON.parse((await keyValueStore.get(REFUSED_ACCOUNTS)) || "[]");
  } catch {
    return [];
  }
}
