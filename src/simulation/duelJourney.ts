import { create } from "@bufbuild/protobuf";
import { type DuelJourneyLocalState, DuelJourneyLocalStateSchema } from "../schema/generated/game_pb";
import type { Player } from "./player";

/** All matches of the journey go by this id. */
export const DUEL_JOURNEY_MATCH_ID = "duel_journey";

/** The journey that the player is on, if it is the one of this event. */
export function journeyOf({ proto }: Player, eventId: bigint): DuelJourneyLocalState | undefined {
  const journey = proto.duelJourneyLocalState;
  return journey?.eventId === eventId ? journey : undefined;
}

export const newJourney = (eventId: bigint, lives: number): DuelJourneyLocalState =>
  create(DuelJourneyLocalStateSchema, { eventId, livesLeft: lives, livesTotal: lives, configIndex: -1 });
