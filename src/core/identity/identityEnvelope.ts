import { keyValueStore } from "../../platform/keyValueStore";
import { runtime } from "../../platform/runtime";
import { secureStore } from "../../platform/secureStore";
import type { IdentityEnvelope } from "../../platform/siblingApps";
import { Log } from "../log";
import { pause } from "../pause";
import { DAY_MS } from "../timeUnits";
import {
  getActiveNonDeviceCredential,
  type LocalAccountState,
  parseLocalState,
  serializeLocalState,
} from "./accounts";

// A phone's copy of the accounts: in its key store, and outside it only while the key store refuses it.

export const IDENTITY = "__identity";
export const FALLBACK = "__identity_fallback";
/** Says outside the key store that it holds a copy, and how long that couldn't be read. */
export const LOCKED = "__identity_locked_since";
const RETRY_MS = 500;

interface LockedNote {
  since?: number;
  /** How many in a row found it shut. */
  starts?: number;
}

export function makeEnvelope(state: LocalAccountState, time: number): IdentityEnvelope {
  const active = state.knownUserAccounts.get(state.activeUserAccount);
  return {
    blob: JSON.stringify(serializeLocalState(state)),
    hasLinkedCredential: active !== undefined && getActiveNonDeviceCredential(active) !== null,
    lastActiveAt: time,
  };
}

export function openEnvelope(envelope: IdentityEnvelope): LocalAccountState | null {
  try {
    return parseLocalState(JSON.parse(envelope.blob));
  } catch (error) {
    Log.Warn(`[Identity] failed to parse identity envelope blob: ${error}`);
    return null;
  }
}

/** Whether the phone keeps it at all. */
export async function writeLocal(envelope: IdentityEnvelope): Promise<boolean> {
  const text = JSON.stringify(envelope);
  try {
    await secureStore.set(IDENTITY, text);
  } catch (error) {
    Log.Warn(`[Identity] SecureStorage.set failed (${error}); relying on Preferences fallback`);
    return writeFallback(text);
  }
  // No copy may stay where anybody can read it.
  await keyValueStore.remove(FALLBACK).catch(() => {});
  await noteLocked({});
  return true;
}

const noteLocked = (note: LockedNote) => keyValueStore.set(LOCKED, JSON.stringify(note)).catch(() => {});

async function writeFallback(text: string): Promise<boolean> {
  try {
    await keyValueStore.set(FALLBACK, text);
  } catch (error) {
    Log.Warn(`[Identity] Preferences fallback set failed: ${error}`);
    return false;
  }
  Log.Warn(
    "[Identity] identity persisted to Preferences fallback only (keychain unavailable — cross-app sharing degraded)",
  );
  return true;
}

/**
 * The newer of the two copies that can be read. While the key store withholds the only one this fails: whoever seems to
 * be new gets another account, and that would be written over a guest's.
 */
export async function readLocal(triesLeft = 2): Promise<IdentityEnvelope | null> {
  const secureCopy = await readSecureCopy();
  const copies = [secureCopy, await readFallbackCopy()].filter((copy) => copy != null).filter(openEnvelope);
  const [newest] = copies.sort((a, b) => (b.lastActiveAt ?? 0) - (a.lastActiveAt ?? 0));
  if (newest || secureCopy !== undefined) return newest ?? null;
  if (triesLeft > 0) {
    await pause(RETRY_MS);
    return readLocal(triesLeft - 1);
  }
  if (await isLockedAway()) throw new Error("the key store does not open");
  return null;
}

/** Undefined while the key store can't be read. */
async function readSecureCopy(): Promise<IdentityEnvelope | null | undefined> {
  let text: unknown;
  try {
    text = (await secureStore.get(IDENTITY)) ?? null;
    if (typeof text === "string") {
      await noteLocked({});
      return JSON.parse(text);
    }
    if (text !== null) {
      Log.Warn(`[Identity] SecureStorage returned non-string for __identity: ${typeof text}`);
    }
    return null;
  } catch (error) {
    Log.Warn(`[Identity] SecureStorage.get failed: ${error}`);
    return text === undefined ? undefined : null;
  }
}

/** What stays shut for a day, and at three starts, has lost what it held: nobody is kept from playing for good. */
async function isLockedAway(): Promise<boolean> {
  const note = await keyValueStore.get(LOCKED).catch(() => null);
  if (!note) return false;
  const now = runtime.now();
  const { since = now, starts = 0 }: LockedNote = JSON.parse(note);
  // A clock may have been set back.
  const locked = { since: Math.min(since, now), starts: starts + 1 };
  await noteLocked(locked);
  return now - locked.since < DAY_MS || locked.starts < 3;
}

async function readFallbackCopy(): Promise<IdentityEnvelope | null> {
  try {
    return JSON.parse((await keyValueStore.get(FALLBACK)) || "null");
  } catch (error) {
    Log.Warn(`[Identity] Preferences fallback get failed: ${error}`);
    return null;
  }
}
