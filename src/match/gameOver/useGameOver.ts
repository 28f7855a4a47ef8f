/*
 * Drives the game-over screen through three phases: "pending", "results" after a short wait, and
 * "claimed" once the player has taken the rewards. The claim sends the stars flying if there is XP
 * to show, and the last landing, or the claim itself without stars, leads to the league reward.
 * Leaving goes through leaveBy, which remembers the chosen way in wayOn and either follows it or
 * opens the keep-streak dialog, whose end then follows it. Once wayOn is set, tutorial scripts and
 * the league reward stay away.
 */
import { useSignal } from "@preact/signals";
import { useEffect, useRef } from "preact/hooks";
import { services } from "../../core/services";
import { NotificationType } from "../../core/sound/hapticsManager";
import { SfxId } from "../../core/sound/sfxId";
import { showLeagueMatchReward } from "../../live/dialogRequests";
import { GrantType, UxScriptContext } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { impact, playSfx } from "../../ui/pressFeedback";
import { useBusy } from "../../ui/useBusy";
import { useWithoutToasts } from "../../ui/useWithoutToasts";
import { shouldShowKeepStreak } from "../rules/streakOffer";

/**
 * This and STREAKS_MS both count from the first render, so the streaks change 800 ms after the
 * results.
 */
const RESULTS_MS = 700;
const STREAKS_MS = 1500;
const SCRIPTS_MS = 300;
const LANDING_MS = 400;
/**
 * The overlay draws as many stars as this, and landDoober waits for as many; were the numbers to
 * differ, the flight might not end.
 */
const DOOBERS = 4;

/** The occasion for the tutorial's scripts. */
const REWARDS_CLAIMED = 100;

export interface MatchOutcome {
  /** Who won. */
  gameOver: "player" | "opponent";
  /** Before this match. */
  playerPreMatchStreak?: number;
  /**
   * Before this match as well: 1 is added if the opponent has won.
   */
  opponentWinStreak?: number;
  matchRewards?: readonly { grantType: number; grantSubjectId: number; amount: number }[];
  isDuelJourney?: boolean;
  /** Nobody has played: the tutorial has nothing to say. */
  isPreview?: boolean;
  /** Shows what else the match has brought, before the player can go on. */
  onClaim?(): Promise<unknown>;
}

