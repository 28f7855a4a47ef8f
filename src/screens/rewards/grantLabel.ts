import type { RewardGrantView } from "../../live/dialogRequests";
import { GrantType } from "../../schema/generated/game_pb";

/** How much of it the player got, or for how long he has it. */
export function grantLabel({ grantType, grantAmount, expiringSeconds = 0 }: RewardGrantView): string {
  if (grantType === GrantType.ExpiringResourceGrant) return duration(expiringSeconds);
  if (grantType === GrantType.ExtendAdFreeGrant) return duration(expiringSeconds || grantAmount * 60);
  return `x${grantAmount}`;
}

function duration(seconds: number): string {
  if (seconds <= 0) return "";
  const [unit, amount] =
    seconds >= 86_400
      ? ["Day", seconds / 86_400]
      : seconds >= 3600
        ? ["Hour", seconds / 3600]
        : ["Min", seconds / 60];
  const whole = Math.floor(amount);
  return `${whole} ${unit}${whole === 1 ? "" : "s"}`;
}
