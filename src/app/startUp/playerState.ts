/*
 * Brings stored settings and the loaded player into effect near the end of the start. The
 * preferences set sound, haptics and language first; then the starting resources, the experiments
 * and a new day are recorded, and finally the session begins.
 */
import { Log } from "../../core/log";
import { isProvided, provide, services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { createLogDAUCommand } from "../../simulation/commands";
import { gameState } from "../../simulation/gameState";
import { setInitialResources } from "../../simulation/wallet";
import { SessionManager } from "../sessionManager";

export async function loadUserPreferences(): Promise<void> {
  const { preferences, sounds, haptics } = services;
  await preferences.init();
  sounds.sfxMuted = preferences.GetBool("SFXMuted", false);
  haptics.muted = preferences.GetBool("HapticsMuted", false);
  // The language is chosen before the texts are loaded; without a stored one it is English.
  Loc.setLanguage(preferences.GetString("Language", "en"));
  await Loc.load();
  console.log("[LoadUserPreferences] Preferences loaded");
}

export function logPlayerState(): void {
  const { player } = gameState;
  setInitialResources(player.proto);
  // Both managers come from steps that may fail without ending the start, so either can be absent.
  if (isProvided("analytics") && isProvided("experiments")) {
    services.analytics.logExperiments(Object.fromEntries(services.experiments.assignedExperiments));
  }
  const today = services.time.dayNumber;
  // Any difference counts, so a stored day later than today is logged as well.
  if (player.dauDate !== today) {
    Log.Info(`[LogPlayerState] New calendar day detected (stored: ${player.dauDate}, current: ${today})`);
    // Not awaited, and a rejection is dropped: the start neither waits for this command nor fails
    // with it.
    services.simulation.enqueue(createLogDAUCommand(today)).catch(() => {});
  }
  Log.Info("[LogPlayerState] Player state logged");
}

export async function startSession(): Promise<void> {
  provide("session", new SessionManager());
  await services.session.init();
}
