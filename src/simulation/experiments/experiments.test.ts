/*
 * Checks how remote settings are read as text, whole number, truth value and fraction, and how
 * ExperimentManager rolls, remembers and overrides. The helper start plays one launch with a new
 * manager and emptied settings, while the player's proto lives on until the next test. Several
 * starts in one test are therefore successive launches of the same player. Random draws are given
 * in advance, so each outcome can be worked out by hand.
 */
import { create } from "@bufbuild/protobuf";
import { afterEach, beforeEach, describe, expect, test } from "vitest";
import { provide } from "../../core/services";
import { RemoteConfigManager } from "../../core/settings/remoteConfigManager";
import { replaceService } from "../../platform/replaceService";
import { runtime } from "../../platform/runtime";
import { PlayerSchema } from "../../schema/generated/game_pb";
import { gameState } from "../gameState";
import { ExperimentManager } from "./experimentManager";
import { ExperimentNames } from "./experimentNames";

/**
 * In seconds, like an experiment's startTime; the clock below gets it times 1000.
 */
const NOW_S = 1_750_000_000;
const undo: (() => void)[] = [];
let config: RemoteConfigManager;

beforeEach(() => {
  config = new RemoteConfigManager();
  provide("remoteConfig", config);
});
afterEach(() => {
  // splice(0) empties the list as it hands it over, so no later test restores the same thing
  // again.
  for (const restore of undo.splice(0)) restore();
});

// Numbers are read from the front of the text as far as they go: " -4.5e1x" is -4 as a whole
// number and -45 as a fraction. Text without a number, such as "true", gives the fallbacks 9 and
// 9.5. A non-empty stringVal wins over intVal; an empty one gives way to it.
test.each([
  { entry: { stringVal: "12abc" }, string: "12abc", int: 12, bool: true, float: 12 },
  { entry: { stringVal: " -4.5e1x" }, string: " -4.5e1x", int: -4, bool: false, float: -45 },
  { entry: { stringVal: "0x10", intVal: 7 }, string: "0x10", int: 0, bool: false, float: 0 },
  { entry: { stringVal: "true" }, string: "true", int: 9, bool: true, float: 9.5 },
  { entry: { stringVal: "Infinity" }, string: "Infinity", int: 9, bool: true, float: 9.5 },
  { entry: { stringVal: "", intVal: 0 }, string: "0", int: 0, bool: false, float: 0 },
  { entry: {}, string: "", int: 9, bool: true, float: 9.5 },
  { entry: undefined, string: "unset", int: 9, bool: true, float: 9.5 },
])("the remote setting $entry is read as what is asked for", ({ entry, string, int, bool, float }) => {
  // For an undefined entry the Map gets undefined and stays empty, which is the case of a setting
  // that does not exist.
  config.init(new Map(entry && [["key", entry]]));
  // An entry without any value still exists: its text is empty and not the fallback "unset".
  expect(config.has("key")).toBe(entry !== undefined);
  expect(config.getString("key", "unset")).toBe(string);
  expect(config.getInt("key", 9)).toBe(int);
  expect(config.getBool("key", true)).toBe(bool);
  expect(config.getFloat("key", 9.5)).toBe(float);
});

