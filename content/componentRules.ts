/*
 * Holds the rules for single kinds of components, under the same names that the components have in
 * an entry. The check calls a rule with the component, the whole content and the id of the entry,
 * and collects what it yields: a rule that yields nothing has found nothing. Several rules follow
 * ids into other entries through the content. For prices of power-ups, weekdays and fleets they
 * call the functions of the game itself, so that the check and the game judge alike.
 */
import { placementFromStored, validateShipLayout } from "../src/match/rules/fleet";
import { getMatchConfig } from "../src/match/rules/matchConfig";
import { getPowerupCost } from "../src/match/rules/powerups";
import {
  ShopItemViewType as Card,
  type ComponentSet,
  type Grant,
  GrantType,
  type LootTableComponent,
  type ShopItem,
} from "../src/schema/generated/game_pb";
import { timeUntilWeekday } from "../src/simulation/weekdays";
import { type Content, messagesIn } from "./entries";
import { gems } from "./grants";
import { templateIds } from "./ids";
import { hasText } from "./texts";

/**
 * Ties each rule to the type of its own component and leaves out the two fields that belong to the
 * message itself. A kind may have no rule: its entries then get only the general checks.
 */
type Rules = {
  [Kind in Exclude<keyof ComponentSet, "$typeName" | "$unknown">]?: (
    component: NonNullable<ComponentSet[Kind]>,
    content: Content,
    id: number,
  ) => Generator<string>;
};

