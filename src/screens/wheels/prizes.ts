import { Log } from "../../core/log";
import { services } from "../../core/services";
import type { Grant } from "../../schema/generated/game_pb";
import { createRewardGrantsCommand } from "../../simulation/commands";
import { plainGrant } from "../../simulation/grantRecord";

/** Whether the player has seen enough of a video to be paid for it. `complaint` is for the log. */
export async function watchVideo(placement: string, complaint: string): Promise<boolean> {
  const { shouldReward, finishedSuccessfully } = await services.adMediation.showRewardedAsync(placement);
  if (!shouldReward && !finishedSuccessfully) Log.Warn(complaint);
  return shouldReward;
}

/** Answers whether the player has it. */
export async function deliverPrize(prize: Grant): Promise<boolean> {
  return (await services.simulation.enqueue(createRewardGrantsCommand([plainGrant(prize)]))).successful;
}
