/*
 * Answers which variant of a finished experiment an install gets, from a constant table and the
 * install date alone. A key outside the table yields undefined, which differs from 0, the answer
 * for an install that came too early, so callers must not treat the two alike.
 */
import { ExperimentNames as Names } from "./experimentNames";

/** Experiments that are over: their winning variant is for everybody who installed the game since a given day. */
const stable = new Map<string, { variant: number; since?: string }>([
  [Names.TestExperiment, { variant: 1, since: "2020-11-15T00:00:00Z" }],
  [Names.ConsentManagementPlatform, { variant: 1 }],
  [Names.AdUnlock, { variant: 2 }],
  [Names.KeepStreak, { variant: 1 }],
  [Names.RateApp, { variant: 1 }],
  [Names.KeepStreakRv, { variant: 1 }],
  [Names.FeatureCosmetics, { variant: 1 }],
  [Names.WaitingRv, { variant: 1 }],
  [Names.FeatureAchievements, { variant: 1 }],
  [Names.FeatureSuggestedMatches, { variant: 1 }],
  [Names.FeatureDailyGoals, { variant: 1 }],
  [Names.CreateAccountInSettings, { variant: 1 }],
  [Names.HighCpmInterstitials, { variant: 1 }],
  [Names.HighCpmRewardedVideos, { variant: 1 }],
  [Names.HighCPMRouletteRV, { variant: 1 }],
  [Names.IdfaBackgroundPrompt, { variant: 1 }],
  [Names.FeatureDuelJourney, { variant: 1 }],
  [Names.DuelJourneyAdoption, { variant: 1 }],
  [Names.FeatureUnlocks, { variant: 2 }],
  [Names.RouletteDefaultRv, { variant: 1 }],
  [Names.RouletteMatchPrompt, { variant: 2 }],
  [Names.HighCpmDeluxe, { variant: 1 }],
]);

/** Undefined for an experiment that still runs. */
export function getStableVariant(key: string, installDate: Date): number | undefined {
  const entry = stable.get(key);
  if (!entry) return undefined;
  // Without `since` the bound is the epoch, so later installs get the listed variant. For
  // TestExperiment an install on 2020-11-14 gets 0, and one at midnight UTC on the 15th already
  // gets 1.
  return installDate >= new Date(entry.since ?? 0) ? entry.variant : 0;
}
