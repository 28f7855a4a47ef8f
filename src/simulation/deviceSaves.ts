import { base64Decode, base64Encode } from "@bufbuild/protobuf/wire";
import { webStorage } from "../platform/webStorage";

// The device keeps a copy of the player's save, and a mark that names the cloud save it goes back to. While the
// cloud still holds that very save, the device copy is at least as new.

/** An account's reset removes every key that begins so. */
const PREFIX = "__player_";

const copyKey = (playerId: number, blobName: string) => `${PREFIX}${playerId}_${blobName}`;
const markKey = (playerId: number, blobName: string) => `${copyKey(playerId, blobName)}_cloud`;

export function readDeviceCopy(playerId: number, blobName: string): Uint8Array<ArrayBuffer> | null {
  const text = webStorage.get(copyKey(playerId, blobName));
  return text ? base64Decode(text) : null;
}

/** False when the browser refused. */
export const writeDeviceCopy = (playerId: number, blobName: string, save: Uint8Array): boolean =>
  webStorage.set(copyKey(playerId, blobName), base64Encode(save));

/** Only once the device copy is as new as that cloud save. */
export function markCloudSave(playerId: number, blobName: string, save: Uint8Array): void {
  webStorage.set(markKey(playerId, blobName), nameOf(save));
}

export const isMarkedCloudSave = (playerId: number, blobName: string, save: Uint8Array): boolean =>
  webStorage.get(markKey(playerId, blobName)) === nameOf(save);

/** Each encrypted block depends on all before it: the last one tells any two saves apart. */
const nameOf = (save: Uint8Array) => base64Encode(save.slice(-16));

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
