import type { RewardGrantView } from "../../live/dialogRequests";
import { GrantType } from "../../schema/generated/game_pb";
import { formatTime } from "../common/duration";

/** How much of it the player got, or for how long he has it. */
export function grantLabel({ grantType, grantAmount, expiringSeconds = 0 }: RewardGrantView): string {
  if (grantType === GrantType.ExpiringResourceGrant) return formatTime(expiringSeconds * 1000, 1);
  if (grantType === GrantType.ExtendAdFreeGrant)
    return formatTime((expiringSeconds || grantAmount * 60) * 1000, 1);
  return `x${grantAmount}`;
}
