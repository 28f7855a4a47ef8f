import { Loc } from "../../core/texts/loc";
import type { RewardGrantView } from "../../live/dialogRequests";
import { GrantType } from "../../schema/generated/game_pb";
import { formatTime, isForever } from "../common/duration";

/** How much of it the player got, or for how long he has it. */
export function grantLabel({ grantType, grantAmount, expiringSeconds = 0 }: RewardGrantView): string {
  if (grantType === GrantType.ExpiringResourceGrant) return formatTime(expiringSeconds * 1000, 1);
  if (grantType === GrantType.ExtendAdFreeGrant) {
    const ms = (expiringSeconds || grantAmount * 60) * 1000;
    return isForever(ms) ? Loc.get("Shop", "remove_ads_choice_forever") : formatTime(ms, 1);
  }
  return `x${grantAmount}`;
}
