/*
 * Builds the small buttons for the lobby corners and maps them by feature name. Each pill reads
 * signals while it renders, so it follows the clock or the player's state, and the timed ones
 * return null when they have nothing to offer. `resolveLobbyPills` picks by the key alone, not by
 * what a pill draws, so a corner given to a pill that returns null stays empty. The clicks lead to
 * a dialog or to another lobby page.
 */
import type { ComponentChildren, ComponentType } from "preact";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { showLTODialog, showNoAdsChoicePromptDialog, showNoAdsDialog } from "../../live/dialogRequests";
import { KnownETs } from "../../schema/knownTemplates";
import { timestampToMs } from "../../schema/timestamp";
import { playerValue } from "../../simulation/playerSignals";
import { Button } from "../../ui/Button";
import { DicePicture } from "../../ui/dice/DicePicture";
import { getDiceRendering } from "../../ui/dice/diceRendering";
import { isForever } from "../../ui/duration";
import { gameNow } from "../../ui/gameClock";
import { requestLobbyNav } from "../../ui/lobbyNav";
import { TimerBadge } from "../../ui/TimerBadge";
import styles from "./lobbyPills.module.css";

interface PillProps {
  icon: ComponentChildren;
  /**
   * An empty title counts as none: the bold label is left out.
   */
  title?: string;
  /** Game time in milliseconds until which it counts down. */
  until?: number;
  onClick: () => unknown;
}

const Pill = ({ icon, title, until, onClick }: PillProps) => (
  <Button look="plain" haptic="medium" class={styles.pill} onClick={onClick}>
    <span class={styles.icon}>{icon}</span>
    <span class={styles.labels}>
      {title && <b>{title}</b>}
      {until !== undefined && <TimerBadge until={until} small />}
    </span>
  </Button>
);

const Icon = ({ src, alt = "" }: { src: string; alt?: string }) => <img loading="lazy" src={src} alt={alt} />;

function LTOLobbyPill() {
  // Reading the clock subscribes the pill to it. Without this line nothing here would make it
  // render again when the offer runs out.
  gameNow.value;
  const offer = services.lto.getActiveLtoForPill();
  if (!offer) return null;
  return (
    <Pill
      icon={<Icon src={`/assets/shop/LTO/${offer.skinKey}.png`} />}
      title={Loc.get("Shop", offer.ltoComponent.titleKey)}
      until={offer.expiresOn.getTime()}
      onClick={() => showLTODialog(offer)}
    />
  );
}

const NoAdsLobbyPill = () => (
  <Pill
    icon={<Icon src="/assets/shop/AdsFree.png" />}
    title={Loc.get("Shop", "remove_ads_pill")}
    onClick={showNoAdsChoicePromptDialog}
  />
);

/**
 * Zero stands for no ad-free time. It lies before any game time, so the active pill hides itself.
 */
const adFreeUntil = playerValue(({ proto }) => (proto.adFreeDate ? timestampToMs(proto.adFreeDate) : 0));

function NoAdsActiveLobbyPill() {
  const until = adFreeUntil.value;
  if (until <= gameNow.value) return null;
  // The time left decides, not the end date. A span that counts as forever gets a title and no
  // timer, any other gets a timer and no title.
  const left = isForever(until - gameNow.value)
    ? { title: Loc.get("Shop", "remove_ads_choice_forever") }
    : { until };
  return <Pill icon={<Icon src="/assets/shop/AdsFree.png" />} {...left} onClick={showNoAdsDialog} />;
}

/**
 * Zero when nothing is equipped. If no template is found for the id, the picture gets no thumbnail
 * and no colours, and the pill is shown all the same.
 */
const equippedTile = playerValue(({ proto }) => proto.cosmeticsState?.equippedTileEtid ?? 0);

function DiceLobbyPill() {
  const template = services.content.getTemplateById(equippedTile.value);
  const look = template && getDiceRendering(template);
  return (
    <Pill
      icon={
        <DicePicture
          key={equippedTile.value}
          size={50}
          thumbUrl={look?.thumbUrl}
          bodyColor={look?.diceBodyColor}
          dotsColor={look?.diceDotsColor}
        />
      }
      title={Loc.get("Collection", "your_dice")}
      onClick={() => requestLobbyNav("collection")}
    />
  );
}

function LeaguesLobbyPill() {
  const { league, ftue } = services;
  // Read before the early return, so that a hidden pill still follows the clock and can appear
  // once the league is open to the player.
  const now = gameNow.value;
  if (!league.enabled || !league.isRegistered || !ftue.isScriptComplete(KnownETs.FtueLeagueIntro))
    return null;
  // Ranks count from 0: rank 0 is shown as "#1". Without a leaderboard the -1 gives an empty
  // title. The season's time left is in seconds, so 90 puts the end 90,000 ms after now.
  const rank = league.leaderboard?.myRank ?? -1;
  return (
    <Pill
      icon={<Icon src="/assets/common/LeaguesIcon.png" alt={Loc.get("Leagues", "page_title_leagues")} />}
      title={rank >= 0 ? `#${rank + 1}` : ""}
      until={now + league.timeTillNextSeason * 1000}
      onClick={() => requestLobbyNav("leagues")}
    />
  );
}

/** By the features that content puts into the corners of the lobby. */
export const lobbyPills: Record<string, ComponentType> = {
  e_feature_lto: LTOLobbyPill,
  e_feature_no_ads_pill: NoAdsLobbyPill,
  e_feature_no_ads_active_pill: NoAdsActiveLobbyPill,
  e_feature_dice_pill: DiceLobbyPill,
  e_feature_leagues_pill: LeaguesLobbyPill,
};
