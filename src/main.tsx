/*
 * Starts the page: it sets up the global watchers, registers the core services and begins loading
 * settings, texts and the game itself, all without waiting, so that the loading screen is drawn at
 * once. Services are provided before the calls below reach them through `services`.
 */
import "./ui/base.css";
import { render } from "preact";
import { App } from "./app/App";
import { watchForPanics } from "./app/panics";
import { BugsnagManager } from "./core/bugsnagManager";
import { DiscoveryManager } from "./core/discoveryManager";
import { NetworkManager } from "./core/networkManager";
import { provide, services } from "./core/services";
import { Environment } from "./core/settings/environment";
import { GameConstants } from "./core/settings/gameConstants";
import { Loc } from "./core/texts/loc";
import { watchWindow } from "./platform/viewport";
import { guardInput } from "./ui/pressGuard";

declare global {
  interface Window {
    /** For public/again.js. */
    arrivingGame: Promise<typeof import("./app/game")>;
  }
}

watchForPanics();
watchWindow();
guardInput();
provide("network", new NetworkManager());
provide("bugsnag", new BugsnagManager());
provide("environment", new Environment());
provide("gameConstants", new GameConstants());
provide("discovery", new DiscoveryManager());
services.bugsnag.startFromSettings();

// The loading screen is all that this file brings. What the game asks for first is fetched beside it.
services.environment.init();
// Discovery needs `appId`, which is read only after the constants have finished loading.
services.gameConstants.init().then(() => services.discovery.init(services.gameConstants.appId));
// The empty handler keeps failed texts from becoming an unhandled rejection; the start goes on.
Loc.load().catch(() => {});
// One promise serves both the window and `App`, so both wait for the same import.
window.arrivingGame = import("./app/game");
render(<App arriving={window.arrivingGame} />, document.getElementById("app")!);
