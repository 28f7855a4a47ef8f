import { registerPlugin } from "@capacitor/core";

interface InAppReviewPlugin {
  requestReview(): Promise<void>;
}

const nothing: InAppReviewPlugin = { requestReview: async () => {} };
const plugin = registerPlugin<InAppReviewPlugin>("InAppReview", { web: nothing });

/** The phone's own way to rate an app. Whether the player sees anything of it is up to the phone. */
export const inAppReview = {
  request: () => plugin.requestReview(),
};
