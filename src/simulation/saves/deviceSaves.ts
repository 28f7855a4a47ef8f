import { base64Decode, base64Encode } from "@bufbuild/protobuf/wire";
import { webStorage } from "../../platform/webStorage";

// The device keeps a copy of the player's save, and the fingerprints of the cloud saves that this copy goes
// back to. While the cloud still holds one of them, nobody has played elsewhere, and the copy is at least as new.

const PREFIX = "__player_";
const MOST_FINGERPRINTS = 100;

const copyKey = (playerId: number, blobName: string) => `${PREFIX}${playerId}_${blobName}`;
const fingerprintsKey = (playerId: number, blobName: string) => `${copyKey(playerId, blobName)}_cloud`;

export function readDeviceCopy(playerId: number, blobName: string): Uint8Array | null {
  const text = webStorage.get(copyKey(playerId, blobName));
  return text ? base64Decode(text) : null;
}

/** False when the browser refused. */
export const writeDeviceCopy = (playerId: number, blobName: string, save: Uint8Array): boolean =>
  webStorage.set(copyKey(playerId, blobName), base64Encode(save));

/** The device goes on from a save that was made elsewhere. */
export function adoptCloudSave(playerId: number, blobName: string, save: Uint8Array): void {
  webStorage.remove(fingerprintsKey(playerId, blobName));
  if (writeDeviceCopy(playerId, blobName, save)) noteUpload(playerId, blobName, save);
}

/** Once the device copy is as new, and before the upload: it may arrive though its answer gets lost. */
export function noteUpload(playerId: number, blobName: string, save: Uint8Array): void {
  const [inCloud = fingerprintOf(save), ...sent] = fingerprintsOf(playerId, blobName);
  keepFingerprints(playerId, blobName, [
    inCloud,
    ...[...sent, fingerprintOf(save)].slice(1 - MOST_FINGERPRINTS),
  ]);
}

/** Its fingerprint comes first and stays, however many later uploads fail. */
export function noteArrival(playerId: number, blobName: string, save: Uint8Array): void {
  keepFingerprints(playerId, blobName, [fingerprintOf(save), ...fingerprintsOf(playerId, blobName)]);
}

const keepFingerprints = (playerId: number, blobName: string, fingerprints: string[]) =>
  webStorage.set(fingerprintsKey(playerId, blobName), [...new Set(fingerprints)].join(" "));

export const goesBackTo = (playerId: number, blobName: string, cloudSave: Uint8Array): boolean =>
  fingerprintsOf(playerId, blobName).includes(fingerprintOf(cloudSave));

const fingerprintsOf = (playerId: number, blobName: string): string[] =>
  webStorage.get(fingerprintsKey(playerId, blobName))?.split(" ") ?? [];

/** Each encrypted block depends on all before it: the last one tells any two saves apart. */
export const fingerprintOf = (save: Uint8Array) => base64Encode(save.slice(-16));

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

/** With all else that is noted for the player; without an id, of every account that played here. */
export function removeDeviceSaves(playerId?: number): void {
  const prefix = playerId === undefined ? PREFIX : `${PREFIX}${playerId}_`;
  for (const key of webStorage.keys().filter((key) => key.startsWith(prefix))) webStorage.remove(key);
}
