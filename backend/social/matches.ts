/*
 * Keeps a player's matches against bots: it starts them at once or on a schedule, takes in the
 * game's state after moves, and finishes or removes them. The match records live in the player,
 * who is written by the caller once an action has returned, while each serialized state goes to
 * the store by itself under the match's id. A match leaves InProgress through finish, which
 * deletes its state and trims the oldest finished matches, or is removed outright.
 */
import { randomUUID } from "node:crypto";
import type { TemplateName } from "../../content/ids";
import { gameFolder } from "../accounts";
import { type Body, numberOf, Refusal, textOf, UNKNOWN_ERROR } from "../service";
import { DAY, secondsOf, type World } from "../world";
import { BOTS, type Bot, botProfile, findBot, hasOwnPicture } from "./bots";
import { scoreMatchWin } from "./events";
import type { Match, Player, SocialAction } from "./player";

const MATCH_LIMIT = 30;
const KEPT_COMPLETE_MATCHES = 20;
const LONGEST_DELAY = 2 * DAY;

/** The bots' moves are played by the game itself, with the tuning of this content template. */
const DIFFICULTY: TemplateName = "e_bot_difficulty_default";

const FORMAT = {
  FormatName: "Default",
  BotsEnabled: true,
  BotsDefaulted: true,
  DisableELO: false,
  EnableExpiry: false,
  ExpirySeconds: 0,
  GracePeriod: 0,
  ExpiryNotifications: [],
};

export const matchActions: Record<string, SocialAction> = {
  "Match/FindMatch"(player, body, world) {
    refuseAboveLimit(player);
    const bot = pickFreeBot(player, world, body.RequireNotCanned === true);
    return startMatch(player, bot, world, { CreatedBy: player.id });
  },

  "Match/CreateCustomMatch"(player, body, world) {
    refuseAboveLimit(player);
    const bot = findBot(numberOf(body, "OpponentPlayerId"));
    if (!bot) throw new Refusal();
    return startMatch(player, bot, world, {
      CreatedBy: player.id,
      Source: textOf(body, "Source"),
      IsRematch: textOf(body, "RematchId") !== "",
    });
  },

  "Match/UpdateMatchState"(player, body, world) {
    const match = requireMatch(player, body);
    // A complete match takes no more states. News gets an empty answer; a state with fewer turns
    // than the stored one gets the whole match back, so that the device can catch up.
    const isNews =
      match.Status !== "Complete" && updateState(player, match, textOf(body, "SerializedGameState"), world);
    // Who made the move knows the rest.
    return isNews ? {} : answerWith(player, match, world);
  },

  "Match/CompleteMatch"(player, body, world) {
    const match = requireMatch(player, body);
    const winner = numberOf(body, "WinningPlayer");
    const state = textOf(body, "SerializedGameState");
    // A repeated completion gets the result that already stands, so it can neither change the
    // winner nor score a second win.
    if (match.Status === "Complete") return answerWith(player, match, world);
    if (![player.id, 0, -1].includes(winner)) throw new Refusal();
    // An older state is ignored here, yet the match still ends. Since finish deletes the state,
    // what remains of this call is the turn count and the time of the last move.
    if (state) updateState(player, match, state, world);
    // -1 makes the opponents win, 0 leaves no winner, and the player's own id makes them the
    // winner.
    finish(player, match, winner === -1 ? opponentsIn(match, player) : winner ? [winner] : [], world);
    if (winner === player.id) scoreMatchWin(player, secondsOf(world));
    return answerWith(player, match, world);
  },

  "Match/ConcedeMatch"(player, body, world) {
    // An unknown or finished match is no error: nothing changes, and the player's state is the
    // answer all the same.
    const match = player.matches.find((candidate) => candidate.UniqueId === textOf(body, "MatchId"));
    if (match?.Status === "InProgress") {
      if (body.IsEarlyConcede === true) {
        removeMatches(player, [match], world);
      } else {
        match.Conceded = true;
        match.ConcededBy = player.id;
        finish(player, match, opponentsIn(match, player), world);
      }
    }
    return { MyState: participantOf(player) };
  },

  "Match/RefreshMatches": (player, _body, world) => ({ MatchState: describeMatches(player, world) }),

  "Match/ScheduleBotMatch"(player, body, world) {
    refuseAboveLimit(player);
    const delay = numberOf(body, "SecondDelay");
    if (delay > LONGEST_DELAY) throw new Refusal();
    const required = findBot(numberOf(body, "RequiredBotId"));
    const bot = required ?? pickFreeBot(player, world, body.RequireNotCanned === true);
    // A negative delay is accepted and gives a match that is already due. FiresOn is in seconds,
    // unlike the milliseconds of a Match.
    player.scheduled.push({
      UniqueId: randomUUID(),
      FiresOn: secondsOf(world) + Math.round(delay),
      Opponent: bot.id,
    });
    return { MyState: participantOf(player) };
  },

  /** Also before its time: the game's clock can be set ahead of this one. */
  "Match/ActivateBotMatch"(player, body, world) {
    const id = textOf(body, "PendingBotMatchId");
    const scheduled = player.scheduled.find((candidate) => candidate.UniqueId === id);
    if (!scheduled) throw new Refusal(UNKNOWN_ERROR, { MyState: participantOf(player) });
    // Taken off the list first, so the answer of startMatch no longer shows it and a second
    // activation is refused. The limit needs no check, because one scheduled match turns into one
    // active match.
    player.scheduled = player.scheduled.filter((candidate) => candidate !== scheduled);
    return startMatch(player, findBot(scheduled.Opponent)!, world, { CreatedBy: scheduled.Opponent });
  },

  "Match/ClearRecentMatches"(player, _body, world) {
    removeMatches(player, completeMatches(player), world);
    return { MyState: participantOf(player) };
  },
};

