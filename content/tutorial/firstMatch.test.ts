import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { describe, expect, it } from "vitest";
import { aimAllDice } from "../../src/match/rules/aiming";
import { getMatchConfig, isTurnOver } from "../../src/match/rules/matchConfig";
import { commitFleet } from "../../src/match/rules/matchFleets";
import { createMatchGameState } from "../../src/match/rules/matchState";
import { getCuratedTarget, readFtueMatchConfig } from "../../src/match/rules/scriptedMatch";
import { fireShot, getCellsTargetedBy } from "../../src/match/rules/shots";
import {
  ComponentSetSchema,
  RequirementCheckType as Is,
  type Requirement,
  RequirementType as Type,
} from "../../src/schema/generated/game_pb";
import type { Components } from "../templates";
import { firstMatch } from "./firstMatch";
import { welcome } from "./welcome";

const read = (components: Components | undefined) =>
  create(ComponentSetSchema, components as MessageInitShape<typeof ComponentSetSchema>);

const { curatedTurns, opponentFtueMatchShipLayout } = readFtueMatchConfig(
  read(firstMatch.e_match_tuning_ftue_01).matchTuning!,
);

/** The steps that a player of this variant sees, by what they wait for. */
function stepsOfScript(shotsPerTurn: number) {
  const holds = (requirement: Requirement): boolean => {
    if (requirement.requirementType === Type.OrRequirement) return requirement.subRequirements.some(holds);
    const value = requirement.checkSubject === "shots_per_turn" ? shotsPerTurn : 0;
    return (value === requirement.checkAmount) === (requirement.checkType === Is.EqualTo);
  };
  return read(welcome.e_ftue_korvane_welcome)
    .uxscript!.states.filter(({ requirements }) => {
      const skip = requirements?.skip ?? [];
      return skip.length === 0 || !skip.every(holds);
    })
    .flatMap((state) => state.actions)
    .map(({ AdvancementCriteria, highlightElements }) => ({
      event: AdvancementCriteria.value?.events[0]?.eventName ?? "TapAnywhere",
      numbers: highlightElements[0]?.arrowTargetKeys.map(Number) ?? [],
    }));
}

describe("the first match leads through three turns", () => {
  it.each([
    ["one shot", 0, [["nearMiss"], ["impact"], ["sinks 2"]]],
    [
      "two shots",
      1,
      [
        ["nearMiss", "impact"],
        ["impact", "impact"],
        ["sinks 2", "impact"],
      ],
    ],
    ["a shot after each hit", 2, [["nearMiss"], ["impact", "impact", "miss"], ["sinks 2", "impact", "miss"]]],
  ])("of %s", (_, variant, story) => {
    const config = getMatchConfig(undefined, variant);
    const state = createMatchGameState("ftue", 1, 2);
    expect(commitFleet(state, 2, opponentFtueMatchShipLayout, config)).toBe(true);
    const steps = stepsOfScript(variant).filter(({ event }) =>
      ["RerollTapped", "DiceHeld", "ShotTaken", "PlayerTurnStarted"].includes(event),
    );
    const awaits = (event: string, numbers: number[] = []) =>
      expect(steps.shift()).toEqual({ event, numbers });

    const told = story.map((_, turnNumber) => {
      const turn = curatedTurns[turnNumber]!;
      const rollsAgain = steps[0]?.event === "RerollTapped";
      if (rollsAgain) awaits("RerollTapped");
      const diceValues = rollsAgain ? turn.playerCuratedReRollDice! : turn.playerCuratedDice;
      const outcomes: string[] = [];
      while (true) {
        const target = getCuratedTarget(turn, outcomes.length, config)!;
        const aim = aimAllDice({ diceValues, diceHeld: [] }, getCellsTargetedBy(state, 1), config.boardSize);
        expect(aim.cells).toContainEqual(target);
        awaits("DiceHeld", [target.row, target.col]);
        awaits("ShotTaken");
        const shot = fireShot(state, 1, target, config, 0);
        outcomes.push(shot.shipSizeDestroyed ? `sinks ${shot.shipSizeDestroyed}` : shot.outcome);
        if (isTurnOver(config, shot, outcomes.length)) break;
      }
      awaits("PlayerTurnStarted");
      return outcomes;
    });
    expect(told).toEqual(story);
    expect(steps).toEqual([]);
  });
});
