/** For tests of what lies around the scene: a game with one open match, and the scene's part in their hands. */

import { startTestGame } from "../../simulation/handlers/testGame";
import { TurnProgressChestManager } from "../../simulation/progression/turnProgressChestManager";
import { OPPONENTS } from "../rules/opponents";
import { BOT, ME } from "../rules/testMatch";
import { FtueEventBus } from "../tutorial/eventBus";
import { FtueManager } from "../tutorial/manager";
import { MatchSession } from "./matchSession";

type World = NonNullable<Parameters<typeof startTestGame>[0]>;
type Stands = NonNullable<Parameters<typeof startTestGame>[1]>;

/**
 * Kept between calls so that the next one can close it; otherwise its listeners would still hear
 * the events of the next test.
 */
let match: MatchSession | undefined;

/** Closes the one before. */
export function startTestSession(
  { matchId, ...world }: World & { matchId?: string } = {},
  stands: Stands = {},
) {
  match?.close();
  const game = startTestGame(world, {
    turnProgressChest: new TurnProgressChestManager(),
    social: { currentProfile: { playerId: ME } },
    achievements: { isFeatureUnlocked: () => false, getAchievementState: () => undefined },
    sounds: { playSfx() {} },
    haptics: { impact() {}, notification() {} },
    interstitialPlanner: { getTurnPrompt() {} },
    ftue: new FtueManager(),
    ftueEvents: new FtueEventBus(),
    ...stands,
  });
  // The opponent gets the id `BOT`, so shots fired as `BOT` in the test rules belong to them.
  match = new MatchSession({ matchId, opponent: { ...OPPONENTS[0]!, playerId: BOT } });
  return { ...game, match };
}