/** What happens on the game-over screen: results, then the reward, then the way on. */
export function useGameOver({
  gameOver,
  matchRewards = [],
  playerPreMatchStreak = 0,
  opponentWinStreak = 0,
  isDuelJourney,
  isPreview,
  onClaim,
}: MatchOutcome) {
  const didWin = gameOver === "player";
  const phase = useSignal<"pending" | "results" | "claimed">("pending");
  const areStreaksCounted = useSignal(false);
  // A win turns 4 into 5; a defeat turns any streak into 0.
  const streak = didWin ? playerPreMatchStreak + 1 : 0;
  const keepStreak = {
    isOffered: useSignal(false),
    isOpen: useSignal(false),
    isKept: useSignal(false),
  };
  // Null until the player picks a way on. It is a ref, so setting it causes no render.
  const wayOn = useRef<() => unknown>(null);
  const { busy, run } = useBusy();

  // Takes the first reward that fits, and 0 if there is none.
  const amountOf = (isWanted: (reward: (typeof matchRewards)[number]) => boolean) =>
    matchRewards.find(isWanted)?.amount ?? 0;
  const xp = amountOf(
    (reward) => reward.grantType === GrantType.ResourceGrant && reward.grantSubjectId === KnownETs.Xp,
  );
  const leaguePoints = amountOf((reward) => reward.grantType === GrantType.LeagueScoreGrant);

  const xpCard = useRef<HTMLDivElement>(null);
  const levelBadge = useRef<HTMLDivElement>(null);
  // Rectangles rather than elements, because the XP card is gone as soon as the phase is
  // "claimed".
  const flight = useSignal<{ from: DOMRect; to: DOMRect } | null>(null);
  const landed = useRef(0);
  const isCounting = useSignal(false);
  const burst = useSignal(false);

  const later = useTimers();
  useEffect(() => {
    later(RESULTS_MS, () => {
      // A quick player may have claimed already; without the check this would throw the screen
      // back to "results". The sound and the buzz come either way.
      if (phase.peek() === "pending") phase.value = "results";
      playSfx(didWin ? SfxId.Win : SfxId.Lose);
      services.haptics.notification(didWin ? NotificationType.Success : NotificationType.Error);
    });
    later(STREAKS_MS, () => {
      areStreaksCounted.value = true;
    });
  }, []);

  // Toasts would lie over the result, and over the level that the stars fly to.
  useWithoutToasts(phase.value !== "claimed" || flight.value !== null);

  // Puts onClaim in front of an action as long as nothing has been claimed. If onClaim fails, the
  // action doesn't run.
  const afterClaim = (act: () => unknown) => () =>
    onClaim && phase.peek() !== "claimed" ? onClaim().then(act) : act();

  function claim(): void {
    // Without XP, or when the claim comes before the card is on screen, there is nothing to fly,
    // and the league reward is next.
    if (xp > 0 && xpCard.current && levelBadge.current) {
      const [from, to] = [xpCard.current, levelBadge.current].map((box) => box.getBoundingClientRect());
      flight.value = { from: from!, to: to! };
    } else showLeague();
    keepStreak.isOffered.value = !isDuelJourney && shouldShowKeepStreak(playerPreMatchStreak, streak);
    // Comes after the measuring above, since it takes the XP card off the screen.
    phase.value = "claimed";
    if (isPreview) return;
    later(SCRIPTS_MS, () => {
      // The player may have chosen a way on within these 300 ms; a script would then start on a
      // screen that is being left.
      if (wayOn.current) return;
      services.ftue.lookForScripts(UxScriptContext.GameScriptContext, REWARDS_CLAIMED);
    });
  }

  function landDoober(): void {
    // The first three landings only count; the fourth sets off the bump, the burst and the sound.
    if (++landed.current < DOOBERS) return;
    isCounting.value = true;
    burst.value = true;
    playSfx(SfxId.AwardPopup);
    impact("medium");
    later(LANDING_MS, () => {
      isCounting.value = false;
      // Removes the stars and lets toasts through again.
      flight.value = null;
      showLeague();
    });
  }

  function showLeague(): void {
    if (leaguePoints === 0 || wayOn.current) return;
    const { league, ftue } = services;
    // The reward is shown to registered players with a loaded leaderboard, and only once they have
    // finished the league's introduction.
    const takesPart = league.enabled && league.isRegistered && league.leaderboard !== null;
    if (takesPart && ftue.isScriptComplete(KnownETs.FtueLeagueIntro)) showLeagueMatchReward(leaguePoints);
  }

  /** A streak that can still be kept comes before every way on, and so does what a player who goes home hasn't claimed. */
  const leaveBy = (go: () => unknown) => () => {
    wayOn.current = go;
    // Nothing runs on this path yet; endKeepStreak picks up wayOn later. Only claim sets
    // isOffered, so a player who goes home before claiming doesn't see the dialog.
    if (keepStreak.isOffered.value) keepStreak.isOpen.value = true;
    else run(afterClaim(go));
  };

  // The offer is withdrawn first, so a later press on any button leads straight on. The dialog
  // opens only from leaveBy, which is why wayOn can't be null here.
  function endKeepStreak(isKept: boolean): void {
    keepStreak.isOffered.value = false;
    keepStreak.isKept.value = isKept;
    run(wayOn.current!);
  }

  // Signals that a child writes to, burst and keepStreakOpen, are passed on as they are; the
  // others are read here, so that a change renders the overlay again. A lost streak of 6 is shown
  // as 6, then 0 once counted, and 6 again if it is kept.
  return {
    didWin,
    phase: phase.value,
    playerStreak: areStreaksCounted.value && !keepStreak.isKept.value ? streak : playerPreMatchStreak,
    opponentStreak: areStreaksCounted.value ? (didWin ? 0 : opponentWinStreak + 1) : opponentWinStreak,
    areStreaksCounted: areStreaksCounted.value,
    xp,
    leaguePoints,
    claim: () => run(afterClaim(claim)),
    xpCard,
    levelBadge,
    flight: flight.value,
    doobers: DOOBERS,
    landDoober,
    isCounting: isCounting.value,
    burst,
    isBusy: busy,
    leaveBy,
    keepStreakOpen: keepStreak.isOpen,
    endKeepStreak,
  };
}

/** Nothing that still waits happens after the screen has gone. */
function useTimers() {
  // Keeps the ids of timers that have already fired too; clearing those does nothing.
  const timers = useRef<ReturnType<typeof setTimeout>[]>([]);
  useEffect(() => () => timers.current.forEach(clearTimeout), []);
  return (ms: number, action: () => void) => {
    timers.current.push(setTimeout(action, ms));
  };
}
