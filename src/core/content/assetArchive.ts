import { unzipSync } from "fflate";
import { device } from "../../platform/device";
import type { AppConfiguration } from "../discoveryManager";
import { pause } from "../pause";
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

/** The one file in the ZIP archive of an asset. */
export async function readArchive(answer: Response, asset: Asset, version: string): Promise<Uint8Array> {
  const archive = new Uint8Array(await answer.arrayBuffer());
  // What else has just arrived goes first, for its next request waits for it.
  await pause(0);
  const entries = unzipSync(archive);
  const name = `${asset}-${version}.bytes`;
  const entry = entries[name];
  if (!entry) {
    throw new Error(`${asset} zip missing "${name}" (found: ${Object.keys(entries).join(", ")})`);
  }
  return entry;
}
