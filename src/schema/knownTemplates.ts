/** The templates that code addresses itself. Content must give them exactly these names and ids. */
const templates = [
  ["Coins", "e_resource_coin", 167195],
  ["Star", "e_resource_star", 167196],
  ["Smarts", "e_resource_smarts", 167197],
  ["PremiumCurrency", "e_resource_premium_currency", 166264],
  ["CoinSpray", "e_resource_coin_spray", 167198],
  ["LetterSpray", "e_resource_letter_spray", 167199],
  ["Bullseye", "e_resource_bullseye", 167200],
  ["LetterReveal", "e_resource_letter_reveal", 167201],
  ["Xp", "e_resource_xp", 166269],
  ["Decorate", "e_resource_decorate", 167202],
  ["TestRegen", "e_resource_test_regen", 166267],
  ["Swap", "e_resource_swap", 166265],
  ["CollectionLevel", "e_resource_collection_level", 166263],
  ["TileUpgrade", "e_resource_tile_upgrade", 166268], // the coins shown on screen
  ["FeaturePrizeWheel", "e_feature_prize_wheel", 166028],
  ["FeaturePrizeWheelIap", "e_feature_prize_wheel_iap", 166029],
  ["DefaultPrizeWheel", "e_prize_wheel_default", 166257],
  ["PrizeWheelGameFinished", "e_prize_wheel_game_finish", 166258],
  ["PrizeWheelVariantNormal", "e_prize_wheel_variant_normal", 166262],
  ["PrizeWheelVariantHighCpm", "e_prize_wheel_variant_higcpm", 167203],
  ["PrizeWheelIapNonPayer", "e_prize_wheel_iap_non_payer", 166259],
  ["PrizeWheelIapPayer", "e_prize_wheel_iap_payer", 166260],
  ["FeatureFacebookConnect", "e_feature_facebook_connect", 166011],
  ["FeatureAppleConnect", "e_feature_apple_connect", 166000],
  ["FeatureGoogleConnect", "e_feature_google_connect", 166016],
  ["FeatureCosmetics", "e_feature_cosmetics", 166002],
  ["FeatureEvents", "e_feature_events", 166010],
  ["FeatureDuelJourney", "e_feature_duel_journey", 166007],
  ["FeatureTurnProgressChest", "e_feature_turn_progress_chest", 166310],
  ["FeatureTurnProgressChestShots2", "e_feature_turn_progress_chest_shots2", 167357],
  ["FeatureLto", "e_feature_lto", 166022],
  ["FeatureNoAdsPill", "e_feature_no_ads_pill", 166025],
  ["FeatureNoAdsActivePill", "e_feature_no_ads_active_pill", 166024],
  ["FeatureDicePill", "e_feature_dice_pill", 166006],
  ["FeatureLeaguesPill", "e_feature_leagues_pill", 166020],
  ["FeatureLeagues", "e_feature_leagues", 166019],
  ["FeatureTurnRv", "e_feature_turn_rv", 166049],
  ["FeatureLocalization", "e_feature_localization", 166021],
  ["FeatureAchievements", "e_feature_achievements", 165995],
  ["FeatureSuggestedMatches", "e_feature_suggested_matches", 166046],
  ["FeatureFreecash", "e_feature_freecash", 166015],
  ["FeatureRateApp", "e_feature_rate_app", 166036],
  ["FeaturePushNotifications", "e_feature_push_notifications", 166032],
  ["FeatureLeagueBooster", "e_feature_league_booster", 166018],
  ["FtueLeagueIntro", "e_ftue_league_intro", 166316],
  ["GlobalTuning", "e_global_tuning", 166297],
  ["CollectionLevelTuning", "e_collection_level_tuning", 166295],
  ["MatchTuningDuelJourney", "e_match_tuning_duel_journey", 166245],
  ["MatchTuningClassic", "e_match_tuning_classic", 166243],
  ["MatchTuningMain", "e_match_tuning_main", 167175],
  ["BotDifficultyDjVeryHard", "e_bot_difficulty_dj_very_hard", 165858],
  ["BotDifficultyDefault", "e_bot_difficulty_default", 165854],
  ["ShopMain", "e_shop_main", 166271],
  ["LobbyPills", "e_lobby_pills", 166300],
  ["LootTurnsChestGold", "e_loot_turns_chest_gold", 166219],
  ["IapRemoveAds02", "e_iap_remove_ads_02", 166062],
  ["IapRemoveAds03", "e_iap_remove_ads_03", 166063],
  ["IapBasicBundle02", "e_iap_basic_bundle_02", 166055],
  ["FeatureShopGemRv", "e_feature_shop_gem_rv", 167304],
  ["KorvaneDirectHit", "e_achievement_korvane_direct_hit", 167187],
  ["KorvaneFirstStrike", "e_achievement_korvane_first_strike", 167188],
  ["KorvaneFlawlessVictor", "e_achievement_korvane_flawless_victor", 167189],
  ["KorvanePyrrhicVictor", "e_achievement_korvane_pyrrhic_victor", 167190],
  ["KorvaneSinkTheFleet", "e_achievement_korvane_sink_the_fleet", 167191],
  ["KorvaneDailyDirectHit", "e_achievement_korvane_daily_direct_hit", 167184],
  ["KorvaneDailyFirstStrike", "e_achievement_korvane_daily_first_strike", 167185],
  ["KorvaneDailySinkShips", "e_achievement_korvane_daily_sink_ships", 167186],
  ["KorvaneFtueIntro", "e_ftue_korvane_welcome", 167193],
  ["BotTuningTurnsVariant1", "e_bot_tuning_turns_variant1", 167265],
  ["BotTuningTurnsVariant1Shots2", "e_bot_tuning_turns_variant1_shots2", 167268],
  ["BotTuningTurnsVariant1ShotsChain", "e_bot_tuning_turns_variant1_shots_chain", 167305],
] as const;

