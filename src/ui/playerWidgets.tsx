/*
 * Connects the player's state to the pill and badges that draw it. The components read
 * playerChanges while rendering, which makes them render again when it changes, and then ask the
 * player or the level service for the current values. The jump of a pill takes a path of its own,
 * through the wallet's listener.
 */
import { useEffect, useRef, useState } from "preact/hooks";
import { services } from "../core/services";
import { KnownETs } from "../schema/knownTemplates";
import { gameState } from "../simulation/gameState";
import { playerChanges } from "../simulation/playerChanges";
import { onResourceChanged } from "../simulation/wallet";
import { formatCountdownShort } from "./duration";
import { gameNow } from "./gameClock";
import { CollectionBadge, LevelBadge } from "./levelBadges";
import { resourceKind } from "./resourceIcons";
import { WalletPill, type WalletPillProps } from "./WalletPill";

interface ResourceWidgetProps extends Pick<WalletPillProps, "showPlus" | "compact" | "onclick"> {
  etid: number;
}

/** What the player owns of a resource, and when the first unit of it expires. */
export function ResourceWidget({ etid, ...look }: ResourceWidgetProps) {
  // Looks idle, but this read is the subscription; without it the pill would keep its old count.
  playerChanges.value;
  const { player } = gameState;
  const { firstExpiration } = player.getExpiringResourceValue(etid, new Date(gameNow.peek()));
  // Only a wallet with something that expires looks at the clock.
  const now = firstExpiration ? gameNow.value : gameNow.peek();
  // Count and countdown use the same moment, so they cannot disagree about whether a unit has
  // expired.
  const count = player.getResourceValueWithExpiring(etid, new Date(now));
  return (
    <WalletPill
      kind={resourceKind(etid, "coin")}
      count={count}
      countdown={firstExpiration ? formatCountdownShort(firstExpiration.getTime() - now) : ""}
      bump={useBump(etid, count)}
      {...look}
    />
  );
}

/** True for a moment after the balance has changed. */
function useBump(etid: number, shown: number): boolean {
  const [bump, setBump] = useState(false);
  // The listener is set once per etid and would keep the number of that first render. Through the
  // ref it sees the one drawn last.
  const count = useRef(shown);
  count.current = shown;
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const stop = onResourceChanged(etid, (_, value) => {
      if (value === count.current) return;
      setBump(true);
      // A change during a jump prolongs it: the old timer must not end the new one early.
      clearTimeout(timer);
      timer = setTimeout(() => setBump(false), 250);
    });
    return () => {
      stop();
      clearTimeout(timer);
    };
  }, [etid]);
  return bump;
}

/**
 * Asks for the level while rendering, without checking isProvided, so the level service has to be
 * provided before this is first drawn.
 */
export function LevelWidget({ dark }: { dark?: boolean }) {
  playerChanges.value;
  return <LevelBadge level={services.levels.getPlayerLevel()} dark={dark} />;
}

export function CollectionLevelBadge({ claimableCount = 0 }: { claimableCount?: number }) {
  playerChanges.value;
  const level = gameState.player.getWalletBalance(KnownETs.CollectionLevel);
  return <CollectionBadge level={level} claimableCount={claimableCount} />;
}
