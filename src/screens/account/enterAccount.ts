import { services } from "../../core/services";
import { leaveGuestStore } from "../../live/dialogRequests";
import { gameState } from "../../simulation/gameState";

interface Doors {
  logIn: () => unknown;
  signUp: () => unknown;
}

/** The way into another account. Nobody comes back to a guest's game from there: who has played one is asked first. */
export async function enterAccount({ logIn, signUp }: Doors): Promise<void> {
  const isGuest = !services.userAccount.hasNonDeviceAuth;
  const hasPlayed = gameState.player.playerStats.gamesStarted > 0;
  const choice = isGuest && hasPlayed ? await leaveGuestStore.show({}) : "logIn";
  if (choice === "logIn") await logIn();
  if (choice === "signUp") await signUp();
}
