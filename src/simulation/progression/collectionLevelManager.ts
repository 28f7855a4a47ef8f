/*
 * Works out the rewards that wait along a player's collection level and hands out cards of dice.
 * `setup` has to find the tuning first; until then `processTilePartGrant` gives nothing. A grant
 * that names no dice goes through `drawLots`, which turns the open sets into a list of lots; cards
 * are drawn from it, booked on the player one by one, and noted in `result` if the dice weren't
 * owned yet. The tuning and the track are kept between calls, while templates and the player's
 * cards are looked up each time.
 */
import { create } from "@bufbuild/protobuf";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import {
  type CollectionLevelTuningComponent,
  CollectionTilePartGrantType,
  type Grant,
  GrantSchema,
  GrantType,
  RequirementType,
  type TileSetComponent,
} from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import type { LootTableResult } from "../lootTables";
import type { Player } from "../player";
import { LOOT_TABLE_RNG_STATE, type RandomManager } from "../random";
import { buildCollectionTrack, type CollectionReward, SETS_UNLOCKED } from "./collectionTrack";

/**
 * This adds the type alone; the instance has to be put among the services when a game starts.
 */
declare module "../../core/services" {
  interface Services {
    collectionLevel: CollectionLevelManager;
  }
}

/** In place of a card, when there are no dice left to collect. */
const COINS_FOR_CARD = 10;

/** The rewards on the way of the collection level, and the cards that dice are collected by. */
export class CollectionLevelManager {
  collectionLevelTuning?: CollectionLevelTuningComponent;
  collectionLevelUnlocks: readonly CollectionReward[] = [];
  collectionLevelUnlocksByLevel: ReadonlyMap<number, CollectionReward> = new Map();

  setup(player: Player): void {
    const tuning = componentsOf(KnownETs.CollectionLevelTuning)?.collectionLevelTuning;
    if (!tuning) {
      Log.Warn("[CollectionLevelManager] collection level tuning template not found");
      return;
    }
    this.collectionLevelTuning = tuning;
    // The level only decides how far the track reaches. The track doesn't grow while the level
    // rises, but is built anew when `setup` runs again.
    const level = player.getPermanentResourceValue(KnownETs.CollectionLevel);
    const track = buildCollectionTrack(tuning, setsByTurn(), level);
    this.collectionLevelUnlocks = track;
    this.collectionLevelUnlocksByLevel = new Map(
      track.map((reward) => [reward.collectionLevelThreshold, reward]),
    );
    Log.Info(
      `[CollectionLevelManager] setup complete — ${track.length} rewards, ${countTileStyles()} tile styles`,
    );
  }

  /**
   * Counts the keys, whatever values they hold.
   */
  getClaimableCount({ proto }: Player): number {
    return Object.keys(proto.collectionLevelThresholdsUncollected).length;
  }

  /**
   * Gives the player cards of the dice that the grant names, or else of any dice that they can still collect. `result`
   * learns of those that they didn't own before.
   */
  processTilePartGrant(
    player: Player,
    { grantSubjectId, grantAmount }: Grant,
    time: Date,
    result: LootTableResult | undefined,
    random: RandomManager,
  ): void {
    if (!this.collectionLevelTuning) return;
    // Only the first entry is used. With an empty list, cards still count but raise no level.
    const levelIncrease = this.collectionLevelTuning.collectionLevelIncreases[0] ?? 0;
    const give = (dice: number, cards: number) => {
      // Has to be read before the cards are booked, because they may complete the dice and so make
      // them owned.
      const isOwned = ownsDice(player, dice);
      player.grantTilePart(dice, cards, levelIncrease);
      if (isOwned) return;
      result?.otherGrants.push(
        create(GrantSchema, { grantType: GrantType.TilePartGrant, grantSubjectId: dice, grantAmount: cards }),
      );
    };
    // 0 is the field's default and means that no dice are named. Named dice skip the draw, so
    // neither a premium nor a closed set holds them back, and the amount is passed on as it is.
    if (grantSubjectId !== 0) {
      give(grantSubjectId, grantAmount);
      return;
    }
    const lots = this.drawLots(player, time);
    if (lots.length === 0) {
      result?.otherGrants.push(
        create(GrantSchema, {
          grantType: GrantType.ResourceGrant,
          grantSubjectId: KnownETs.TileUpgrade,
          grantAmount: COINS_FOR_CARD,
        }),
      );
      return;
    }
    // An amount of 0 counts as one card. Each turn takes a lot out of the list, so the loop ends
    // even if there are fewer lots than cards: nine cards on four lots give at most four.
    for (let cards = grantAmount || 1; cards > 0 && lots.length > 0; ) {
      // The roll is an index into what is left, so the upper bound shrinks with the list. The list
      // isn't empty here, which is what the cast relies on.
      const [dice] = lots.splice(random.rollExclusive(LOOT_TABLE_RNG_STATE, 0, lots.length), 1) as [number];
      // An earlier card of this grant may have completed them.
      if (cardsHeld(player, dice) >= cardsNeeded(dice)) continue;
      // Cards are counted down only when one is given, so a lot skipped above costs the player
      // nothing.
      give(dice, 1);
      cards--;
    }
  }

