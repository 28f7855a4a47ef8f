/*
 * Turns requirement JSON into protobuf messages. One reader finds each field under either
 * spelling, lookup maps translate type names into numbers, and sub-requirements go through the
 * same function again. Type names without a match are logged and become 0, and lists that are
 * absent come out empty.
 */
import { create } from "@bufbuild/protobuf";
import { Log } from "../core/log";
import {
  type Requirement,
  RequirementCheckType,
  RequirementSchema,
  type RequirementSet,
  RequirementSetSchema,
  RequirementType,
} from "../schema/generated/game_pb";

// Requirements that come as JSON, written by people: names in camel or snake case, types by name or number.

type Json = Record<string, unknown>;

/**
 * A numeric enum object also maps its numbers back to names. The filter drops those reverse
 * entries. "EqualTo" and "EQUALTO" are both found, "equalto" is not.
 */
const byName = (values: Record<string, string | number>) =>
  new Map(
    Object.entries(values)
      .filter((entry): entry is [string, number] => typeof entry[1] === "number")
      .flatMap(([name, value]) => [[name, value] as const, [name.toUpperCase(), value] as const]),
  );

const types = byName(RequirementType);
const checkTypes = byName(RequirementCheckType);

export function parseRequirement(json: Json): Requirement {
  const subject = read(json, "checkSubject");
  // A text id such as "e_feature_shop" moves to `checkSubject` and leaves the id at 0, unless
  // `checkSubject` is filled already.
  const subjectId = read(json, "checkSubjectId");
  return create(RequirementSchema, {
    requirementType: readType(json, "requirementType", types),
    checkType: readType(json, "checkType", checkTypes),
    // A template may also be given by its name.
    checkSubject: String(subject || (typeof subjectId === "string" && subjectId) || ""),
    checkSubjectId: typeof subjectId === "number" ? subjectId : 0,
    checkAmount: Number(read(json, "checkAmount") ?? 0),
    subRequirements: readList(json, "subRequirements").map((operand) => parseRequirement(operand as Json)),
    checkSubjects: readList(json, "checkSubjects").map(String),
  });
}

export function parseRequirementSet(json: unknown): RequirementSet | null {
  if (typeof json !== "object" || json === null) return null;
  const list = (name: string) => readList(json as Json, name).map((item) => parseRequirement(item as Json));
  return create(RequirementSetSchema, {
    unlock: list("unlock"),
    visible: list("visible"),
    cost: list("cost"),
    skip: list("skip"),
    advance: list("advance"),
  });
}

/**
 * Camel case wins; `checkSubjectId` falls back to `check_subject_id` when the first is absent or
 * null.
 */
const read = (json: Json, name: string): unknown =>
  json[name] ?? json[name.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`)];

function readList(json: Json, name: string): unknown[] {
  const value = read(json, name);
  return Array.isArray(value) ? value : [];
}

/**
 * An absent type gives 0 without a warning, and a number passes unchecked.
 */
function readType(json: Json, name: string, known: Map<string, number>): number {
  const value = read(json, name) ?? 0;
  const type = typeof value === "number" ? value : known.get(String(value));
  if (type === undefined) Log.Warn(`[RequirementParser] unknown ${name} "${value}"`);
  return type ?? 0;
}
