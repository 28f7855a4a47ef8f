import { useLayoutEffect } from "preact/hooks";
import { achievementNotifications } from "../simulation/progression/achievementNotifications";

/** While something is celebrated, or leaves no room beside its buttons, toasts wait. */
export function useWithoutToasts(isNow = true): void {
  useLayoutEffect(() => {
    if (!isNow) return;
    achievementNotifications.breakOff();
    return achievementNotifications.holdBack();
  }, [isNow]);
}
