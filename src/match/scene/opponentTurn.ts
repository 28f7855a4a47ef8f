/*
 * Plays the bot's turn on the player's own board. After a short pause it takes the shots of
 * playBotTurn one by one, and each is flown, shown and reported before the next begins. It changes
 * the view to the own board but not back, and leaves judging the result to its caller.
 */
import { services } from "../../core/services";
import { ImpactStyle, NotificationType } from "../../core/sound/hapticsManager";
import { SfxId } from "../../core/sound/sfxId";
import { playBotTurn } from "../rules/bot";
import { createMatchBot } from "../tuning";
import { playCannonShot, playOutcomeBanner, playPassBanner } from "./effects";
import type { MatchStage } from "./stage";

const THINKING_MS = 900;

/** The bot plays its turn before the player's eyes. Ends with the own board still shown. */
export async function playOpponentTurn(stage: MatchStage, isOwnBoardShown = false): Promise<void> {
  const { state, myId, opponentId, difficultyName, config, script } = stage.match;
  if (state.phase !== "play") return;
  stage.setAction("OpponentTurn");
  stage.sendNoButtons({ opponent: true });
  stage.sendStatus("opponents_turn");
  stage.refreshPlayerBoard();
  // After a repair the own board is in view already, so neither the slide nor its sound is
  // repeated.
  if (!isOwnBoardShown) {
    stage.switchTo("own");
    services.sounds.playSfx(SfxId.Shuffle);
  }
  stage.setDusk(true);
  stage.send("activeBoardChanged", { board: "player" });
  await stage.wait(THINKING_MS);
  // The match can end during the pause, and the bot must not shoot after that.
  if (state.phase !== "play") return;

  const bot = createMatchBot(difficultyName, config, {
    playerId: opponentId,
    targetId: myId,
    curatedResults: script?.opponentCuratedTurnResults,
  });
  for (const shot of playBotTurn(state, bot, config, () => services.time.nowMs)) {
    stage.sendMatchState();
    // An empty entry is a pass: it gets its own banner and no flight.
    if (!shot) {
      stage.send("opponentPassed");
      await playPassBanner(stage.scene, stage.bannerPlace);
      continue;
    }
    const target = stage.ownBoard.getCellWorldPosition(shot.cell);
    await playCannonShot(stage.scene, stage.findCannonX(target), target, "red", shot.outcome);
    stage.refreshPlayerBoard();
    stage.ownBoard.flashCell(shot.cell, shot.outcome);
    // The banner is started, not awaited, so the page learns of the hit while it shows; shotSeen
    // follows only when it has gone.
    const banner = playOutcomeBanner(stage.scene, stage.bannerPlace, shot);
    stage.send("shotResolved", { attackerId: opponentId, ...shot });
    if (shot.outcome === "impact") services.haptics.impact(ImpactStyle.Medium);
    if (shot.shipSizeDestroyed) services.haptics.notification(NotificationType.Error);
    await banner;
    stage.send("shotSeen");
  }
}
