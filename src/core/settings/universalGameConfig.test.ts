/*
 * Tests which source each advertising value comes from: a remote setting above 0, then discovery,
 * then the built-in default.
 */
import { expect, test } from "vitest";
import { startTestGame } from "../../simulation/handlers/testGame";
import { UniversalGameConfig } from "./universalGameConfig";

// In the last row the remote 0 gives way to discovery's 1800, while the remote 60 beats its 300.
test.each([
  ["", {}, [900, 120, 600, 0, 3, 10]],
  ["no JSON", {}, [900, 120, 600, 0, 3, 10]],
  ['{"UGC_IttUnlockSeconds": 1800, "UGC_RvUnlockSeconds": 0}', {}, [1800, 120, 600, 0, 3, 10]],
  [
    '{"UGC_IttUnlockSeconds": 1800, "UGC_IttFrequencySeconds": 300}',
    { UGC_IttUnlockSeconds: 0, UGC_IttFrequencySeconds: 60, engagement_threshold_high: 20 },
    [1800, 60, 600, 0, 3, 20],
  ],
])("discovery says %s, remote settings %o", (text, settings: Record<string, number>, expected) => {
  // Keys that aren't set answer 0, which counts as absent.
  startTestGame({}, { remoteConfig: { getInt: (key: string) => settings[key] ?? 0 } });
  const ugc = new UniversalGameConfig();
  ugc.init(text);
  expect([
    ugc.ittUnlockSeconds,
    ugc.ittFrequencySeconds,
    ugc.bannerUnlockSeconds,
    ugc.rvUnlockSeconds,
    ugc.engagementThresholdMedium,
    ugc.engagementThresholdHigh,
  ]).toEqual(expected);
});
