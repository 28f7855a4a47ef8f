import { useSignal } from "@preact/signals";
import type { ComponentType } from "preact";
import { useEffect, useRef } from "preact/hooks";
import { shopStore } from "../live/dialogRequests";
import { AchievementToaster } from "../screens/toasts/AchievementToaster";
import { useDialogRequest } from "../ui/useDialogRequest";
import { dialogs, type Requests } from "./dialogs";
import { lazy } from "./lazy";
import { place, switchTab } from "./navigation";

const isWaiting = (requests: Requests) =>
  "isEmpty" in requests ? !requests.isEmpty : requests.get() !== null;

/** Fetches the dialog when it is first asked for. From then on it serves its requests itself. */
function Host({ requests, Dialog }: { requests: Requests; Dialog: ComponentType }) {
  const isAsked = useSignal(isWaiting(requests));
  useEffect(() => {
    if (isAsked.value) return;
    return requests.on(() => {
      isAsked.value = true;
    });
  }, [isAsked.value]);
  return isAsked.value ? <Dialog /> : null;
}

const ShopOverlayDialog = lazy(() => import("../screens/shop/ShopOverlayDialog"), "ShopOverlayDialog");

/** The shop is a tab. Over a match or the duel journey, which cover the tabs, it is laid as a page of its own. */
function ShopHost() {
  const { request, answer } = useDialogRequest(shopStore);
  // What was bought here isn't told: whoever needs gems counts them when the player presses again.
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
  return wasOpened.current ? <ShopOverlayDialog open={isOpen} onclose={close} /> : null;
}

/** What may lie over every page of the game. */
export const DialogHosts = () => (
  <>
    <AchievementToaster />
    {dialogs.map(([requests, Dialog]) => (
      <Host key={Dialog} requests={requests} Dialog={Dialog} />
    ))}
    <ShopHost />
  </>
);
