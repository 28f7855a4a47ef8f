/**
 * The border between the match scene, the HUD over it and the page around them. They hold no references to one
 * another: what they tell each other are window events, and what they hand over are window globals. The names of
 * both begin with "__".
 */

import type { BoardCell, MatchShipPlacement } from "./rules/fleet";
import type { MatchGameState, MatchPhase, ScanDirection, ShotResult } from "./rules/matchState";
import type { FtueMatchConfig } from "./rules/scriptedMatch";
import type { PlayerTurnState } from "./rules/turnState";

/** What the scene is doing. */
export type GameSceneAction =
  | "None"
  | "Setup"
  | "Rolling"
  | "SubmittingTurn"
  | "PassingTurn"
  | "OpponentTurn"
  | "ScanTargeting"
  | "RepairTargeting"
  | "BombTargeting"
  | "GameOver";

export interface Point {
  x: number;
  y: number;
}

export interface Rect extends Point {
  width: number;
  height: number;
}

/** In page coordinates, with the number of the row or column. */
export type ScanRect = Rect & { index: number };

export interface PlayButtons {
  phase: "play";
  roll: boolean;
  reroll: boolean;
  pass: boolean;
  /** Of the next re-roll, in premium currency. */
  cost: number;
  /** Shots fly, or the bot plays. */
  opponent: boolean;
  /** Swap items held, and when the last of the timed ones expires. */
  swaps?: number;
  swapExpiry?: number;
}

export type ScanState =
  | { active: false }
  | {
      active: true;
      rowRects: ScanRect[];
      colRects: ScanRect[];
      rowStripRects: ScanRect[];
      colStripRects: ScanRect[];
    };

/** Each event with what it carries. */
export interface MatchEvents {
  // From the scene.
  matchStateChanged: { serialized: string };
  matchPhaseChanged: { phase: MatchPhase };
  btnState: PlayButtons | { phase: "setup" | "gameOver"; opponent: false };
  /** A key of the sheet "Game"; without one the status line is cleared. */
  statusText: { key?: string; params?: Record<string, string | number> };
  /** With the cells at which the player can shoot now. */
  diceState: { values: number[]; held: boolean[]; targets: BoardCell[] };
  /** Where boards and dice lie, in canvas coordinates. */
  tableState: { board: Rect; dice: Rect[] };
  playerTurnStateChanged: { serialized: string };
  activeBoardChanged: { board: "player" | "opponent" };
  playerTurnStarted: undefined;
  playerTurnComplete: { gameOver: boolean };
  opponentTurnComplete: { gameOver: boolean };
  /** One shot of either side has landed; a bomb tells of its cells in `bombResult`. */
  shotResolved: ShotResult & { attackerId: number };
  opponentPassed: undefined;
  /** The player has seen what that shot or bomb did. */
  shotSeen: undefined;
  actionChanged: { action: GameSceneAction; canLeave: boolean };
  outOfCoins: undefined;
  fleetDeployed: { placements: MatchShipPlacement[] };
  gameReady: undefined;
  scanState: ScanState;
  scanResult: { detectedCount: number };
  repairState: { active: boolean };
  repairResult: BoardCell;
  repairBlocked: { reason: "sunk" };
  bombState: { active: boolean };
  bombResult: { anchorRow: number; anchorCol: number; bombShots: ShotResult[] };
  wiggleHint: { target: "reroll" | "pass" };

  // From the HUD.
  commitFleetClick: { placements: MatchShipPlacement[] };
  rollClick: undefined;
  rerollClick: undefined;
  swapClick: undefined;
  passClick: undefined;
  scanClick: undefined;
  scanTargetSelected: { direction: ScanDirection; index: number };
  repairClick: undefined;
  bombDragMove: Point;
  bombDragEnd: Point & { wasTap: boolean; fromButton: boolean };
  refreshSwapState: undefined;
  /** The player's turn is submitted; the scene goes on. */
  turnProgressDone: undefined;

  // From either of them.
  bombDragStart: Point & { pointerId: number; fromButton: boolean };

  // From elsewhere in the game.
  playerFlagsChanged: undefined;
  powerupCostState: { scanFree?: boolean; repairFree?: boolean };
  gemsChanged: { gems: number };
  achievementsRefreshed: undefined;
}

type EventName = keyof MatchEvents;
type Detail<Name extends EventName> = MatchEvents[Name] extends undefined ? [] : [detail: MatchEvents[Name]];

export function emitMatchEvent<Name extends EventName>(name: Name, ...[detail]: Detail<Name>): void {
  const type = `__${name}`;
  window.dispatchEvent(detail === undefined ? new Event(type) : new CustomEvent(type, { detail }));
}

/** Returns the way to stop listening. */
export function onMatchEvent<Name extends EventName>(
  name: Name,
  handler: (detail: MatchEvents[Name]) => void,
): () => void {
  const listener = (event: Event) => handler((event as CustomEvent<MatchEvents[Name]>).detail);
  window.addEventListener(`__${name}`, listener);
  return () => window.removeEventListener(`__${name}`, listener);
}

/** Handed to the scene, which takes each one once: a later match never meets those of an earlier one. */
interface HandedOver {
  __matchGameState: MatchGameState;
  __matchPlayerIds: { myId: number; opponentId: number };
  __matchId: string;
  __botDifficultyEtid: string;
  __playerTurnState: PlayerTurnState;
  /** Makes the match a scripted one. */
  __ftueMatchConfig: FtueMatchConfig;
}

declare global {
  interface Window extends Partial<HandedOver> {
    /** The difficulty of the next match of the duel journey, for the page to hand on. */
    __djBotDifficultyEtid?: string;

    /** Tells the tutorial what the player did. */
    __ftueEmit?(type: string, id?: string): void;
    /** Rectangles of the canvas that the tutorial may point at, in canvas coordinates. */
    __ftueRegisterRect?(key: string, rect: Rect): void;
    __ftueUpdateRect?(key: string, rect: Rect): void;
    __ftueUnregisterRect?(key: string): void;
    __ftueBoardClicksBlocked?: boolean;
    /** Where exactly an arrow points within a highlight, in page coordinates. */
    __ftueGetArrowSubRect?(highlightKey: string, arrowTargetKey: string): Rect | null;
    __ftueNudgeArrow?(): void;

    /** Absent from release builds. */
    __devQuickFinishMatch?(result: "win" | "lose"): void;
  }
}

export function takeHandedOver<Name extends keyof HandedOver>(name: Name): HandedOver[Name] | undefined {
  const value: Partial<HandedOver>[Name] = window[name];
  delete window[name];
  return value;
}
