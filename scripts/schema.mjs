// Generates the message classes in src/schema/generated from the texts in Schema, when these have changed.
import { execFile } from "node:child_process";
import {
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from "node:fs";
import { delimiter, join } from "node:path";
import { fileURLToPath } from "node:url";
import { promisify } from "node:util";
import { fileDesc } from "@bufbuild/protobuf/codegenv2";
import { file_google_protobuf_timestamp } from "@bufbuild/protobuf/wkt";

const root = fileURLToPath(new URL("..", import.meta.url));
const schema = join(root, "Schema");
const generated = join(root, "src/schema/generated");
const groups = ["game", "manifest", "storage"];

/** The texts under Schema/Game refer to each other in circles, so they are compiled as one: the header, then the rest. */
function joinGameTexts() {
  const paths = readdirSync(join(schema, "Game"), { recursive: true })
    .filter((path) => path.endsWith(".proto") && path !== "Header.proto")
    .sort();
  return ["Header.proto", ...paths]
    .map((path) => readFileSync(join(schema, "Game", path), "utf8"))
    .join("\n");
}

function isUpToDate() {
  const changed = (path) => statSync(path, { throwIfNoEntry: false })?.mtimeMs ?? 0;
  const inputs = readdirSync(schema, { recursive: true }).map((path) => join(schema, path));
  const newest = Math.max(...[...inputs, schema, fileURLToPath(import.meta.url)].map(changed));
  return groups.every((group) => changed(join(generated, `${group}_pb.ts`)) > newest);
}

async function generate() {
  mkdirSync(generated, { recursive: true });
  const work = mkdtempSync(join(generated, ".work-"));
  try {
    writeFileSync(join(work, "game.proto"), joinGameTexts());
    writeFileSync(join(work, "manifest.proto"), readFileSync(join(schema, "Manifest.proto")));
    writeFileSync(join(work, "storage.proto"), readFileSync(join(schema, "Storage.proto")));

    const template = { version: "v2", plugins: [{ local: "protoc-gen-es", out: ".", opt: ["target=ts"] }] };
    const env = { ...process.env, PATH: join(root, "node_modules/.bin") + delimiter + process.env.PATH };
    // One run for each group: they declare the header's message each for themselves.
    await Promise.all(
      groups.map((group) =>
        promisify(execFile)("buf", ["generate", `${group}.proto`, "--template", JSON.stringify(template)], {
          cwd: work,
          env,
        }),
      ),
    );
    for (const group of groups) {
      const file = join(work, `${group}_pb.ts`);
      writeFileSync(file, describeAsText(readFileSync(file, "utf8")));
      renameSync(file, join(generated, `${group}_pb.ts`));
    }
  } finally {
    rmSync(work, { recursive: true });
  }
}

/** Replaces the binary description that each file has of its messages by the text that `readDescription` reads. */
function describeAsText(code) {
  const withoutType = (key, value) => (key === "$typeName" ? undefined : value);
  return code
    .replace(/fileDesc\("(.+)"(, \[file_google_protobuf_timestamp\])\)/, (_, binary, imports) => {
      const { proto } = fileDesc(binary, [file_google_protobuf_timestamp]);
      return `readDescription(${JSON.stringify(JSON.stringify(proto, withoutType))}${imports})`;
    })
    .replace("fileDesc, ", "")
    .replace(/^import /m, 'import { readDescription } from "../description";\n$&');
}

if (!isUpToDate()) {
  await generate().catch((error) => {
    console.error(error.stderr || error);
    process.exit(1);
  });
}
