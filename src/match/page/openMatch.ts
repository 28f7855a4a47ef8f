/*
 * Starts a match and keeps the session in step with the scene. The state is handed over first,
 * then the listeners are attached, and the canvas is mounted last, after a paint. From then on
 * scene events flow into the session's signals, state and turn are saved, and a turn that ends the
 * game starts `finishMatch`. The session's `whenClosed` ends what was set up here; mounting runs
 * on its own and has to check whether the session closed meanwhile.
 */
import { effect } from "@preact/signals";
import { services } from "../../core/services";
import { Stats, StatsAction } from "../../core/stats/stats";
import { getMatchProperties } from "../../live/matches/matchProperties";
import { painted } from "../../platform/idle";
import { AchievementScoreActionType } from "../../schema/generated/game_pb";
import { gameState } from "../../simulation/gameState";
import { changeAsOne } from "../../simulation/playerChanges";
import { achievementNotifications } from "../../simulation/progression/achievementNotifications";
import { scoreAchievements } from "../../simulation/progression/scoreAchievements";
import { deserializeMatchGameState } from "../rules/matchState";
import type { PowerupKind } from "../rules/powerups";
import { fetchTable } from "../scene/fetchTable";
import { readFreePowerups } from "../tuning";
import { finishMatch } from "./finishMatch";
import { handOverMatch } from "./handOver";
import type { MatchSession } from "./matchSession";
import { saveTurnState } from "./turnStates";
import { markTurnStart } from "./turnTimer";
import { openBorder } from "./windowBorder";

const INPUT_PAUSE_MS = 200;

/** Brings the match to life in this element, until the session closes. */
export function openMatch(match: MatchSession, container: HTMLElement): void {
  handOverMatch(match);
  // A resumed match was counted when it was first opened.
  if (!match.isFtueMatch && !match.isResumedMatch) countStart(match);
  openBorder(match, container);
  listen(match);
  pauseUnderDialogs(match);
  mountCanvas(match, container);
}

function countStart({ matchId }: MatchSession): void {
  changeAsOne(() => gameState.player.playerStats.gamesStarted++);
  scoreAchievements(AchievementScoreActionType.StartMatch).catch(() => {});
  services.adjust.trackEvent("started_match");
  // Opens the first turn; the later ones begin when the opponent's turn is complete.
  beginTurn(matchId);
}

function beginTurn(matchId: string | undefined): void {
  markTurnStart();
  Stats.Count(StatsAction.turn_started, getMatchProperties(matchId));
}

function listen(match: MatchSession): void {
  const { matchId, storedMatchId, told } = match;
  // Each signal keeps the last detail of its event, so a part that mounts late still sees how
  // things stand.
  for (const name of Object.keys(told) as (keyof typeof told)[]) {
    match.on(name, (detail) => {
      told[name].value = detail as never;
    });
  }
  match.on("matchStateChanged", ({ serialized }) => {
    match.state.value = deserializeMatchGameState(serialized);
    // A journey match has no stored id and stays on the page. A failed update doesn't stop the
    // play.
    if (storedMatchId) services.match.updateMatchState(storedMatchId, serialized).catch(() => {});
  });
  const look = () => {
    // Toasts wait until the player has seen the shot. Events during the same look share one
    // promise, and each releases its own hold when it settles.
    const letToastsCome = achievementNotifications.holdBack();
    match.lookAtShot().then(letToastsCome);
  };
  match.on("shotResolved", look);
  match.on("bombResult", look);
  match.on("shotSeen", () => match.endLookAtShot());
  // Without this, closing during a look would leave the promise open and the toasts held back.
  match.whenClosed(() => match.endLookAtShot());
  match.on("playerTurnStateChanged", ({ serialized }) => {
    // `finishMatch` sets `end` before its first wait, so a finished match saves no further turn.
    if (matchId && !match.end.peek()) saveTurnState(matchId, serialized);
  });
  match.on("playerTurnComplete", ({ gameOver }) => {
    if (gameOver) match.recorded = finishMatch(match, "player");
  });
  match.on("opponentTurnComplete", ({ gameOver }) => {
    if (gameOver) match.recorded = finishMatch(match, "opponent");
    else beginTurn(matchId);
  });
  match.on("playerFlagsChanged", () => {
    match.freePowerups.value = readFreePowerups();
  });
  match.on("powerupCostState", ({ scanFree, repairFree }) => {
    setFree(match, "scan", scanFree);
    setFree(match, "repair", repairFree);
  });
  match.on("outOfCoins", () => {
    match.dialogs.outOfGems.value = true;
  });
}

function setFree({ freePowerups }: MatchSession, kind: PowerupKind, isFree: boolean | undefined): void {
  // Undefined means nothing was said about this power-up, and it stays as it is. Otherwise it is
  // taken out first, so marking "scan" free twice still lists it once.
  if (isFree === undefined) return;
  const others = freePowerups.peek().filter((free) => free !== kind);
  freePowerups.value = isFree ? [...others, kind] : others;
}

/**
 * While a dialog of the page is open the match stands still, and for a moment after that it takes no taps. Under its
 * result it goes on until the last shot is over.
 */
function pauseUnderDialogs(match: MatchSession): void {
  const { inputBlocked, canvas, told } = match;
  const { result, ...dialogs } = match.dialogs;
  match.whenClosed(
    effect(() => {
      const isOver = result.value && told.actionChanged.value.action === "GameOver";
      const isCovered = isOver || Object.values(dialogs).some((open) => open.value);
      if (isCovered) {
        inputBlocked.value = true;
        // Reading `canvas.value` makes the effect run again when the canvas arrives, so one
        // mounted under an open dialog is paused too.
        canvas.value?.setPaused(true);
        return;
      }
      const timer = setTimeout(() => {
        canvas.peek()?.setPaused(false);
        inputBlocked.value = false;
      }, INPUT_PAUSE_MS);
      // Runs before the next pass and on closing: a dialog opened within the 200 ms cancels the
      // release, and the match stays paused.
      return () => clearTimeout(timer);
    }),
  );
}

async function mountCanvas(match: MatchSession, container: HTMLElement): Promise<void> {
  // The page needs neither the boards nor the engine that draws them: the fleet has to be placed first.
  await painted();
  try {
    const { layTable, mountGameScene } = await fetchTable();
    const table = await layTable(match.room.peek());
    // The session's stop functions have already run by now, so a canvas mounted here would not be
    // destroyed.
    if (match.isClosed) return;
    const canvas = mountGameScene(table, container, match.room.peek(), match.met);
    match.whenClosed(() => canvas.destroy());
    match.canvas.value = canvas;
    // `subscribe` also calls at once with the current room, which covers a layout that changed
    // during mounting.
    match.whenClosed(match.room.subscribe((room) => room && canvas.setRoom(room)));
  } catch (error) {
    match.failure.value = error;
  }
}
