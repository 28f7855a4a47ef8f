/*
 * Lets a developer load and show ads and watch what the ad plugin reports. A button runs one of
 * the `actions` and puts its answer into `result` at once; ad events that arrive later overwrite
 * the same signal, so the last section shows whichever came latest. The facts and placements are
 * plain calls rather than signals, and are read again when the game clock makes the dialog render.
 */
import { useSignal } from "@preact/signals";
import { useEffect } from "preact/hooks";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { adFormats, REWARD_EARNED } from "../../monetization/ads/adFormats";
import * as appLovin from "../../monetization/ads/appLovinService";
import { adKit } from "../../platform/adKit";
import { runtime } from "../../platform/runtime";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { gameNow } from "../../ui/gameClock";
import { describeAdEvent, describeAdUnit } from "../adReports";
import { Buttons, Fact, Facts, Output, Section, type ToolProps } from "../kit";

/**
 * The load, show and hide events of all ad formats in one flat list. The reward event is added by
 * hand because it isn't taken from the formats.
 */
const followedEvents = [
  ...Object.values(adFormats).flatMap(({ events }) => [
    events.loaded,
    events.loadFailed,
    events.displayed,
    events.displayFailed,
    events.hidden,
  ]),
  REWARD_EARNED,
];

/** Each does something with ads, and answers what. */
const actions: Record<string, () => string> = {
  "Load ITT": () =>
    services.adMediation.loadDefaultInterstitial()
      ? "Loading interstitial..."
      : "No interstitial placement configured",
  "Show ITT": () =>
    services.adMediation.showDefaultInterstitial() ? "Showing interstitial..." : "ITT not ready",
  "Load RV": () =>
    services.adMediation.loadDefaultRewarded() ? "Loading rewarded..." : "No rewarded placement configured",
  "Show RV": () => (services.adMediation.showDefaultRewarded() ? "Showing rewarded..." : "RV not ready"),
  "🛠️ Mediation Debugger": () => {
    // The call is made either way; the plugin check only decides which answer is shown.
    services.adMediation.showMediationDebugger();
    return appLovin.isPluginPresent() ? "Opening mediation debugger..." : "Mediation debugger not available";
  },
  "🔍 Diagnose": diagnose,
};

export function AdsTestDialog({ open }: ToolProps) {
  // Reading the value subscribes the dialog to the clock. Without this line the facts and ad unit
  // reports would stand still until something else caused a render.
  gameNow.value;
  const result = useSignal("Tap a button below");
  useEffect(() => {
    // `on` hands back a function that ends the subscription, and these are gathered for the
    // cleanup.
    const stops = followedEvents.map((name) =>
      adKit.on(name, (event) => {
        result.value = describeAdEvent(name, event);
      }),
    );
    // Runs when the dialog goes away. Without it, the old listeners would keep writing to a signal
    // that nobody sees, and each opening would add another set.
    return () => {
      for (const stop of stops) stop();
    };
  }, []);
  return (
    <Dialog open={open} title="📺 Ads Test">
      <Facts>
        <YesOrNo label="Plugin Loaded" value={appLovin.isPluginPresent()} />
        <YesOrNo label="SDK Initialized" value={appLovin.isAvailable()} />
        <Fact label="Plugin Version">{appLovin.getPluginVersion()}</Fact>
        <Fact label="Tracked Ad Units">{appLovin.getMediatedAdUnitCount()}</Fact>
      </Facts>
      <Section title="Placements">
        <Output>{describePlacements()}</Output>
      </Section>
      <Section title="Actions">
        <Buttons>
          {Object.entries(actions).map(([label, action]) => (
            <Button
              key={label}
              size="small"
              onClick={() => {
                // The answer says only that something was started or why it wasn't. The outcome
                // comes through the events, so "Loading interstitial..." is replaced once the ad
                // has loaded or failed.
                result.value = action();
              }}
            >
              {label}
            </Button>
          ))}
        </Buttons>
      </Section>
      <Section title="Last Result">
        <Output>{result}</Output>
      </Section>
    </Dialog>
  );
}

const YesOrNo = ({ label, value }: { label: string; value: boolean }) => (
  <Fact label={label} tone={value ? "good" : "bad"}>
    {value ? "Yes" : "No"}
  </Fact>
);

const mark = (isSo: boolean) => (isSo ? "✅" : "❌");

function describePlacements(): string {
  // Taken once, so that all units are described as of the same moment.
  const now = runtime.now();
  const units = services.adMediation.getAdUnitStatuses().map((status) => describeAdUnit(status, now));
  // A second source for when mediation reports no units: the plugin's own ready values, one line
  // per unit with a mark in front.
  const known = Object.entries(appLovin.getAdReadyValues()).map(
    ([unit, isReady]) => `${mark(isReady)} ${unit}`,
  );
  // Joining an empty list gives an empty string, which is falsy, so the final text appears when
  // both sources have nothing.
  return (units.length > 0 ? units : known).join("\n") || "(no placements configured)";
}

function diagnose(): string {
  const { pluginPresent, initialized, version, bridge, isAdReadyValuesKeys } = appLovin.diagnose();
  const lines = [
    `plugin: ${mark(pluginPresent)}`,
    `initialized: ${mark(initialized)}`,
    `version: ${version}`,
    `cordova: ${mark(bridge.cordova)}`,
    `cordova.exec: ${mark(bridge.exec)}`,
    `cordova.fireWindowEvent: ${mark(bridge.fireWindowEvent)}`,
    `Capacitor.createEvent: ${mark(bridge.createEvent)}`,
    `adReady keys: [${isAdReadyValuesKeys.join(", ")}]`,
  ].join("\n");
  // Logged as well as returned, because the next ad event overwrites the text on screen.
  Log.Info(`[AdsTest] diagnostics:\n${lines}`);
  return lines;
}
