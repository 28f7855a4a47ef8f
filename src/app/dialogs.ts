/*
 * Pairs the stores and queues of requests with the dialogs that answer them. DialogHosts draws a
 * host for each pair, which waits for the first request, then mounts the dialog and leaves the
 * later ones to it. Each dialog has its own dynamic import, so listing it here doesn't load its
 * code. The name beside the import has to be that of the module's export, for lazy picks the
 * component by it. The hosts use the dialog as their key, so each lazy component may stand here
 * only once. The shop isn't listed, since DialogHosts treats it separately.
 */
import type { RequestQueue, RequestStore } from "../core/requestStore";
import * as requests from "../live/dialogRequests";
import { genericRewardsStore, noVideoStore, simulatedAdStore } from "../monetization/dialogRequests";
import { type LazyComponent, lazy } from "./lazy";

// biome-ignore lint/suspicious/noExplicitAny: whatever is asked for, the dialog itself answers
export type Requests = RequestStore<any, any> | RequestQueue<any, any>;

/** Each dialog of the game with the requests that it serves. */
export const dialogs: [requests: Requests, Dialog: LazyComponent<object>][] = [
  [
    requests.seasonEndStore,
    lazy(() => import("../screens/leagues/LeagueSeasonEndSequence"), "LeagueSeasonEndSequence"),
  ],
  [
    requests.leagueMatchRewardStore,
    lazy(() => import("../screens/leagues/LeagueMatchRewardSequence"), "LeagueMatchRewardSequence"),
  ],
  [
    requests.chestOverlayQueue,
    lazy(() => import("../screens/rewards/ChestOverlayDialog"), "ChestOverlayDialog"),
  ],
  [
    requests.collectionLevelStore,
    lazy(() => import("../screens/collection/CollectionLevelDialog"), "CollectionLevelDialog"),
  ],
  [
    requests.unlockTileSetStore,
    lazy(() => import("../screens/rewards/UnlockTileSetDialog"), "UnlockTileSetDialog"),
  ],
  [
    genericRewardsStore,
    lazy(() => import("../screens/rewards/GenericRewardsDialog"), "GenericRewardsDialog"),
  ],
  [requests.levelUpDialogStore, lazy(() => import("../screens/rewards/LevelUpDialog"), "LevelUpDialog")],
  [requests.prizeWheelStore, lazy(() => import("../screens/wheels/PrizeWheelDialog"), "PrizeWheelDialog")],
  [
    requests.infinitePrizeWheelStore,
    lazy(() => import("../screens/wheels/InfinitePrizeWheelDialog"), "InfinitePrizeWheelDialog"),
  ],
  [
    requests.iapPrizeWheelStore,
    lazy(() => import("../screens/wheels/IapPrizeWheelDialog"), "IapPrizeWheelDialog"),
  ],
  [simulatedAdStore, lazy(() => import("../screens/ads/SimulatedAdDialog"), "SimulatedAdDialog")],
  [noVideoStore, lazy(() => import("../screens/ads/NoVideoDialog"), "NoVideoDialog")],
  [
    requests.rateAppStore,
    lazy(() => import("../screens/rating/RateAppSoftPromptDialog"), "RateAppSoftPromptDialog"),
  ],
  [requests.freecashStore, lazy(() => import("../screens/offers/FreecashDialog"), "FreecashDialog")],
  [requests.ltoStore, lazy(() => import("../screens/offers/LTOPopupDialog"), "LTOPopupDialog")],
  [requests.noAdsStore, lazy(() => import("../screens/offers/NoAdsBundleDialog"), "NoAdsBundleDialog")],
  [
    requests.noAdsChoiceStore,
    lazy(() => import("../screens/offers/NoAdsChoicePromptDialog"), "NoAdsChoicePromptDialog"),
  ],
  [requests.settingsStore, lazy(() => import("../screens/settings/SettingsDialog"), "SettingsDialog")],
  [requests.leaveGuestStore, lazy(() => import("../screens/account/LeaveGuestDialog"), "LeaveGuestDialog")],
  [requests.profileStore, lazy(() => import("../screens/profile/ProfileDialog"), "ProfileDialog")],
  [
    requests.playerStatsStore,
    lazy(() => import("../screens/profile/PlayerStatsDialog"), "PlayerStatsDialog"),
  ],
];

/**
 * Brings the code of all dialogs at once without mounting any: a host still waits for its request.
 * Those already here return immediately. The promise rejects at the first failure, but the other
 * fetches go on, and a dialog that failed stays unfetched and is tried again when it is shown.
 */
export const fetchDialogs = () => Promise.all(dialogs.map(([, Dialog]) => Dialog.fetch()));
