import { signal } from "@preact/signals";
import { services } from "../../core/services";
import { runtime } from "../../platform/runtime";
import { createAchievementNotificationSeenCommand } from "../commands";
import type { AchievementInfo } from "./achievementRecords";

export interface AchievementToast {
  etid: number;
  name: string;
  description: string;
  tierIndex: number;
  /** 0 for an achievement that no group deals out. */
  groupEtid: number;
  score: number;
  goalScore: number;
  /** The goal isn't reached: there is nothing that the player has now seen. */
  isProgressOnly?: boolean;
}

export const AUTO_DISMISS_MS = 4000;
const GAP_MS = 300;
/** Layers follow one another, and between two of them a toast would only flash up. */
const CALM_MS = 1000;
const READ_AFTER_MS = 2000;

/** What the player hears of their achievements: one toast after the other. */
class AchievementNotificationStore {
  private queue: AchievementToast[] = [];
  private readonly shown = signal<AchievementToast | null>(null);
  private timer?: ReturnType<typeof setTimeout>;
  private shownAt = 0;
  private holds = 0;

  get current(): AchievementToast | null {
    return this.shown.value;
  }

  enqueue(toast: AchievementToast): void {
    this.queue.push(toast);
    if (!this.shown.peek()) this.showNext();
  }

  enqueueProgress(toast: AchievementToast): void {
    this.enqueue({ ...toast, isProgressOnly: true });
  }

  /** Adds the achievements whose goals the player has reached and not yet heard of. */
  checkAndEnqueue(): void {
    for (const info of services.achievements.getNotifications()) {
      const isComing = [this.shown.peek(), ...this.queue].some((toast) => toast?.etid === info.etid);
      if (!isComing) this.enqueue(toastOf(info));
    }
  }

  /** Nothing more is told until shortly after the end of something, which this returns. */
  holdBack(): () => void {
    this.holds++;
    const letGo = () => {
      this.holds--;
      if (!this.shown.peek()) this.showNext();
    };
    return () => setTimeout(letGo, CALM_MS);
  }

  /** Ends a toast before its time. It comes again unless it was there long enough to be read. */
  breakOff(): void {
    const toast = this.shown.peek();
    if (toast && runtime.monotonic() - this.shownAt < READ_AFTER_MS) {
      this.queue.unshift(toast);
      this.shown.value = null;
    }
    this.dismiss();
  }

  showNext(): void {
    clearTimeout(this.timer);
    if (this.holds > 0) return;
    this.queue = this.queue.filter(isStillTrue);
    this.shown.value = this.queue.shift() ?? null;
    this.shownAt = runtime.monotonic();
    if (this.shown.peek()) this.timer = setTimeout(() => this.dismiss(), AUTO_DISMISS_MS);
  }

  dismiss(): void {
    clearTimeout(this.timer);
    const toast = this.shown.peek();
    this.shown.value = null;
    if (toast && !toast.isProgressOnly) {
      services.simulation.enqueue(createAchievementNotificationSeenCommand(toast.etid)).catch(() => {});
    }
    this.timer = setTimeout(() => this.showNext(), GAP_MS);
  }
}

export const achievementNotifications = new AchievementNotificationStore();

/** Not once the reward is claimed, or what was scored is gone. */
function isStillTrue({ etid, tierIndex, score }: AchievementToast): boolean {
  const state = services.achievements.getAchievementState(etid);
  return !state || (state.tierIndex === tierIndex && state.score >= score);
}

/** An achievement as it stands now. */
export function toastOf({ etid, groupEtid }: AchievementInfo): AchievementToast {
  const { achievements } = services;
  const state = achievements.getAchievementState(etid);
  return {
    etid,
    name: achievements.getAchievementName(etid),
    description: achievements.getAchievementDescription(etid),
    tierIndex: state?.tierIndex ?? 0,
    groupEtid,
    score: state?.score ?? 0,
    goalScore: achievements.getGoalScore(etid),
  };
}
