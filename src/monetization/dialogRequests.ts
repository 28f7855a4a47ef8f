import { createRequestStore } from "../core/requestStore";
import type { Grant } from "../schema/generated/game_pb";

/** A reward as dialogs show it. Whoever asks for the dialog has given it to the player before. */
export type RewardGrantView = Pick<Grant, "grantType" | "grantSubjectId" | "grantAmount"> &
  Partial<Pick<Grant, "expiringSeconds">>;

export const genericRewardsStore = createRequestStore<{ title: string; grants: RewardGrantView[] }, void>(
  undefined,
);
export const showGenericRewardsDialog = (title: string, grants: RewardGrantView[]) =>
  genericRewardsStore.show({ title, grants });

/** Stands for a real ad, and answers whether the player saw it to its end. */
export const simulatedAdStore = createRequestStore<
  { type: "rewarded" | "interstitial"; reason: string },
  boolean
>(false);
export const showSimulatedAdDialog = (type: "rewarded" | "interstitial", reason: string) =>
  simulatedAdStore.show({ type, reason });

/** There is no video, or it failed to appear. */
export const noVideoStore = createRequestStore<object, void>(undefined);
export const showNoVideo = () => noVideoStore.show({});
