import { create } from "@bufbuild/protobuf";
import {
  type CollectionLevelTuningComponent,
  type Grant,
  GrantSchema,
  GrantType,
} from "../../schema/generated/game_pb";

/** The counter by which sets of dice open. */
export const SETS_UNLOCKED = "collection_set_unlocked";

/** The shortest way, in collection levels; and how far it goes on at least from where the player stands. */
const SHORTEST = 500;
const AHEAD = 100;

/** What waits at a level of the collection. */
export interface CollectionReward {
  collectionLevelThreshold: number;
  grant: Grant;
  /** Empty where the reward is no chest. */
  chestType: string;
  /** The set of dice that opens here, or 0. */
  tileSetUnlockEtid: number;
}

/** All rewards on the way of the collection level. `setsByTurn` has the sets of dice that open on it, from 1. */
export function buildCollectionTrack(
  tuning: CollectionLevelTuningComponent,
  setsByTurn: ReadonlyMap<number, number>,
  collectionLevel: number,
): CollectionReward[] {
  const { rewardCycle, setsUnlockedByCollectionLevelVariant: setLevels } = tuning;
  const track: CollectionReward[] = [];
  let setsOpened = 0;
  let chests = 0;
  const furthest = Math.max(SHORTEST, ...Object.keys(setLevels).map(Number), collectionLevel + AHEAD);
  for (const level of rewardLevels(tuning, furthest)) {
    const set = level in setLevels ? setsByTurn.get(setsOpened + 1) : undefined;
    if (set !== undefined) {
      setsOpened++;
      track.push({
        collectionLevelThreshold: level,
        grant: create(GrantSchema, {
          grantType: GrantType.CounterGrant,
          grantSubject: SETS_UNLOCKED,
          grantAmount: 1,
        }),
        chestType: "",
        tileSetUnlockEtid: set,
      });
    } else if (rewardCycle.length > 0) {
      const { grant, chestType } = rewardCycle[chests++ % rewardCycle.length]!;
      track.push({
        collectionLevelThreshold: level,
        grant: grant ?? create(GrantSchema),
        chestType,
        tileSetUnlockEtid: 0,
      });
    }
  }
  return track;
}

/** First those that the tuning lists, then every so many levels. */
function* rewardLevels(
  { initialThresholds, dynamicThresholds }: CollectionLevelTuningComponent,
  furthest: number,
): Generator<number> {
  yield* initialThresholds;
  let level = initialThresholds.at(-1) ?? 0;
  for (const [index, { frequency, cap }] of dynamicThresholds.entries()) {
    const isLast = index === dynamicThresholds.length - 1;
    while (level < furthest) {
      if (frequency <= 0) return;
      level += frequency;
      yield level;
      if (cap > 0 && level >= cap && !isLast) break;
    }
  }
}
