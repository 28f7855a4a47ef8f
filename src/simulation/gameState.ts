import { Log } from "../core/log";
import type { Player } from "./player";

/** The player as others see them. The social client, a later floor, adds the rest of the members. */
export interface OwnProfile {
  playerId: number;
}

/** Who plays. Each record stays for the life of the page: another account starts a new one. */
class GameStateHolder {
  private loadedPlayer?: Player;
  private ownProfile?: OwnProfile;
  lastGameWasWin = false;
  turnSubmittedSinceLastAd = false;
  /** By the game's clock, in milliseconds. Each return to the game is a new session. */
  sessionStartedAt = 0;

  get isPlayerLoaded(): boolean {
    return this.loadedPlayer !== undefined;
  }

  get player(): Player {
    return required(this.loadedPlayer, "Player not loaded yet");
  }
  set player(player: Player) {
    this.loadedPlayer = player;
    Log.Info(`[GameState] player set — id=${player.id}`);
  }

  get playerProfile(): OwnProfile {
    return required(this.ownProfile, "PlayerProfile not loaded yet");
  }
  set playerProfile(profile: OwnProfile) {
    this.ownProfile = profile;
    Log.Info(`[GameState] playerProfile set — id=${profile.playerId}`);
  }
}

function required<T>(value: T | undefined, absence: string): T {
  if (value === undefined) throw new Error(`GameState not initialized. ${absence}.`);
  return value;
}

export const gameState = new GameStateHolder();
