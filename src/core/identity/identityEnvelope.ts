import { keyValueStore } from "../../platform/keyValueStore";
import { secureStore } from "../../platform/secureStore";
import type { IdentityEnvelope } from "../../platform/siblingApps";
import { Log } from "../log";
import { pause } from "../pause";
import {
  getActiveNonDeviceCredential,
  type LocalAccountState,
  parseLocalState,
  serializeLocalState,
} from "./accounts";

// A phone's copy of the accounts: in its key store, and outside it only while the key store refuses it.

export const IDENTITY = "__identity";
export const FALLBACK = "__identity_fallback";
const RETRY_MS = 500;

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
  return true;
}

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

/** The newer of the two copies that can be read. */
export async function readLocal(): Promise<IdentityEnvelope | null> {
  const copies = [await readSecureCopy(), await readFallbackCopy()]
    .filter((copy) => copy !== null)
    .filter(openEnvelope);
  const [newest] = copies.sort((a, b) => (b.lastActiveAt ?? 0) - (a.lastActiveAt ?? 0));
  return newest ?? null;
}

/** A key store that is busy must not cost a guest their account: whoever seems to be new gets another one. */
async function readSecureCopy(triesLeft = 2): Promise<IdentityEnvelope | null> {
  try {
    const text = (await secureStore.get(IDENTITY)) ?? null;
    if (typeof text === "string") return JSON.parse(text);
    if (text !== null) {
      Log.Warn(`[Identity] SecureStorage returned non-string for __identity: ${typeof text}`);
    }
  } catch (error) {
    Log.Warn(`[Identity] SecureStorage.get failed: ${error}`);
    if (triesLeft > 0) {
      await pause(RETRY_MS);
      return readSecureCopy(triesLeft - 1);
    }
  }
  return null;
}

async function readFallbackCopy(): Promise<IdentityEnvelope | null> {
  try {
    return JSON.parse((await keyValueStore.get(FALLBACK)) || "null");
  } catch (error) {
    Log.Warn(`[Identity] Preferences fallback get failed: ${error}`);
    return null;
  }
}
