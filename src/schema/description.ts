import type { DescEnum, DescField, DescFile, DescMessage, DescOneof } from "@bufbuild/protobuf";

// Generated files describe their messages by a text. A start uses few of them and would be held up by the rest, so a
// message is described to the runtime when that first asks for its fields.

/** What the runtime would say of the same file, without what it never asks for. Types go by their names. */
interface FileText {
  edition: number;
  enums: { typeName: string; numbers: number[] }[];
  messages: MessageText[];
  /** What fields have in common with many others. */
  kinds: object[];
}

interface MessageText {
  typeName: string;
  fields: [name: string, number: number, kind: number, typeName?: string, oneof?: string][];
  nested?: MessageText[];
}

type Members = Pick<DescMessage, "fields" | "oneofs" | "members">;

const noDefault = () => undefined;

export function readDescription(text: string): DescFile {
  const { edition, enums, messages, kinds }: FileText = JSON.parse(text);
  const file = { kind: "file", edition } as DescFile;
  const types = new Map<string, DescEnum | DescMessage>();

  function describeEnum({ typeName, numbers }: FileText["enums"][number]): DescEnum {
    const values = numbers.map((number) => ({ kind: "enum_value", number }));
    const description = { kind: "enum", typeName, open: true, values } as unknown as DescEnum;
    types.set(typeName, description);
    return description;
  }

  function describeMessage({ typeName, fields, nested = [] }: MessageText): DescMessage {
    let members: Members | undefined;
    const read = () => {
      members ??= describeMembers(fields, description);
      return members;
    };
    const description = {
      kind: "message",
      typeName,
      file,
      nestedMessages: nested.map(describeMessage),
      get fields() {
        return read().fields;
      },
      get field() {
        return Object.fromEntries(read().fields.map((field) => [field.localName, field]));
      },
      get oneofs() {
        return read().oneofs;
      },
      get members() {
        return read().members;
      },
    } as unknown as DescMessage;
    types.set(typeName, description);
    return description;
  }

  function describeMembers(texts: MessageText["fields"], parent: DescMessage): Members {
    const oneofs = new Map<string, DescOneof>();
    const fields = texts.map(([name, number, kind, typeName = "", group = ""]) => {
      if (group && !oneofs.has(group)) {
        oneofs.set(group, { kind: "oneof", localName: group, parent, fields: [] } as unknown as DescOneof);
      }
      const oneof = oneofs.get(group);
      const type = types.get(typeName);
      const field = {
        ...kinds[kind],
        kind: "field",
        name,
        localName: name,
        number,
        parent,
        message: type?.kind === "message" ? type : undefined,
        enum: type?.kind === "enum" ? type : undefined,
        oneof,
        utf8Validation: true,
        longAsString: false,
        delimitedEncoding: false,
        getDefaultValue: noDefault,
      } as unknown as DescField;
      oneof?.fields.push(field);
      return field;
    });
    return {
      fields,
      oneofs: [...oneofs.values()],
      members: [...new Set(fields.map((field) => field.oneof ?? field))],
    };
  }

  return Object.assign(file, { enums: enums.map(describeEnum), messages: messages.map(describeMessage) });
}
