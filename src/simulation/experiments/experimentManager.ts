/*
 * Takes each experiment in discovery through parsing, the player's stored state and, if it counts,
 * into remote configuration. On the first meeting the player is rolled and the roll is stored;
 * later starts compare that same roll with the current rate. Since getVariant ends in remote
 * configuration, init must have run before variants are asked for, and the player, the clock,
 * discovery and remote configuration must be there before init.
 */
import { create } from "@bufbuild/protobuf";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { runtime } from "../../platform/runtime";
import { ExperimentStateSchema, type Requirement } from "../../schema/generated/game_pb";
import { gameState } from "../gameState";
import { assignTreatment, type Experiment, parseExperimentConfig } from "./experimentConfig";
import { getStableVariant } from "./stableExperiments";

declare module "../../core/services" {
  interface Services {
    experiments: ExperimentManager;
  }
}

/**
 * Decides once for each player which experiments they take part in and which treatment they get. The decisions
 * stay in the player's state; at each start the treatments change the remote configuration.
 */
export class ExperimentManager {
  /** Treatment numbers by experiment, of those that count in this run. */
  readonly assignedExperiments = new Map<string, number>();
  /**
   * Turns true only after all definitions have been gone through.
   */
  initialized = false;

  async init(): Promise<void> {
    for (const [key, definition] of services.discovery.experiments) {
      const experiment = parseExperimentConfig(key, definition);
      if (experiment) this.considerExperiment(experiment);
    }
    this.initialized = true;
    Log.Info(`[ExperimentManager] initialized — ${this.assignedExperiments.size} experiments assigned`);
  }

  /** Developers' overrides come first, then what no longer changes, then remote configuration. */
  getVariant(key: string, fallback = 0): number {
    const { proto, installDate } = gameState.player;
    // Asks for own keys only, as a key such as "constructor" would otherwise find what every
    // object inherits. An override of 0 counts.
    if (Object.hasOwn(proto.experimentOverrides, key)) return proto.experimentOverrides[key]!;
    // The ?? lets a settled variant of 0 stand; only null or undefined leads on to remote
    // configuration.
    return getStableVariant(key, installDate) ?? services.remoteConfig.getInt(key, fallback);
  }

  setOverrides(overrides: Record<string, number>): void {
    // Replaces the whole set with a copy, so later changes to the caller's object have no effect.
    gameState.player.proto.experimentOverrides = { ...overrides };
    Log.Info(`[ExperimentManager] set ${Object.keys(overrides).length} developer overrides`);
  }

  clearOverrides(): void {
    gameState.player.proto.experimentOverrides = {};
    Log.Info("[ExperimentManager] cleared developer overrides");
  }

  private considerExperiment(experiment: Experiment): void {
    const { name, startTime, hashRate, isPaused } = experiment;
    // Nothing is stored before the start, so the player is still a newcomer when it comes.
    if (services.time.nowMs < startTime * 1000) return;

    const states = gameState.player.proto.experimentStates;
    const state = Object.hasOwn(states, name) ? states[name] : undefined;
    if (state) {
      // The stored roll meets the rate of today: a roll of 30 is in at 50 percent and out at 10.
      // Being out erases nothing, so a rate raised again brings back the same treatment.
      if (state.hashRoll >= hashRate) return;
      // A player whose roll was once too high gets a treatment when the rate has risen past it,
      // but not during a pause. Those who already have one keep it.
      if (!state.hasAssignedTreatment && !isPaused) {
        state.hasAssignedTreatment = true;
        state.assignedTreatment = assignTreatment(experiment);
        Log.Info(`[ExperimentManager] ramp-up assignment: "${name}" variant=${state.assignedTreatment}`);
      }
      this.applyTreatment(experiment, state.assignedTreatment);
      return;
    }

    // Leaves before anything is stored, so the player is considered afresh at the next start.
    if (isPaused || !mayJoin(experiment)) return;
    // Rounded to 32-bit precision before use, so that the number compared here is the very one
    // that is stored.
    const hashRoll = Math.fround(runtime.random() * 100);
    const joins = hashRoll <= hashRate;
    const assignedTreatment = joins ? assignTreatment(experiment) : 0;
    // Stored for those who don't join as well; otherwise they would be rolled again at each start.
    states[name] = create(ExperimentStateSchema, {
      experimentName: name,
      hashRoll,
      hasAssignedTreatment: joins,
      assignedTreatment,
    });
    if (!joins) return;
    this.applyTreatment(experiment, assignedTreatment);
    Log.Info(`[ExperimentManager] joined "${name}" variant=${assignedTreatment}`);
  }

  private applyTreatment({ name, treatments }: Experiment, number: number): void {
    // Treatments count from 1, hence the - 1. Number 0, or one beyond a list that has since become
    // shorter, changes no settings but is still entered in assignedExperiments.
    for (const [key, value] of treatments[number - 1]?.changes ?? []) {
      services.remoteConfig.overrideValue(key, value);
    }
    this.assignedExperiments.set(name, number);
  }
}

/** Asked only until the player has joined or not: later the requirements no longer matter to them. */
function mayJoin({ name, requirements }: Experiment): boolean {
  if (!requirements) return true;
  // Returns false, so that each failure can warn and leave in one statement.
  const skip = (why: string) => {
    Log.Warn(`[ExperimentManager] ${why} — skipping experiment`);
    return false;
  };
  let list: Requirement[];
  try {
    const parsed = JSON.parse(requirements);
    if (!Array.isArray(parsed)) return skip(`requirementsRaw for "${name}" is not an array`);
    // The method is passed without its object, so it can't rely on this. If it throws, the catch
    // below skips the experiment.
    list = parsed.map(services.requirements.parseRequirement);
  } catch (error) {
    return skip(`failed to parse requirementsRaw for "${name}": ${error}`);
  }
  const { player } = gameState;
  if (services.requirements.checkRequirements(list, player, services.time.now).success) return true;
  Log.Info(`[ExperimentManager] "${name}" requirements not met — skipping assignment`);
  return false;
}
