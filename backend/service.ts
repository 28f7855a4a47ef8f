/*
 * Turns named actions into one service and gives them readers for the fields of a JSON body. The
 * query picks the action, then the body is parsed, then the action runs. A check that fails throws
 * a Refusal, so actions can use what a reader returns without testing its type again.
 */
import type { IncomingHttpHeaders } from "node:http";

export type Body = Record<string, unknown>;

export interface Call {
  raw: Buffer;
  query: URLSearchParams;
  headers: IncomingHttpHeaders;
  /** The address under which the caller reached us, for example "http://localhost:5173". */
  origin: string;
}

export type Action = (body: Body, call: Call) => object;
export type Service = (call: Call) => object;

export const UNKNOWN_ERROR = 1000;

/** A request that is answered with `Successful` false and changes nothing. */
export class Refusal extends Error {
  constructor(
    readonly code = UNKNOWN_ERROR,
    readonly content: object = {},
  ) {
    super(`refused with code ${code}`);
  }
}

/** A service made of named actions; sub-actions ("Match", "FindMatch") are listed as "Match/FindMatch". */
export function serviceOf(actions: Record<string, Action>): Service {
  // In a Map, a name such as "constructor" finds nothing, which a plain object would inherit.
  const byName = new Map(Object.entries(actions));
  return (call) => {
    const name = call.query.get("Action") ?? "";
    const part = call.query.get(`${name}Action`);
    // Action=Match with MatchAction=FindMatch gives "Match/FindMatch"; without the second it is
    // "Match".
    const action = byName.get(part ? `${name}/${part}` : name);
    if (!action) throw new Refusal();
    return action(parseBody(call.raw), call);
  };
}

/**
 * Runs for every known action, so even one that ignores its body needs a JSON object; an empty
 * body is refused.
 */
function parseBody(raw: Buffer): Body {
  let body: unknown;
  try {
    body = JSON.parse(raw.toString());
  } catch {
    throw new Refusal();
  }
  if (!isRecord(body)) throw new Refusal();
  return body;
}

export function isRecord(value: unknown): value is Body {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}

export function textOf(body: Body, key: string): string {
  const value = body[key];
  if (typeof value !== "string") throw new Refusal();
  return value;
}

export function numberOf(body: Body, key: string): number {
  const value = body[key];
  // JSON has no Infinity, but 1e999 parses to it.
  if (typeof value !== "number" || !Number.isFinite(value)) throw new Refusal();
  return value;
}

/** Everybody waits while one request is served. */
const LONGEST_LIST = 300;

export function listOf(body: Body, key: string): unknown[] {
  const value = body[key];
  if (!Array.isArray(value) || value.length > LONGEST_LIST) throw new Refusal();
  return value;
}

/**
 * One item that is not an object refuses the whole list; an empty list passes.
 */
export function recordsOf(body: Body, key: string): Body[] {
  const records = listOf(body, key);
  if (!records.every(isRecord)) throw new Refusal();
  return records;
}
