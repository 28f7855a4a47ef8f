import { computed, signal } from "@preact/signals";
import { Log } from "../../core/log";
import type { Pending } from "../../core/requestStore";
import { services } from "../../core/services";
import { collectionLevelStore, showUnlockTileSetDialog } from "../../live/dialogRequests";
import { checkAndShowLevelUp } from "../../live/prompts/levelUp";
import { runtime } from "../../platform/runtime";
import { KnownETs } from "../../schema/knownTemplates";
import { createClaimCollectionLevelCommand } from "../../simulation/commands";
import { reportedGrants } from "../../simulation/grants";
import { playerValue } from "../../simulation/playerSignals";
import type { CollectionReward } from "../../simulation/progression/collectionTrack";
import { presentChest } from "../../ui/presentChest";
import { showRewards } from "../../ui/showRewards";

// The rewards of the collection level are the rungs of a ladder. When the level has grown, the player sees it climb.

const CLIMB = { after: 400, msPerLevel: 400, longest: 2000 };

type Request = Pending<{ source: string; collectionIncrease: number }, void>;

/** Who asked for the ladder; nobody while it is closed. */
export const ladderRequest = signal<Request | null>(null);

/** How many levels the player climbs now, and how many of them are still before them. */
export const climbing = signal(0);
const remaining = signal(0);

const collectionLevel = playerValue((player) => player.getWalletBalance(KnownETs.CollectionLevel));

/** Where on the ladder the player is shown. */
export const shownLevel = computed(() => collectionLevel.value - remaining.value);

/** Who asks while the ladder is open only makes the player climb, and need not wait. */
export function takeLadderRequests(): () => void {
  const take = () => {
    const request = collectionLevelStore.get();
    if (!request) return;
    collectionLevelStore.clear();
    if (ladderRequest.peek()) request.resolve();
    else ladderRequest.value = request;
    if (request.collectionIncrease > 0) climb(request.collectionIncrease);
  };
  take();
  return collectionLevelStore.on(take);
}

export function closeLadder(): void {
  cancelAnimationFrame(nextStep);
  climbing.value = remaining.value = 0;
  const request = ladderRequest.peek();
  ladderRequest.value = null;
  request?.resolve();
}

let nextStep = 0;

function climb(levels: number): void {
  cancelAnimationFrame(nextStep);
  const duration = Math.min(CLIMB.longest, CLIMB.msPerLevel * levels);
  const start = runtime.monotonic() + CLIMB.after;
  const step = () => {
    const share = Math.min(1, Math.max(0, runtime.monotonic() - start) / duration);
    remaining.value = levels - Math.round(levels * share);
    climbing.value = share < 1 ? levels : 0;
    if (share < 1) nextStep = requestAnimationFrame(step);
  };
  step();
}

/** How high a level stands, in rungs. The level of a rung itself is in the rung's middle. */
export function heightOf(level: number, rungLevels: readonly number[]): number {
  const above = rungLevels.findIndex((rungLevel) => rungLevel > level);
  if (above === -1) return Math.max(0, rungLevels.length - 0.5);
  const below =
    above === 0 ? { level: 0, height: 0 } : { level: rungLevels[above - 1]!, height: above - 0.5 };
  const share = (level - below.level) / (rungLevels[above]! - below.level);
  return below.height + share * (above + 0.5 - below.height);
}

/** Gives the player what waits at a rung, and ends when they have seen all that follows from it. */
export async function claimReward(reward: CollectionReward): Promise<void> {
  const { collectionLevelThreshold: level, tileSetUnlockEtid, chestType } = reward;
  const result = await services.simulation.enqueue(createClaimCollectionLevelCommand(level));
  if (!result.successful) return;
  const grants = reportedGrants(result);
  if (tileSetUnlockEtid > 0) await showUnlockTileSetDialog(tileSetUnlockEtid);
  else if (grants.length === 0)
    Log.Warn(`[CollectionLevelDialog] No grants in command result for threshold ${level}`);
  else if (chestType) await presentChest(chestType, grants);
  else await showRewards(grants);
  await checkAndShowLevelUp();
}
