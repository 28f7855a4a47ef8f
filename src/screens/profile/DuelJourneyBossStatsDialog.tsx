/*
 * Lists the bosses of the duel journey with the number of victories over them, in a dialog that
 * opens through the caller's signal. The bosses come from the tuning and the counts from the
 * player's proto; `listBossBadges` joins the two. A boss beaten in hard mode as well takes up two
 * entries, and each entry is drawn on its own.
 */
import type { Signal } from "@preact/signals";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { bossIconPath } from "../../live/journey/duelJourneyManager";
import { gameState } from "../../simulation/gameState";
import { Dialog } from "../../ui/Dialog";
import styles from "./DuelJourneyBossStatsDialog.module.css";
import { type BossBadge, listBossBadges } from "./playerRecord";

export const DuelJourneyBossStatsDialog = ({ open }: { open: Signal<boolean> }) => (
  <Dialog open={open} title={Loc.get("Stats", "stats_badges_title")}>
    <Badges />
  </Dialog>
);

function Badges() {
  // Without a tuning component the list is empty, and the dialog shows zero defeated.
  const bosses = services.duelJourney.getTuningComponent()?.bossCharacters ?? [];
  const badges = listBossBadges(bosses, gameState.player.proto.duelJourneyBossCounts);
  return (
    <>
      <p class={styles.defeated}>
        {Loc.get("Stats", "stats_defeated")}: {badges.filter(({ count }) => count > 0).length}
      </p>
      <ul class={styles.bosses}>
        {badges.map((badge) => (
          <Boss key={badge.id} {...badge} />
        ))}
      </ul>
    </>
  );
}

function Boss({ name, icon, count, hardMode }: BossBadge) {
  // Bosses not yet beaten keep their picture, but hide their name and count. A badge for hard mode
  // exists only with a count above zero, so it is never among them.
  const isDefeated = count > 0;
  const shownName = isDefeated ? name : Loc.get("Stats", "stats_unknown_boss");
  return (
    <li class={isDefeated ? "" : styles.unknown}>
      <div class={styles.picture}>
        <img src={bossIconPath(icon)} alt="" width={56} height={56} />
        {hardMode && <b class={styles.hard}>H</b>}
      </div>
      <span>{shownName}</span>
      {isDefeated && <b class={styles.count}>x{count}</b>}
    </li>
  );
}
