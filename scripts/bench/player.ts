/*
 * Builds one large, fixed player when it is loaded: a message of generated entries, wrapped in
 * Player. The entries depend on nothing but their index, so each run gets the same data.
 */
import { create } from "@bufbuild/protobuf";
import { PlayerSchema } from "../../src/schema/generated/game_pb";
import { Player } from "../../src/simulation/player";

const time = { seconds: 1_750_000_000n };
/**
 * Keys count up from 166000, so each(3, make) has 166000 to 166002, and the maps built with it
 * share their first keys.
 */
const each = <T>(count: number, make: (index: number) => T) =>
  Object.fromEntries(Array.from({ length: count }, (_, index) => [166_000 + index, make(index)]));

/** A player of some years: 50 KB of text. */
export const oldPlayer = new Player(
  create(PlayerSchema, {
    id: 1n,
    wallet: each(60, (index) => index * 1000),
    flags: Object.fromEntries(
      Array.from({ length: 300 }, (_, index) => [`ftue_complete_script_${index}`, 1]),
    ),
    counters: Object.fromEntries(
      Array.from({ length: 300 }, (_, index) => [`purchased_item_${index}`, index]),
    ),
    achievementStates: each(150, (index) => ({ score: index, tierIndex: 2, createdAt: time })),
    cosmeticsState: {
      tileStates: each(80, () => ({ level: 5 })),
      tilePartsByTileEtid: each(80, (index) => index),
    },
    adRevenueRecords: each(6, () => ({
      records: Array.from({ length: 50 }, () => ({ observedCpm: 12.5, recordedOn: time })),
    })),
  }),
);
