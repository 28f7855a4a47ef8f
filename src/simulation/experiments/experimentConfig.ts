/*
 * Turns a raw experiment definition into a checked Experiment and draws treatments from it by
 * weight. The treatments arrive as JSON text inside the definition; if that can't be read or holds
 * none, the caller gets undefined and can go on with the next experiment. A damaged single
 * treatment stays in the list with weight 0, because treatments are numbered by position.
 */
import { Log } from "../../core/log";
import { runtime } from "../../platform/runtime";

const EXPERIMENT_STATUS_PAUSED = 1;

/** An experiment as discovery sends it. */
interface ExperimentDefinition {
  experimentName?: string;
  startTime?: number;
  hashRate?: number;
  experimentStatus?: number;
  treatmentsRaw?: string;
  requirementsRaw?: string;
}

export interface Treatment {
  /** Counts from 1. */
  number: number;
  weight: number;
  /** What remote configuration says to those who get the treatment. */
  changes: Map<string, string>;
}

export interface Experiment {
  name: string;
  /** In seconds since 1970. */
  startTime: number;
  /** The share of players who take part, in percent. */
  hashRate: number;
  isPaused: boolean;
  requirements: string;
  treatments: Treatment[];
}

/** Undefined, with a warning, for a definition that makes no sense. */
export function parseExperimentConfig(key: string, definition: unknown): Experiment | undefined {
  // A null definition becomes an empty object and so ends in the warning about empty treatments
  // instead of throwing.
  const given = (definition ?? {}) as ExperimentDefinition;
  const warn = (what: string) => Log.Warn(`[ExperimentManager] ${what}`);
  if (!given.treatmentsRaw) {
    warn(`experiment "${key}" has empty treatments`);
    return;
  }
  let treatments: unknown;
  try {
    treatments = JSON.parse(given.treatmentsRaw);
  } catch (error) {
    warn(`failed to parse treatments for "${key}": ${error}`);
    return;
  }
  if (!Array.isArray(treatments) || treatments.length === 0) {
    warn(`experiment "${key}" has no treatments`);
    return;
  }
  // Missing or unreadable numbers become 0: a start in 1970, so long begun, and a rate of 0
  // percent. The requirements stay text, to be parsed only for a player who might join.
  return {
    name: given.experimentName || key,
    startTime: Number(given.startTime) || 0,
    hashRate: Number(given.hashRate) || 0,
    isPaused: given.experimentStatus === EXPERIMENT_STATUS_PAUSED,
    requirements: given.requirementsRaw ?? "",
    treatments: treatments.map(readTreatment),
  };
}

function readTreatment(treatment: unknown, index: number): Treatment {
  const { Weight, RemoteConfigChanges } = (treatment ?? {}) as Record<string, unknown>;
  const changes = new Map<string, string>();
  for (const change of Array.isArray(RemoteConfigChanges) ? RemoteConfigChanges : []) {
    const { RemoteConfigKey: key, NewValue: value } = change ?? {};
    // Tests the type and not the value, so 0 and false are kept, as "0" and "false". Null, objects
    // and changes without a key are passed over.
    if (key && ["string", "number", "boolean"].includes(typeof value)) changes.set(key, String(value));
  }
  return { number: index + 1, weight: typeof Weight === "number" ? Weight : 0, changes };
}

/** Draws one by weight. 0 when none has any. */
export function assignTreatment({ treatments }: Experiment): number {
  const total = treatments.reduce((sum, { weight }) => sum + weight, 0);
  if (total <= 0) return 0;
  // With weights 1, 3 and 0 the total is 4: a random 0.24 gives 0.96 and picks number 1, 0.26
  // gives 1.04 and picks number 2. Number 3 adds nothing to the sum and is not reached.
  const drawn = runtime.random() * total;
  let reached = 0;
  for (const { number, weight } of treatments) {
    reached += weight;
    if (reached > drawn) return number;
  }
  return treatments.length;
}
