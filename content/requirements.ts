/*
 * Builds the conditions that features, shop items and tutorial scripts carry. Each is plain data:
 * a type, in some cases a subject, and usually a comparison with a number; nothing is evaluated
 * here. Conditions with a parameter are functions, while the fixed ones are constants shared by
 * all importers, so derive a new object instead of changing one. Groups nest other conditions, and
 * `opens` wraps a list of them for a feature.
 */
import {
  type FeatureComponent,
  RequirementCheckType as Is,
  type Requirement as RequirementMessage,
  RequirementType as Type,
} from "../src/schema/generated/game_pb";
import { id, type TemplateName } from "./ids";
import type { Data } from "./templates";

export type Requirement = Data<RequirementMessage>;

/** Matches to the end, the scripted first one included. */
export const gamesPlayed = (atLeast: number): Requirement => ({
  requirementType: Type.GamesCompletedRequirement,
  checkType: Is.GreaterThanOrEqualTo,
  checkAmount: atLeast,
});

/**
 * The exact complement of `gamesPlayed` for the same number: with 20 this holds up to 19 games,
 * the other from 20 on.
 */
export const fewerGamesThan = (games: number): Requirement => ({
  requirementType: Type.GamesCompletedRequirement,
  checkType: Is.LessThan,
  checkAmount: games,
});

export const never: Requirement = { requirementType: Type.Unachieveable };

export const counter = (checkSubject: string, atLeast: number): Requirement => ({
  requirementType: Type.CounterRequirement,
  checkSubject,
  checkType: Is.GreaterThanOrEqualTo,
  checkAmount: atLeast,
});

export const counterBelow = (checkSubject: string, checkAmount: number): Requirement => ({
  requirementType: Type.CounterRequirement,
  checkSubject,
  checkType: Is.LessThan,
  checkAmount,
});

/** The 24 hours after the player has come. */
export const isFirstDay: Requirement = {
  requirementType: Type.DaysSinceInstallRequirement,
  checkType: Is.EqualTo,
  checkAmount: 0,
};

/** Besides those that everybody has. */
export const diceOwned = (exactly: number): Requirement => ({
  requirementType: Type.MaxTilesRequirement,
  checkType: Is.EqualTo,
  checkAmount: exactly,
});

/**
 * The resource is named by its id in `checkSubjectId`, not by a string in `checkSubject` as in the
 * other conditions.
 */
export const collectionLevel = (atLeast: number): Requirement => ({
  requirementType: Type.ResourceRequirement,
  checkSubjectId: id("e_resource_collection_level"),
  checkType: Is.GreaterThanOrEqualTo,
  checkAmount: atLeast,
});

export const featureOpen = (feature: TemplateName): Requirement => ({
  requirementType: Type.FeatureUnlockedRequirement,
  checkSubject: feature,
  checkType: Is.EqualTo,
  checkAmount: 1,
});

export const flagNotSet = (checkSubject: string): Requirement => ({
  requirementType: Type.FlagRequirement,
  checkSubject,
  checkType: Is.EqualTo,
  checkAmount: 0,
});

export const platform = (checkSubject: "ios" | "android"): Requirement => ({
  requirementType: Type.PlatformRequirement,
  checkSubject,
  checkType: Is.EqualTo,
  checkAmount: 1,
});

export const adsAreOff: Requirement = {
  requirementType: Type.AdFreeMinutesRequirement,
  checkType: Is.GreaterThan,
  checkAmount: 0,
};

/**
 * Keeps the amount 0 and replaces only the comparison, so it holds at exactly 0 minutes. The
 * override must stand after the spread, or `GreaterThan` would win.
 */
export const adsAreOn: Requirement = { ...adsAreOff, checkType: Is.EqualTo };

export const journeyRuns: Requirement = {
  requirementType: Type.DuelJourneyEventActiveRequirement,
  checkType: Is.EqualTo,
  checkAmount: 1,
};

/**
 * A closed list, so that a misspelt experiment fails to compile instead of becoming a condition on
 * an unknown subject.
 */
type Experiment = "shots_per_turn" | "shot_direct";

export const variant = (checkSubject: Experiment, checkAmount: number): Requirement => ({
  requirementType: Type.ExperimentVariantRequirement,
  checkSubject,
  checkType: Is.EqualTo,
  checkAmount,
});

export const notVariant = (experiment: Experiment, value: number): Requirement => ({
  ...variant(experiment, value),
  checkType: Is.NotEqualTo,
});

/**
 * Takes the group type first and the members later, which gives the three groups below one shape.
 * It must stand above them, and they above `onPhones`, because these constants are computed while
 * the module loads.
 */
const together =
  (requirementType: Type) =>
  (...subRequirements: Requirement[]): Requirement => ({
    requirementType,
    subRequirements,
    checkType: Is.EqualTo,
    checkAmount: 1,
  });

export const anyOf = together(Type.OrRequirement);
export const allOf = together(Type.AndRequirement);
export const noneOf = together(Type.NotRequirement);

/** Nowhere else are there videos to watch. */
export const onPhones = anyOf(platform("ios"), platform("android"));

/**
 * The subject is a count in the player's history; one is enough, since the check is for more than
 * 0.
 */
const hasSeen = (checkSubject: string): Requirement => ({
  requirementType: Type.PlayerHistoryRequirement,
  checkSubject,
  checkType: Is.GreaterThan,
  checkAmount: 0,
});

export const hasSeenAd = hasSeen("AdsSeen");
export const hasSeenVideo = hasSeen("RvsSeen");

/** A feature that opens once all of these hold; without any it is always open. */
export const opens = (...unlock: Requirement[]): Data<FeatureComponent> => ({
  requirements: { unlock },
});
