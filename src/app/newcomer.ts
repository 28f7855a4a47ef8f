import { batch, computed, signal } from "@preact/signals";
import { services } from "../core/services";
import { setupFtueMatch } from "../match/tutorial/setupFtueMatch";
import { findBotMatch, type MatchToPlay } from "../screens/lobby/startMatch";
import { createMarkAccountSetupCompleteCommand, createMarkAvatarPickedCommand } from "../simulation/commands";
import { gameState } from "../simulation/gameState";

/** What a newcomer still has to do before they see the main page, and the match that waits for them there. */
export const newcomer = {
  needsAccountSetup: signal(false),
  needsAvatar: signal(false),
  firstGame: signal<MatchToPlay>({}),
};

export const isNewcomer = computed(() => newcomer.needsAccountSetup.value || newcomer.needsAvatar.value);

/** Somebody who can log in has an account, whatever this device remembers. */
export async function welcomePlayer(): Promise<void> {
  const { player } = gameState;
  const { hasNonDeviceAuth } = services.userAccount;
  if (hasNonDeviceAuth && !player.hasCompletedAccountSetup) {
    await services.simulation.enqueue(createMarkAccountSetupCompleteCommand());
  }
  const isSetUp = player.hasCompletedAccountSetup || hasNonDeviceAuth;
  newcomer.needsAccountSetup.value = !isSetUp;
  newcomer.needsAvatar.value = isSetUp && !player.hasPickedAvatar;
  if (hasNonDeviceAuth && player.hasPickedAvatar) await findFirstGame();
}

export async function completeAccountSetup(): Promise<void> {
  await services.simulation.enqueue(createMarkAccountSetupCompleteCommand());
  batch(() => {
    newcomer.needsAccountSetup.value = false;
    newcomer.needsAvatar.value = !gameState.player.hasPickedAvatar;
  });
}

export async function completeAvatar(): Promise<void> {
  await services.simulation.enqueue(createMarkAvatarPickedCommand());
  await findFirstGame();
  newcomer.needsAvatar.value = false;
}

/** Who never played goes straight into a match. */
async function findFirstGame(): Promise<void> {
  if (gameState.player.playerStats.gamesStarted > 0) return;
  const match = await findBotMatch("App");
  if (!match) return;
  newcomer.firstGame.value = match;
  setupFtueMatch(match.opponent?.playerId);
}