/** What each kind of component must keep to, beyond what its types say. */
export const componentRules: Rules = {
  *iap({ msrpPennies, grants, locKeys, nativeBindings }) {
    if (msrpPennies <= 0) yield "has no price";
    if (grants.length === 0) yield "sells nothing";
    // A missing title is looked up as an empty key, so it is reported like one without a text.
    if (!hasText("Shop", locKeys?.title ?? "")) yield `no text Shop/${locKeys?.title}`;
    for (const store of ["IPhonePlayer", "Android"]) {
      if (!nativeBindings[store]) yield `isn't known to the store of ${store}`;
    }
  },

  *shop({ shelves }, content) {
    const items = Object.values(shelves)
      .flatMap((shelf) => shelf.dataSources)
      .flatMap(
        ({ ShopDataSourceImpl: { value } }) => content.of(value?.entityTemplateId ?? 0).shopCatalog?.contents,
      )
      .map((item) => item?.itemId);
    // Counts across all shelves: a catalog that two of them show repeats each of its items.
    for (const item of repeated(items)) yield `${item} stands in the shop twice`;
  },

  *shopCatalog({ contents }, content) {
    for (const item of contents) {
      for (const fault of faultsOfShopItem(item, content)) yield `${item.itemId} ${fault}`;
    }
  },

  *lto(offer, content) {
    const { durationSeconds, endTimeDayOfWeek, iapEntityTemplateId, titleKey, discountKey, detailsKey } =
      offer;
    // Any fixed moment would do, since only whether the weekday is known matters. The result thus
    // doesn't depend on the day of the build.
    const hasWeekday = timeUntilWeekday(endTimeDayOfWeek, new Date(0)) !== undefined;
    if (endTimeDayOfWeek && !hasWeekday) yield `ends on ${endTimeDayOfWeek}, which is no weekday`;
    // An offer needs one of the two ends. With "Wensday" and no duration it gets both this fault
    // and the one above.
    if (durationSeconds <= 0 && !hasWeekday) yield "is over at once";
    if (!content.of(iapEntityTemplateId).iap) yield "sells nothing";
    for (const key of [titleKey, discountKey, detailsKey]) {
      if (!hasText("Shop", key)) yield `no text Shop/${key}`;
    }
  },

  *lootTable(table, content, id) {
    // The set grows while the loop runs over it, and the loop also visits what is added. As a set
    // takes an id once, this ends even in a circle: if A rolls B and B rolls A, the search from A
    // reaches B, then A, and stops. A table that merely leads into a circle isn't reported, but
    // those in the circle are.
    const reached = new Set(tablesIn(table, content));
    for (const nested of reached) {
      for (const each of tablesIn(content.of(nested).lootTable!, content)) reached.add(each);
    }
    if (reached.has(id)) yield "contains itself";
  },

  *prizeWheel({ picks, tables }) {
    const items = tables.flatMap((table) => table.items);
    const grants = items.map((item) => item.grant);
    if (picks !== 8 || items.length !== 8) yield `has ${items.length} prizes for the 8 slots of its picture`;
    const chances = items.reduce((sum, item) => sum + item.chance, 0);
    // Compared exactly, and fractions add up with rounding: 0.1 and 0.2 make 0.30000000000000004.
    // Choose chances whose sum, in the order of the list, comes out as 1.
    if (chances !== 1) yield `the chances of its prizes add up to ${chances}`;
    if (items.filter((item) => item.firstSpinReward).length !== 1) yield "needs one prize for the first spin";
    if (grants.some((grant) => grant?.grantType !== GrantType.ResourceGrant)) {
      yield "has a prize that the wheel can't hand over";
    }
    // Keeps the order of the prizes, with 0 for whatever isn't gems, so that the first amount
    // belongs to the first slot. Prizes of 50, 0 and 20 gems pass, 20, 0 and 50 don't.
    const amountsOfGems = grants.map((grant) =>
      grant?.grantSubjectId === gems(1).grantSubjectId ? (grant?.grantAmount ?? 0) : 0,
    );
    // Where it is the jackpot, the wheel puts it first, and it then takes the chance of the prize that stood there.
    if (Math.max(...amountsOfGems) !== amountsOfGems[0]) yield "must begin with its largest prize of gems";
  },

  *turnProgressChest({ tuning, shopRvChest, shopPaidChest }, content) {
    // Only the chests won by play need a goal. Those of the shop are written with a goal of 0.
    if (tuning.some(({ goal }) => goal <= 0)) yield "has a chest without a goal";
    if (!shopRvChest) yield "has no chest for a video";
    if (!shopPaidChest) yield "has no chest for gems";
    // Leaves out the shop chests that are missing, which have been reported just above.
    for (const { chestType, grants } of [...tuning, shopRvChest, shopPaidChest].filter((chest) => !!chest)) {
      if (grants.length !== 1 || !holdsTable(grants[0]!, content)) {
        yield `the ${chestType} chest needs one loot table: nothing else is opened`;
      }
    }
  },

  *collectionLevelTuning(tuning, content) {
    const {
      collectionLevelIncreases: increases,
      setsUnlockedByCollectionLevelVariant,
      initialThresholds,
    } = tuning;
    for (const { name, component } of content.all("tileStyle")) {
      // Owning the dice is the first level, and each upgrade adds one: three upgrades make four
      // levels, which need four increases.
      const levels = component.upgradeLevels.length + 1;
      if (!component.isExclusiveTile && levels !== increases.length) {
        yield `has ${increases.length} increases for the ${levels} levels of ${name}`;
      }
    }
    if (increases[0] !== 1) yield "new dice must raise the level by 1: that is what the chest shows";
    if (tuning.dynamicThresholds.some(({ frequency }) => frequency <= 0)) yield "has thresholds without end";
    for (const { grant, chestType } of tuning.rewardCycle) {
      if (!grant) yield "has a reward that gives nothing";
      else if (holdsTable(grant, content) && !chestType) yield "has a loot table without a chest";
    }

    // The turn of a set is the amount in its first unlock requirement. Sets without one, or with
    // 0, are left out, as they take no turn.
    const turns = content
      .all("tileSet")
      .map(({ component }) => component.requirementSet?.unlock[0]?.checkAmount ?? 0)
      .filter((turn) => turn > 0)
      .sort((a, b) => a - b);
    // Sorted, the turns must run 1, 2, 3 without a gap or a repeat: 1, 2, 4 fails at the third
    // place, and so does 1, 2, 2.
    if (turns.some((turn, index) => turn !== index + 1)) yield `sets of dice unlock in the turns ${turns}`;
    // The keys of the map are the levels, and they arrive as strings. As numbers they can be found
    // among the thresholds below.
    const unlocks = Object.keys(setsUnlockedByCollectionLevelVariant).map(Number);
    if (unlocks.length !== turns.length) yield `${unlocks.length} levels unlock ${turns.length} sets of dice`;
    for (const level of unlocks) {
      if (!initialThresholds.includes(level)) yield `unlocks a set at ${level}, where no reward waits`;
    }
  },

  *tileSet({ tileStyleEtids }, content, id) {
    for (const { id: style, name, component } of content.all("tileStyle")) {
      const belongs = component.tileSetEtid === id;
      // A set lists its dice and the dice name their set. Both must agree, so this reports dice
      // that are listed but name another set, and dice that name this set but aren't listed.
      if (tileStyleEtids.includes(style) !== belongs) yield `${name} names another set`;
      if (component.numTileParts <= 0) yield `no number of cards completes ${name}`;
    }
  },

  *achievement({ scoreAction, tiers }) {
    if (!scoreAction) yield "never scores";
    // Only the first goal of a tier is looked at, and a score of 0 counts as no goal. A tier
    // without goals gets this fault and the next.
    if (tiers.some((tier) => !tier.goals[0]?.score)) yield "has a tier that nobody can claim: it has no goal";
    if (tiers.some((tier) => !tier.goals[0]?.rewards.length)) yield "has a tier without a reward";
  },

  *achievementGroup({ numAchievements, groupDuration }, content, id) {
    const members = content
      .all("achievement")
      .filter(
        ({ component }) => component.achievementGroupEtid === id && component.requirements.length === 0,
      );
    // Achievements with requirements don't count, since a player may not meet them. A group that
    // deals out 3 and has 5 members, 3 of them with requirements, is reported as 3 of 2.
    if (members.length < numAchievements) yield `deals out ${numAchievements} of ${members.length}`;
    if (groupDuration <= 0) yield "never runs";
  },

  *powerup(tuning, content) {
    // The game's own function names the resource, so a power-up that leaves out costEtid is judged
    // by what the game would charge in.
    const { costEtid } = getPowerupCost(tuning, false);
    if (!content.of(content.resolve(costEtid)).resource) yield `is paid in ${costEtid}, which is no resource`;
  },

  *botDifficulty({ tuning }) {
    // Who meets the requirements of none gets the first.
    if (tuning.length > 0 && tuning.every(({ requirements }) => requirements.length > 0)) {
      yield "names no rate of victories for everybody else";
    }
  },

  *matchTuning(tuning, content) {
    const { curatedRoundDice: turns, playerFtueCuratedTargetCell: targets } = tuning;
    // Without curated dice the rest isn't checked, neither the targets nor the fleet.
    if (turns.length === 0) return;
    const rolls = turns.flatMap((turn) => turn.curatedRollDice.map((roll) => roll.diceValues));
    if (rolls.some((roll) => roll.length !== 3)) yield "has a roll that isn't of three dice";
    const laterTargets = [
      tuning.playerFtueCuratedTargetCellShot2,
      tuning.playerFtueCuratedTargetCellChainShot2,
      tuning.playerFtueCuratedTargetCellChainShot3,
    ];
    // The lists may stop before the curated turns do, but must stop together: with three turns and
    // two targets, each later list needs two.
    if (targets.length > turns.length || laterTargets.some(({ length }) => length !== targets.length)) {
      yield "has lists of targets of different lengths: each is read by the number of the turn";
    }
    const fleet = tuning.opponentFtueMatchShipLayout.map(placementFromStored);
    // The fleet is measured by the main tuning, not by the one being checked.
    const main = content.of(templateIds.e_match_tuning_main).matchTuning;
    if (!validateShipLayout(fleet, getMatchConfig(main))) yield "has a fleet against the rules";
  },
};

