import { Log } from "./log";

// Readers for what services send. They aren't strict about types, so a reader never fails: what is missing
// or of another kind gives the default.

export type Json = Record<string, unknown>;

function toNumber(value: unknown): number | undefined {
  if (typeof value === "number") return value;
  const number = typeof value === "string" ? Number(value) : Number.NaN;
  return Number.isFinite(number) ? number : undefined;
}

/** Inside lists, nothing and no count as 0, and yes as 1. */
const toListedNumber = (value: unknown) =>
  value === null || typeof value === "boolean" ? Number(value) : toNumber(value);

const toNumbers = (values: unknown[]) => values.map(toListedNumber).filter((number) => number !== undefined);

export const isJson = (value: unknown): value is Json =>
  typeof value === "object" && value !== null && !Array.isArray(value);

// Of a value

const safeStr = (value: unknown, fallback = ""): string => (typeof value === "string" ? value : fallback);

const safeNum = (value: unknown, fallback = 0): number => toNumber(value) ?? fallback;

/** Profiles come with flags as texts too. */
export const safeBoolValue = (value: unknown): boolean => value === true || value === "true";

/** Each number once. */
export const safeNumArray = (value: unknown): number[] =>
  Array.isArray(value) ? [...new Set(toNumbers(value))] : [];

// Of a record's member

export const safeString = (record: Json, key: string, fallback = ""): string =>
  safeStr(record[key], fallback);

export const safeNumber = (record: Json, key: string, fallback = 0): number => safeNum(record[key], fallback);

export function safeBool(record: Json, key: string, fallback = false): boolean {
  const value = record[key];
  return typeof value === "boolean" ? value : fallback;
}

export function safeDict(record: Json, key: string): Json | null {
  const value = record[key];
  return isJson(value) ? value : null;
}

/** A record that may also come as JSON text. */
export function jsonIn(record: Json, key: string, onFault: () => void = () => {}): Json | null {
  const value = record[key];
  if (typeof value !== "string") return safeDict(record, key);
  try {
    const read: unknown = JSON.parse(value);
    return isJson(read) ? read : null;
  } catch {
    onFault();
    return null;
  }
}

export function safeList(record: Json, key: string): unknown[] | null {
  const value = record[key];
  return Array.isArray(value) ? value : null;
}

export function safeNumberList(record: Json, key: string): number[] | null {
  const list = safeList(record, key);
  return list && toNumbers(list);
}

const safeStringList = (record: Json, key: string): string[] | null =>
  safeList(record, key)?.filter((entry) => typeof entry === "string") ?? null;

/** An empty list where there is none. */
export const numbersIn = (record: Json, key: string): number[] => safeNumberList(record, key) ?? [];
export const textsIn = (record: Json, key: string): string[] => safeStringList(record, key) ?? [];

/** The records in a list; whatever else stands there is passed over. */
export const safeDictList = (record: Json, key: string): Json[] =>
  safeList(record, key)?.filter(isJson) ?? [];

export function safeNumberDict(record: Json, key: string): Record<string, number> {
  const entries = Object.entries(safeDict(record, key) ?? {});
  return Object.fromEntries(
    entries.filter((entry): entry is [string, number] => typeof entry[1] === "number"),
  );
}

/** Reads the members whose keys are numbers, such as player ids. What is read as null is left out. */
export function readNumbered<T>(
  record: Json | null,
  read: (value: unknown, number: number) => T | null,
): Record<number, T> {
  const members: Record<number, T> = {};
  for (const [key, value] of Object.entries(record ?? {})) {
    const number = toNumber(key);
    const member = number === undefined ? null : read(value, number);
    if (member !== null) members[number!] = member;
  }
  return members;
}

// Of a whole record

/** The answer of a reader to a record that can't be used. */
export function rejected(kind: string, reason: string): null {
  Log.Warn(`[${kind}] ${reason}`);
  return null;
}

type Field = readonly [
  read: (record: Json, key: string, fallback?: never) => unknown,
  key: string,
  fallback?: unknown,
];

type RecordOf<Fields extends Record<string, Field>> = {
  -readonly [Name in keyof Fields]: ReturnType<Fields[Name][0]>;
};

/** Makes the reader of a record from a table: for each member its reader, its key and, where it has one, its default. */
export const recordReader =
  <const Fields extends Record<string, Field>>(fields: Fields) =>
  (record: Json): RecordOf<Fields> =>
    Object.fromEntries(
      Object.entries(fields).map(([name, [read, key, fallback]]) => [
        name,
        read(record, key, fallback as never),
      ]),
    ) as RecordOf<Fields>;
