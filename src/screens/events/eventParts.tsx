import { Loc } from "../../core/texts/loc";
import type { EventInstance } from "../../live/events/eventRecords";
import type { EventRewardTier } from "../../live/events/rewardTiers";
import type { LeaderboardMember } from "../../live/social/leaderboard";
import { Button } from "../../ui/Button";
import { Card } from "../../ui/Card";
import { LeaderboardRow } from "../../ui/LeaderboardRow";
import { Badge } from "../../ui/marks";
import { Chest } from "../../ui/Reward";
import { Countdown } from "../../ui/TimerBadge";
import styles from "./eventParts.module.css";

const text = (key: string, params?: Record<string, string | number>) => Loc.get("Events", key, params);

/** What a text says around its number. */
const labelOf = (key: string, placeholder: string) => text(key, { [placeholder]: "" }).trim();

const rankLabel = (position: number) => text("event_rank_label", { rank: position + 1 });

/** Of a text that the backend names. It may be newer than the game. */
const hasText = (key: string) => key !== "" && Loc.has("Events", key);

const titleOf = ({ templateName, configuration }: EventInstance) => {
  const { fullNameKey } = configuration.presentation;
  return hasText(fullNameKey) ? text(fullNameKey) : templateName;
};

/** Until the event starts, and then until it ends. */
const EventCountdown = ({ event }: { event: EventInstance }) => (
  <Countdown
    label={labelOf(event.hasStarted ? "event_time_remaining" : "event_time_to_start", "time")}
    until={(event.hasStarted ? event.endsOn : event.startsOn).getTime()}
  />
);

export interface EventHeadProps {
  event: EventInstance;
  isRegistered: boolean;
  /** In whichever event: the player joins one after the other. */
  registering: boolean;
  onRegister(event: EventInstance): void;
}

/** What it is and how long it takes, and the way in. */
export function EventHead({ event, isRegistered, registering, onRegister }: EventHeadProps) {
  const { hasStarted, hasEnded, configuration } = event;
  const { shortRulesKey } = configuration.presentation;
  return (
    <>
      <header class={styles.title}>
        <h3>{titleOf(event)}</h3>
        {isRegistered && <Badge tone="kelp">{text("event_registered_badge")}</Badge>}
      </header>
      {hasText(shortRulesKey) && (
        // The words are our own, and some are underlined.
        <p dangerouslySetInnerHTML={{ __html: text(shortRulesKey) }} />
      )}
      <footer class={styles.foot}>
        {hasEnded ? <Badge tone="plain">{text("timeleft_over")}</Badge> : <EventCountdown event={event} />}
        {hasStarted && !hasEnded && !isRegistered && (
          <Button look="primary" size="small" wide busy={registering} onClick={() => onRegister(event)}>
            {text("event_register_button")}
          </Button>
        )}
      </footer>
    </>
  );
}

/** An event in a list. All of it can be pressed. */
export const EventCard = ({
  onSelect,
  ...head
}: EventHeadProps & { onSelect(event: EventInstance): void }) => (
  <Card label={titleOf(head.event)} class={styles.card}>
    <Button
      look="plain"
      class={styles.cover}
      aria-label={titleOf(head.event)}
      onClick={() => onSelect(head.event)}
    />
    <EventHead {...head} />
  </Card>
);

export const EventLeaderboardRow = (props: LeaderboardMember & { isMe: boolean }) => (
  <LeaderboardRow {...props} place={rankLabel(props.rank)} unit={labelOf("event_score_label", "score")} />
);

/** Which places win, and the chests that wait there. */
export const EventRewardTiers = ({ tiers }: { tiers: EventRewardTier[] }) =>
  tiers.length > 0 && (
    <section class={styles.tiers}>
      <h2>{text("event_rewards_title")}</h2>
      <ul>
        {tiers.map(({ startThreshold, endThreshold, chestType }) => (
          <li key={startThreshold}>
            <Chest type={chestType} size={72} />
            {rankLabel(startThreshold)}
            {endThreshold !== startThreshold && ` - ${rankLabel(endThreshold)}`}
          </li>
        ))}
      </ul>
    </section>
  );
