/*
 * Plays the first three scripted turns through the real match rules, once for each way of
 * shooting, and compares the outcomes with what the narrator says. It fails when fleet, target
 * cells and rules no longer fit together.
 */
import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { expect, it } from "vitest";
import { getMatchConfig, isTurnOver } from "../../src/match/rules/matchConfig";
import { commitFleet } from "../../src/match/rules/matchFleets";
import { createMatchGameState } from "../../src/match/rules/matchState";
import { getCuratedTarget, readFtueMatchConfig } from "../../src/match/rules/scriptedMatch";
import { fireShot } from "../../src/match/rules/shots";
import { MatchTuningComponentSchema } from "../../src/schema/generated/game_pb";
import { firstMatch } from "./firstMatch";

const script = readFtueMatchConfig(
  create(
    MatchTuningComponentSchema,
    firstMatch.e_match_tuning_ftue_01?.matchTuning as MessageInitShape<typeof MatchTuningComponentSchema>,
  ),
);

// Each row has a name, the variant number and the expected outcomes by turn. In the last variant a
// near miss ends the turn at once, while hits go on until a miss.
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
])("the first three turns tell what the narrator says of them: %s", (_, variant, story) => {
  const config = getMatchConfig(undefined, variant);
  // One state serves all three turns, because hits must add up: the ship of size 2 is hit at (3,1)
  // and sinks at (4,1).
  const state = createMatchGameState("ftue", 1, 2);
  commitFleet(state, 2, script.opponentFtueMatchShipLayout, config);

  const told = story.map((_, turn) => {
    const outcomes: string[] = [];
    while (true) {
      // The number of shots already fired in this turn selects the next target.
      const target = getCuratedTarget(script.curatedTurns[turn], outcomes.length, config)!;
      const shot = fireShot(state, 1, target, config, 0);
      outcomes.push(shot.shipSizeDestroyed ? `sinks ${shot.shipSizeDestroyed}` : shot.outcome);
      if (isTurnOver(config, shot, outcomes.length)) return outcomes;
    }
  });
  expect(told).toEqual(story);
});
