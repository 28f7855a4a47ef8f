/*
 * Grants the currency for a watched video and starts a cooldown, which is kept in the player's
 * `clientTimers` as a time in milliseconds. All checks stand before the first change, so a refused
 * command leaves both wallet and timer alone. After the grant the timer is set, and the same
 * subject and amount go into the report that the caller receives.
 */
import { create } from "@bufbuild/protobuf";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { GrantSchema, GrantType } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { type CommandHandler, refuse } from "../commandHandler";
import { randomAmount, reportGrants } from "../grants";

const TIMER = "shop_gem_rv";

/** Gems for a video that the player has seen; then the offer rests for a while. */
export const shopGemRv: CommandHandler<"shopGemRv"> = ({ isHighCpm }, { player, currentTime }) => {
  const offer = services.content.getTemplateById(KnownETs.FeatureShopGemRv)?.components.shopGemRv;
  if (!offer) return refuse("ShopGemRv component not found");
  const { clientTimers } = player.proto;
  const now = currentTime.getTime();
  // A timer that was never set reads as 0, so a first claim passes. At exactly the stored
  // millisecond the offer is open again.
  if (Number(clientTimers[TIMER] ?? 0) > now) return refuse("ShopGemRv on cooldown");
  const grant = isHighCpm ? offer.highCpmRvGrant : offer.normalRvGrant;
  if (!grant) return refuse("ShopGemRv grant tuning missing");

  // A subject id of 0 means the premium currency.
  const grantSubjectId = grant.grantSubjectId || KnownETs.PremiumCurrency;
  const grantAmount = randomAmount(grant, "shopGemRvHandler");
  player.grantResource(grantSubjectId, grantAmount, currentTime, "W2E");
  const restsUntil = now + offer.cooldownSeconds * 1000;
  clientTimers[TIMER] = BigInt(restsUntil);
  Log.Info(
    `[shopGemRvHandler] granted ${grantAmount} (etid=${grantSubjectId}) isHighCpm=${isHighCpm} cooldownUntil=${restsUntil}`,
  );
  return reportGrants([
    create(GrantSchema, { grantType: GrantType.ResourceGrant, grantSubjectId, grantAmount }),
  ]);
};
