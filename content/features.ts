import { type AdTuningComponent, SuggestedMatchStat } from "../src/schema/generated/game_pb";
import { between, gems } from "./grants";
import { id, type TemplateName } from "./ids";
import {
  adsAreOff,
  adsAreOn,
  gamesPlayed,
  hasSeenAd,
  isFirstDay,
  never,
  opens,
  platform,
} from "./requirements";
import type { Data, Templates } from "./templates";

const hour = 3600;

/**
 * A prompt that the game opens by itself, at most once in this many hours and never on the player's first day. Each has
 * its own minute after the start, or they would all come at once.
 */
export const promptEvery = (hours: number, minute: number): Data<AdTuningComponent> => ({
  isForced: true,
  secondsBetweenForce: hours * hour,
  minSecondsSinceAppStart: minute * 60,
  altSeconds: [{ requirements: [isFirstDay], minSecondsSinceAppStart: 24 * hour }],
});

const slot = (...features: TemplateName[]) => ({ featureEtids: features.map(id) });

/** In the order in which a player meets them: at first one new thing for each match, then one every few days. */
export const features: Templates = {
  e_feature_localization: { feature: opens() },
  e_feature_suggested_matches: {
    feature: opens(),
    suggestedMatches: {
      numActiveGames: 3,
      stats: [
        SuggestedMatchStat.SuggestedMatchStat_WinRate,
        SuggestedMatchStat.SuggestedMatchStat_HighestWinStreak,
      ],
    },
  },
  e_feature_shop_gem_rv: {
    feature: opens(),
    shopGemRv: {
      normalRvGrant: between(5, 10, gems),
      highCpmRvGrant: between(10, 20, gems),
      cooldownSeconds: 4 * hour,
    },
  },
  e_feature_achievements: { feature: opens(gamesPlayed(1)) },
  e_feature_cosmetics: { feature: opens(gamesPlayed(2)) },
  e_feature_dice_pill: { feature: opens(gamesPlayed(2)) },
  e_feature_turn_rv: { feature: opens(gamesPlayed(3)) },
  e_feature_leagues: { feature: opens(gamesPlayed(4)) },
  e_feature_leagues_pill: { feature: opens(gamesPlayed(4)) },
  e_feature_league_booster: {
    feature: opens(gamesPlayed(4)),
    leagueBooster: {
      tiers: [{ multiplierPercent: 20 }, { multiplierPercent: 50 }, { multiplierPercent: 100 }],
    },
  },
  e_feature_events: { feature: opens(gamesPlayed(8)) },
  e_feature_rate_app: { feature: opens(gamesPlayed(10)), adTuning: promptEvery(30 * 24, 6) },
  e_feature_lto: { feature: opens(gamesPlayed(12)), adTuning: promptEvery(24, 12) },
  e_feature_duel_journey: { feature: opens(gamesPlayed(15)) },

  e_feature_no_ads_pill: { feature: opens(hasSeenAd, adsAreOn) },
  e_feature_no_ads_active_pill: { feature: opens(adsAreOff) },
  e_lobby_pills: {
    lobbyPills: {
      upperLeft: slot("e_feature_lto"),
      lowerLeft: slot("e_feature_no_ads_active_pill", "e_feature_no_ads_pill"),
      upperRight: slot("e_feature_leagues_pill"),
      lowerRight: slot("e_feature_dice_pill"),
    },
  },

  e_feature_apple_connect: { feature: opens(platform("ios")) },
  // These wait for a partner or for an account with one.
  e_feature_facebook_connect: { feature: opens(never) },
  e_feature_google_connect: { feature: opens(never) },
  e_feature_freecash: { feature: opens(never) },
  e_feature_prize_wheel_iap: { feature: opens(never) },
  // Its prompt in the lobby has nothing to show.
  e_feature_push_notifications: { feature: opens(never) },
};
