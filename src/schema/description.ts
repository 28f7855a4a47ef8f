import type { DescEnum, DescField, DescFile, DescMessage, DescOneof } from "@bufbuild/protobuf";

// Generated files describe their messages by a text. A start uses few of them and would be held up by the rest, so a
// message is described to the runtime when that first asks for its fields.

/** What the runtime would say of the same file, without what it never asks for. Types go by their names. */
interface FileText {
  edition: number;
  enums: { typeName: string; numbers: number[] }[];
  messages: MessageText[];
  /** What holds for each field that doesn't say otherwise. */
  plainField: object;
}

interface MessageText {
  typeName: string;
  fields: { localName: string; message?: string; enum?: string; oneof?: string }[];
  nestedMessages: MessageText[];
}

type Members = Pick<DescMessage, "fields" | "field" | "oneofs" | "members">;

export function readDescription(text: string): DescFile {
  const { edition, enums, messages, plainField }: FileText = JSON.parse(text);
  const file = { kind: "file", edition } as DescFile;
  const types = new Map<string | undefined, DescEnum | DescMessage>();

  function describeEnum({ typeName, numbers }: FileText["enums"][number]): DescEnum {
    const values = numbers.map((number) => ({ kind: "enum_value", number }));
    const description = { kind: "enum", typeName, open: true, values } as unknown as DescEnum;
    types.set(typeName, description);
    return description;
  }

  function describeMessage({ typeName, fields, nestedMessages }: MessageText): DescMessage {
    let members: Members | undefined;
    const read = () => {
      members ??= describeMembers(fields, description);
      return members;
    };
    const description = {
      kind: "message",
      typeName,
      file,
      nestedMessages: nestedMessages.map(describeMessage),
      get fields() {
        return read().fields;
      },
      get field() {
        return read().field;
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
    const fields = texts.map((text) => {
      const group = text.oneof;
      if (group && !oneofs.has(group)) {
        oneofs.set(group, { kind: "oneof", localName: group, parent, fields: [] } as unknown as DescOneof);
      }
      const oneof = oneofs.get(group!);
      const field = {
        ...plainField,
        ...text,
        name: text.localName,
        parent,
        message: types.get(text.message),
        enum: types.get(text.enum),
        oneof,
        getDefaultValue: () => undefined,
      } as unknown as DescField;
      oneof?.fields.push(field);
      return field;
    });
    return {
      fields,
      field: Object.fromEntries(fields.map((field) => [field.localName, field])),
      oneofs: [...oneofs.values()],
      members: [...new Set(fields.map((field) => field.oneof ?? field))],
    };
  }

  return Object.assign(file, { enums: enums.map(describeEnum), messages: messages.map(describeMessage) });
}
