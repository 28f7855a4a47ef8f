import { services } from "../core/services";
import { checkAndShowLevelUp } from "../live/prompts/levelUp";
import { UxScriptContext } from "../schema/generated/game_pb";
import { KnownETs } from "../schema/knownTemplates";
import { isFeatureOpen } from "../simulation/featureGate";
import { fetchDialogs } from "./dialogs";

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
  const { ftue, interstitialPlanner, league, levels, session } = services;
  // What opens by itself opens at once: on a slow network its code may come when the player is in the next match.
  const canOpenDialogs = () => fetchDialogs().then(isInLobby, () => false);
  if (!ftue.isScriptActive) {
    if (await session.startAnewDaily(isInLobby)) return;
    if (levels.hasUnseenLevelUp() && (await canOpenDialogs())) await checkAndShowLevelUp();
  }
  if (!isInLobby()) return;
  for (const [modifier, hasCome] of occasions) {
    if (ftue.isScriptActive) return;
    if (hasCome()) ftue.lookForScripts(UxScriptContext.HomeContext, modifier);
  }
  if (ftue.isScriptActive) return;
  if (league.needsSeasonTransition) await league.refreshLeaderboard();
  if (!(await canOpenDialogs())) return;
  const prompt = interstitialPlanner.getLobbyPrompt();
  if (prompt) await interstitialPlanner.display(prompt).catch(() => {});
}
