import { useSignal } from "@preact/signals";
import { useEffect } from "preact/hooks";
import { pageStays } from "../platform/pageStays";
import { LoadingScreen } from "./LoadingScreen";
import { OfflineOverlay } from "./OfflineOverlay";
import { showStartUpFailure } from "./startUpView";

type Game = typeof import("./game");

/** The page: the loading screen and, once it has arrived and started, the game. */
export function App({ arriving }: { arriving: Promise<Game> }) {
  const game = useSignal<Game | null>(null);
  useEffect(() => {
    document.getElementById("splash")?.remove();
    const start = async () => {
      game.value = await arriving;
      await game.value.startGame();
    };
    start().catch(async (error) => {
      await pageStays();
      showStartUpFailure("start-game", String(error));
    });
  }, []);
  const Game = game.value?.Game;
  return (
    <>
      <OfflineOverlay />
      {Game && <Game />}
      <LoadingScreen />
    </>
  );
}
