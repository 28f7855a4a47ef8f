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
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { promisify } from "node:util";
import { fileDesc } from "@bufbuild/protobuf/codegenv2";
import { file_google_protobuf_timestamp, TimestampSchema } from "@bufbuild/protobuf/wkt";

const root = fileURLToPath(new URL("..", import.meta.url));
const schema = join(root, "Schema");
const generated = join(root, "src/schema/generated");
const groups = ["game", "manifest", "storage"];

/** What its package gives Node.js to run: Windows starts no command of npm without a shell. */
const tool = (name) => join(root, "node_modules/@bufbuild", name, "bin", name);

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

    const template = {
      version: "v2",
      plugins: [{ local: [process.execPath, tool("protoc-gen-es")], out: ".", opt: ["target=ts"] }],
    };
    const options = ["--template", JSON.stringify(template)];
    // One run for each group: they declare the header's message each for themselves.
    await Promise.all(
      groups.map((group) =>
        promisify(execFile)(process.execPath, [tool("buf"), "generate", `${group}.proto`, ...options], {
          cwd: work,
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
  return code
    .replace(/fileDesc\("(.+)", \[file_google_protobuf_timestamp\]\)/, (_, binary) => {
      const file = fileDesc(binary, [file_google_protobuf_timestamp]);
      return `readDescription(${JSON.stringify(JSON.stringify(textOfFile(file)))})`;
    })
    .replace("fileDesc, ", "")
    .replace(/^import { file_google_protobuf_timestamp }.*\n/m, "")
    .replace(/^import /m, 'import { readDescription } from "../description";\n$&');
}

function textOfFile({ edition, enums, messages }) {
  const kinds = new Map();
  const numberOfKind = (field) => {
    const { fieldKind, scalar, presence, listKind, mapKind, mapKey, packed } = field;
    const kind = { fieldKind, scalar, presence, listKind, mapKind, mapKey, packed };
    const key = JSON.stringify(kind);
    if (!kinds.has(key)) kinds.set(key, kind);
    return [...kinds.keys()].indexOf(key);
  };
  const textOfField = (field) => {
    const typeName = (field.message ?? field.enum)?.typeName;
    const text = [field.localName, field.number, numberOfKind(field)];
    if (field.oneof) return [...text, typeName ?? "", field.oneof.localName];
    return typeName ? [...text, typeName] : text;
  };
  const textOfMessage = ({ typeName, fields, nestedMessages }) => ({
    typeName,
    fields: fields.map(textOfField),
    nested: nestedMessages.length > 0 ? nestedMessages.map(textOfMessage) : undefined,
  });
  return {
    edition,
    enums: enums.map(({ typeName, values }) => ({ typeName, numbers: values.map(({ number }) => number) })),
    messages: [...messages, TimestampSchema].map(textOfMessage),
    kinds: [...kinds.values()],
  };
}

if (!isUpToDate()) {
  await generate().catch((error) => {
    console.error(error.stderr || error);
    process.exit(1);
  });
}
