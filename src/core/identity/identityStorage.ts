import { device } from "../../platform/device";
import { keyValueStore } from "../../platform/keyValueStore";
import { runtime } from "../../platform/runtime";
import { secureStore } from "../../platform/secureStore";
import type { IdentityEnvelope } from "../../platform/siblingApps";
import { Log } from "../log";
import { type LocalAccountState, parseLocalState, serializeLocalState } from "./accounts";
import {
  FALLBACK,
  IDENTITY,
  LOCKED,
  makeEnvelope,
  openEnvelope,
  readLocal,
  writeLocal,
} from "./identityEnvelope";
import { chooseAmongSiblings, publish, withdraw } from "./siblings";

/** Where the device keeps what it knows of accounts. */
export interface IdentityStorageDriver {
  init(): boolean;
  /** Null when there is nothing, or nothing that can be read. Fails while that may still change. */
  loadUserAccount(): Promise<LocalAccountState | null>;
  saveUserAccount(state: LocalAccountState): Promise<boolean>;
  /** Nobody plays here any more. The accounts stay known, for the key of a guest exists nowhere else. */
  closeActiveAccount(state: LocalAccountState): Promise<void>;
  /** An account that the service has deleted is not taken over from a sibling app again. */
  deleteLocalState(deletedUserAccountId?: number): Promise<void>;
}

const withoutActive = (state: LocalAccountState) => ({ ...state, activeUserAccount: -1 });

export const pickStorageDriver = (): IdentityStorageDriver =>
  device.platform === "web" ? new PreferencesStorageDriver() : new SecureStorageDriver();

class PreferencesStorageDriver implements IdentityStorageDriver {
  init(): boolean {
    return true;
  }

  async loadUserAccount(): Promise<LocalAccountState | null> {
    try {
      const text = await keyValueStore.get(IDENTITY);
      if (text) return parseLocalState(JSON.parse(text));
      Log.Info("[Identity] no saved identity found");
    } catch (error) {
      Log.Warn(`[Identity] failed to parse identity file: ${error}`);
    }
    return null;
  }

  async saveUserAccount(state: LocalAccountState): Promise<boolean> {
    try {
      await keyValueStore.set(IDENTITY, JSON.stringify(serializeLocalState(state)));
      return true;
    } catch (error) {
      Log.Warn(`[Identity] failed to save identity: ${error}`);
      return false;
    }
  }

  async closeActiveAccount(state: LocalAccountState): Promise<void> {
    await this.saveUserAccount(withoutActive(state));
  }

  deleteLocalState(): Promise<void> {
    return keyValueStore.remove(IDENTITY);
  }
}

/**
 * Keeps the state in the phone's key store, and outside it only while the key store refuses it. On Android the
 * maker's apps share it: whoever installs a second one stays the same player.
 */
export class SecureStorageDriver implements IdentityStorageDriver {
  private readonly isShared = device.platform === "android";
  private triedMigration = false;

  init(): boolean {
    if (device.platform === "ios") {
      secureStore
        .allowAfterFirstUnlock()
        .catch((error) => Log.Warn(`[Identity] setDefaultKeychainAccess failed: ${error}`));
    }
    return true;
  }

  async loadUserAccount(): Promise<LocalAccountState | null> {
    const envelope = await (this.isShared ? chooseAmongSiblings() : readLocal());
    return envelope ? openEnvelope(envelope) : this.migrateFromPreferencesIfPossible();
  }

  saveUserAccount(state: LocalAccountState): Promise<boolean> {
    return this.store(makeEnvelope(state, runtime.now()));
  }

  async closeActiveAccount(state: LocalAccountState): Promise<void> {
    await writeLocal(makeEnvelope(withoutActive(state), runtime.now()));
    if (this.isShared) await withdraw(state.activeUserAccount);
  }

  async deleteLocalState(deletedUserAccountId?: number): Promise<void> {
    await secureStore
      .remove(IDENTITY)
      .catch((error) => Log.Warn(`[Identity] SecureStorage.remove failed: ${error}`));
    if (this.isShared) await withdraw(deletedUserAccountId);
    for (const key of [IDENTITY, FALLBACK, LOCKED]) await keyValueStore.remove(key).catch(() => {});
  }

  private async store(envelope: IdentityEnvelope): Promise<boolean> {
    const isKept = await writeLocal(envelope);
    if (this.isShared) await publish(envelope);
    return isKept;
  }

  /** Takes over what an earlier version kept in the preferences. */
  private async migrateFromPreferencesIfPossible(): Promise<LocalAccountState | null> {
    if (this.triedMigration) return null;
    this.triedMigration = true;
    try {
      const blob = await keyValueStore.get(IDENTITY);
      if (!blob) return null;
      const state = parseLocalState(JSON.parse(blob));
      if (await this.store({ ...makeEnvelope(state, runtime.now()), blob })) {
        await keyValueStore.remove(IDENTITY);
        Log.Info("[Identity] migrated identity from Preferences into secure storage");
      }
      return state;
    } catch (error) {
      Log.Warn(`[Identity] Preferences migration failed: ${error}`);
      return null;
    }
  }
}
