/*
 * Wraps a list in a scroll area and turns a downward pull at its top into a refresh. A touch
 * passes through begin, pull and release, which share the starting height and the distance shown.
 * While a refresh runs, the indicator keeps a fixed height and new pulls are ignored.
 */
import type { ComponentChildren } from "preact";
import { useRef, useState } from "preact/hooks";
import { useScrollArea } from "../../ui/ScrollArea";
import { useBusy } from "../../ui/useBusy";
import styles from "./PullToRefresh.module.css";

interface PullToRefreshProps {
  onRefresh: () => Promise<void>;
  children: ComponentChildren;
}

/** The indicator follows the finger by less than half, to no more than its limit. */
const FOLLOWING = 0.4;
/**
 * Reached after 300 pixels of finger travel, as 300 × 0.4 = 120.
 */
const LONGEST = 120;
/**
 * The distance shown, not the finger's way: 70 takes 175 pixels of travel.
 */
const ENOUGH = 70;

/** A list that scrolls, and loads anew when it is pulled down. */
export function PullToRefresh({ onRefresh, children }: PullToRefreshProps) {
  const scroller = useRef<HTMLDivElement>(null);
  const start = useRef<number | null>(null);
  const [distance, setDistance] = useState(0);
  const refresh = useBusy();

  useScrollArea(scroller);

  const isAtTop = () => scroller.current!.scrollTop <= 0;
  const begin = ({ touches }: TouchEvent) => {
    // Null means that this touch is no pull, and it stays so until the next touch begins, even if
    // the list reaches its top meanwhile.
    start.current = refresh.busy || !isAtTop() ? null : touches[0]!.clientY;
  };
  const pull = ({ touches }: TouchEvent) => {
    if (start.current === null) return;
    // Once the list has scrolled away from its top the way counts as 0, and so does an upward
    // move.
    const way = isAtTop() ? touches[0]!.clientY - start.current : 0;
    setDistance(Math.min(Math.max(way, 0) * FOLLOWING, LONGEST));
  };
  const release = () => {
    start.current = null;
    setDistance(0);
    // Still the distance of the last render: the reset above takes effect only with the next one.
    if (distance >= ENOUGH) refresh.run(onRefresh);
  };
  return (
    <div class={styles.frame}>
      <div
        ref={scroller}
        class={styles.scroller}
        onTouchStart={begin}
        onTouchMove={pull}
        onTouchEnd={release}
        onTouchCancel={release}
      >
        <div>
          <div
            class={`${styles.indicator} ${refresh.busy ? styles.refreshing : ""}`}
            style={{
              height: `${refresh.busy ? 48 : distance}px`,
              transition: distance > 0 ? "none" : undefined,
            }}
          >
            <svg
              viewBox="0 0 24 24"
              width="24"
              height="24"
              aria-hidden="true"
              style={{ opacity: refresh.busy ? 1 : distance / ENOUGH, rotate: `${distance * 3}deg` }}
            >
              <path d="M21 12a9 9 0 1 1-3-6.700" />
            </svg>
          </div>
          {children}
        </div>
      </div>
    </div>
  );
}
