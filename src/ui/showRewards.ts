import { Loc } from "../core/texts/loc";
import { type RewardGrantView, showGenericRewardsDialog } from "../monetization/dialogRequests";

/** Settles when the player has seen them. They are theirs already. */
export async function showRewards(grants: RewardGrantView[]): Promise<void> {
  if (grants.length > 0) await showGenericRewardsDialog(Loc.get("PlatformGame", "rewards_title"), grants);
}
