/*
 * Builds three command handlers from one payment routine, which differ just in the name put into
 * their refusals. The checks come before the first change, so a refused payment takes nothing.
 */
import { services } from "../../core/services";
import { type CommandContext, refuse } from "../commandHandler";

/** Pays for a power-up. What it does, the match does itself, once it is paid. */
const payFor =
  (name: string) =>
  (
    { costEtid, costAmount }: { costEtid: string; costAmount: number },
    { player, currentTime }: CommandContext,
  ) => {
    if (!costEtid || costAmount < 0) return refuse(`${name}: bad cost`);
    // A free use still needs a costEtid, but it is neither looked up nor charged.
    if (costAmount === 0) return;
    const id = services.content.resolveCostId(costEtid);
    if (!id) return refuse(`${name}: unknown cost etid`);
    if (!services.content.getTemplateById(id)) return refuse(`${name}: cost template missing`);
    if (player.getResourceValueWithExpiring(id, currentTime) < costAmount) {
      return refuse(`${name}: insufficient resources`);
    }
    const permanent = player.getPermanentResourceValue(id);
    // Permanent units go first. With 3 permanent and a cost of 5, units is 2: the permanent value
    // drops to 0 and two expiring units are consumed.
    const units = Math.max(0, costAmount - permanent);
    player.setResourceValue(id, permanent - (costAmount - units));
    for (let unit = 0; unit < units; unit++) player.consumeExpiringResource(id, currentTime);
  };

export const useScanPowerup = payFor("UseScanPowerup");
export const useRepairPowerup = payFor("UseRepairPowerup");
export const useBombPowerup = payFor("UseBombPowerup");
