import { useSignal } from "@preact/signals";
import { useEffect } from "preact/hooks";
import { pageStays } from "../platform/pageStays";
import { LoadingScreen } from "./LoadingScreen";
import { OfflineOverlay } from "./OfflineOverlay";
import { showStartUpFailure, startUpView } from "./startUpView";

type Game = typeof import("./game");

/** As long as most steps of the start have. */
const PATIENCE_MS = 30_000;

/** The page: the loading screen and, once it has arrived and started, the game. */
export function App({ arriving }: { arriving: Promise<Game> }) {
  const game = useSignal<Game | null>(null);
  useEffect(() => {
    document.getElementById("splash")?.classList.add("over");
    const start = async () => {
      // No browser gives up a line that swallows everything. On one that is only slow the game comes all the same.
      const limit = setTimeout(() => showStartUpFailure("fetch-game", "no answer"), PATIENCE_MS);
      game.value = await arriving.finally(() => clearTimeout(limit));
      startUpView.failure.value = null;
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
