type LobbyNavHandler = (tab: string) => void;

let navigate: LobbyNavHandler | null = null;

/** Asks the main page for another tab. */
export const requestLobbyNav = (tab: string) => navigate?.(tab);

/** For the main page. Returns the way out, which never removes a successor. */
export function onLobbyNavRequest(handler: LobbyNavHandler) {
  navigate = handler;
  return () => {
    if (navigate === handler) navigate = null;
  };
}
