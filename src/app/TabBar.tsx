/*
 * Draws one button for each entry of tabs, in the order of its keys. A press on an open tab
 * switches the place, which all the buttons read to know whether they are active; on a locked tab
 * it shows a short explanation instead. That explanation is state of the single button, so two
 * locked tabs can explain themselves at once.
 */
import { useSignal } from "@preact/signals";
import { useEffect } from "preact/hooks";
import { Loc } from "../core/texts/loc";
import { playerChanges } from "../simulation/playerChanges";
import { Button } from "../ui/Button";
import { FtueHighlightable } from "../ui/FtueHighlightable";
import { Icon } from "../ui/icons";
import { CountBubble } from "../ui/marks";
import { place, switchTab, type Tab, tutorialNames } from "./navigation";
import styles from "./TabBar.module.css";
import { isTabOpen, tabs } from "./tabs";

const TOOLTIP_MS = 2000;

export const TabBar = () => (
  <nav class={styles.bar}>
    {(Object.keys(tabs) as Tab[]).map((tab) => (
      <TabButton key={tab} tab={tab} />
    ))}
  </nav>
);

function TabButton({ tab }: { tab: Tab }) {
  // Read only to subscribe: the lock and the count come from plain function calls, and this draws
  // them anew when the player changes.
  playerChanges.value;
  const { label, icon, count } = tabs[tab];
  const isActive = place.tab.value === tab;
  const isOpen = isTabOpen(tabs[tab]);
  // With 3 waiting, an open tab shows 3 until the player is there, then 0. Locked tabs and those
  // without a count show 0.
  const waiting = isOpen && !isActive ? (count?.() ?? 0) : 0;
  const isExplained = useSignal(false);
  // Pressing again while the text shows sets true to true, which is no change, so the timer runs
  // on from the first press.
  useEffect(() => {
    if (!isExplained.value) return;
    const timer = setTimeout(() => {
      isExplained.value = false;
    }, TOOLTIP_MS);
    return () => clearTimeout(timer);
  }, [isExplained.value]);

  const press = () => {
    // Asked anew, for the tab may have opened since it was drawn. A locked button is only
    // aria-disabled, so its presses still arrive here.
    if (isTabOpen(tabs[tab])) switchTab(tab);
    else isExplained.value = true;
  };
  return (
    <FtueHighlightable highlightKey={tutorialNames[tab]} class={styles.place}>
      <Button
        look="plain"
        class={styles.tab}
        data-name={label()}
        aria-label={waiting > 0 ? `${label()} (${waiting})` : label()}
        aria-current={isActive ? "page" : undefined}
        aria-disabled={!isOpen}
        data-back={(tab === "home" && !isActive) || undefined}
        onClick={press}
      >
        <span class={styles.icon}>
          <Icon name={icon} size={30} />
          <CountBubble count={waiting} />
        </span>
      </Button>
      <div role="status">
        {isExplained.value && <p class={styles.tooltip}>{Loc.get("App", "coming_soon")}</p>}
      </div>
    </FtueHighlightable>
  );
}
