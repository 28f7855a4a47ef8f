// npm run content: checks the game's content and writes the archive that the game downloads.
import { mkdirSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { create, toBinary } from "@bufbuild/protobuf";
import { zipSync } from "fflate";
import { AssetManifestSchema } from "../src/schema/generated/manifest_pb";
import { encodeContent } from "./archive";
import { faultsOf } from "./check";
import { readEntries } from "./entries";
import { sources } from "./sources";

const root = dirname(dirname(fileURLToPath(import.meta.url)));

/**
 * Browsers keep a manifest for good under its version. The content they download at every start: leave both at this, unless
 * earlier apps are to keep theirs (docs/operators.md).
 */
const version = "1.0.0";

const entries = readEntries(sources);
const faults = faultsOf(entries);
if (faults.length > 0) {
  console.error(`The content has faults:\n\n${faults.join("\n")}\n`);
  process.exit(1);
}

const content = encodeContent(entries, Date.now());
const manifest = toBinary(
  AssetManifestSchema,
  create(AssetManifestSchema, { version, contents: { ContentSet: { version } } }),
);

function write(path: string, bytes: Uint8Array) {
  mkdirSync(dirname(join(root, path)), { recursive: true });
  writeFileSync(join(root, path), bytes);
}

write("public/content.bin", content);
for (const platform of ["ios", "android"]) {
  for (const [name, bytes] of Object.entries({ Manifest: manifest, ContentSet: content })) {
    const file = `${name}-${version}`;
    write(`dist-content/Assets/dev/${platform}/${file}.zip`, zipSync({ [`${file}.bytes`]: bytes }));
  }
}
