/*
 * Switches between a list of events and the detail of one, both inside the same scrolling page.
 * The selected event and the busy state of a registration live at the top, so they outlast the
 * switch, and both views get the same way to join. The list itself is worked out from the services
 * on every render and keeps no state of its own.
 */
import { useSignal } from "@preact/signals";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import type { EventInstance } from "../../live/events/eventRecords";
import { gameNow } from "../../ui/gameClock";
import { BackButton, EmptyState, PageHeader, ScrollingPage } from "../../ui/Page";
import { useBusy } from "../../ui/useBusy";
import { DuelJourneyEventCard } from "../journey/DuelJourneyEventCard";
import { EventDetail } from "./EventDetail";
import styles from "./EventsPage.module.css";
import { EventCard } from "./eventParts";

const text = (key: string) => Loc.get("Events", key);

/** What runs now and soon, and how the player stands in it. */
export function EventsPage({ onNavigateToDuelJourney }: { onNavigateToDuelJourney?: () => void }) {
  // Events begin and end while the player looks on.
  gameNow.value;
  const { events } = services;
  // Holds the event record rather than a place in a list. The detail therefore stays open when its
  // event drops out of the lists, as an ended one does once its prize is claimed.
  const selected = useSignal<EventInstance | null>(null);
  const registration = useBusy();
  const joining = {
    registering: registration.busy,
    onRegister: ({ uniqueId }: EventInstance) => registration.run(() => events.registerForEvent(uniqueId)),
  };
  const close = () => {
    selected.value = null;
  };
  const select = (event: EventInstance) => {
    selected.value = event;
  };
  // The key goes from undefined to an event's id and back, so Preact mounts the page anew at every
  // switch. Without it the detail could inherit the list's DOM elements, and their scroll position
  // with them.
  return (
    <ScrollingPage
      key={selected.value?.uniqueId}
      head={
        <PageHeader
          title={text("page_title_events")}
          left={selected.value && <BackButton onClick={close} />}
        />
      }
    >
      {!events.enabled ? (
        <EmptyState>{text("event_disabled")}</EmptyState>
      ) : selected.value ? (
        <EventDetail event={selected.value} {...joining} />
      ) : (
        <EventList onJourney={onNavigateToDuelJourney} onSelect={select} {...joining} />
      )}
    </ScrollingPage>
  );
}

interface EventListProps {
  /**
   * Optional: without it the journey card is still drawn, but its button leads nowhere.
   */
  onJourney?: () => void;
  onSelect(event: EventInstance): void;
  onRegister(event: EventInstance): void;
  registering: boolean;
}

function EventList({ onJourney, ...actions }: EventListProps) {
  const { events, duelJourney } = services;
  // The order matters: a locked journey is not asked for its event at all.
  const hasJourney = duelJourney.isUnlocked() && duelJourney.getEventInstance() !== null;
  const lists: [title: string, events: EventInstance[]][] = [
    ["event_list_title", events.getActiveEvents()],
    ["event_upcoming_title", events.getUpcomingEvents()],
    ["event_ended_title", events.getEndedEvents().filter((event) => events.hasUnclaimedPrize(event))],
  ];
  // Journey events are taken out because the journey has a card of its own, and this comes before
  // the count, so that a list holding nothing else loses its heading as well. With two active
  // events, none upcoming and one ended journey event, one section remains.
  const sections = lists
    .map(
      ([title, all]) => [title, all.filter(({ configuration }) => !configuration.scope.isJourney)] as const,
    )
    .filter(([, shown]) => shown.length > 0);
  return (
    <div class={styles.overview}>
      {hasJourney && <DuelJourneyEventCard onGoClicked={() => onJourney?.()} />}
      {sections.map(([title, shown]) => (
        <section key={title}>
          <h2>{text(title)}</h2>
          {shown.map((event) => (
            <EventCard
              key={event.uniqueId}
              event={event}
              isRegistered={events.isRegisteredForEvent(event.uniqueId)}
              {...actions}
            />
          ))}
        </section>
      ))}
      {!hasJourney && sections.length === 0 && <EmptyState>{text("event_no_active")}</EmptyState>}
    </div>
  );
}
