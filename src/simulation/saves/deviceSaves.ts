import { base64Decode, base64Encode } from "@bufbuild/protobuf/wire";
import { services } from "../../core/services";
import { fingerprintOf } from "../../core/storage/fingerprint";
import { webStorage } from "../../platform/webStorage";

// The device keeps a copy of the player's save, and the fingerprints of the cloud saves from which it descends: its
// lineage. While the cloud still holds one of them, nobody has played elsewhere, and the copy is at least as new.

const PREFIX = "__player_";

const copyKey = (playerId: number, blobName: string) => `${PREFIX}${playerId}_${blobName}`;
const lineageKey = (playerId: number, blobName: string) => `${copyKey(playerId, blobName)}_cloud`;

export function readDeviceCopy(playerId: number, blobName: string): Uint8Array | null {
  const text = webStorage.get(copyKey(playerId, blobName));
  return text ? base64Decode(text) : null;
}

/** False when the browser refused. */
export const writeDeviceCopy = (playerId: number, blobName: string, save: Uint8Array): boolean =>
  webStorage.set(copyKey(playerId, blobName), base64Encode(save));

export const readLineage = (playerId: number, blobName: string): string[] =>
  webStorage.get(lineageKey(playerId, blobName))?.split(" ") ?? [];

/** Only once the copy is as new as all that it names. */
export const writeLineage = (playerId: number, blobName: string, lineage: readonly string[]): boolean =>
  webStorage.set(lineageKey(playerId, blobName), lineage.join(" "));

/** The device goes on from a save that was made elsewhere. */
export function adoptCloudSave(playerId: number, blobName: string, save: Uint8Array): void {
  webStorage.remove(lineageKey(playerId, blobName));
  if (writeDeviceCopy(playerId, blobName, save)) writeLineage(playerId, blobName, [fingerprintOf(save)]);
}

/** Earlier versions kept one copy for all accounts. It goes to the account that plays now, if that has none. */
export function adoptUnscopedCopy(playerId: number, blobName: string): string | null {
  const unscoped = PREFIX + blobName;
  const text = webStorage.get(unscoped);
  if (!text) return null;
  const scoped = copyKey(playerId, blobName);
  const adopted = playerId !== 0 && !webStorage.get(scoped) && webStorage.set(scoped, text);
  webStorage.remove(unscoped);
  return adopted ? scoped : null;
}

/** With all else that the device knows of the player; without an id, of every account that played here. */
export function removeDeviceSaves(playerId?: number): void {
  const prefix = playerId === undefined ? PREFIX : `${PREFIX}${playerId}_`;
  for (const key of webStorage.keys().filter((key) => key.startsWith(prefix))) webStorage.remove(key);
  services.preferences.remove("PlayerName", "PlayerAvatar");
}
