/*
 * Draws the running tutorial step over the page and turns taps on it into tutorial events. The
 * active driver says what to highlight and say; a look in each animation frame turns the
 * highlights into holes and arrows, from which the dark layer, the arrows and the speech bubble
 * are drawn. A tap on the dark or on the continue button is told to the tutorial, which may then
 * move to its next action. Dark and speech outlast their end by a short fade, so both remember
 * what they showed last. While the dark is up it also governs the keyboard focus.
 */
import { useSignal } from "@preact/signals";
import { type ComponentChildren, createPortal } from "preact";
import { useEffect, useLayoutEffect, useRef } from "preact/hooks";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { runtime } from "../../platform/runtime";
import { Button } from "../../ui/Button";
import { Captain, captainPicture } from "../../ui/Captain";
import { isPlayedByKey } from "../../ui/lastPress";
import { useLingering } from "../../ui/modal";
import { guardPresses } from "../../ui/pressGuard";
import type { Rect } from "../events";
import { touchedAt } from "../hud/tapOn";
import styles from "./FtueOverlay.module.css";
import { type Arrow, cutOut, findSpots, noSpots } from "./highlights";
import { narratorPoses, type Speech } from "./speech";

const FADE_MS = 150;
/** The second of two quick taps isn't meant for the message that has come in between. */
const DOUBLE_TAP_MS = 400;

/** Over everything while a tutorial script runs: it dims what is not to be tapped, points at the rest and speaks. */
export function FtueOverlay() {
  const { ftue } = services;
  const driver = ftue.isScriptActive ? ftue.activeDriver : null;
  const { holes, arrows, areCovered } = useSpots(driver !== null);
  // Loads the narrator's poses ahead, so that a later message needn't wait for its picture.
  useEffect(() => {
    if (driver) for (const pose of Object.values(narratorPoses)) new Image().src = captainPicture(pose);
  }, [driver]);
  // While a dialog covers the highlights nothing is said either.
  const speech = (!areCovered && driver?.speech) || null;
  // In a window 390 wide, a hole from 250 to 350 has its middle at 300, right of 195, so the
  // speech goes to the left.
  const pointsRight = holes.some(({ x, width }) => x + width / 2 > innerWidth / 2);
  const shownAt = useRef(0);
  // In a layout effect, so that the time is taken before the new message can be seen or tapped.
  useLayoutEffect(() => {
    shownAt.current = runtime.monotonic();
  }, [driver?.currentAction]);
  const goOn = (button?: string) => {
    if (runtime.monotonic() - shownAt.current < DOUBLE_TAP_MS) return;
    // Taken before the events are sent, as they can move the script on. The comparison below then
    // tells whether this tap did so.
    const before = driver?.currentAction;
    services.ftueEvents.emit({ type: "TapAnywhere" });
    if (button) services.ftueEvents.emit({ type: "ButtonClicked", id: button });
    if (ftue.activeDriver?.currentAction !== before) guardPresses();
  };
  // Without anything to tap the player would be locked in.
  const canGoOn = holes.length > 0 || speech?.hasContinueButton;
  return createPortal(
    <>
      <Backdrop
        holes={holes}
        opacity={driver?.showBackdrop && canGoOn ? driver.backdropOpacity : null}
        onTap={() => goOn()}
      />
      <Arrows arrows={arrows} />
      <div role="status">
        <SpeechBubble
          speech={speech?.text ? speech : null}
          side={pointsRight ? "left" : "right"}
          holes={holes}
          onContinue={() => goOn("TutorialButton")}
        />
      </div>
    </>,
    document.body,
  );
}

