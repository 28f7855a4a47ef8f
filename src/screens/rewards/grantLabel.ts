import { Loc } from "../../core/texts/loc";
import type { RewardGrantView } from "../../monetization/dialogRequests";
import { GrantType } from "../../schema/generated/game_pb";
import { formatTime, isForever } from "../../ui/duration";

/** For how long the player has it, in milliseconds; nothing for what doesn't run out. */
function lifetimeOf({ grantType, grantAmount, expiringSeconds = 0 }: RewardGrantView): number | undefined {
  if (grantType === GrantType.ExpiringResourceGrant) return expiringSeconds * 1000;
  if (grantType === GrantType.ExtendAdFreeGrant) return (expiringSeconds || grantAmount * 60) * 1000;
}

export function isExpiring(grant: RewardGrantView): boolean {
  const ms = lifetimeOf(grant);
  return ms !== undefined && !isForever(ms);
}

/** How much of it the player got, or for how long they have it. */
export function grantLabel(grant: RewardGrantView): string {
  const ms = lifetimeOf(grant);
  if (ms === undefined) return `x${grant.grantAmount}`;
  return isForever(ms) ? Loc.get("Shop", "remove_ads_choice_forever") : formatTime(ms, 1);
}
