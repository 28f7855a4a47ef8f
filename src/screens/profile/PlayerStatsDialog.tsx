/*
 * Shows the player's own face, levels and record in a dialog that opens when a request reaches
 * `playerStatsStore`. The figures are derived by `readRecord` from the current player at each
 * render, and the sections below only lay them out. Two ways lead on from here: the pencil ends
 * this request and asks for the profile dialog, while the button for the badges opens a second
 * dialog beside this one and leaves the request as it is.
 */
import { useSignal } from "@preact/signals";
import type { ComponentChildren } from "preact";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { playerStatsStore, showProfile } from "../../live/dialogRequests";
import { getStreakTier } from "../../match/rules/streakOffer";
import { readKeepStreakTuning } from "../../match/tuning";
import { gameState } from "../../simulation/gameState";
import { Avatar } from "../../ui/Avatar";
import { cannedAvatarPath } from "../../ui/avatarUrl";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { getOwnProfile } from "../../ui/ownProfile";
import { CollectionLevelBadge, LevelWidget } from "../../ui/playerWidgets";
import { useDialogRequest } from "../../ui/useDialogRequest";
import { WinStreakBadge } from "../../ui/WinStreakBadge";
import { DuelJourneyBossStatsDialog } from "./DuelJourneyBossStatsDialog";
import styles from "./PlayerStatsDialog.module.css";
import { readRecord } from "./playerRecord";
import { WinRate } from "./WinRate";

const text = (key: string) => Loc.get("Stats", key);

export function PlayerStatsDialog() {
  const { request, answer } = useDialogRequest(playerStatsStore);
  // Written by the button in `Record` and handed on as a signal. Its value is not read during this
  // component's render, so a change does not render the statistics again.
  const areBadgesOpen = useSignal(false);
  const editProfile = () => {
    // Ends this dialog's request before the one for the profile is made, so that the two do not
    // compete for the screen.
    answer();
    showProfile();
  };
  return (
    <>
      <Dialog open={request !== null} title={text("stats_title")} onclose={answer}>
        <Who onEdit={editProfile} />
        <Record
          onSeeBadges={() => {
            areBadgesOpen.value = true;
          }}
        />
      </Dialog>
      <DuelJourneyBossStatsDialog open={areBadgesOpen} />
    </>
  );
}

function Who({ onEdit }: { onEdit: () => void }) {
  const { name, avatar } = getOwnProfile();
  return (
    <section class={styles.who}>
      <Avatar src={cannedAvatarPath(avatar)} size={88} />
      <h3>
        <span>{name}</span>
        <Button look="plain" aria-label={Loc.get("Profile", "scraped_edit_profile")} onClick={onEdit}>
          <img src="/assets/common/EditIcon.svg" alt="" width={16} height={16} />
        </Button>
      </h3>
      <div class={styles.levels}>
        <div>
          <LevelWidget dark />
          {Loc.get("Scraped", "scraped_level").toLocaleUpperCase(Loc.language)}
        </div>
        <div>
          <CollectionLevelBadge />
          {Loc.get("Scraped", "scraped_collection").toLocaleUpperCase(Loc.language)}
        </div>
      </div>
    </section>
  );
}

/**
 * The place in `sunkBySize` is one less than the size of the ship, and picks both the picture and
 * its height. The first entry is size 1 with Ship0.png at 138 pixels; the fourth is size 4 with
 * Ship3.png at 138 + 150 * 3 = 588. The journey's section appears only once that mode is unlocked.
 */
function Record({ onSeeBadges }: { onSeeBadges: () => void }) {
  const record = readRecord(gameState.player);
  return (
    <>
      <Section title="stats_games_played" value={record.played}>
        <WinRate {...record} />
      </Section>
      <Section title="stats_ships_sunk" value={record.sunk}>
        <div class={styles.ships}>
          {record.sunkBySize.map((count, index) => (
            <div key={index}>
              <img
                src={`/assets/korvane/Ship${index}.png`}
                alt={Loc.get("Game", "ship_size", { size: index + 1 })}
                width={138}
                height={138 + 150 * index}
              />
              <b>{count.toLocaleString(Loc.language)}</b>
            </div>
          ))}
        </div>
      </Section>
      <Section title="stats_ships_scanned" value={record.scanned} />
      <Section title="stats_win_streak">
        <div class={styles.streaks}>
          <Streak value={record.streak} label="stats_current" />
          <Streak value={record.longestStreak} label="stats_highest" />
        </div>
      </Section>
      {services.duelJourney.isUnlocked() && (
        <Section title="stats_duel_journey_victories" value={record.journeyVictories}>
          <Button look="primary" haptic="medium" wide class={styles.badges} onClick={onSeeBadges}>
            {text("stats_see_badges")}
          </Button>
        </Section>
      )}
    </>
  );
}

interface SectionProps {
  /**
   * A key of the sheet "Stats", not the words themselves: `Section` looks it up.
   */
  title: string;
  /**
   * Left out where one number would not do, as for the win streaks. Only undefined hides it; a
   * zero is shown.
   */
  value?: number;
  children?: ComponentChildren;
}

const Section = ({ title, value, children }: SectionProps) => (
  <section class={styles.section}>
    <h3>
      <span>{text(title)}</span>
      {value !== undefined && <b class={styles.value}>{value.toLocaleString(Loc.language)}</b>}
    </h3>
    {children}
  </section>
);

/**
 * The picture follows from the value by the tiers of the tuning, so the current and the longest
 * streak can look different. Capitals are made by the rules of the shown language, since they
 * differ between languages: a Turkish "i" becomes "İ".
 */
const Streak = ({ value, label }: { value: number; label: string }) => (
  <WinStreakBadge
    icon={getStreakTier(value, readKeepStreakTuning()).image}
    value={value}
    size={50}
    label={text(label).toLocaleUpperCase(Loc.language)}
  />
);
