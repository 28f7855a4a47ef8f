/*
 * Lets a player join weekly events, score in them, see the standings against bots and claim a
 * prize. The player's record holds the joined events with their scores; the rivals and their wins
 * are worked out again for each leaderboard. Actions look an event up through requireEvent, which
 * knows the calendar and whatever the player still holds, and then use stateOf to see whether it
 * was joined. Scoring needs a running event, claiming an ended one.
 */
import { numberOf, Refusal, textOf, UNKNOWN_ERROR } from "../service";
import { secondsOf } from "../world";
import { BOTS, winsBetween } from "./bots";
import { type EventInstance, eventsAround, eventWithId, hasEnded, isRunning } from "./eventCalendar";
import { type EventState, isRepeatedRequest, type Player, type SocialAction } from "./player";
import { sample, seededRandom } from "./seededRandom";
import { type Leaderboard, rank } from "./standings";

/**
 * With the player's own row, a joined event has 30 in its standings.
 */
const RIVALS = 29;

export const eventActions: Record<string, SocialAction> = {
  "Event/GlobalRegister"(player) {
    player.hasJoinedEvents = true;
    return { UpdatedState: participantOf(player) };
  },

  "Event/EventRegister"(player, body, world) {
    const now = secondsOf(world);
    const event = requireEvent(player, body.EventId, now);
    if (!isRunning(event, now)) throw new Refusal();
    // Joining again keeps the first state and its scores, and gets the same kind of answer.
    if (!stateOf(player, event)) {
      const around = eventsAround(now).map((candidate) => candidate.UniqueId);
      // Clears out claimed events that have left the calendar. Unclaimed ones stay however old
      // they are, and claimed ones still in the calendar stay so that a repeated claim finds its
      // state.
      player.events = player.events.filter((state) => !state.Claimed || around.includes(state.EventId));
      player.events.push({
        EventId: event.UniqueId,
        RegisteredOn: now,
        Scores: {},
        Matches: [],
        HighestThresholdClaimed: 0,
        Claimed: false,
      });
    }
    return { UpdatedState: participantOf(player) };
  },

  "Event/IncrementScore"(player, body, world) {
    const now = secondsOf(world);
    const event = requireEvent(player, body.EventId, now);
    const state = stateOf(player, event);
    const amount = numberOf(body, "Amount");
    if (!state || !isRunning(event, now) || amount <= 0) throw new Refusal();
    if (textOf(body, "ScoreName") !== event.Configuration.Scoring.PrimaryScoreName) throw new Refusal();
    // A repeated token adds nothing but is still answered as a success, so a request whose answer
    // was lost can be sent again.
    if (!isRepeatedRequest(player, textOf(body, "AdToken"))) addScore(state, event, amount);
    return { UpdatedState: participantOf(player) };
  },

  "Event/RefreshEventLeaderboard"(player, body, world) {
    const now = secondsOf(world);
    return { UpdatedLeaderboard: standingsOf(player, requireEvent(player, body.EventId, now), now) };
  },

  "Event/ClaimRewards"(player, body, world) {
    const now = secondsOf(world);
    const event = requireEvent(player, body.EventId, now);
    const state = stateOf(player, event);
    if (!state || !hasEnded(event, now)) throw new Refusal();
    // Whoever asks again may not have heard that they were paid.
    if (state.Claimed) throw new Refusal(UNKNOWN_ERROR, { UpdatedState: participantOf(player) });
    state.Claimed = true;
    const position = standingsOf(player, event, now).MyPosition;
    // In a tournament, position 2 falls into the tier from 1 to 2 and earns 50 gems. Position 10
    // is in no tier: the claim still counts, with an undefined prize.
    const prize = event.Configuration.RewardStructure.Tiers.find(
      (tier) => tier.StartThreshold <= position && position <= tier.EndThreshold,
    );
    return {
      Rank: position,
      FullConfiguration: event,
      PrizeTier: prize,
      UpdatedState: participantOf(player),
    };
  },
};

export function describeEvents(player: Player, now: number): object {
  const events = eventsFor(player, now);
  return {
    MyEventState: participantOf(player),
    Catalog: { ActiveEvents: events },
    Leaderboards: events
      .filter((event) => stateOf(player, event))
      .map((event) => standingsOf(player, event, now)),
    TeamLeaderboards: [],
  };
}

/** A won match counts in every running event that ranks wins and that the player has joined. */
export function scoreMatchWin(player: Player, now: number): void {
  // The calendar alone is enough here, as events that only the player still holds have already
  // ended.
  for (const event of eventsAround(now)) {
    const state = stateOf(player, event);
    const ranksWins = event.Configuration.Scoring.PrimaryScoreName === "WinMatch";
    if (state && ranksWins && isRunning(event, now)) addScore(state, event, 1);
  }
}

/**
 * ActiveEventState is the player's live list, not a copy, and includes claimed events that have
 * not been cleared out yet.
 */
function participantOf(player: Player): object {
  return {
    Registered: player.hasJoinedEvents,
    ParticipantId: player.id,
    PlayerId: player.id,
    MatchmakingScores: {},
    ActiveEventState: player.events,
  };
}

/**
 * However long the player is away, what they joined waits until they have claimed their prize. It stays until they join
 * another, for they may not have heard that they were paid.
 */
function eventsFor({ events }: Player, now: number): EventInstance[] {
  const around = eventsAround(now);
  // Leaves out joined events that the calendar already shows, so that none is listed twice.
  const waiting = events.filter(({ EventId }) => !around.some(({ UniqueId }) => UniqueId === EventId));
  return [...around, ...waiting.map(({ EventId }) => eventWithId(EventId))];
}

/**
 * The id comes unchecked from the body. The strict comparison refuses a missing one or a number
 * sent as text. An event found here need not be joined, so callers that change a state check that
 * themselves.
 */
function requireEvent(player: Player, id: unknown, now: number): EventInstance {
  const event = eventsFor(player, now).find((candidate) => candidate.UniqueId === id);
  if (!event) throw new Refusal();
  return event;
}

const stateOf = (player: Player, event: EventInstance): EventState | undefined =>
  player.events.find((state) => state.EventId === event.UniqueId);

function addScore(state: EventState, event: EventInstance, amount: number): void {
  const name = event.Configuration.Scoring.PrimaryScoreName;
  state.Scores[name] = (state.Scores[name] ?? 0) + amount;
}

function standingsOf(player: Player, event: EventInstance, now: number): Leaderboard {
  // The count stops at the end of the event, so a late claim gets the same position as an early
  // one. Before the start, this moment lies ahead of StartsOn and every bot has 0 wins.
  const until = Math.min(now, event.EndsOn);
  // Seeded with player and event, the draw gives the same rivals on each call. Another seed or a
  // changed list of bots would swap them in the middle of an event.
  const rows = sample(BOTS, RIVALS, seededRandom("rivals", player.id, event.UniqueId)).map((bot) => ({
    PlayerId: bot.id,
    Score: winsBetween(bot, event.StartsOn, until),
  }));
  const state = stateOf(player, event);
  const own = state?.Scores[event.Configuration.Scoring.PrimaryScoreName] ?? 0;
  // Whoever has not joined sees the bots alone, without a row of their own.
  return rank(event.UniqueId, state ? [...rows, { PlayerId: player.id, Score: own }] : rows, player.id);
}
