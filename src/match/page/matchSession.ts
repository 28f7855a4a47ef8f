import { type Signal, signal } from "@preact/signals";
import { createContext } from "preact";
import { services } from "../../core/services";
import { runtime } from "../../platform/runtime";
import { DUEL_JOURNEY_MATCH_ID } from "../../simulation/duelJourney";
import { type MatchEvents, onMatchEvent } from "../events";
import type { MatchGameState } from "../rules/matchState";
import { type OpponentInfo, pickRandomOpponent } from "../rules/opponents";
import type { Room } from "../scene/room";
import type { MatchCanvas } from "../scene/table";
import { readFreePowerups, readMatchConfig, readUnlockedPowerups } from "../tuning";
import { TurnChest } from "./turnChest";
import { loadTurnState } from "./turnStates";

/** What the player meets in the scripted matches. */
const PRACTICE_BOT: OpponentInfo = {
  name: "Pip",
  initials: "PI",
  color: "#f39c12",
  avatar: 2,
  avatarUrl: "/assets/common/practice_bot.png",
  playerId: 99_999,
};

/** What the scene tells for others to show, as it stands before the scene has said anything. */
const SILENCE = {
  matchPhaseChanged: { phase: "setup" },
  btnState: { phase: "setup", opponent: false },
  statusText: {},
  diceState: { values: [], held: [], targets: [] },
  tableState: { board: { x: 0, y: 0, width: 0, height: 0 }, dice: [] },
  activeBoardChanged: { board: "opponent" },
  actionChanged: { action: "None", canLeave: true },
  scanState: { active: false },
  repairState: { active: false },
  bombState: { active: false },
} satisfies Partial<MatchEvents>;

type Told = { readonly [Name in keyof typeof SILENCE]: Signal<MatchEvents[Name]> };

export type Side = "player" | "opponent";

/** How the match ended, and what it brought. */
export interface MatchEnd {
  winner: Side;
  /** Matches that each side had won in a row before this one. */
  playerStreak: number;
  opponentStreak: number;
  /** Only what the player really got. */
  rewards: { grantType: number; grantSubjectId: number; amount: number }[];
  /** The rewards are known, or there will be none. */
  rewardsResolved: boolean;
}

interface MatchToOpen {
  matchId?: string;
  opponent?: OpponentInfo;
}

/** One match on the screen: what the page and the HUD over it know of it, and how long they listen. */
export class MatchSession {
  readonly isFtueMatch = window.__ftueMatchConfig !== undefined;
  /** Neither the backend nor the player's record knows a scripted match. */
  readonly matchId?: string;
  readonly isDuelJourney: boolean;
  /** The player has had it open before. */
  readonly isResumedMatch: boolean;
  readonly opponent: OpponentInfo;
  readonly myId = services.social.currentProfile?.playerId ?? 0;
  readonly playerName = services.preferences.GetString("PlayerName", "Player One");
  readonly playerAvatar = services.preferences.GetInt("PlayerAvatar", 1);
  readonly config = readMatchConfig();
  readonly openedAt = runtime.monotonic();
  /** Name of the bot's difficulty; empty when none is known. */
  botDifficulty = "";

  readonly told = Object.fromEntries(
    Object.entries(SILENCE).map(([name, detail]) => [name, signal(detail)]),
  ) as unknown as Told;
  /** The match after its last change. */
  readonly state = signal<MatchGameState | null>(null);
  readonly end = signal<MatchEnd | null>(null);
  /** Settles when the player has seen what all shots so far did. */
  shotsSeen: Promise<void> = Promise.resolve();
  private endLook: (() => void) | null = null;
  /** Settles when the player has opened all chests that the shots so far have filled. */
  chestsOpened: Promise<unknown> = Promise.resolve();
  /** The splash that introduces the two is gone, or there was none, and this settles `met`. */
  meet!: () => void;
  readonly met = new Promise<void>((resolve) => {
    this.meet = resolve;
  });
  /** The player takes what the match has brought, and this settles `claimed`. */
  claim!: () => void;
  readonly claimed = new Promise<void>((resolve) => {
    this.claim = resolve;
  });
  /** Settles when the player's record holds the match. */
  recorded: Promise<void> = Promise.resolve();
  readonly canvas = signal<MatchCanvas | null>(null);
  /** Where boards and dice have their place, once the page has been laid out. */
  readonly room = signal<Room | undefined>(undefined);
  /** Why the match can't be shown. */
  readonly failure = signal<unknown>(null);
  /** Dialogs of the page, under which the match stands still. */
  readonly dialogs = {
    settings: signal(false),
    outOfGems: signal(false),
    chestHelp: signal(false),
    result: signal(false),
  };
  /** Until a moment after the last of them has closed. */
  readonly inputBlocked = signal(false);
  /** A video would bring the player gems now. */
  readonly offersReward = signal(false);
  readonly chest = new TurnChest();
  readonly unlockedPowerups = readUnlockedPowerups();
  /** Power-ups whose next use costs nothing. */
  readonly freePowerups = signal(readFreePowerups());
  isClosed = false;
  /** How it would have ended doesn't count any more. */
  isConceded = false;
  private readonly subscriptions: (() => void)[] = [];
  /** Settles when the boards stand. */
  readonly boardsReady = new Promise<void>((resolve) => this.on("gameReady", resolve));

  constructor({ matchId, opponent }: MatchToOpen) {
    if (!this.isFtueMatch) this.matchId = matchId;
    this.isDuelJourney = this.matchId === DUEL_JOURNEY_MATCH_ID;
    this.isResumedMatch = Boolean(this.storedMatchId && loadTurnState(this.storedMatchId));
    this.opponent = this.isFtueMatch ? PRACTICE_BOT : (opponent ?? pickRandomOpponent(runtime.random));
  }

  /** Of a match that goes on when it is opened again. Those of the duel journey are lost when they are left. */
  get storedMatchId(): string | undefined {
    return this.isDuelJourney ? undefined : this.matchId;
  }

  /** Nobody has chosen this opponent, and the player learns only now who it is. */
  get isOpponentDrawn(): boolean {
    const isChosen = services.match.allMatches.get(this.storedMatchId ?? "")?.source;
    return !isChosen && !this.isResumedMatch && !this.isFtueMatch;
  }

  /** For whoever hears of a shot that has landed, or of a bomb: they all wait for the same look at it. */
  lookAtShot(): Promise<void> {
    if (!this.endLook) {
      this.shotsSeen = new Promise((resolve) => {
        this.endLook = resolve;
      });
    }
    return this.shotsSeen;
  }

  endLookAtShot(): void {
    this.endLook?.();
    this.endLook = null;
  }

  /** Until the match closes. */
  on<Name extends keyof MatchEvents>(name: Name, listener: (detail: MatchEvents[Name]) => void): void {
    this.whenClosed(onMatchEvent(name, listener));
  }

  whenClosed(stop: () => void): void {
    this.subscriptions.push(stop);
  }

  close(): void {
    this.isClosed = true;
    for (const stop of this.subscriptions.splice(0)) stop();
  }
}

/** The match for the parts of the page that show it. */
export const GamePageContext = createContext<MatchSession>(undefined as never);
