/*
 * Runs the start of the game and draws what follows it. App calls startGame once this module has
 * arrived and shows Game beside the loading screen; Game holds back the pages until isReady is set
 * at the end of the start. From then on Pages chooses between newcomer, main and stopped views. A
 * second later the match is prepared in the background.
 */
import { batch, signal } from "@preact/signals";
import { useErrorBoundary } from "preact/hooks";
import { Log } from "../core/log";
import { services } from "../core/services";
import { Stats, StatsAction, StatsProp } from "../core/stats/stats";
import { Loc } from "../core/texts/loc";
import { fetchTable } from "../match/scene/fetchTable";
import { FtueOverlay } from "../match/tutorial/FtueOverlay";
import { registerSoftPromptToggle } from "../monetization/consent/idfaManager";
import { appState } from "../platform/appState";
import { graphics } from "../platform/graphics";
import { idle } from "../platform/idle";
import { IdfaSoftPrompt } from "../screens/consent/IdfaSoftPrompt";
import { BrokenPage, ElsewherePage } from "./BrokenPage";
import { goBack } from "./backButton";
import { DeveloperMenu } from "./DeveloperMenu";
import { DialogHosts } from "./DialogHosts";
import { MainPage, MatchPage } from "./MainPage";
import { NewcomerPages } from "./NewcomerPages";
import { NoGraphicsDialog } from "./NoGraphicsDialog";
import { isNewcomer, welcomePlayer } from "./newcomer";
import { countDeviceEvents } from "./startUp/deviceEvents";
import { provideFirstManagers, runStartUp } from "./startUp/start";
import { startUpView } from "./startUpView";

const isReady = signal(false);
const isTrackingExplained = signal(false);

/**
 * The managers come first, as the later steps use services. A rejection ends up in App, which
 * shows it as a failed start.
 */
export async function startGame(): Promise<void> {
  provideFirstManagers();
  registerSoftPromptToggle({
    show: () => {
      isTrackingExplained.value = true;
    },
    hide: () => {
      isTrackingExplained.value = false;
    },
  });
  appState.onBack(goBack).catch(() => {});
  // Without success nothing below runs: loading stays true and the pages stay away.
  if (!(await runStartUp())) return;
  countDeviceEvents();
  startUpView.versionText.value = services.environment.versionText;
  await services.sounds.initNativeAudio();
  await welcomePlayer();
  // In one batch, so the loading screen starts to leave in the same update that brings the pages.
  batch(() => {
    startUpView.progress.value = 100;
    startUpView.statusText.value = Loc.get("System", "loading_ready");
    startUpView.loading.value = false;
    isReady.value = true;
  });
  // Only a head start, so a failure is dropped: MatchPage fetches its code itself if it is still
  // absent when shown.
  setTimeout(() => prepareMatch().catch(() => {}), 1000);
}

/** While the player looks around. */
async function prepareMatch(): Promise<void> {
  // Without graphics no match can be drawn, and the rest would be fetched for nothing. The pauses
  // between the steps leave room for the player's input.
  await graphics.wakeDriver();
  if (graphics.areMissing.value) return;
  const later = document.querySelector<HTMLTemplateElement>("template#later");
  // This moves the nodes out of the template, so they are added once.
  if (later) document.head.append(later.content);
  await idle();
  await MatchPage.fetch();
  await idle();
  const { layTable } = await fetchTable(idle);
  await layTable();
}

/**
 * Vite puts the mode in at build time, so a release build can drop the menu altogether.
 */
export const Game = () => (
  <>
    <IdfaSoftPrompt open={isTrackingExplained.value} />
    {isReady.value && <Pages />}
    {import.meta.env.MODE !== "release" && <DeveloperMenu />}
  </>
);

/**
 * Also catches what lazy throws when code can't be fetched. An error of the render goes before the
 * state of the simulation.
 */
function Pages() {
  const [error] = useErrorBoundary(reportRenderError);
  const stopped = services.simulation.stopped;
  if (error || stopped === "panicked") return <BrokenPage />;
  if (stopped === "elsewhere") return <ElsewherePage />;
  const isNew = isNewcomer.value;
  return (
    <>
      <DialogHosts />
      <NoGraphicsDialog />
      {isNew && <NewcomerPages />}
      {!isNew && <MainPage />}
      {!isNew && <FtueOverlay />}
    </>
  );
}

/**
 * Anything can be thrown: a bare "x" becomes an Error with the message "x", so all three reports
 * have one.
 */
function reportRenderError(thrown: unknown): void {
  const error = thrown instanceof Error ? thrown : new Error(String(thrown));
  services.bugsnag.notify(error, { source: "App render boundary" });
  Log.Fatal(`[App] render error: ${error.message}`);
  Stats.Count(StatsAction.panic, { [StatsProp.message]: error.message });
}
