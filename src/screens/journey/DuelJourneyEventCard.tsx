/*
 * Shows the state of the duel journey as a card and offers at most one button: claim if a reward
 * waits, go if the journey can still be finished, otherwise none. The state is read afresh on
 * every render, and a change to the player causes one.
 */
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { bossIconPath } from "../../live/journey/duelJourneyManager";
import { checkAndShowLevelUp } from "../../live/prompts/levelUp";
import { playerChanges } from "../../simulation/playerChanges";
import { Button } from "../../ui/Button";
import { Card } from "../../ui/Card";
import { Countdown } from "../../ui/TimerBadge";
import styles from "./DuelJourneyEventCard.module.css";
import { claimJourney, readJourney, seaOf } from "./journey";

const text = (key: string, params?: Record<string, string>) => Loc.get("Events", key, params);

async function claim(): Promise<void> {
  // The level-up check follows a claim that yielded something; an empty one ends here.
  if (await claimJourney()) await checkAndShowLevelUp();
}

/** The way to the duel journey. */
export function DuelJourneyEventCard({ onGoClicked }: { onGoClicked(): void }) {
  // Reading the signal subscribes the card, so it is redrawn after a claim and the button goes.
  playerChanges.value;
  const { duelJourney } = services;
  const { boss, event, isComplete, canClaim } = readJourney();
  const next = duelJourney.getNextDuelJourneyEvent();
  // A finished journey is not active even while its event still runs. The countdown aims at the
  // end of the current event, or without one at the start of the next, and falls back to 0 when
  // there is neither.
  const isActive = event !== null && !isComplete;
  return (
    <Card class={styles.card} style={{ background: seaOf(boss.icon, 20, 55) }}>
      <img src={bossIconPath(boss.icon)} alt={boss.name} width={120} height={120} />
      <div>
        <h2>{text("duel_journey_title")}</h2>
        <p>{text("duel_journey_event_card_body", { name: boss.name })}</p>
      </div>
      <footer>
        {!canClaim && (
          <Countdown
            label={isActive ? text("duel_journey_time_left") : text("duel_journey_next")}
            until={(event?.endsOn ?? next?.startsOn)?.getTime() ?? 0}
          />
        )}
        {canClaim ? (
          <Button look="primary" wide busy="auto" onClick={claim}>
            {text("duel_journey_claim_button")}
          </Button>
        ) : (
          isActive && (
            <Button look="primary" wide onClick={onGoClicked}>
              {text("duel_journey_go_button")}
            </Button>
          )
        )}
      </footer>
    </Card>
  );
}
