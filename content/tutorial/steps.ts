import {
  UxTutorialOverlayType as Place,
  type UXScriptAction,
  type UXScriptState,
  UxScriptContext,
} from "../../src/schema/generated/game_pb";
import type { Requirement } from "../requirements";
import type { Components, Data } from "../templates";
import { text } from "../texts";

/** What screens let a script point at. */
type Target =
  | "HomeButton"
  | "CollectionTab"
  | "AchievementsTab"
  | "EventsTab"
  | "LeaguesTab"
  | "NewGameButton"
  | "CollectionLevelWidget"
  | "CollectionHelpButton"
  | "LeaguesHelpButton"
  | "RollButton"
  | "RerollButton"
  | "DeployFleetButton"
  | "DeployArea"
  | "AutoPlaceButton"
  | "SaveAndPlayButton"
  | "ChestButton"
  | "ScanButton"
  | "RepairButton"
  | "BombButton"
  | "DiceArea"
  | "TargetCell"
  | "NearMissCell"
  | "DamagedCell"
  | "ScanRowArrow"
  | "BombTarget";

type Button = Exclude<
  Target,
  `${string}Area` | `${string}Cell` | "NewGameButton" | "ScanRowArrow" | "BombTarget"
>;

/** What screens tell a script. None is told twice: a step must be waiting when it happens. */
type Event =
  | `ButtonClicked ${Button | "NewGameLobby"}`
  | "TapAnywhere"
  | "FleetDeployed"
  | "PlayerTurnStarted"
  | "RollComplete"
  | "RerollTapped"
  | "DiceHeld 2"
  | "ShotTaken"
  | "ScanTargetSelected"
  | "RepairUsed"
  | "BombUsed";

interface Step {
  says?: string;
  /** Where the text stands. Put it away from what the step points at. */
  place?: "center" | "top" | "bottom";
  pose?: "Idle" | "Point" | "ThumbsUp" | "Wink";
  /** Each gets an arrow; of dice, those that show these numbers. */
  pointsAt?: Target | Target[];
  numbers?: number[];
  /** Where the arrows point, when not simply away from the middle of the screen. */
  arrow?: "up" | "down" | "left" | "right";
  /** Can be tapped too, but gets no arrow. */
  leavesOpen?: Target | Target[];
  /** Any of these ends the step. Without one it has a button to go on. */
  until?: Event | Event[];
  /** Milliseconds, for a screen that is still coming. */
  after?: number;
}

const places = { center: Place.Center, top: Place.TopCenter, bottom: Place.HalfBottomCenter };

const list = <T>(items: T | T[] = []): T[] => (Array.isArray(items) ? items : [items]);

/** Whatever a step doesn't point at or leave open is dimmed and can't be tapped. */
export function step({ says, place = "center", pose = "Idle", ...more }: Step): Data<UXScriptAction> {
  const until = list(more.until);
  return {
    Action: says
      ? {
          case: "tutorialOverlay",
          value: {
            bodyText: text("FTUE", says),
            overlayType: places[place],
            gestureType: `Narrator${pose}`,
            showContinueButton: until.length === 0 || until.includes("TapAnywhere"),
          },
        }
      : { case: "hold", value: {} },
    highlightElements: [
      ...list(more.pointsAt).map((name) => ({
        name,
        arrowTargetKeys: more.numbers?.map(String),
        arrowDirection: more.arrow,
      })),
      ...list(more.leavesOpen).map((name) => ({ name, hideArrow: true })),
    ],
    AdvancementCriteria:
      until.length > 0
        ? {
            case: "viewEvent",
            value: {
              events: until.map((event) => {
                const [eventName, eventCriteria] = event.split(" ");
                return { eventName, eventCriteria };
              }),
            },
          }
        : { case: undefined },
    showUnderlay: true,
    delayMs: more.after,
  };
}

/** Waits for a tap on this button. */
export const tap = (says: string, button: Button, more: Step = {}): Data<UXScriptAction> =>
  step({ says, pose: "Point", pointsAt: button, until: `ButtonClicked ${button}`, ...more });

/** Only waits, with the whole screen in the player's hands. */
export const wait = (until: Event, says?: string): Data<UXScriptAction> => ({
  ...step({ says, place: "top", until }),
  showUnderlay: false,
});

/** Steps that are left out when all of `skipIf` holds. */
export const steps = (actions: Data<UXScriptAction>[], ...skipIf: Requirement[]): Data<UXScriptState> => ({
  requirements: { skip: skipIf },
  actions,
});

/** When the game looks for a script. */
const occasions = {
  matchShown: [UxScriptContext.GameScriptContext, 0],
  turnStarts: [UxScriptContext.GameScriptContext, 251],
  turnStartsWithDamage: [UxScriptContext.GameScriptContext, 250],
  turnStartsWithNearMiss: [UxScriptContext.GameScriptContext, 253],
  turnStartsWithChest: [UxScriptContext.GameScriptContext, 1],
  rewardsClaimed: [UxScriptContext.GameScriptContext, 100],
  lobby: [UxScriptContext.HomeContext, 10],
  lobbyWithAchievements: [UxScriptContext.HomeContext, 11],
  lobbyWithDice: [UxScriptContext.HomeContext, 12],
  lobbyWithJourney: [UxScriptContext.HomeContext, 13],
  lobbyWithLeagues: [UxScriptContext.HomeContext, 14],
} as const;

/** Runs once, at the first such occasion on which all of `when` holds. */
export function script(
  occasion: keyof typeof occasions,
  when: Requirement[],
  states: Data<UXScriptState>[],
  onCompleteFlags?: string[],
): Components {
  const [context, contextModifierInt] = occasions[occasion];
  return {
    uxscript: {
      contexts: [{ context, contextModifierInt }],
      requirements: { visible: when },
      states,
      onCompleteFlags,
    },
  };
}
