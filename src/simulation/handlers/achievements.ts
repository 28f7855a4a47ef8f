/*
 * Keeps the player's state for single achievements: creating it, adding score, resetting it and
 * noting what has been announced. Creating and scoring make a missing state, while resetting and
 * marking as seen refuse without one.
 */
import { create } from "@bufbuild/protobuf";
import { services } from "../../core/services";
import { type AchievementState, AchievementStateSchema } from "../../schema/generated/game_pb";
import { timestampFromMs } from "../../schema/timestamp";
import { type CommandContext, type CommandHandler, refuse } from "../commandHandler";

export const refuseWithoutState = (etid: number) => refuse(`No state for achievement ${etid}`);

function ensureState(etid: number, { player: { proto }, currentTime }: CommandContext): AchievementState {
  // An existing state is left as it is, so creating twice does no harm to a score. The stored
  // object itself is returned, and what callers change in it changes the player.
  proto.achievementStates[etid] ??= create(AchievementStateSchema, {
    entityTemplateId: etid,
    notifTierIndex: -1,
    createdAt: timestampFromMs(currentTime.getTime()),
  });
  return proto.achievementStates[etid];
}

export const createAchievementState: CommandHandler<"createAchievementState"> = (
  { achievementEtid },
  context,
) => {
  ensureState(achievementEtid, context);
};

export const scoreAchievement: CommandHandler<"scoreAchievement"> = (
  { entityTemplateId, score },
  context,
) => {
  // Checked before `ensureState`, so a refused score doesn't leave a new state behind. Scores can
  // only rise here.
  if (score <= 0) return refuse(`Invalid score increment: ${score}`);
  ensureState(entityTemplateId, context).score += score;
};

export const resetAchievementScore: CommandHandler<"resetAchievementScore"> = (
  { achievementEtid },
  { player },
) => {
  const state = player.proto.achievementStates[achievementEtid];
  if (!state) return refuseWithoutState(achievementEtid);
  state.score = 0;
};

/** The player has heard of every goal that they can claim by now. */
export const achievementNotificationSeen: CommandHandler<"achievementNotificationSeen"> = (
  { achievementEtid },
  { player },
) => {
  const state = player.proto.achievementStates[achievementEtid];
  if (!state) return refuseWithoutState(achievementEtid);
  // Overwrites the mark with the present highest claimable tier, so one command covers several
  // tiers reached at once.
  state.notifTierIndex = services.achievements.getMaxClaimableTierIndex(achievementEtid);
};