/** Looks each frame where the highlighted things are, for they move. */
function useSpots(isActive: boolean) {
  // Starts without spots, so nothing is highlighted until the first look.
  const spots = useSignal(noSpots);
  useEffect(() => {
    if (!isActive) return;
    const look = () => {
      const found = findSpots(services.ftue.activeDriver?.highlightElements ?? [], innerHeight);
      // Each look builds new objects, so they are compared by content; otherwise the overlay would
      // render again in every frame. `peek` reads the signal without subscribing to it.
      if (JSON.stringify(found) !== JSON.stringify(spots.peek())) spots.value = found;
    };
    // `frame` is renewed in each round, so the cleanup cancels the request that is pending and not
    // the first one.
    let frame = requestAnimationFrame(function follow() {
      look();
      frame = requestAnimationFrame(follow);
    });
    // Lets the tutorial have the spots looked up at once, without waiting for the next frame.
    services.ftue.flushElevation = look;
    return () => {
      cancelAnimationFrame(frame);
      services.ftue.flushElevation = null;
      // Otherwise the next script would begin with the holes of this one.
      spots.value = noSpots;
    };
  }, [isActive]);
  return spots.value;
}

interface BackdropProps {
  holes: readonly Rect[];
  /** None while everything is to be tapped. */
  opacity: number | null;
  onTap: () => void;
}

/** One layer for each hole, so that holes may overlap. */
function Backdrop({ holes, opacity, onTap }: BackdropProps) {
  const isShown = opacity !== null;
  // While the dark fades out its holes may be gone already. Keeping the last ones stops it from
  // closing over what was light.
  const lastHoles = useRef(holes);
  if (isShown) lastHoles.current = holes;
  // Has to stay above the early return, as hooks must run in every render.
  const ref = useLitFocus(isShown, holes);
  if (!useLingering(isShown, FADE_MS)) return null;
  const dark: ComponentChildren = (
    <button
      ref={ref}
      type="button"
      class={styles.dark}
      aria-label={Loc.get("PlatformGame", "rewards_tap_continue")}
      disabled={!isShown}
      onClick={onTap}
    />
  );
  // The holes [A, B] give a cut for B around a cut for A around the button. Each takes its own
  // hole away, so a point is dark only if it lies in none. Clipped parts take no taps either,
  // which lets them through to what is below.
  return (
    <div class={styles.backdrop} style={{ opacity: isShown ? opacity : 0 }}>
      {lastHoles.current.reduce(
        (inside, hole) => (
          <div class={styles.cut} style={{ clipPath: cutOut(hole) }}>
            {inside}
          </div>
        ),
        dark,
      )}
    </div>
  );
}

/**
 * What is too dark for a finger is so for the keyboard: it finds only what is light, and returns to where it was when
 * everything is light again.
 */
function useLitFocus(isShown: boolean, holes: readonly Rect[]) {
  const dark = useRef<HTMLButtonElement>(null);
  const before = useRef<HTMLElement>(null);
  // Buttons that Tab may reach, in document order. One counts as light when something other than
  // the dark is touched at its place.
  const findLit = () =>
    [...document.querySelectorAll<HTMLElement>("button:not(:disabled)")].filter((button) => {
      const touched = touchedAt(button);
      return button.tabIndex >= 0 && touched && touched !== dark.current;
    });
  // Runs whenever the focus moves and whenever the holes change. Focusing from here calls it
  // again, which ends because a light button, or the dark one with nothing better to offer, is
  // left as it is.
  const leaveDark = () => {
    const focused = document.activeElement as HTMLElement;
    const isNowhere = focused === document.body || focused === dark.current;
    if (!isNowhere && touchedAt(focused) !== dark.current) return;
    // Only a real element is remembered, so that the dark button never becomes the place to return
    // to.
    if (!isNowhere) before.current = focused;
    // Those who play by key get the first light button; others, or when there is none, the dark
    // button itself.
    const next = (isPlayedByKey() && findLit()[0]) || dark.current;
    if (next !== focused) next?.focus({ preventScroll: true });
  };
  useEffect(() => {
    if (!isShown) return;
    const move = (event: KeyboardEvent) => {
      if (event.key !== "Tab") return;
      event.preventDefault();
      const lit = findLit();
      const at = lit.indexOf(document.activeElement as HTMLElement);
      // With three light buttons, Tab goes from 2 to 0 and Shift+Tab from 0 to -1, the last. From
      // elsewhere, at -1, they lead to the first and the last. With none, `at` finds nothing and
      // the focus stays.
      lit.at(event.shiftKey ? Math.max(at, 0) - 1 : (at + 1) % lit.length)?.focus({ preventScroll: true });
    };
    document.addEventListener("focusin", leaveDark);
    document.addEventListener("keydown", move);
    return () => {
      // The listeners go first, or giving the focus back would call leaveDark once more.
      document.removeEventListener("focusin", leaveDark);
      document.removeEventListener("keydown", move);
      const focused = document.activeElement!;
      // A focus that the player has meanwhile put somewhere else is left there.
      const isLost = focused === document.body || focused.closest(`.${styles.backdrop}, .${styles.speech}`);
      if (isLost) before.current?.focus({ preventScroll: true });
      before.current = null;
    };
  }, [isShown]);
  // At once: a focus that moves later cuts off what screen readers have begun to say.
  useLayoutEffect(() => {
    // Also when only the holes have changed, for the focused element may have become dark by that.
    if (isShown) leaveDark();
  }, [isShown, holes]);
  return dark;
}

