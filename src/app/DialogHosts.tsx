import { useSignal } from "@preact/signals";
import { useEffect, useRef } from "preact/hooks";
import type { RequestQueue, RequestStore } from "../core/requestStore";
import * as requests from "../live/dialogRequests";
import { useDialogRequest } from "../screens/common/useDialogRequest";
import { AchievementToaster } from "../screens/toasts/AchievementToaster";
import { place, switchTab } from "./navigation";
import { findScreen } from "./screens";

// biome-ignore lint/suspicious/noExplicitAny: whatever is asked for, the dialog itself answers
type Requests = RequestStore<any, any> | RequestQueue<any, any>;

/** Each dialog of the game with the requests that it serves. */
const dialogs: [name: string, requests: Requests][] = [
  ["LeagueSeasonEndSequence", requests.seasonEndStore],
  ["LeagueMatchRewardSequence", requests.leagueMatchRewardStore],
  ["ChestOverlayDialog", requests.chestOverlayQueue],
  ["CollectionLevelDialog", requests.collectionLevelStore],
  ["UnlockTileSetDialog", requests.unlockTileSetStore],
  ["GenericRewardsDialog", requests.genericRewardsStore],
  ["LevelUpDialog", requests.levelUpDialogStore],
  ["PrizeWheelDialog", requests.prizeWheelStore],
  ["InfinitePrizeWheelDialog", requests.infinitePrizeWheelStore],
  ["IapPrizeWheelDialog", requests.iapPrizeWheelStore],
  ["SimulatedAdDialog", requests.simulatedAdStore],
  ["RateAppSoftPromptDialog", requests.rateAppStore],
  ["FreecashDialog", requests.freecashStore],
  ["LTOPopupDialog", requests.ltoStore],
  ["NoAdsBundleDialog", requests.noAdsStore],
  ["NoAdsChoicePromptDialog", requests.noAdsChoiceStore],
  ["SettingsDialog", requests.settingsStore],
  ["ProfileDialog", requests.profileStore],
  ["PlayerStatsDialog", requests.playerStatsStore],
];

const isWaiting = (requests: Requests) =>
  "isEmpty" in requests ? !requests.isEmpty : requests.get() !== null;

/** Fetches the dialog when it is first asked for. From then on it serves its requests itself. */
function hostOf([name, requests]: (typeof dialogs)[number]) {
  const Dialog = findScreen(name);
  if (!Dialog) return () => declineAll(requests);
  return function Host() {
    const isAsked = useSignal(isWaiting(requests));
    useEffect(() => {
      if (isAsked.value) return;
      return requests.on(() => {
        isAsked.value = true;
      });
    }, [isAsked.value]);
    return isAsked.value ? <Dialog /> : null;
  };
}

/** Nobody waits for a dialog that isn't built yet. */
function declineAll(requests: Requests): null {
  const decline = () => {
    const request = "take" in requests ? requests.take() : requests.get();
    request?.resolve(false);
  };
  useEffect(() => requests.on(decline), []);
  return null;
}

/** The shop is a tab. Over a match or the duel journey, which cover the tabs, it is laid as a page of its own. */
function ShopHost() {
  const { request, answer } = useDialogRequest(requests.shopStore);
  const close = () => answer({ didPurchase: false });
  const isTabCovered = place.match.value !== null || place.isDuelJourneyOpen.value;
  const isOpen = request !== null && isTabCovered;
  const wasOpened = useRef(false);
  wasOpened.current ||= isOpen;
  useEffect(() => {
    if (!request || isTabCovered) return;
    switchTab("shop");
    close();
  }, [request, isTabCovered]);
  return ShopOverlayDialog && wasOpened.current ? <ShopOverlayDialog open={isOpen} onclose={close} /> : null;
}

const ShopOverlayDialog = findScreen("ShopOverlayDialog");
const hosts = dialogs.map(hostOf);

/** What may lie over every page of the game. */
export const DialogHosts = () => (
  <>
    <AchievementToaster />
    {hosts.map((Host, index) => (
      <Host key={dialogs[index]![0]} />
    ))}
    <ShopHost />
  </>
);
