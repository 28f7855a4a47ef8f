import "./screens/common/base.css";
import { render } from "preact";
import { App } from "./app/App";
import { watchForPanics } from "./app/panics";
import { BugsnagManager } from "./core/bugsnagManager";
import { NetworkManager } from "./core/networkManager";
import { provide, services } from "./core/services";
import { Loc } from "./core/texts/loc";
import { fitPageToPhone } from "./platform/viewport";

watchForPanics();
fitPageToPhone();
provide("network", new NetworkManager());
provide("bugsnag", new BugsnagManager());
services.bugsnag.startFromSettings();

// The loading screen is all that this file brings. The game and its words come beside it.
Loc.load().catch(() => {});
render(<App arriving={import("./app/game")} />, document.getElementById("app")!);