function Arrows({ arrows }: { arrows: readonly Arrow[] }) {
  const ref = useRef<HTMLDivElement>(null);
  useEffect(() => {
    window.__ftueNudgeArrow = () => {
      for (const arrow of ref.current!.children) {
        // `scale` is animated apart from `rotate`, so the arrow keeps its direction.
        arrow.animate({ scale: [1, 1.3, 1] }, { duration: 350, easing: "ease-in-out" });
      }
    };
    return () => {
      window.__ftueNudgeArrow = undefined;
    };
  }, []);
  return (
    <div ref={ref} class={styles.arrows}>
      {arrows.map(({ left, top, rotation }, index) => (
        <div key={index} style={{ left: `${left}px`, top: `${top}px`, rotate: `${rotation}deg` }}>
          <img src="/assets/common/ftue_arrow.svg" alt="" width={120} height={80} />
        </div>
      ))}
    </div>
  );
}

interface SpeechBubbleProps {
  speech: Speech | null;
  /** Where it hides nothing that it speaks of, should there be no room for both. */
  side: "left" | "right";
  holes: readonly Rect[];
  onContinue: () => void;
}

function SpeechBubble({ speech, side, holes, onContinue }: SpeechBubbleProps) {
  const ref = useRef<HTMLDivElement>(null);
  // What is shown while the bubble fades out. The side is kept too, since it would change as soon
  // as the holes are gone.
  const last = useRef({ speech, side });
  if (speech) last.current = { speech, side };
  useLayoutEffect(() => {
    if (!speech || !ref.current) return;
    const { left, top, right, bottom } = ref.current.getBoundingClientRect();
    // Covering an edge is allowed; only the middle of a hole counts.
    const hidesMiddle = ({ x, y, width, height }: Rect) =>
      left < x + width / 2 && x + width / 2 < right && top < y + height / 2 && y + height / 2 < bottom;
    // Once something to tap comes up behind it, it has been read.
    const isInTheWay = !speech.hasContinueButton && holes.some(hidesMiddle);
    // Hidden this way the bubble keeps its box, so it can still be measured and comes back when
    // the hole moves away.
    ref.current.style.visibility = isInTheWay ? "hidden" : "";
  }, [speech, holes]);
  // useLingering stands first so that it is called in every render. The second check holds until
  // there has been a first speech.
  if (!useLingering(speech !== null, FADE_MS) || !last.current.speech) return null;
  const { text, place, narrator, hasContinueButton, dice } = last.current.speech;
  return (
    <div
      ref={ref}
      class={`${styles.speech} ${styles[place]} ${styles[last.current.side]} ${speech ? "" : styles.leaving}`}
    >
      {narrator && <Captain pose={narrator} size={140} />}
      <div class={`${styles.bubble} ${narrator ? styles.spoken : ""}`}>
        <p>
          {text}
          {dice.length > 0 && (
            <span class="unseen">
              {" "}
              {dice.map((value) => Loc.get("Game", "die_value", { value })).join(", ")}
            </span>
          )}
        </p>
        {hasContinueButton && (
          <Button look="primary" onClick={onContinue}>
            {Loc.get("FTUE", "continue_button")}
          </Button>
        )}
      </div>
    </div>
  );
}
