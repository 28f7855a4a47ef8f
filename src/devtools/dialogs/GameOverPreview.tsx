/*
 * Shows the game over screen with made-up results, once for a win and once for a defeat. A factory
 * fixes the winner and returns a dialog component; whichever way the player leaves the screen, it
 * just closes the preview.
 */
import { useMemo } from "preact/hooks";
import { services } from "../../core/services";
import { GameOverOverlay } from "../../match/gameOver/GameOverOverlay";
import { pickRandomOpponent } from "../../match/rules/opponents";
import { runtime } from "../../platform/runtime";
import type { Tool } from "../kit";

const SHIP_SIZES = [1, 2, 3, 4];
/**
 * The sum of the ship sizes, 1 + 2 + 3 + 4, so the loser has no cell left undamaged. Change both
 * together.
 */
const ALL_CELLS = 10;

const previewOf =
  (winner: "player" | "opponent"): Tool =>
  ({ open }) => {
    // Drawn once per mount, so that the opponent does not change when the overlay renders again.
    const opponent = useMemo(() => pickRandomOpponent(runtime.random), []);
    const close = () => {
      open.value = false;
    };
    return (
      <GameOverOverlay
        isPreview
        gameOver={winner}
        shipSizes={SHIP_SIZES}
        playerDamagedCount={winner === "player" ? 3 : ALL_CELLS}
        opponentDamagedCount={winner === "player" ? ALL_CELLS : 1}
        playerAvatar={services.preferences.GetInt("PlayerAvatar", 1)}
        opponent={opponent}
        rewardsResolved
        onNewGame={close}
        onRematch={close}
        onHome={close}
      />
    );
  };

export const WinPreview = previewOf("player");
export const LosePreview = previewOf("opponent");
