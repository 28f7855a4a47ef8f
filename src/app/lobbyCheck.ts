import { services } from "../core/services";
import { checkAndShowLevelUp } from "../live/prompts/levelUp";
import { UxScriptContext } from "../schema/generated/game_pb";
import { KnownETs } from "../schema/knownTemplates";
import { isFeatureOpen } from "../simulation/featureGate";

/** What may be new to a player in the lobby, by the number under which the tutorial's scripts name the occasion. */
const occasions: [modifier: number, hasCome: () => boolean][] = [
  [10, () => true],
  [11, () => services.achievements.isFeatureUnlocked()],
  [12, () => isFeatureOpen(KnownETs.FeatureCosmetics)],
  [13, () => services.duelJourney.isUnlocked()],
  [14, () => services.league.enabled],
];

/** The level that a match has brought, and then a tutorial script, if one is due, or else at most one prompt. */
export async function checkLobby(isInLobby: () => boolean): Promise<void> {
  const { ftue, interstitialPlanner, league, session } = services;
  if (!ftue.isScriptActive) {
    if (await session.startAnewDaily(isInLobby)) return;
    await checkAndShowLevelUp();
  }
  // On a slow network the celebration may come when the player has already gone on.
  if (!isInLobby()) return;
  for (const [modifier, hasCome] of occasions) {
    if (ftue.isScriptActive) return;
    if (hasCome()) ftue.lookForScripts(UxScriptContext.HomeContext, modifier);
  }
  if (ftue.isScriptActive) return;
  if (league.needsSeasonTransition) {
    await league.refreshLeaderboard();
    if (!isInLobby()) return;
  }
  const prompt = interstitialPlanner.getLobbyPrompt();
  if (prompt) await interstitialPlanner.display(prompt).catch(() => {});
}
