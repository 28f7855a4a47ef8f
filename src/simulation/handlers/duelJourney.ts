/*
 * Keeps the player's duel journey: a finished match starts one if needed and changes its progress
 * or lives, and further commands revive, configure or reset it. They work on
 * player.proto.duelJourneyLocalState, which holds one journey at a time. journeyOf finds it only
 * for the event asked for, so revive, configure and reset are refused when the event differs.
 */
import { services } from "../../core/services";
import { type CommandHandler, refuse } from "../commandHandler";
import { DUEL_JOURNEY_MATCH_ID, journeyOf, newJourney } from "../duelJourney";
import type { Player } from "../player";

const DEFAULT_LIVES = 5;

export const refuseWithoutJourney = (eventId: bigint) => refuse(`No DJ state for event ${eventId}`);

export const beginDuelJourneyMatch: CommandHandler<"beginDuelJourneyMatch"> = (_, { player }) => {
  forgetTurn(player);
};

export const duelJourneyMatchFinished: CommandHandler<"duelJourneyMatchFinished"> = (
  { eventId, playerWon, draw },
  { player },
) => {
  // A journey of another event is replaced here, and its progress is lost.
  const journey = journeyOf(player, eventId) ?? startJourney(eventId);
  player.proto.duelJourneyLocalState = journey;
  if (playerWon) {
    journey.progress++;
    journey.maxProgress = Math.max(journey.maxProgress, journey.progress);
    // Without a levelCount the goal is infinite and no victory counts against the boss. With a
    // count of 2, the second victory and each later one do.
    if (journey.progress >= (services.duelJourney.levelCount ?? Number.POSITIVE_INFINITY)) {
      countVictoryOverBoss(player);
    }
  } else if (!draw) {
    journey.livesLeft--;
  }
  forgetTurn(player);
};

export const duelJourneyRevive: CommandHandler<"duelJourneyRevive"> = ({ eventId }, { player }) => {
  const journey = journeyOf(player, eventId);
  if (!journey) return refuseWithoutJourney(eventId);
  journey.livesLeft = journey.livesTotal;
};

export const duelJourneySetConfigIndex: CommandHandler<"duelJourneySetConfigIndex"> = (
  { eventId, configIndex },
  { player },
) => {
  const journey = journeyOf(player, eventId);
  if (!journey) return refuseWithoutJourney(eventId);
  journey.configIndex = configIndex;
};

export const resetDuelJourneyState: CommandHandler<"resetDuelJourneyState"> = ({ eventId }, { player }) => {
  const journey = journeyOf(player, eventId);
  if (!journey) return refuseWithoutJourney(eventId);
  // The total of lives is carried over instead of being read from the tuning again.
  player.proto.duelJourneyLocalState = newJourney(eventId, journey.livesTotal);
};

/** From now on the boss has a count: that of the player's victories over them. */
export const discoveredDuelJourneyBoss: CommandHandler<"discoveredDuelJourneyBoss"> = (
  { bossId },
  { player: { proto } },
) => {
  proto.duelJourneyBossCounts[bossId] ??= 0;
};

const startJourney = (eventId: bigint) =>
  newJourney(eventId, services.duelJourney.livesAtStart ?? DEFAULT_LIVES);

function countVictoryOverBoss({ proto: { duelJourneyBossCounts } }: Player): void {
  const { bossId } = services.duelJourney;
  if (bossId) duelJourneyBossCounts[bossId] = (duelJourneyBossCounts[bossId] ?? 0) + 1;
}

function forgetTurn({ proto }: Player): void {
  delete proto.playerTurnStates[DUEL_JOURNEY_MATCH_ID];
}
