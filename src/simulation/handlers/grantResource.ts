/*
 * Changes the amount of one resource by a positive or negative number and reports gains to ad
 * mediation where that service is provided.
 */
import { isProvided, services } from "../../core/services";
import { KnownETs } from "../../schema/knownTemplates";
import { type CommandHandler, refuse } from "../commandHandler";

/** What the ad network calls our resources. */
const adNetworkCategories: Record<number, string> = {
  [KnownETs.Star]: "COINS",
  [KnownETs.PremiumCurrency]: "GEMS",
  [KnownETs.Xp]: "XP",
  [KnownETs.Smarts]: "TOKENS",
  [KnownETs.CoinSpray]: "MATERIALS",
  [KnownETs.LetterSpray]: "MATERIALS",
  [KnownETs.Bullseye]: "MATERIALS",
  [KnownETs.LetterReveal]: "MATERIALS",
  [KnownETs.Decorate]: "MATERIALS",
  [KnownETs.Swap]: "MATERIALS",
  [KnownETs.TileUpgrade]: "MATERIALS",
};

/** Gives, or with a negative amount takes, but never more than the player has. */
export const grantResource: CommandHandler<"grantResource"> = (
  { resourceEtid, amount, source },
  { player, currentTime },
) => {
  if (amount === 0) return refuse("Invalid grant amount: 0");
  // Expiring amounts count too: with 3 lasting and 2 expiring, -5 goes through and -6 is refused.
  const current = player.getResourceValueWithExpiring(resourceEtid, currentTime);
  if (amount < 0 && current + amount < 0) {
    return refuse(
      `Adjusting resource ${resourceEtid} by ${amount} would make it negative (current ${current})`,
    );
  }
  player.grantResource(resourceEtid, amount, currentTime, source || "GrantResourceCommand");
  // Only gains are tracked, and isProvided keeps games without ad mediation from touching the
  // service. Resources not in the map go out as OTHER.
  if (amount > 0 && isProvided("adMediation")) {
    const category = adNetworkCategories[resourceEtid] ?? "OTHER";
    services.adMediation.axon.trackAxonVirtualResourceTransaction(amount, category);
  }
};
