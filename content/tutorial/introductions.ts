import { dailyTasksAreOpen } from "../dailyGoals";
import { diceOwned, featureOpen, flagNotSet, gamesPlayed, journeyRuns, noneOf } from "../requirements";
import type { Templates } from "../templates";
import { script, step, steps, tap } from "./steps";

/**
 * One short script for each new thing. A script may lead only to a tab or button that is open: from a locked one it would
 * never hear.
 */
export const introductions: Templates = {
  // To the first rewards. After the scripted match every way leads home.
  e_ftue_game_over_home: script(
    "rewardsClaimed",
    [gamesPlayed(2)],
    [steps([tap("ftue_game_over_home", "HomeButton")])],
  ),
  e_ftue_lobby_intro: script(
    "lobby",
    [],
    [
      steps([
        step({
          says: "ftue_lobby_intro_new_game",
          place: "bottom",
          pose: "Point",
          pointsAt: "NewGameButton",
          until: "ButtonClicked NewGameLobby",
        }),
      ]),
    ],
  ),

  e_ftue_chest_intro: script("turnStartsWithChest", [], [steps([tap("ftue_chest_help_tap", "ChestButton")])]),
  e_ftue_scan_intro: script(
    "turnStarts",
    [featureOpen("e_feature_powerup_scan")],
    [
      steps([
        tap("korvane_ftue_intro_step_19", "ScanButton"),
        step({
          says: "korvane_ftue_intro_step_20",
          place: "bottom",
          pointsAt: "ScanRowArrow",
          arrow: "left",
          leavesOpen: "ScanButton",
          until: "ScanTargetSelected",
        }),
      ]),
    ],
  ),
  // The end of a turn waits for these two, so they end with the use itself. The button stays open: after a use that
  // failed the player begins there again.
  e_ftue_repair_intro: script(
    "turnStartsWithDamage",
    [featureOpen("e_feature_powerup_repair")],
    [
      steps([
        step({ says: "korvane_ftue_repair_explainer" }),
        tap("korvane_ftue_intro_step_21", "RepairButton"),
        step({
          says: "korvane_ftue_intro_step_22",
          place: "bottom",
          pointsAt: "DamagedCell",
          leavesOpen: "RepairButton",
          until: "RepairUsed",
        }),
      ]),
    ],
  ),
  // Without a near miss there is nowhere to aim. Who has dropped a bomb before that needs no introduction, and has none left
  // for it.
  e_ftue_bomb_intro: script(
    "turnStartsWithNearMiss",
    [featureOpen("e_feature_powerup_bomb"), flagNotSet("korvane_ftue_bomb_complete")],
    [
      steps([
        step({ says: "korvane_ftue_bomb_explainer" }),
        tap("korvane_ftue_intro_step_24", "BombButton"),
        step({
          says: "korvane_ftue_intro_step_25",
          place: "bottom",
          pointsAt: "BombTarget",
          leavesOpen: "BombButton",
          until: "BombUsed",
        }),
      ]),
    ],
  ),

  e_ftue_cosmetics_intro: script(
    "lobbyWithDice",
    // Whose first match lasts for days may have no chest yet.
    [featureOpen("e_feature_cosmetics"), noneOf(diceOwned(0))],
    [
      steps([
        tap("ftue_cosmetics_intro_tap", "CollectionTab"),
        step({ says: "ftue_cosmetics_intro_message", place: "bottom", after: 400 }),
      ]),
    ],
  ),
  e_ftue_achievements_intro: script(
    "lobbyWithAchievements",
    [gamesPlayed(2)],
    [
      steps([
        tap("ftue_achievements_intro_tap", "AchievementsTab"),
        step({ says: "ftue_achievements_intro_message", place: "top", pose: "ThumbsUp", after: 400 }),
      ]),
    ],
  ),
  e_ftue_league_intro: script(
    "lobbyWithLeagues",
    [featureOpen("e_feature_leagues")],
    [
      steps([
        tap("ftue_league_intro_tap", "LeaguesTab"),
        step({ says: "ftue_league_intro_message", after: 400 }),
        tap("ftue_league_intro_tap_help", "LeaguesHelpButton", {
          until: ["TapAnywhere", "ButtonClicked LeaguesHelpButton"],
        }),
      ]),
    ],
  ),
  // The journey is an event too. While none runs, there may be no events at all, and their tab is closed.
  e_ftue_events_intro: script(
    "lobby",
    [featureOpen("e_feature_events"), journeyRuns],
    [
      steps([
        tap("ftue_events_intro_tap", "EventsTab"),
        step({ says: "ftue_events_intro_message", after: 400 }),
      ]),
    ],
  ),
  e_ftue_journey_intro: script(
    "lobbyWithJourney",
    [journeyRuns],
    [
      steps([
        tap("ftue_journey_intro_tap", "EventsTab"),
        step({ says: "ftue_journey_intro_message", place: "bottom", after: 400 }),
      ]),
    ],
  ),
  e_ftue_tasks_intro: script(
    "lobbyWithAchievements",
    [dailyTasksAreOpen],
    [
      steps([
        tap("ftue_tasks_intro_tap", "AchievementsTab"),
        step({ says: "ftue_tasks_intro_message", place: "bottom", after: 400 }),
      ]),
    ],
  ),
};
