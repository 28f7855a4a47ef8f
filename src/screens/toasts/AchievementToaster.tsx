import type { RefObject } from "preact";
import { useEffect, useLayoutEffect, useRef, useState } from "preact/hooks";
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
const MARGIN = 6;

/** Tells of achievements at the upper edge of every page. */
export function AchievementToaster() {
  const toast = achievementNotifications.current;
  return toast && <Toast key={toast} toast={toast} />;
}

function Toast({ toast }: { toast: AchievementToast }) {
  const { name, description, groupEtid, score, goalScore } = toast;
  const ref = useRef<HTMLButtonElement>(null);
  const top = useFreePlace(ref);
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
      style={{ translate: `0 ${top}px` }}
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

/** How far down the toast has to move so as to hide no button and no result, also when the page changes under it. */
function useFreePlace(ref: RefObject<HTMLElement | null>): number {
  const [top, setTop] = useState(0);
  useLayoutEffect(() => {
    const look = () => setTop(findFreePlace(ref.current!));
    look();
    const timer = setInterval(look, LOOK_MS);
    return () => clearInterval(timer);
  }, []);
  return top;
}

function findFreePlace(toast: HTMLElement): number {
  const { offsetLeft: left, offsetTop: highest, offsetWidth: width, offsetHeight: height } = toast;
  const inTheWay = [...document.querySelectorAll("button, a, input, [data-no-toast]")]
    .filter((thing) => thing !== toast && isUppermost(thing, toast))
    .map((thing) => thing.getBoundingClientRect())
    .filter((thing) => thing.left < left + width && thing.right > left)
    .sort((a, b) => a.bottom - b.bottom);
  let top = highest;
  for (const thing of inTheWay) {
    if (thing.top < top + height && thing.bottom > top) top = thing.bottom + MARGIN;
  }
  return top + height < innerHeight ? top - highest : 0;
}

/** Nothing but the toast lies over it. */
function isUppermost(thing: Element, toast: Element): boolean {
  const { left, top, width, height } = thing.getBoundingClientRect();
  const [uppermost] = document
    .elementsFromPoint(left + width / 2, top + height / 2)
    .filter((element) => !toast.contains(element));
  return uppermost !== undefined && thing.contains(uppermost);
}
