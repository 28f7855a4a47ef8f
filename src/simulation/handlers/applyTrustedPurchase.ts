/*
 * Grants the contents of a store purchase, then records it and reports it to analytics. The
 * template checks all come before the first grant, so a refused command gives nothing.
 */
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import { type CommandHandler, refuse } from "../commandHandler";
import { applyGrant } from "../grants";
import { reportPurchase } from "../milestones";

/** Delivers what the player bought in the store. The receipt is verified by now. */
export const applyTrustedPurchase: CommandHandler<"applyTrustedPurchaseCommand"> = (
  { entityTemplateId, overrideGrants },
  { player, currentTime },
) => {
  const template = services.content.getTemplateById(entityTemplateId);
  if (!template) return refuse(`Unknown entity template: ${entityTemplateId}`);
  const name = template.entityTemplateId;
  const { iap } = template.components;
  if (!iap) return refuse(`Template ${name} has no IAP component`);

  // The command's grants come on top of the product's own and don't replace them, whatever their
  // name suggests.
  const grants = [...iap.grants, ...overrideGrants];
  for (const grant of grants) applyGrant(player, grant, currentTime, "IAP");
  // Must be read before `trackPurchase` records this purchase; the count read after it is the one
  // that gets reported.
  const isFirst = player.getIAPPurchaseCount() === 0;
  player.trackPurchase(name, iap.msrpPennies);
  const purchases = player.getIAPPurchaseCount();
  reportPurchase(purchases);
  // Prices are kept in pennies, and analytics gets dollars: 499 becomes 4.99.
  const dollars = iap.msrpPennies / 100;
  if (isFirst) {
    Stats.Count(StatsAction.first_purchase, {
      [StatsProp.entity_template_name]: name,
      [StatsProp.msrp]: dollars,
    });
  }
  const lifetime = player.totalLifetimeIapSpendDollars.toFixed(2);
  Log.Info(
    `[ApplyTrustedPurchase] Fulfilled purchase: ${name} (${grants.length} grants, $${dollars.toFixed(2)}) — lifetime=$${lifetime} count=${purchases}`,
  );
};
