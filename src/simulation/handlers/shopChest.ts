/*
 * Opens a shop chest by rolling its loot table once and reporting what came out. The video and
 * paid chests share the checks and the roll, and differ in what is recorded or charged in between.
 */
import { services } from "../../core/services";
import { KnownETs } from "../../schema/knownTemplates";
import { timestampFromMs } from "../../schema/timestamp";
import { type CommandHandler, refuse } from "../commandHandler";
import { reportGrants, rollLootTableWithReport } from "../grants";
import { lootTableOf } from "../lootTables";

/** Opens a chest of the shop, for gems or for a video that the player has seen. */
export const shopChest: CommandHandler<"shopChest"> = ({ isRv }, { player, currentTime, header }) => {
  const { component } = services.turnProgressChest;
  if (!component) return refuse("TurnProgressChest component not loaded");
  const chest = isRv ? component.shopRvChest : component.shopPaidChest;
  if (!chest) return refuse(`No ${isRv ? "RV" : "Paid"} chest tuning found`);
  // Just the first grant of the chest is used; an empty list ends in the refusal below, with
  // subject 0.
  const [grant] = chest.grants;
  const table = grant && lootTableOf(grant);
  // Checked before gems are taken or the video is recorded, so a chest that can't be opened costs
  // nothing.
  if (!table) return refuse(`Loot table not found for grant subject ${grant?.grantSubjectId ?? 0}`);

  if (isRv) {
    // The time in the command's header takes precedence over the current time.
    player.ensureCosmeticsState().lastShopChestRv =
      header?.createdOn ?? timestampFromMs(currentTime.getTime());
  } else {
    if (player.getWalletBalance(KnownETs.PremiumCurrency) < chest.shopCost)
      return refuse("Cannot afford chest");
    player.grantResource(KnownETs.PremiumCurrency, -chest.shopCost, currentTime, "Shop");
  }
  return reportGrants(rollLootTableWithReport(player, table, 1, currentTime, "LootTable"));
};
