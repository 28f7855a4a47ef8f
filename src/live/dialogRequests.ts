import { signal } from "@preact/signals";
import { shared } from "../core/once";
import { createRequestQueue, createRequestStore } from "../core/requestStore";
import { Stats, StatsAction, StatsProp } from "../core/stats/stats";
import type { RewardGrantView } from "../monetization/dialogRequests";
import type { LeagueReward } from "./leagues/leagueRecords";
import type { LimitedTimeOffer } from "./offers/ltoManager";

// The dialogs that logic asks for: for each its store, which the dialog serves, and the function that asks. The
// promise settles when the dialog closes. A request that a newer one replaces ends as if the player had declined.

/** The parts of one dice skin that a chest held. */
export interface TilePartDisplay {
  tileEtid: number;
  tileName: string;
  partsGranted: number;
  partsOwnedAfter: number;
  partsNeeded: number;
  unlocked: boolean;
  // Empty where the skin has none.
  thumbUrl: string;
  textureUrl: string;
  bodyColor: string;
  dotsColor: string;
}

export interface ChestRequest {
  chestType: string;
  grants: RewardGrantView[];
  tilePartGrants: TilePartDisplay[];
}

/** Chests wait for each other. */
export const chestOverlayQueue = createRequestQueue<ChestRequest, void>();
export const showChestOverlay = (
  chestType: string,
  grants: RewardGrantView[],
  tilePartGrants: TilePartDisplay[] = [],
) => chestOverlayQueue.show({ chestType, grants, tilePartGrants });

interface LevelUpRequest {
  levelConfigEtid: number;
  /** Counted from 1. */
  newLevel: number;
  grants: RewardGrantView[];
}

export const levelUpDialogStore = createRequestStore<LevelUpRequest, void>(undefined);
export const showLevelUpDialog = (levelConfigEtid: number, newLevel: number, grants: RewardGrantView[]) =>
  levelUpDialogStore.show({ levelConfigEtid, newLevel, grants });

interface CollectionLevelRequest {
  /** How the player came there, as analytics name it. */
  source: string;
  /** By how much the level has just grown. */
  collectionIncrease: number;
}

export const collectionLevelStore = createRequestStore<CollectionLevelRequest, void>(undefined);
export function showCollectionLevelDialog(source: string, collectionIncrease = 0): Promise<void> {
  Stats.Count(StatsAction.collection_dialog_viewed, { [StatsProp.source]: source });
  return collectionLevelStore.show({ source, collectionIncrease });
}

/** A set of dice has just opened. */
export const unlockTileSetStore = createRequestStore<{ tileSetEtid: number }, void>(undefined);
export const showUnlockTileSetDialog = (tileSetEtid: number) => unlockTileSetStore.show({ tileSetEtid });

/** Answers true when the player has seen all of it. */
export const seasonEndStore = createRequestStore<{ reward: LeagueReward }, boolean>(false);
export const showLeagueSeasonEnd = (reward: LeagueReward) => seasonEndStore.show({ reward });

/** The league after a match that brought the player these points. */
export const leagueMatchRewardStore = createRequestStore<{ earnedPoints: number }, void>(undefined);
export const showLeagueMatchReward = (earnedPoints: number) => leagueMatchRewardStore.show({ earnedPoints });

export const settingsStore = createRequestStore<object, void>(undefined);
export const showSettings = () => settingsStore.show({});

/** How a guest who has played goes on, whose game another account would leave behind. */
export const leaveGuestStore = createRequestStore<object, "logIn" | "signUp" | "stay">("stay");

/** Release builds have no such menu. */
export const isDeveloperMenuOpen = signal(false);
export const showDeveloperMenu = () => {
  isDeveloperMenuOpen.value = true;
};

/** The player's name and face, to be changed. */
export const profileStore = createRequestStore<object, void>(undefined);
export const showProfile = () => profileStore.show({});

export const playerStatsStore = createRequestStore<object, void>(undefined);
export const showPlayerStats = () => playerStatsStore.show({});

/** Answers whether the player rated the game or wrote to us. */
export const rateAppStore = createRequestStore<object, boolean>(false);
export const showRateApp = () => rateAppStore.show({});

/** Answers whether the player went to sign up. */
export const freecashStore = createRequestStore<{ fromShop: boolean }, boolean>(false);
export const showFreecash = (fromShop = false) => freecashStore.show({ fromShop });

// Wheels answer whether the player spun them, the infinite one whether they paid.

interface WheelRequest {
  etid: number;
  /** Why a video is shown, as ads report it. */
  source: string;
}

interface VideoWheelRequest extends WheelRequest {
  /** Closing it without a spin is counted. */
  shouldShowAbandonWarning: boolean;
  isShopWheel: boolean;
}

type WheelOptions<Request extends WheelRequest> = Pick<Request, "etid"> & Partial<Request>;

const usualWheel = { source: "prize_wheel" };
const usualVideoWheel = { ...usualWheel, shouldShowAbandonWarning: false, isShopWheel: false };

export interface PrizeWheelRequest extends VideoWheelRequest {
  variant: "standard" | "deluxe" | "gameFinished";
}

export const prizeWheelStore = createRequestStore<PrizeWheelRequest, boolean>(false);
export const showPrizeWheelDialog = (
  options: WheelOptions<PrizeWheelRequest> & Pick<PrizeWheelRequest, "variant">,
) => prizeWheelStore.show({ ...usualVideoWheel, ...options });

export const infinitePrizeWheelStore = createRequestStore<VideoWheelRequest, boolean>(false);
export const showInfinitePrizeWheelDialog = (options: WheelOptions<VideoWheelRequest>) =>
  infinitePrizeWheelStore.show({ ...usualVideoWheel, ...options });

export const iapPrizeWheelStore = createRequestStore<WheelRequest, boolean>(false);
export const showIapPrizeWheelDialog = (options: WheelOptions<WheelRequest>) =>
  iapPrizeWheelStore.show({ ...usualWheel, ...options });

export enum ShoppingContext {
  Default = "default",
  PremiumCurrency = "premium_currency",
  Coins = "coins",
  OutOfResources = "oor",
}

export const shopStore = createRequestStore<{ context: ShoppingContext }, { didPurchase: boolean }>({
  didPurchase: false,
});
export const openShopDialog = shared((context: ShoppingContext = ShoppingContext.Default) =>
  shopStore.show({ context }),
);

// Offers answer whether the player bought.

export const ltoStore = createRequestStore<{ ltoInfo: LimitedTimeOffer }, boolean>(false);
export const showLTODialog = (ltoInfo: LimitedTimeOffer) => ltoStore.show({ ltoInfo });

export const noAdsStore = createRequestStore<object, boolean>(false);
export const showNoAdsDialog = () => noAdsStore.show({});

export const noAdsChoiceStore = createRequestStore<object, boolean>(false);
export const showNoAdsChoicePromptDialog = () => noAdsChoiceStore.show({});
