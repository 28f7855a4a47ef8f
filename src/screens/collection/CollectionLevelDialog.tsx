/*
 * Draws the collection level as a ladder with a rung for each reward, on a full-screen page that
 * is open as long as `ladderRequest` holds something. The ladder module owns the shown level and
 * the climb, and this code only reads those signals and passes claims and closing back to it.
 * `Ladder` works out the state of each rung from the shown level and the player's uncollected
 * thresholds, `Rung` frames it, and `Prize` picks the picture. The help dialog lies beside the
 * page and has its own signal.
 */
import { useSignal } from "@preact/signals";
import { useEffect, useLayoutEffect, useRef } from "preact/hooks";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { gameState } from "../../simulation/gameState";
import { playerChanges } from "../../simulation/playerChanges";
import type { CollectionReward } from "../../simulation/progression/collectionTrack";
import { Button } from "../../ui/Button";
import { getTileSetIcon, getTileSetName } from "../../ui/dice/tileSetLook";
import { useHighlight } from "../../ui/FtueHighlightable";
import { FullScreenPage } from "../../ui/FullScreenPage";
import { CollectionBadge } from "../../ui/levelBadges";
import { LockMark } from "../../ui/marks";
import { BackButton, HelpButton, PageHeader } from "../../ui/Page";
import { Chest, Picture } from "../../ui/Reward";
import { resourceIcon } from "../../ui/resourceIcons";
import { ScrollArea } from "../../ui/ScrollArea";
import { CollectionHelp } from "./CollectionHelp";
import styles from "./CollectionLevelDialog.module.css";
import {
  claimReward,
  climbing,
  closeLadder,
  heightOf,
  ladderRequest,
  shownLevel,
  takeLadderRequests,
} from "./collectionLadder";

const text = (key: string, values?: Record<string, number>) => Loc.get("Collection", key, values);

/** The way of the collection level, and what waits on it. */
export function CollectionLevelDialog() {
  // `takeLadderRequests` returns the function that stops it, which the effect calls when this
  // component goes.
  useEffect(takeLadderRequests, []);
  const isOpen = ladderRequest.value !== null;
  const isHelpOpen = useSignal(false);
  // Tied to `isOpen` alone, so the event goes out once for each opening and not on each render.
  // Closing the ladder takes the help with it, or the help would stay open by itself.
  useEffect(() => {
    if (isOpen) services.ftueEvents.emit({ type: "DialogOpened", id: "CollectionLevelDialog" });
    else isHelpOpen.value = false;
  }, [isOpen]);

  const openHelp = () => {
    services.ftueEvents.emit({ type: "ButtonClicked", id: "CollectionHelpButton" });
    isHelpOpen.value = true;
  };
  return (
    <>
      <FullScreenPage open={isOpen} label={text("collection_level_title")}>
        <PageHeader
          title={text("collection_level_title")}
          left={<BackButton onClick={closeLadder} />}
          right={
            <div ref={useHighlight<HTMLDivElement>(isOpen ? "CollectionHelpButton" : undefined)}>
              <HelpButton onClick={openHelp} />
            </div>
          }
        />
        <Ladder />
      </FullScreenPage>
      <CollectionHelp open={isHelpOpen} />
    </>
  );
}

function Ladder() {
  // Reading the signal makes the ladder render again when the player changes, for example after a
  // claim.
  playerChanges.value;
  const { collectionLevelThresholdsUncollected: uncollected } = gameState.player.proto;
  const level = shownLevel.value;
  const rewards = services.collectionLevel.collectionLevelUnlocks;
  // Rung n, counted from 0, stands at n + 0.5. With thresholds 4, 10 and 20, level 10 gives 1.5
  // and level 15, halfway to the next, gives 2.
  const height = heightOf(
    level,
    rewards.map((reward) => reward.collectionLevelThreshold),
  );
  // Goes by the shown level, so a rung stays locked until the climb has reached it. For the
  // uncollected ones the presence of the key counts, not its value.
  const stateOf = (rungLevel: number) => {
    if (rungLevel > level) return "locked";
    return rungLevel in uncollected ? "claimable" : "claimed";
  };
  // The first goal at or above the level, which relies on the rewards being in rising order. With
  // goals 4, 10 and 20, level 10 finds index 1, and level 25 finds -1, for which the last rung is
  // taken below.
  const next = rewards.findIndex((reward) => reward.collectionLevelThreshold >= level);
  const nextRung = useRef<HTMLLIElement>(null);
  // Runs once, before the first paint, so the ladder appears already scrolled. Later climbs and
  // claims don't move the view.
  useLayoutEffect(() => nextRung.current?.scrollIntoView({ block: "center" }), []);
  // The ladder gets the exact height, and the player's mark overrides it with a rounded one: 0.25
  // becomes 0, while 1.5 stays.
  return (
    <ScrollArea class={styles.view}>
      <div class={styles.ladder} style={{ "--rungs": rewards.length, "--height": height }}>
        <div class={styles.mast} />
        <ol>
          {rewards.map((reward, index) => (
            <li
              key={reward.collectionLevelThreshold}
              ref={index === (next === -1 ? rewards.length - 1 : next) ? nextRung : undefined}
              class={index % 2 === 0 ? styles.left : styles.right}
              style={{ "--index": index }}
            >
              <Rung reward={reward} state={stateOf(reward.collectionLevelThreshold)} />
            </li>
          ))}
        </ol>
        <div class={styles.player} style={{ "--height": standOf(height) }}>
          <CollectionBadge level={level} />
          {climbing.value > 0 && <span>{text("collection_level_increase", { amount: climbing.value })}</span>}
        </div>
      </div>
    </ScrollArea>
  );
}

/** The player stands on a goal that they have reached, or else between two, and hides the number of neither. */
const standOf = (height: number) => (height % 1 === 0.5 ? height : Math.round(height));

interface RungProps {
  reward: CollectionReward;
  state: "locked" | "claimable" | "claimed";
}

function Rung({ reward, state }: RungProps) {
  const { collectionLevelThreshold, tileSetUnlockEtid, chestType, grant } = reward;
  // Zero hides the count, as a tile set or a chest is shown by its picture alone.
  const amount = tileSetUnlockEtid > 0 || chestType ? 0 : grant.grantAmount;
  return (
    <>
      <b>{collectionLevelThreshold}</b>
      <div class={`${styles.reward} ${styles[state]} ${tileSetUnlockEtid > 0 ? styles.set : ""}`}>
        <div class={styles.card}>
          <Prize reward={reward} />
          {amount > 0 && <span class={styles.amount}>x{amount}</span>}
          {state === "locked" && <LockMark />}
          {state === "claimed" && (
            <img src="/assets/common/check.svg" alt={text("collection_level_claimed")} width={36} />
          )}
        </div>
        {state === "claimable" && (
          <Button look="primary" size="small" haptic="medium" onClick={() => claimReward(reward)}>
            {text("collection_level_claim")}
          </Button>
        )}
      </div>
    </>
  );
}

/**
 * The order matters: a tile set wins over a chest, and the grant's resource is what remains when
 * there is neither.
 */
function Prize({ reward: { tileSetUnlockEtid: set, chestType, grant } }: { reward: CollectionReward }) {
  if (set > 0) return <Picture src={getTileSetIcon(set)} name={getTileSetName(set)} size={64} />;
  if (chestType) return <Chest type={chestType} size={64} />;
  return <Picture src={resourceIcon(grant.grantSubjectId, "coin")} size={64} />;
}