export function describeMatches(player: Player, world: World): object {
  const opponents = [
    ...player.matches.flatMap((match) => match.Players),
    ...player.scheduled.map((match) => match.Opponent),
  ];
  return {
    Formats: { [FORMAT.FormatName]: FORMAT },
    ExpiryEnabled: false,
    ExpirySeconds: 0,
    ExpiryReminders: [],
    MatchParticipant: participantOf(player),
    MatchData: Object.fromEntries(
      player.matches.map((match) => [match.UniqueId, describe(player, match, world)]),
    ),
    PlayerProfiles: profilesOf(player, opponents, world),
  };
}

function participantOf(player: Player): object {
  return {
    PlayerId: player.id,
    ActiveMatches: activeMatches(player).map((match) => match.UniqueId),
    MatchLimit: MATCH_LIMIT,
    ScheduledBotMatches: player.scheduled,
  };
}

function answerWith(player: Player, match: Match, world: World): object {
  return {
    NewMatch: describe(player, match, world),
    MyState: participantOf(player),
    MatchProfiles: profilesOf(player, match.Players, world),
  };
}

function profilesOf(player: Player, ids: number[], world: World): object {
  // Ids without a bot drop out, so callers may pass match.Players with the player's own id in it;
  // a bot met in several matches appears once.
  const bots = new Set(ids.map(findBot).filter((bot) => bot !== undefined));
  return Object.fromEntries([...bots].map((bot) => [bot.id, botProfile(bot, player, secondsOf(world))]));
}

function refuseAboveLimit(player: Player): void {
  // Scheduled matches take up places too: 28 active and 2 scheduled refuse a new one.
  if (activeMatches(player).length + player.scheduled.length >= MATCH_LIMIT) throw new Refusal();
}

function requireMatch(player: Player, body: Body): Match {
  const id = textOf(body, "MatchId");
  const match = player.matches.find((candidate) => candidate.UniqueId === id);
  if (!match) throw new Refusal(UNKNOWN_ERROR, { MyState: participantOf(player) });
  return match;
}

