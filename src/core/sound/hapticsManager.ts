/*
 * Passes requests for haptic feedback on to the platform unless the player has muted them. Every
 * kind goes through `give`, which looks at the mute when the request is made and lets no failure
 * reach the caller.
 */
import { device } from "../../platform/device";
import { haptics, ImpactStyle, NotificationType } from "../../platform/haptics";
import { Log } from "../log";

export { ImpactStyle, NotificationType };

declare module "../services" {
  interface Services {
    haptics: HapticsManager;
  }
}

/** What the player feels in their hand. */
export class HapticsManager {
  private silenced = false;
  /** Only phones do it. */
  readonly isNative = device.isNative;

  get muted(): boolean {
    return this.silenced;
  }
  set muted(muted: boolean) {
    this.silenced = muted;
    Log.Info(`[HapticsManager] muted = ${muted}`);
  }

  toggleMute(): boolean {
    // Goes through the setter, so that this change is logged too.
    this.muted = !this.muted;
    return this.muted;
  }

  impact(style: ImpactStyle = ImpactStyle.Medium): void {
    this.give(() => haptics.impact(style));
  }

  notification(type: NotificationType = NotificationType.Success): void {
    this.give(() => haptics.notification(type));
  }

  vibrate(milliseconds = 300): void {
    this.give(() => haptics.vibrate(milliseconds));
  }

  selectionStart(): void {
    this.give(haptics.selectionStart);
  }

  selectionChanged(): void {
    this.give(haptics.selectionChanged);
  }

  selectionEnd(): void {
    this.give(haptics.selectionEnd);
  }

  /**
   * Takes a function, not a promise, so that nothing starts while muted. Nobody waits for the
   * result, so a failure is swallowed here; otherwise it would surface as an unhandled rejection.
   */
  private give(feedback: () => Promise<void>): void {
    if (!this.silenced) feedback().catch(() => {});
  }
}
