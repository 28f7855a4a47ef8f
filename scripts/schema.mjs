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
import {
  FeatureSet_FieldPresence,
  file_google_protobuf_timestamp,
  TimestampSchema,
} from "@bufbuild/protobuf/wkt";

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
  return code
    .replace(/fileDesc\("(.+)", \[file_google_protobuf_timestamp\]\)/, (_, binary) => {
      const { edition, enums, messages } = fileDesc(binary, [file_google_protobuf_timestamp]);
      const description = {
        edition,
        enums: enums.map(({ typeName, values }) => ({
          typeName,
          numbers: values.map(({ number }) => number),
        })),
        messages: [...messages, TimestampSchema].map(textOfMessage),
        plainField,
      };
      return `readDescription(${JSON.stringify(JSON.stringify(description))})`;
    })
    .replace("fileDesc, ", "")
    .replace(/^import { file_google_protobuf_timestamp }.*\n/m, "")
    .replace(/^import /m, 'import { readDescription } from "../description";\n$&');
}

/** What most fields have in common, so that the text need not say it of each. */
const plainField = {
  kind: "field",
  fieldKind: "scalar",
  presence: FeatureSet_FieldPresence.IMPLICIT,
  utf8Validation: true,
  longAsString: false,
  delimitedEncoding: false,
};

const textOfMessage = ({ typeName, fields, nestedMessages }) => ({
  typeName,
  fields: fields.map(textOfField),
  nestedMessages: nestedMessages.map(textOfMessage),
});

function textOfField({ localName, number, scalar, message, oneof, ...field }) {
  const special = ["fieldKind", "presence", "listKind", "mapKind", "mapKey", "packed"].filter(
    (key) => field[key] !== plainField[key],
  );
  return {
    localName,
    number,
    scalar,
    message: message?.typeName,
    enum: field.enum?.typeName,
    oneof: oneof?.localName,
    ...Object.fromEntries(special.map((key) => [key, field[key]])),
  };
}

if (!isUpToDate()) {
  await generate().catch((error) => {
    console.error(error.stderr || error);
    process.exit(1);
  });
}
