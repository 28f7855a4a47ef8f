/*
 * Draws one event with its prize, its standings and its reward tiers, and asks for fresh standings
 * on mounting and again when the player joins or the event ends. Each render reads the events
 * service anew, and the busy state of the refresh tells standings still loading from standings
 * that are empty. The service answers through one callback slot, which this view fills while it is
 * mounted in order to scroll.
 */
import { useLayoutEffect } from "preact/hooks";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import type { EventInstance } from "../../live/events/eventRecords";
import { checkAndShowLevelUp } from "../../live/prompts/levelUp";
import { isMe } from "../../live/social/leaderboard";
import { Button } from "../../ui/Button";
import { Card } from "../../ui/Card";
import { presentChest } from "../../ui/presentChest";
import { useBusy } from "../../ui/useBusy";
import { useCurrentInView } from "../../ui/useCurrentInView";
import styles from "./EventsPage.module.css";
import { EventHead, type EventHeadProps, EventLeaderboardRow, EventRewardTiers } from "./eventParts";

const text = (key: string) => Loc.get("Events", key);

/** One event, and how everybody stands in it. */
export function EventDetail(props: Omit<EventHeadProps, "isRegistered">) {
  const { events } = services;
  const { uniqueId, configuration, hasEnded } = props.event;
  const isRegistered = events.isRegisteredForEvent(uniqueId);
  const hasPrize = events.hasUnclaimedPrize(props.event);
  const members = events.getLeaderboard(uniqueId)?.members ?? [];
  const refresh = useBusy();
  // A negative final rank counts as undecided. While the refresh still runs with such a rank the
  // claim button stays hidden, even if a prize is already reported.
  const isBeingDecided = refresh.busy && events.getFinalRank(uniqueId) < 0;
  const [list, showMe] = useCurrentInView<HTMLDivElement>(100);
  /** A prize stands at the top, and comes first. */
  const showPlace = () => {
    // Asked again at the moment of the call, because the effect may have stored this function
    // several renders ago and hasPrize would be as old as that.
    if (!events.hasUnclaimedPrize(props.event)) showMe();
    else list.current?.scrollIntoView({ behavior: "smooth" });
  };
  // The callback is in place before the refresh starts, so an update that arrives during the
  // refresh finds it. The event's id is not a dependency: EventsPage keys its page by that id, so
  // another event mounts a new view.
  useLayoutEffect(() => {
    events.onLeaderboardUpdated = showPlace;
    refresh.run(() => events.refreshLeaderboard(uniqueId));
    return () => {
      events.onLeaderboardUpdated = null;
    };
  }, [isRegistered, hasEnded]);
  return (
    <div ref={list} class={styles.list}>
      <Card>
        <EventHead {...props} isRegistered={isRegistered} />
        {hasPrize && !isBeingDecided && (
          <Button
            look="primary"
            class={styles.prize}
            wide
            busy="auto"
            onClick={() =>
              claimPrize(props.event).catch((error) => Log.Warn(`[EventsPage] claim failed: ${error}`))
            }
          >
            {text("event_claim_reward_button")}
          </Button>
        )}
      </Card>
      <h2>{text("event_leaderboard_title")}</h2>
      {members.length === 0 && (
        <p class={styles.message} role="status">
          {text(refresh.busy ? "event_leaderboard_loading" : "event_leaderboard_empty")}
        </p>
      )}
      {members.map((member) => (
        <EventLeaderboardRow key={member.playerId} {...member} isMe={isMe(member)} />
      ))}
      <EventRewardTiers tiers={configuration.rewards.prizeTiers} />
    </div>
  );
}

/** What the player has won is theirs, and lies in a chest. */
async function claimPrize({ uniqueId }: EventInstance): Promise<void> {
  const { rewardTier, grants } = await services.events.claimEventReward(uniqueId);
  // Without a tier or grants there is nothing to put in a chest, so the level-up check is skipped
  // too. A rejected claim does not get this far and ends in the button's catch.
  if (!rewardTier || grants.length === 0) return;
  await presentChest(rewardTier.chestType, grants);
  await checkAndShowLevelUp();
}
