import type { RefObject } from "preact";
import { useEffect, useLayoutEffect, useRef, useState } from "preact/hooks";
import { SfxId } from "../../core/sound/sfxId";
import { Loc } from "../../core/texts/loc";
import {
  type AchievementToast,
  achievementNotifications,
} from "../../simulation/progression/achievementNotifications";
import { topLayer } from "../../ui/modal";
import { ProgressBar } from "../../ui/ProgressBar";
import { impact, playSfx } from "../../ui/pressFeedback";
import { guardPresses } from "../../ui/pressGuard";
import styles from "./AchievementToaster.module.css";

const FILL_AFTER_MS = 350;
const LEAVE_MS = 300;
const LOOK_MS = 250;

/** Tells of achievements at the upper edge of every page. */
export function AchievementToaster() {
  const toast = achievementNotifications.current;
  return toast && <Toast key={toast} toast={toast} />;
}

function Toast({ toast }: { toast: AchievementToast }) {
  const { name, description, groupEtid, score, goalScore } = toast;
  const ref = useRef<HTMLButtonElement>(null);
  const translate = useRoom(ref);
  const [isFilled, setFilled] = useState(false);
  const [isLeaving, setLeaving] = useState(false);
  useEffect(() => {
    playSfx(SfxId.CharmingAchievement);
    impact();
    const timer = setTimeout(() => setFilled(true), FILL_AFTER_MS);
    return () => clearTimeout(timer);
  }, []);
  useEffect(() => {
    if (!isLeaving) return;
    const timer = setTimeout(() => achievementNotifications.dismiss(), LEAVE_MS);
    return () => clearTimeout(timer);
  }, [isLeaving]);
  return (
    <button
      ref={ref}
      type="button"
      style={{ translate }}
      class={`${styles.toast} ${isLeaving ? styles.leaving : ""}`}
      onClick={() => {
        setLeaving(true);
        guardPresses();
      }}
    >
      <img src="/assets/currency/trophy_league.png" alt="🏆" width={40} height={40} />
      <span class={styles.text} role="status">
        <small>{Loc.get("Achievements", `notification_${groupEtid ? "daily_task" : "achievement"}`)}</small>
        <b>{description || name}</b>
        <ProgressBar
          of={description || name}
          value={isFilled ? score : 0}
          max={goalScore}
          label={`${score}/${goalScore}`}
          color="brass"
        />
      </span>
    </button>
  );
}

/**
 * A page that has something at its upper edge marks with `data-toast-room` where a toast may lie instead. The page may
 * change under it.
 */
function useRoom(ref: RefObject<HTMLElement | null>): string | undefined {
  const [translate, setTranslate] = useState<string>();
  useLayoutEffect(() => {
    const look = () => {
      const room = [...topLayer().querySelectorAll("[data-toast-room]")].at(-1)?.getBoundingClientRect();
      if (!room) return setTranslate(undefined);
      const { offsetLeft, offsetTop, offsetWidth } = ref.current!;
      const left = room.left + (room.width - offsetWidth) / 2;
      setTranslate(`${left - offsetLeft}px ${room.top - offsetTop}px`);
    };
    look();
    const timer = setInterval(look, LOOK_MS);
    return () => clearInterval(timer);
  }, []);
  return translate;
}
