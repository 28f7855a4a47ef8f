import {
  create,
  type DescField,
  type DescMessage,
  fromBinary,
  isFieldSet,
  type MessageShape,
  ScalarType,
} from "@bufbuild/protobuf";
import type { Timestamp } from "@bufbuild/protobuf/wkt";
import { rfc3339ToTimestamp, timestampToRfc3339, timestampType } from "./timestamp";

// JSON text is written and read by the same walk over the fields of a message; a Form says what differs.

type Fields = Record<string, unknown>;

/** What a newer version of the game has written into a message. This one doesn't know it, and writes it again. */
const unknown = new WeakMap<object, Fields>();

interface Form {
  start(type: DescMessage, source: Fields): Fields;
  /** A field without a value is left out. */
  get(source: Fields, field: DescField): unknown;
  set(target: Fields, field: DescField, value: unknown): void;
  scalar(value: unknown, type: ScalarType): unknown;
  timestamp(value: unknown): unknown;
}

function walk(type: DescMessage, source: Fields, form: Form): Fields {
  const target = form.start(type, source);
  for (const field of type.fields) {
    const value = form.get(source, field);
    if (value === undefined || value === null) continue;

    const convert = (item: unknown): unknown => {
      if (!field.message) return form.scalar(item, field.scalar ?? ScalarType.INT32);
      if (field.message.typeName === timestampType) return form.timestamp(item);
      return walk(field.message, item as Fields, form);
    };
    if (field.fieldKind === "list") {
      form.set(target, field, (value as unknown[]).map(convert));
    } else if (field.fieldKind === "map") {
      // In a fixed order, so that equal states give equal texts.
      const keys = Object.keys(value).sort();
      const entries = keys.map((key) => [key, convert((value as Fields)[key])]);
      form.set(target, field, Object.fromEntries(entries));
    } else {
      form.set(target, field, convert(value));
    }
  }
  return target;
}

function getFromMessage(message: Fields, field: DescField): unknown {
  if (!field.oneof) return message[field.localName];
  const member = message[field.oneof.localName] as { case?: string; value?: unknown };
  return member.case === field.localName ? member.value : undefined;
}

/** Game code computes with plain numbers; a fraction or an overflow must not make a state unreadable. */
function toInteger(value: unknown, type: ScalarType): number {
  if (type === ScalarType.UINT32) return Number(value) >>> 0;
  const whole = Math.trunc(Number(value)) || 0;
  return Math.min(Math.max(whole, -(2 ** 31)), 2 ** 31 - 1);
}

function isLong(type: ScalarType): boolean {
  return type === ScalarType.INT64 || type === ScalarType.UINT64;
}

const jsonWriter: Form = {
  start: (_type, message) => ({ ...unknown.get(message) }),
  get: (message, field) => (isFieldSet(message as never, field) ? getFromMessage(message, field) : undefined),
  set(json, field, value) {
    json[field.localName] = value;
  },
  scalar(value, type) {
    if (type === ScalarType.INT32 || type === ScalarType.UINT32) return toInteger(value, type);
    return isLong(type) ? String(value) : value;
  },
  timestamp: (value) => timestampToRfc3339(value as Timestamp),
};

const jsonReader: Form = {
  start(type, json) {
    const message = create(type) as unknown as Fields;
    const rest = Object.entries(json).filter(([name]) => !(name in type.field));
    if (rest.length > 0) unknown.set(message, Object.fromEntries(rest));
    return message;
  },
  get: (json, field) => json[field.localName],
  set(message, field, value) {
    if (field.oneof) message[field.oneof.localName] = { case: field.localName, value };
    else message[field.localName] = value;
  },
  scalar(value, type) {
    if (type === ScalarType.INT32 || type === ScalarType.UINT32) return toInteger(value, type);
    return isLong(type) ? BigInt(value as string) : value;
  },
  timestamp: (value) => rfc3339ToTimestamp(value as string),
};

export function toJsonText<Type extends DescMessage>(type: Type, message: MessageShape<Type>): string {
  return JSON.stringify(walk(type, message as unknown as Fields, jsonWriter));
}

export function fromJsonText<Type extends DescMessage>(type: Type, text: string): MessageShape<Type> {
  return walk(type, JSON.parse(text), jsonReader) as unknown as MessageShape<Type>;
}

/** Reads the binary form; fields the schema doesn't know are gone when the message is written again. */
export function fromBytes<Type extends DescMessage>(type: Type, bytes: Uint8Array): MessageShape<Type> {
  return fromBinary(type, bytes, { readUnknownFields: false });
}