function pickFreeBot(player: Player, world: World, needsPicture: boolean): Bot {
  const busy = new Set([
    ...activeMatches(player).flatMap((match) => match.Players),
    ...player.scheduled.map((match) => match.Opponent),
  ]);
  const wanted = BOTS.filter((bot) => !needsPicture || hasOwnPicture(bot));
  const free = wanted.filter((bot) => !busy.has(bot.id));
  // When every suitable bot is already busy, one of them is met a second time rather than no match
  // being found.
  const choice = free.length ? free : wanted;
  return choice[Math.floor(world.random() * choice.length)]!;
}

function startMatch(player: Player, bot: Bot, world: World, details: Partial<Match>): object {
  // The details come last and override the defaults, CreatedBy among them. No state is stored yet,
  // so the match is described with an empty one until the first update.
  const match: Match = {
    UniqueId: randomUUID(),
    Players: [player.id, bot.id],
    ActivePlayer: player.id,
    CreatedBy: bot.id,
    Status: "InProgress",
    IsBotMatch: true,
    IsActiveMatch: true,
    FormatName: FORMAT.FormatName,
    Difficulty: DIFFICULTY,
    Source: "",
    IsRematch: false,
    CreatedOn: world.now(),
    LastMoveOn: world.now(),
    FinishedOn: 0,
    TurnCount: 0,
    WinningPlayers: [],
    Conceded: false,
    ConcededBy: 0,
    ...details,
  };
  player.matches.push(match);
  return answerWith(player, match, world);
}

function finish(player: Player, match: Match, winners: number[], world: World): void {
  match.Status = "Complete";
  match.FinishedOn = world.now();
  match.WinningPlayers = winners;
  world.store.remove(stateFolder(player), match.UniqueId); // or each look at the lobby would bring it
  // Status and FinishedOn have to be set by now, or the match just finished would be left out or
  // sorted as the oldest. With 21 complete matches the slice below gives the 1 oldest, with 20 or
  // fewer none.
  const oldestFirst = completeMatches(player).sort((a, b) => a.FinishedOn - b.FinishedOn);
  removeMatches(player, oldestFirst.slice(0, -KEPT_COMPLETE_MATCHES), world);
}

const completeMatches = (player: Player) => player.matches.filter((match) => match.Status === "Complete");
const activeMatches = (player: Player) => player.matches.filter((match) => match.Status === "InProgress");
const opponentsIn = (match: Match, player: Player) => match.Players.filter((id) => id !== player.id);

const stateFolder = (player: Player): string => `${gameFolder(player.id)}/matches`;

function describe(player: Player, match: Match, world: World): object {
  const state = world.store.readBytes(stateFolder(player), match.UniqueId);
  return { ...match, SerializedGameState: state?.toString() ?? "" };
}

/** False when it is history: a device that was away may not know how far the match has come on another one. */
function updateState(player: Player, match: Match, state: string, world: World): boolean {
  const turns = countTurns(state);
  // With 2 turns stored, a state of 1 is turned away, another of 2 overwrites the stored one
  // without touching LastMoveOn, and one of 3 also moves TurnCount and LastMoveOn on.
  if (turns < match.TurnCount) return false;
  world.store.writeBytes(stateFolder(player), match.UniqueId, state);
  if (turns > match.TurnCount) {
    match.TurnCount = turns;
    match.LastMoveOn = world.now();
  }
  return true;
}

function countTurns(state: string): number {
  try {
    // Text that is not JSON and JSON without turns both throw here and end as a refusal, before
    // the state is stored.
    return JSON.parse(state).turns.length;
  } catch {
    throw new Refusal();
  }
}

function removeMatches(player: Player, matches: Match[], world: World): void {
  // Compares by identity, so callers must pass the objects from player.matches, not copies.
  player.matches = player.matches.filter((match) => !matches.includes(match));
  for (const match of matches) world.store.remove(stateFolder(player), match.UniqueId);
}
