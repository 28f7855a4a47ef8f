// What the simulated player does with what they get: they claim everything at once, put all coins into their dice,
// watch one video a day and keep their gems.
import { services } from "../../src/core/services";
import {
  AchievementScoreActionType as Action,
  type Grant,
  type PlayerCommand,
} from "../../src/schema/generated/game_pb";
import { KnownETs } from "../../src/schema/knownTemplates";
import * as commands from "../../src/simulation/commands";
import { gameState } from "../../src/simulation/gameState";
import { rollLootTableWithReport } from "../../src/simulation/grants";
import { lootTableOf } from "../../src/simulation/lootTables";
import { achievementNotifications } from "../../src/simulation/progression/achievementNotifications";
import { scoreAchievements } from "../../src/simulation/progression/scoreAchievements";
import { run } from "./game";

const ownDice = () => Object.entries(gameState.player.cosmeticsState?.tileStates ?? {});

/** They have an account and an avatar, and need no introduction to anything. */
export async function settleIn(): Promise<void> {
  await run(commands.createMarkAccountSetupCompleteCommand());
  await run(commands.createMarkAvatarPickedCommand());
  services.ftue.skipAll();
}

/** Does something that may complete dice: each of them counts like dice bought. */
async function collect(act: () => unknown): Promise<void> {
  const before = ownDice().length;
  await act();
  for (let dice = before; dice < ownDice().length; dice++) await scoreAchievements(Action.BuyTile);
}

const chestActions: Record<string, Action> = {
  wood: Action.OpenScoreChestWood,
  silver: Action.OpenScoreChestSilver,
  gold: Action.OpenScoreChestGold,
};

/** A chest that ships sunk have filled. */
export async function openChest(chestType: string, contents: Grant[]): Promise<void> {
  const { player } = gameState;
  const table = lootTableOf(contents[0]!)!;
  await collect(() => rollLootTableWithReport(player, table, 1, services.time.now, "LootTable"));
  await scoreAchievements(chestActions[chestType]!);
}

export async function watchVideo(): Promise<void> {
  await run(commands.createLogRewardedVideoSeenCommand("shop_gem_rv", ""));
  await run(commands.createShopGemRvCommand(false));
  await scoreAchievements(Action.WatchRV);
}

/** One thing may lead to the next, so they go on until nothing is left. */
export async function claimEverything(): Promise<void> {
  await services.achievements.refreshGroups();
  for (let claim = nextClaim(); claim; claim = nextClaim()) {
    const command = claim;
    await collect(() => run(command));
  }
}

export async function upgradeDice(): Promise<void> {
  for (let dice = nextUpgrade(); dice; dice = nextUpgrade()) {
    await run(commands.createBuyOrUpgradeTileCommand(dice));
    await scoreAchievements(Action.UpgradeTile);
  }
}

/** Returns how many there were. */
export function readToasts(): number {
  let toasts = 0;
  for (; achievementNotifications.current; toasts++) {
    achievementNotifications.dismiss();
    achievementNotifications.showNext();
  }
  return toasts;
}

function nextClaim(): PlayerCommand | undefined {
  const { achievements, levels } = services;
  const { collectionLevelThresholdsUncollected, achievementGroupStates } = gameState.player.proto;
  const [collectionLevel] = Object.keys(collectionLevelThresholdsUncollected);
  if (collectionLevel) return commands.createClaimCollectionLevelCommand(Number(collectionLevel));
  if (levels.hasUnseenLevelUp()) return commands.createAcknowledgeLevelUpCommand(levels.defaultConfigEtid!);

  const groups = achievements.getAllGroups();
  const achieved = [
    ...achievements.getActiveRegularAchievements(),
    ...groups.flatMap(({ etid }) => achievements.getActiveGroupAchievements(etid)),
  ].find(({ etid }) => achievements.isTierClaimable(etid));
  if (achieved) return commands.createClaimAchievementTierRewardsCommand(achieved.etid);
  const finished = groups.find(
    ({ etid, component }) =>
      component.groupCompleteRewards.length > 0 &&
      !achievementGroupStates[etid]?.groupRewardClaimed &&
      achievements.areAllGroupAchievementsComplete(etid),
  );
  return finished && commands.createClaimAchievementGroupRewardCommand(finished.etid);
}

/** The dice whose next level costs least, if they can pay it. */
function nextUpgrade(): number | undefined {
  const coins = gameState.player.getWalletBalance(KnownETs.TileUpgrade);
  const [cheapest] = ownDice()
    .flatMap(([id, { level }]) => {
      const { upgradeLevels } = services.content.getTemplateById(Number(id))!.components.tileStyle!;
      const upgrade = upgradeLevels[level - 1];
      return upgrade ? [{ dice: Number(id), cost: upgrade.tileUpgradeCurrencyCost }] : [];
    })
    .sort((a, b) => a.cost - b.cost);
  return cheapest && cheapest.cost <= coins ? cheapest.dice : undefined;
}
