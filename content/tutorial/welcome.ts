import { anyOf, notVariant, variant } from "../requirements";
import type { Templates } from "../templates";
import { script, step, steps, tap, wait } from "./steps";

/** Where every pair of dice is aimed at once, there is nothing to pick. */
const aimsByItself = variant("shot_direct", 1);
const hasOneShot = notVariant("shots_per_turn", 1);
const endsWithAHit = notVariant("shots_per_turn", 2);

const roll = (says: string) => [tap(says, "RollButton", { place: "top" }), wait("RollComplete")];

const pickDice = (says: string, numbers: [number, number]) =>
  step({ says, place: "top", pose: "Point", pointsAt: "DiceArea", numbers, until: "DiceHeld 2" });

const fire = (says: string) => step({ says, place: "bottom", pointsAt: "TargetCell", until: "ShotTaken" });

const enemyTurn = (says = "korvane_ftue_intro_step_9") => steps([wait("PlayerTurnStarted", says)]);

/** A turn of two shots: the same two dice name a second cell. */
const secondShot = (says: string, numbers: [number, number]) => [
  steps([pickDice(says, numbers)], anyOf(hasOneShot, aimsByItself)),
  steps([fire("korvane_ftue_intro_two_shots_fire_again")], hasOneShot),
];

/** A turn that goes on after each hit: a hit, and then a miss. */
const chainedShots = (numbers: [number, number], lastNumbers: [number, number]) => [
  steps([step({ says: "korvane_ftue_intro_chain_after_hit_1", pose: "ThumbsUp" })], endsWithAHit),
  steps([pickDice("korvane_ftue_intro_chain_pick_shot2_dice", numbers)], anyOf(endsWithAHit, aimsByItself)),
  steps([fire("korvane_ftue_intro_chain_fire_shot2")], endsWithAHit),
  steps([step({ says: "korvane_ftue_intro_chain_after_hit_2", pose: "ThumbsUp" })], endsWithAHit),
  steps(
    [pickDice("korvane_ftue_intro_chain_pick_shot3_dice", lastNumbers)],
    anyOf(endsWithAHit, aimsByItself),
  ),
  steps([fire("korvane_ftue_intro_chain_fire_shot3")], endsWithAHit),
];

/** The dice and cells named here are those of the scripted first match. */
export const welcome: Templates = {
  e_ftue_korvane_welcome: script(
    "matchShown",
    [],
    [
      steps([
        step({ says: "korvane_ftue_intro_step_1", pose: "Wink" }),
        tap("korvane_ftue_intro_step_2", "DeployFleetButton", { place: "top" }),
        // One step for both ways to place ships: the arrow at the last button appears when all of them stand.
        step({
          says: "korvane_ftue_intro_step_3",
          place: "bottom",
          pointsAt: ["AutoPlaceButton", "SaveAndPlayButton"],
          leavesOpen: "DeployArea",
          until: "FleetDeployed",
        }),
      ]),

      steps(roll("korvane_ftue_intro_step_5")),
      steps(
        [step({ says: "korvane_ftue_intro_step_6", place: "top", leavesOpen: "DiceArea" })],
        aimsByItself,
      ),
      steps([step({ says: "korvane_ftue_intro_two_shots_explainer", place: "top" })], hasOneShot),
      steps([pickDice("korvane_ftue_intro_step_7", [2, 1])], aimsByItself),
      steps([fire("korvane_ftue_intro_step_8")]),
      ...secondShot("korvane_ftue_intro_use_dice_r1s2", [1, 2]),
      enemyTurn(),

      steps(roll("korvane_ftue_intro_step_11")),
      steps([step({ says: "korvane_ftue_near_miss_explainer", place: "bottom", pointsAt: "NearMissCell" })]),
      steps([pickDice("korvane_ftue_intro_step_12", [3, 1])], aimsByItself),
      steps([fire("korvane_ftue_intro_step_13")]),
      ...secondShot("korvane_ftue_intro_use_dice_r2s2", [1, 3]),
      ...chainedShots([1, 3], [6, 1]),
      enemyTurn(),

      steps(roll("korvane_ftue_intro_step_15")),
      steps([
        tap("korvane_ftue_intro_step_16", "RerollButton", { place: "top", until: "RerollTapped" }),
        wait("RollComplete"),
      ]),
      steps([pickDice("korvane_ftue_intro_step_17", [4, 1])], aimsByItself),
      steps([fire("korvane_ftue_intro_step_18")]),
      ...secondShot("korvane_ftue_intro_use_dice_r3s2", [1, 4]),
      ...chainedShots([1, 4], [4, 6]),
      enemyTurn(),

      steps([step({ says: "korvane_ftue_intro_step_27", pose: "ThumbsUp" })]),
    ],
    ["korvane_ftue_intro_complete"],
  ),
};