  /** The dice that a card can be of, each as often as its chance is high. */
  private drawLots(player: Player, time: Date): number[] {
    // The number of lots for some dice. With 2 of 3 cards held, New gives 1 lot, Old gives 3 and
    // the default 1. `Math.max` matters because `Array` throws on a negative length.
    const chance = (held: number, needed: number) => {
      switch (this.collectionLevelTuning?.tilePartGrantType) {
        case CollectionTilePartGrantType.CollectionTilePartGrantType_New:
          return Math.max(0, needed - held);
        case CollectionTilePartGrantType.CollectionTilePartGrantType_Old:
          return 1 + held;
        default:
          return 1;
      }
    };
    // Sets are sifted before dice, so a closed or premium set adds no lots. Owned dice and ids
    // without a `tileStyle` drop out before their lots are counted.
    return tileSets()
      .filter(({ tileSet }) => !tileSet.isPremiumSet && isSetOpen(tileSet, player, time))
      .flatMap(({ tileSet }) => tileSet.tileStyleEtids)
      .filter((dice) => !ownsDice(player, dice) && componentsOf(dice)?.tileStyle)
      .flatMap((dice) => Array<number>(chance(cardsHeld(player, dice), cardsNeeded(dice))).fill(dice));
  }
}

const componentsOf = (id: number) => services.content.getTemplateById(id)?.components;

/**
 * Holding some cards isn't owning: what counts is an entry in `tileStates`.
 */
const ownsDice = ({ cosmeticsState }: Player, dice: number) => cosmeticsState?.tileStates[dice] !== undefined;

const cardsHeld = ({ cosmeticsState }: Player, dice: number) =>
  cosmeticsState?.tilePartsByTileEtid[dice] ?? 0;

/**
 * 0 where there is no `tileStyle`; such dice count as complete in the draw.
 */
const cardsNeeded = (dice: number) => componentsOf(dice)?.tileStyle?.numTileParts ?? 0;

const tileSets = () =>
  services.content
    .getTemplatesByTag("TileSet")
    .flatMap(({ proto: { entityTemplateId: id }, components: { tileSet } }) =>
      tileSet ? [{ id, tileSet }] : [],
    );

/**
 * Where both are present, `requirementSetMetaV2` wins and the other is ignored.
 */
const requirementsOf = (set: TileSetComponent) => set.requirementSetMetaV2 ?? set.requirementSet;

function isSetOpen(set: TileSetComponent, player: Player, time: Date): boolean {
  const requirements = requirementsOf(set);
  // A set that asks for nothing is open from the start.
  if (!requirements?.unlock.length) return true;
  return services.requirements.checkVisibleAndUnlocked(requirements, player, time).success;
}

/** The sets of dice that the collection level opens: 1 is the first of them. */
function setsByTurn(): Map<number, number> {
  // The amount a set asks for is its turn, so one that asks for 1 comes first.
  // `buildCollectionTrack` takes turns 1, 2, 3 in order, so a gap at 2 keeps the set of turn 3 off
  // the track.
  const sets = new Map<number, number>();
  for (const { id, tileSet } of tileSets()) {
    const turn = requirementsOf(tileSet)?.unlock.find(
      ({ requirementType, checkSubject }) =>
        requirementType === RequirementType.CounterRequirement && checkSubject === SETS_UNLOCKED,
    );
    // If two sets ask for the same amount, the later one replaces the earlier.
    if (turn && !tileSet.isPremiumSet) sets.set(turn.checkAmount, id);
  }
  return sets;
}

/** Of the premium sets only those dice that nothing else gives. */
const countTileStyles = () =>
  new Set(
    tileSets().flatMap(({ tileSet: { isPremiumSet, tileStyleEtids } }) =>
      tileStyleEtids.filter((dice) => !isPremiumSet || componentsOf(dice)?.tileStyle?.isExclusiveTile),
    ),
  ).size;