describe("experiments", () => {
  const proto = create(PlayerSchema);
  const player = { proto, installDate: new Date(0) };
  let requirementsHold = true;

  /** One start of the game. The draws are given as parts of the whole: 0.3 is a roll of 30. */
  async function start(definition: object, ...draws: number[]): Promise<ExperimentManager> {
    // The weights count as 1, 3 and 0, since "heavy" is no number. The empty change and the null
    // must be passed over, and 2.0 arrives as "2".
    const treatmentsRaw = JSON.stringify([
      { Weight: 1, RemoteConfigChanges: [{ RemoteConfigKey: "sails", NewValue: 1 }] },
      { Weight: 3, RemoteConfigChanges: [{ RemoteConfigKey: "sails", NewValue: 2.0 }, {}, null] },
      { Weight: "heavy" },
    ]);
    undo.push(replaceService(runtime, { random: () => draws.shift()! }));
    // The definition is spread last, so a test can put its own treatmentsRaw in place of the usual
    // one.
    provide("discovery", { experiments: new Map([["sails", { treatmentsRaw, ...definition }]]) } as never);
    config.init(new Map());
    const experiments = new ExperimentManager();
    provide("experiments", experiments);
    await experiments.init();
    // A draw left over means that the manager rolled less often than the test expects.
    expect(draws).toEqual([]);
    return experiments;
  }

  beforeEach(() => {
    // Resets the fields but keeps the object, because player holds a reference to this very proto.
    Object.assign(proto, create(PlayerSchema));
    requirementsHold = true;
    gameState.player = player as never;
    provide("time", { nowMs: NOW_S * 1000, now: new Date(NOW_S * 1000) } as never);
    // parseRequirement reads the length of type and so throws on {}, which the case of the
    // unreadable requirement needs.
    provide("requirements", {
      parseRequirement: (json: { type: string }) => json.type.length,
      checkRequirements: () => ({ success: requirementsHold }),
    } as never);
  });

  test("a player is rolled once, and the rate of the day decides whether it counts", async () => {
    // A roll of 30 misses the rate of 10. No second draw is given, as no treatment is drawn.
    expect((await start({ hashRate: 10 }, 0.3)).getVariant("sails", 7)).toBe(7);
    // At 50 the stored roll would count, but during a pause no treatment is handed out, so the
    // fallback 7 remains.
    expect((await start({ hashRate: 50, experimentStatus: 1 })).getVariant("sails", 7)).toBe(7);

    // The one draw is for the treatment: 0.26 of 4 is 1.04, past the first weight, so number 2.
    // The roll isn't repeated, and the unreadable requirements do no harm because the player
    // already has a state.
    const joined = await start({ hashRate: 50, requirementsRaw: "nobody asks" }, 0.26);
    expect(joined.getVariant("sails")).toBe(2);
    expect([...joined.assignedExperiments]).toEqual([["sails", 2]]);

    // A pause keeps newcomers out but takes nothing from those who have a treatment.
    expect((await start({ hashRate: 50, experimentStatus: 1 })).getVariant("sails")).toBe(2);
    // At 10 the roll of 30 no longer counts, yet the treatment stays in the player's state.
    const lowered = await start({ hashRate: 10 });
    expect(lowered.getVariant("sails", 7)).toBe(7);
    expect(lowered.assignedExperiments.size).toBe(0);
    expect(proto.experimentStates.sails).toMatchObject({ hasAssignedTreatment: true, assignedTreatment: 2 });
  });

  // The first case rolls 99, within 100, then draws 0.24 of 4, which is 0.96 and falls to number
  // 1. The second has one draw only: with a total weight of 0 no treatment is drawn, and the
  // player joins with number 0.
  test.each([
    ["the first treatment", { hashRate: 100 }, [0.99, 0.24], 1],
    ["no treatment when none has weight", { hashRate: 100, treatmentsRaw: "[{}]" }, [0.5], 0],
  ])("a newcomer gets %s", async (_, definition, draws, treatment) => {
    // experimentName takes the place of the key "sails" in both maps.
    const experiments = await start({ ...definition, experimentName: "rigging" }, ...draws);
    expect([...experiments.assignedExperiments]).toEqual([["rigging", treatment]]);
    expect(proto.experimentStates.rigging).toMatchObject({ assignedTreatment: treatment });
  });

  // The rate of 100 would let anyone in, so only the named reason can keep the player out. No
  // draws are given, as each case ends before the roll.
  test.each([
    ["is paused", { experimentStatus: 1 }],
    ["begins later", { startTime: NOW_S + 1 }],
    ["has broken treatments", { treatmentsRaw: "[" }],
    ["has no treatments", { treatmentsRaw: "[]" }],
    ["has broken requirements", { requirementsRaw: "{}" }],
    ["has a requirement that can't be read", { requirementsRaw: "[{}]" }],
    ["is not for this player", { requirementsRaw: '[{"type":"veteran"}]' }],
  ])("an experiment that %s leaves no trace, so the player may join later", async (_, definition) => {
    requirementsHold = false;
    expect((await start({ hashRate: 100, ...definition })).getVariant("sails", 7)).toBe(7);
    expect(proto.experimentStates).toEqual({});
  });

  test("overrides come before what is settled, and that before remote settings", async () => {
    // Empty treatments rule the experiment out, so only overrides, settled variants and remote
    // settings are left to compare.
    const experiments = await start({ treatmentsRaw: "" });
    // All three get 5 remotely, so any other answer must come from an earlier source.
    // "constructor" is a name every plain object inherits, and must not pass for an override.
    for (const key of [ExperimentNames.KeepStreak, ExperimentNames.TestExperiment, "constructor"]) {
      config.overrideValue(key, "5");
    }
    expect(experiments.getVariant("constructor")).toBe(5);
    expect(experiments.getVariant(ExperimentNames.KeepStreak)).toBe(1);
    // The settled 0 stands against both the remote 5 and the fallback 3.
    expect(experiments.getVariant(ExperimentNames.TestExperiment, 3)).toBe(0);
    // An override of 0 must win too, which a test for truthiness would miss.
    experiments.setOverrides({ [ExperimentNames.KeepStreak]: 0 });
    expect(experiments.getVariant(ExperimentNames.KeepStreak)).toBe(0);
    experiments.clearOverrides();
    expect(experiments.getVariant(ExperimentNames.KeepStreak)).toBe(1);
  });
});