/** The price on the card is worked out from what it shows, the price charged from what it gives. */
function* faultsOfShopItem(item: ShopItem, content: Content): Generator<string> {
  // Cards for chests are exempt from all that follows, the price included.
  if (item.viewType === Card.SHOP_VIEW_CHEST) return;
  if ([Card.SHOP_VIEW_FREE_GEMS, Card.SHOP_VIEW_SUBSCRIPTION_UPSELL].includes(item.viewType)) {
    yield "has a card whose button does nothing";
  }
  if (item.iapEntityTemplateId) {
    if (!content.of(item.iapEntityTemplateId).iap) yield "can't be sold for money";
    if (item.contents.length > 0) yield "shows contents of its own, but gives those of the purchase";
    // What is sold for money has its price in the purchase, so the sum in gems below doesn't
    // apply.
    return;
  }
  let price = 0;
  for (const { grantSubjectId, grantAmount, grantType, requirements } of item.contents) {
    const toGems = content
      .of(grantSubjectId)
      .resource?.conversionOptions.find((option) => option.entityTemplateId === gems(1).grantSubjectId);
    if (grantType !== GrantType.ResourceGrant || !toGems) yield "holds something without a price in gems";
    if (requirements.length > 0) yield "is charged for contents that it may not show";
    const gemsForThis = (toGems?.conversionMultiplier ?? 0) * grantAmount;
    if (!Number.isInteger(gemsForThis)) yield `costs ${gemsForThis} gems`;
    // Each content is raised to its floor by itself, before the sum. At 0.25 gems apiece, 80 coins
    // cost 20; with a floor of 25 they cost 25. 10 coins come to 2.5 and are refused above, even
    // if the floor would lift them to a whole number.
    price += Math.max(gemsForThis, toGems?.conversionFloor ?? 0);
  }
  if (price <= 0) yield "costs nothing";
}

/** The loot tables that this one rolls. */
const tablesIn = (table: LootTableComponent, content: Content): number[] =>
  [...messagesIn(table)]
    .map((message) => (message.$typeName === "game.Grant" ? (message as Grant).grantSubjectId : 0))
    .filter((id) => content.of(id).lootTable);

/**
 * The table in the grant goes before the one that its subject has. The type of the grant isn't
 * looked at.
 */
const holdsTable = ({ loot, grantSubjectId }: Grant, content: Content) =>
  Boolean(loot ?? content.of(grantSubjectId).lootTable);

/**
 * Returns each appearance after the first, so an item that stands there three times is returned
 * twice.
 */
const repeated = <T>(items: T[]) => items.filter((item, index) => items.indexOf(item) !== index);
