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
/** Each is compiled for itself, for they declare the header's message each anew. By file name, from which texts. */
const groups = {
  game: joinGameTexts,
  manifest: () => readFileSync(join(schema, "Manifest.proto")),
  storage: () => readFileSync(join(schema, "Storage.proto")),
  content_archive: () => readFileSync(join(schema, "ContentArchive.proto")),
};
const names = Object.keys(groups);
const { version } = JSON.parse(
  readFileSync(join(root, "node_modules/@bufbuild/protoc-gen-es/package.json"), "utf8"),
);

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
  return names.every((name) => {
    const file = join(generated, `${name}_pb.ts`);
    return changed(file) > newest && readFileSync(file, "utf8").includes(`protoc-gen-es v${version} `);
  });
}

async function generate() {
  mkdirSync(generated, { recursive: true });
  const work = mkdtempSync(join(generated, ".work-"));
  try {
    for (const [name, read] of Object.entries(groups)) writeFileSync(join(work, `${name}.proto`), read());

    const template = {
      version: "v2",
      plugins: [{ local: [process.execPath, tool("protoc-gen-es")], out: ".", opt: ["target=ts"] }],
    };
    const options = ["--template", JSON.stringify(template)];
    await Promise.all(
      names.map((name) =>
        promisify(execFile)(process.execPath, [tool("buf"), "generate", `${name}.proto`, ...options], {
          cwd: work,
          // Its own would be in the home folder, where not everybody may write.
          env: { ...process.env, BUF_CACHE_DIR: work },
        }),
      ),
    );
    for (const name of names) {
      const file = join(work, `${name}_pb.ts`);
      writeFileSync(file, describeAsText(readFileSync(file, "utf8")));
      renameSync(file, join(generated, `${name}_pb.ts`));
    }
  } finally {
    rmSync(work, { recursive: true });
  }
}

/**
 * Replaces the binary description that each file has of its messages by the text that `readDescription` reads: it is
 * less than half as long, and the game starts sooner with it.
 */
function describeAsText(code) {
  const replace = (text, pattern, replacement) => {
    if (pattern.test(text)) return text.replace(pattern, replacement);
    throw new Error(
      `protoc-gen-es ${version} writes its files differently: scripts/schema.mjs looks for ${pattern} in vain.`,
    );
  };
  const described = replace(
    code,
    /fileDesc\("(.+?)"(?:, \[file_google_protobuf_timestamp\])?\)/,
    (_, binary) => {
      const file = fileDesc(binary, [file_google_protobuf_timestamp]);
      return `readDescription(${JSON.stringify(JSON.stringify(textOfFile(file)))})`;
    },
  );
  const imported = replace(described, /^import /m, 'import { readDescription } from "../description";\n$&');
  return replace(imported, /fileDesc, /, "").replace(/^import { file_google_protobuf_timestamp }.*\n/m, "");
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
    console.error(error.stderr || error.message);
    process.exit(1);
  });
}
