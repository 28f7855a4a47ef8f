import { Log } from "../../core/log";
import { services } from "../../core/services";
import { Stats, StatsAction } from "../../core/stats/stats";
import { fingerprintOf } from "../../core/storage/fingerprint";
import { Player } from "../player";
import { adoptCloudSave, adoptUnscopedCopy, readDeviceCopy, readLineage } from "./deviceSaves";
import { decrypt } from "./saveFormat";

/**
 * The player of a game account, from the cloud's save or the device's, else a new one. The cloud's counts, unless
 * this device has played on from it.
 */
export function loadPlayer(blobName: string, gameAccountId: number, cloudSave: Uint8Array): Player {
  const scopedKey = adoptUnscopedCopy(gameAccountId, blobName);
  if (scopedKey) Log.Info(`[IdentifyUser] migrated legacy unscoped player cache → ${scopedKey}`);

  const deviceIsAhead =
    cloudSave.length === 0 || readLineage(gameAccountId, blobName).includes(fingerprintOf(cloudSave));
  const onDevice = deviceIsAhead && loadFromDevice(blobName, gameAccountId);
  if (onDevice) return onDevice;
  if (cloudSave.length === 0) return createNewPlayer(gameAccountId);

  const player = decryptOrFallback(cloudSave);
  // A cache on the way may mix up whose save it holds. Taken over, it would replace the player's own for good.
  if (player.id !== gameAccountId) throw new Error("the cloud's save belongs to another player");
  adoptCloudSave(gameAccountId, blobName, cloudSave);
  Log.Info(`[IdentifyUser] loaded existing player id=${player.id}`);
  return player;
}

function loadFromDevice(blobName: string, gameAccountId: number): Player | null {
  try {
    const save = readDeviceCopy(gameAccountId, blobName);
    if (!save) return null;
    const player = decryptOrFallback(save);
    if (player.id === gameAccountId) {
      Log.Info(`[IdentifyUser] loaded player from localStorage id=${player.id}`);
      return player;
    }
    Log.Error(
      `[IdentifyUser] localStorage player id=${player.id} did not match active gameAccountId=${gameAccountId}; discarding cache and creating fresh player`,
    );
  } catch (error) {
    Log.Warn(`[IdentifyUser] localStorage load failed: ${error}`);
  }
  return null;
}

/** The oldest saves are not encrypted. */
function decryptOrFallback(save: Uint8Array): Player {
  try {
    return Player.fromJson(decrypt(save));
  } catch {
    Log.Info("[IdentifyUser] decrypt failed, trying raw binary fallback");
    return Player.fromBinary(save);
  }
}

function createNewPlayer(gameAccountId: number): Player {
  const player = Player.create(gameAccountId, services.time.now);
  Log.Info(`[IdentifyUser] created new player id=${player.id}`);
  Stats.Count(StatsAction.install);
  return player;
}
