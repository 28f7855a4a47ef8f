/*
 * Maps requirement types to functions that read the matching value from the player, from a service
 * or from the device. The requirement says which item is meant, by name or by id, and the result
 * goes back to RequirementManager, which turns it into a number and compares it with
 * `checkAmount`. A type without an entry here is tried there as a logical operator and otherwise
 * counts as 0. Entries may throw while a service is not there yet, since the manager catches that
 * and takes 0.
 */
import { services } from "../core/services";
import { Loc } from "../core/texts/loc";
import { DAY_MS, MINUTE_MS } from "../core/timeUnits";
import { type Requirement, RequirementType as Type } from "../schema/generated/game_pb";
import { getDeviceInfo } from "./deviceInfo";
import type { Player } from "./player";

/**
 * A boolean becomes 1 or 0 in the manager, so a yes-or-no requirement is normally written with a
 * `checkAmount` of 1, or of 0 for its opposite.
 */
type Value = (requirement: Requirement, player: Player, time: Date) => number | boolean;

/** What each kind of requirement looks at. Those that ask other requirements are answered by the manager. */
export const requirementValues: { [type: number]: Value | undefined } = {
  // The time is handed on because amounts that expire count too: 10 in the wallet and two more
  // that run out later make 12.
  [Type.ResourceRequirement]: ({ checkSubjectId }, player, time) =>
    player.getResourceValueWithExpiring(checkSubjectId, time),
  [Type.CounterRequirement]: ({ checkSubject }, player) => player.getCounter(checkSubject),
  [Type.FlagRequirement]: ({ checkSubject }, player) => player.checkFlag(checkSubject),
  [Type.PlayerHistoryRequirement]: ({ checkSubject }, player) => player.getHistoryValue(checkSubject),

  // Play
  [Type.GamesStartedRequirement]: (_, { proto }) => proto.playerStats?.gamesStarted ?? 0,
  [Type.GamesCompletedRequirement]: (_, { proto }) => proto.playerStats?.gamesPlayed ?? 0,
  [Type.SecondsPlayedRequirement]: (_, { proto }) => proto.playerStats?.secondsPlayed ?? 0,
  [Type.TotalTurnsRequirement]: (_, player) => player.turnsCompleted,
  [Type.AverageDailyTurnsCompletedRequirement]: (_, player) => player.getAverageDailyTurns(),
  [Type.TotalLevelsCompletedRequirement]: (_, player) => player.totalLevelsCompleted,
  // An id of 0 is what an unset protobuf field holds, so it is passed on as no id at all.
  [Type.XpLevelRequirement]: ({ checkSubjectId }) =>
    services.levels.getPlayerLevel(checkSubjectId || undefined),
  // Gives 0, 1 or 2: how many of the two thresholds the daily count has passed. Reaching a
  // threshold exactly is not enough.
  [Type.EngagementLevelRequirement]: (_, { proto }) =>
    [services.ugc.engagementThresholdMedium, services.ugc.engagementThresholdHigh].filter(
      (threshold) => proto.dailyLevelsCompleted > threshold,
    ).length,
  // The key is the subject's name, or else the name that belongs to the id. Without a key or a
  // stored value the result is 0.
  [Type.EngagementModValueRequirement]: ({ checkSubject, checkSubjectId }, { proto }) => {
    const key = checkSubject || services.content.resolveEntityName(checkSubjectId);
    // Rounded to a whole number, so that it can meet a whole `checkAmount`: 1.5 counts as 2.
    return Math.round((key && proto.engagementModValues[key]) || 0);
  },
  [Type.SessionCountRequirement]: (_, { proto }) => proto.playerHistory?.sessionCount ?? 0,
  [Type.SessionSecondsRequirement]: (_, player) => player.sessionSeconds,
  [Type.IttSessionSecondsRequirement]: (_, player) => player.sessionSeconds,
  // Having an entry is what counts, even if the tile's state is empty.
  [Type.OwnsTileRequirement]: ({ checkSubjectId }, { cosmeticsState }) =>
    cosmeticsState?.tileStates[checkSubjectId] !== undefined,
  [Type.MaxTilesRequirement]: (_, { cosmeticsState }) => Object.keys(cosmeticsState?.tileStates ?? {}).length,
  [Type.UxScriptCompleteRequirement]: ({ checkSubject }) => services.ftue.isScriptComplete(checkSubject),

  // Purchases and ads
  [Type.PremiumAccountRequirement]: (_, { proto }) =>
    proto.gratisAccount || (proto.subscriptions?.activeSubscriptions.length ?? 0) > 0,
  [Type.LifetimeSpendRequirement]: (_, player) =>
    player.lifetimeSpendCents + player.lifetimeSpendSubscriptionCents,
  [Type.AverageAdCpmRequirement]: ({ checkSubject }, player) => player.getAverageCPM(checkSubject),
  // Whole minutes that are left: 119 seconds give 1, and a time already past gives 0 instead of a
  // negative number.
  [Type.AdFreeMinutesRequirement]: (_, player) =>
    Math.max(0, Math.floor((player.adFreeUntilMs - services.time.nowMs) / MINUTE_MS)),

  // Time
  [Type.UnixTimestampRequirement]: (_, __, time) => Math.floor(time.getTime() / 1000),
  [Type.InstallDateRequirement]: (_, { installDate }) => Math.floor(installDate.getTime() / 1000),
  // Counts full spans of 24 hours since the install, not calendar days: after two and a half days
  // the value is 2.
  [Type.DaysSinceInstallRequirement]: (_, { installDate }, time) =>
    Math.floor((time.getTime() - installDate.getTime()) / DAY_MS),

  // Live operations
  [Type.EventActiveRequirement]: ({ checkSubjectId }) => services.events.isRunning(checkSubjectId),
  [Type.DuelJourneyEventActiveRequirement]: () => services.duelJourney.isRunning,
  [Type.LeagueTierRequirement]: ({ checkSubject }) => services.league.currentLeague === checkSubject,
  [Type.ExperimentVariantRequirement]: ({ checkSubject }) => services.experiments.getVariant(checkSubject, 0),

  // Device and account
  [Type.PlatformRequirement]: ({ checkSubject }) => services.userAccount.platform === checkSubject,
  [Type.ReleaseBuildRequirement]: () => true,
  // The subject lists languages in one text, and the current one is looked for within it: "de,en"
  // holds for "en".
  [Type.LocaleRequirement]: ({ checkSubject }) => checkSubject.includes(Loc.language),
  [Type.EnglishRequirement]: () => Loc.language === "en",
  // Upper and lower case don't matter, and the subject need only be the beginning of the
  // campaign's name. The check for an empty campaign is needed because an empty subject would
  // otherwise match a player who came from no campaign.
  [Type.InstallCampaignRequirement]: ({ checkSubject }) => {
    const campaign = services.adjust.installCampaign.toLowerCase();
    return campaign !== "" && campaign.startsWith(checkSubject.toLowerCase());
  },
  // No account tells its country or the network it was installed from: the first is then open to all.
  [Type.CountryCodeRequirement]: () => true,
  // Counts as 0, so a requirement that asks for 1 fails and one that asks for 0 holds.
  [Type.InstallNetworkRequirement]: () => false,
  // One full name from the list must match, whatever its case. The single subject serves when the
  // list is empty. Without device info `model` is undefined, which equals no name.
  [Type.DeviceModelRequirement]: ({ checkSubjects, checkSubject }) => {
    const model = getDeviceInfo()?.model.toLowerCase();
    const models = checkSubjects.length > 0 ? checkSubjects : [checkSubject];
    return models.some((name) => name.toLowerCase() === model);
  },
  [Type.OSNameRequirement]: ({ checkSubject }) => getDeviceInfo()?.osName === checkSubject.toLowerCase(),
  // 2048 stands in where the device doesn't tell its memory.
  [Type.RamRequirement]: () => getDeviceInfo()?.ramMB ?? 2048,
};
