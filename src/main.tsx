import "./screens/common/base.css";
import { render } from "preact";
import { App } from "./app/App";
import { watchForPanics } from "./app/panics";
import { BugsnagManager, startCrashReportingEarly } from "./core/bugsnagManager";
import { NetworkManager } from "./core/networkManager";
import { provide, services } from "./core/services";

watchForPanics();
provide("network", new NetworkManager());
provide("bugsnag", new BugsnagManager());
startCrashReportingEarly(services.bugsnag);

// The loading screen is all that this file brings; the game comes beside it.
render(<App arriving={import("./app/game")} />, document.getElementById("app")!);
