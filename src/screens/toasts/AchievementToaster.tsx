/*
 * Shows the current achievement toast and lets a tap send it away. Which toast is current is up to
 * `achievementNotifications`: a tap starts the leaving look, and the dismissal follows when that
 * is over. Each toast plays its sound once on arrival and then fills its bar. Meanwhile `useRoom`
 * keeps measuring where on the page it may lie.
 */
import { useEffect, useLayoutEffect, useState } from "preact/hooks";
import { SfxId } from "../../core/sound/sfxId";
import { Loc } from "../../core/texts/loc";
import {
  type AchievementToast,
  achievementNotifications,
} from "../../simulation/progression/achievementNotifications";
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
  // The toast object itself is the key, so a new one mounts afresh, with an empty bar and no
  // leaving state, and the timers of the old one are cleared.
  return <div role="status">{toast && <Toast key={toast} toast={toast} />}</div>;
}

function Toast({ toast }: { toast: AchievementToast }) {
  const { name, description, groupEtid, score, goalScore } = toast;
  const room = useRoom();
  const [isFilled, setFilled] = useState(false);
  const [isLeaving, setLeaving] = useState(false);
  useEffect(() => {
    playSfx(SfxId.CharmingAchievement);
    impact();
    // The bar is drawn at 0 first, so that the later change to `score` can be seen.
    const timer = setTimeout(() => setFilled(true), FILL_AFTER_MS);
    return () => clearTimeout(timer);
  }, []);
  useEffect(() => {
    if (!isLeaving) return;
    // If the toast goes before this is due, the cleanup keeps it from dismissing the next one.
    const timer = setTimeout(() => achievementNotifications.dismiss(), LEAVE_MS);
    return () => clearTimeout(timer);
  }, [isLeaving]);
  return (
    <div class={styles.room} style={room}>
      <button
        type="button"
        class={`${styles.toast} ${isLeaving ? styles.leaving : ""}`}
        onClick={() => {
          setLeaving(true);
          guardPresses();
        }}
      >
        <img src="/assets/currency/trophy_league.png" alt="🏆" width={40} height={40} />
        <span class={styles.text}>
          <small>{Loc.get("Achievements", `notification_${groupEtid ? "daily_task" : "achievement"}`)}</small>
          <b>{description || name}</b>
          <ProgressBar
            of=""
            value={isFilled ? score : 0}
            max={goalScore}
            label={`${score}/${goalScore}`}
            color="brass"
          />
        </span>
      </button>
    </div>
  );
}

/**
 * A page that has something at its upper edge marks with `data-toast-room` where toasts may lie instead: they begin at its
 * top, and are no wider. The page may change under them.
 */
function useRoom(): string | undefined {
  const [place, setPlace] = useState<string>();
  useLayoutEffect(() => {
    const look = () => {
      const room = [...document.querySelectorAll("[data-toast-room]")].at(-1)?.getBoundingClientRect();
      // The right inset counts from the window's edge: in a window 390 wide, a room from 10 to 380
      // with its top at 60 gives `60px 10px auto 10px`. Without a marked place there is no inline
      // style.
      setPlace(room && `inset: ${room.top}px ${innerWidth - room.right}px auto ${room.left}px`);
    };
    look();
    const timer = setInterval(look, LOOK_MS);
    return () => clearInterval(timer);
  }, []);
  return place;
}
