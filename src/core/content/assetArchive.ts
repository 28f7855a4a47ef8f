import { unzipSync } from "fflate";
import { device } from "../../platform/device";
import { runtime } from "../../platform/runtime";
import type { AppConfiguration } from "../discoveryManager";
import { Log } from "../log";
import { pause, twice } from "../pause";
import { withScheme } from "../settings/buildSettings";

type Asset = "Manifest" | "ContentSet";

/** Only iOS has assets of its own; a browser plays with Android's. */
export const assetPlatform = () => (device.platform === "ios" ? "ios" : "android");

export function assetAddress(
  { cdnUrl = "" }: AppConfiguration,
  environmentName: string,
  asset: Asset,
  version: string,
): string {
  return `${withScheme(cdnUrl)}/Assets/${environmentName}/${assetPlatform()}/${asset}-${version}.zip`;
}

const refusals: Record<Asset, (status: number, address: string) => string> = {
  Manifest: (status, address) => `Failed to download manifest: HTTP ${status} from ${address}`,
  ContentSet: (status) => `Failed to download content set: HTTP ${status}`,
};

/** The one file in the ZIP archive of an asset. The browser may keep a damaged one, which is then fetched anew. */
export async function downloadAsset(address: string, asset: Asset, version: string): Promise<Uint8Array> {
  const fetchArchive = async (options?: RequestInit) => {
    const answer = await runtime.fetch(address, options);
    if (!answer.ok) throw new Error(refusals[asset](answer.status, address));
    return new Uint8Array(await answer.arrayBuffer());
  };
  const archive = await twice(fetchArchive);
  // What else has just arrived goes first, for its next request waits for it.
  await pause(0);
  try {
    return readEntry(archive, asset, version);
  } catch (error) {
    Log.Warn(`[Assets] ${asset} ${version} can't be read, fetching it anew: ${error}`);
    return readEntry(await fetchArchive({ cache: "reload" }), asset, version);
  }
}

function readEntry(archive: Uint8Array, asset: Asset, version: string): Uint8Array {
  const name = `${asset}-${version}.bytes`;
  const entries = unzipSync(archive);
  const entry = entries[name];
  if (!entry) {
    throw new Error(`${asset} zip missing "${name}" (found: ${Object.keys(entries).join(", ")})`);
  }
  if (checksumOf(entry) !== findChecksum(archive, name)) throw new Error(`"${name}" is damaged`);
  return entry;
}

const END_OF_DIRECTORY = 0x06054b50;

/** What the directory at the archive's end says: the library that unpacks it doesn't look. */
function findChecksum(archive: Uint8Array, name: string): number | undefined {
  const view = new DataView(archive.buffer, archive.byteOffset, archive.byteLength);
  let end = archive.length - 22;
  while (view.getUint32(end, true) !== END_OF_DIRECTORY) end--;
  let record = view.getUint32(end + 16, true);
  while (record < end) {
    const nameLength = view.getUint16(record + 28, true);
    const recordName = archive.subarray(record + 46, record + 46 + nameLength);
    if (new TextDecoder().decode(recordName) === name) return view.getUint32(record + 16, true);
    record += 46 + nameLength + view.getUint16(record + 30, true) + view.getUint16(record + 32, true);
  }
  return undefined;
}

const checksumSteps = Uint32Array.from({ length: 256 }, (_, byte) => {
  for (let bit = 0; bit < 8; bit++) byte = byte & 1 ? (byte >>> 1) ^ 0xedb88320 : byte >>> 1;
  return byte;
});

/** CRC-32. */
function checksumOf(bytes: Uint8Array): number {
  let sum = -1;
  for (const byte of bytes) sum = checksumSteps[(sum ^ byte) & 0xff]! ^ (sum >>> 8);
  return ~sum >>> 0;
}
