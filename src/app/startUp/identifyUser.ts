/*
 * Signs the player in, fetches their cloud save and builds the player and the simulation from it.
 * The stages form a chain: the account yields the tokens and device id with which the storage is
 * opened, and the storage yields the payload that both the player and the simulation are loaded
 * from. The game constants and the environment must be ready beforehand. Every failure is thrown,
 * and a deleted account has an error class of its own so that a caller can tell it from the rest.
 */
import { type IdentifyUserResult, IdentifyUserResultCode } from "../../core/identity/identifyResult";
import { UserAccountErrorCodes } from "../../core/identity/identityRequests";
import { UserAccountManager } from "../../core/identity/userAccountManager";
import { Log } from "../../core/log";
import { pause, twice } from "../../core/pause";
import { provide, services } from "../../core/services";
import { StorageManager } from "../../core/storage/storageManager";
import { Loc } from "../../core/texts/loc";
import { gameState } from "../../simulation/gameState";
import { removeDeviceSaves } from "../../simulation/saves/deviceSaves";
import { loadPlayer } from "../../simulation/saves/loadPlayer";
import { takePlayer } from "../../simulation/saves/ownerPage";
import { prepareCipher } from "../../simulation/saves/saveFormat";
import { SimulationManager } from "../../simulation/simulationManager";

/** The account was deleted at the player's wish. A new start makes a new one. */
export class AccountDeletedError extends Error {}

/** Finds out who plays here, and loads all that they have. */
export async function identifyUser(): Promise<void> {
  Log.Info("[IdentifyUser] beginning identify player action");
  takePlayer();
  // Started early so that the key is prepared while the network is busy, and awaited just before
  // the save is read. The failure is caught here, so a missing key leaves a warning and doesn't
  // stop the start.
  const cipher = prepareCipher().catch((error) =>
    Log.Warn(`[IdentifyUser] no key from the browser: ${error}`),
  );
  const { activeGameAccount } = await identify();
  // Without a game account the id is 0, which is also what the player is then loaded under.
  const gameAccountId = activeGameAccount?.gameAccountId ?? 0;
  announcePlayer(gameAccountId);
  const save = await openCloudSave();
  await cipher;
  const player = loadPlayer(save.blobName, gameAccountId, save.payload);
  player.beginSession();
  gameState.player = player;
  provide("simulation", new SimulationManager());
  await services.simulation.init(save.payload);
  Log.Info(`[IdentifyUser] player ready — id=${player.id}, logins=${player.loginCount}`);
}

async function identify(): Promise<IdentifyUserResult> {
  const { appId } = services.gameConstants;
  provide("userAccount", new UserAccountManager());
  await services.userAccount.init(appId, services.environment.version, "");
  // A rejected promise is rethrown with a prefix and so ends the start at once. Only an answer
  // that came back with the timeout code leads to a second call.
  const ask = () =>
    services.userAccount.identify(appId, true).catch((error) => {
      throw new Error(`[IdentifyUser] identify failed: ${error}`);
    });
  let result = await ask();
  // Nothing else is tried again: failures of the key store are counted, and an account that doesn't open is closed.
  if (result.errorCode === UserAccountErrorCodes.RequestTimedOut) result = await pause(1000).then(ask);

  const { resultCode, errorCode, activeAccount, activeGameAccount, localAccountState } = result;
  // Has to come before the general check of the code below, which would throw a plain error and
  // leave the saves of the deleted account on the device.
  if (errorCode === UserAccountErrorCodes.AccountDeleted) {
    // The account is looked up in the local state. If it isn't known there, no save is removed,
    // but the error is thrown all the same.
    const deleted = localAccountState?.knownUserAccounts.get(localAccountState.activeUserAccount);
    for (const gameAccountId of deleted?.gameAccounts.keys() ?? []) removeDeviceSaves(gameAccountId);
    throw new AccountDeletedError("[IdentifyUser] account has been deleted");
  }
  if (errorCode) throw new Error(`[IdentifyUser] error connecting to account, code ${errorCode}`);
  // An error can come without a code. The check above lets that through, hence the "code 0" in the
  // message.
  if (resultCode === IdentifyUserResultCode.ErrorOccurred) {
    throw new Error("[IdentifyUser] failed to identify user, code 0");
  }
  // Just these two results lead on into the game; a result code added later fails here until it is
  // dealt with.
  if (
    resultCode !== IdentifyUserResultCode.NewInstall &&
    resultCode !== IdentifyUserResultCode.ActiveAccount
  ) {
    throw new Error(`[IdentifyUser] unhandled result code: ${resultCode}`);
  }
  Log.Info(
    `[IdentifyUser] user account: ${activeAccount?.userAccountId}, game account: ${activeGameAccount?.gameAccountId}`,
  );
  return result;
}

/** From here on everything that is reported names the player. */
function announcePlayer(gameAccountId: number): void {
  const userId = services.userAccount.userId ?? "";
  Log.Info(`[ServiceLocator] user identified — userId=${userId}`);
  Log.setMetadata("Player_Id", userId);
  Log.setMetadata("Device_IDFA", services.userAccount.deviceId);
  Log.setMetadata("Locale", Loc.language);
  services.bugsnag.setUser(userId, "", "");
  // An id of 0 means that there is no game account, and analytics must not take it for a player.
  if (gameAccountId && services.analyticsReady) services.analytics.setUserId(gameAccountId);
}

async function openCloudSave(): Promise<{ blobName: string; payload: Uint8Array }> {
  const { userAccount, environment, gameConstants, time } = services;
  // The data version is part of the name: version 7 reads and writes "PlayerState-7", so raising
  // it makes the game look for a different save.
  const blobName = `PlayerState-${gameConstants.gameDataVersion}`;
  provide("storage", new StorageManager());
  // Takes its tokens from the account, so `identify` must have succeeded by now. A token that is
  // missing is passed as an empty string.
  services.storage.init({
    appId: gameConstants.appId,
    gameSessionToken: userAccount.gameSessionToken ?? "",
    userSessionToken: userAccount.userSessionToken ?? "",
    appVersion: environment.version,
    deviceId: userAccount.deviceId,
    platform: userAccount.platform,
  });
  if (!(await services.storage.initSaveStateManager(time, [blobName]))) {
    throw new Error("[IdentifyUser] failed to initialize save state manager");
  }
  const { successful, state } = await twice(
    () => services.storage.saveState.fetch(blobName),
    (answer) => answer.successful,
  );
  // A failed fetch must not look like an empty save, or a player with progress would begin from
  // nothing. A successful answer without a state does give an empty payload.
  if (!successful) throw new Error(`[IdentifyUser] failed to fetch player blob: ${blobName}`);
  return { blobName, payload: state?.payLoad ?? new Uint8Array() };
}