/**
 * One row of the table as a type: the union of all rows, each a readonly tuple such as ["Coins",
 * "e_resource_coin", 167195]. This rests on the "as const" above, without which the rows would be
 * plain arrays of strings and numbers and the names would be lost to the compiler. The position in
 * a row carries the meaning, here and in the lookups below: code name, template name, id. A new
 * row therefore reaches the types and both lookups by itself.
 */
type Template = (typeof templates)[number];
/**
 * The middle column as a union of literals, so a parameter of this type takes "e_resource_coin"
 * and a misspelt name doesn't compile. ET_NAME_TO_ID is looser: it takes any string as its key,
 * and a name that is not in the table gives undefined at run time.
 */
export type KnownTemplateName = Template[1];

/** Template ids by the name code uses. */
export const KnownETs = Object.fromEntries(templates.map(([codeName, , id]) => [codeName, id])) as {
  /**
   * Object.fromEntries only promises some string keys, so the cast brings the code names back:
   * KnownETs.Coins compiles, an unlisted name doesn't. The values are typed as number, not as the
   * literal ids. If two rows shared a code name, the later id would silently win; schema.test.ts
   * counts 71 different ids and would fail, and that count has to be raised with each new row.
   */
  readonly [CodeName in Template[0]]: number;
};

/** Template ids by template name. */
export const ET_NAME_TO_ID: Readonly<Record<string, number>> = Object.fromEntries(
  templates.map(([, name, id]) => [name, id]),
);

/** All of them in order, not the resources alone. */
export function resourceEntries(): [name: string, id: number][] {
  // The order is that of the table, since string keys that are not integers keep the order of
  // insertion: ["e_resource_coin", 167195] comes first. The fourteen resources stand at the front,
  // followed by features, prize wheels and the rest, so a caller who wants resources alone has to
  // pick them by their prefix. Each call builds a new array with new pairs, which the caller may
  // sort or change without touching the lookup.
  return Object.entries(ET_NAME_TO_ID);
}
