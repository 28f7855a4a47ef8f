/*
 * Defines the buttons of the developer menu and what each does. An entry gets a function that
 * closes the menu and decides itself when to call it; small wrappers cover the usual cases of
 * closing before an action or after it. Tools open as dialogs, some actions go through the
 * simulation as commands, and a few at the end change the player directly and so announce the
 * change themselves where they need to redraw the game. The outcome entries are built on demand,
 * since they depend on whether a match is open.
 */
import { Log } from "../core/log";
import { services } from "../core/services";
import {
  showChestOverlay,
  showFreecash,
  showNoAdsChoicePromptDialog,
  showPrizeWheelDialog,
  showRateApp,
} from "../live/dialogRequests";
import { KnownETs } from "../schema/knownTemplates";
import { createAdminDevActionCommand } from "../simulation/commands";
import { gameState } from "../simulation/gameState";
import { markPlayerChanged } from "../simulation/playerChanges";
import { achievementNotifications } from "../simulation/progression/achievementNotifications";
import { buildTilePartDisplayInfos } from "../ui/dice/tileParts";
import { lastTestLootResult } from "./adminHandler";
import { AdsTestDialog } from "./dialogs/AdsTestDialog";
import { BugsnagTestDialog } from "./dialogs/BugsnagTestDialog";
import { ComplianceTestDialog } from "./dialogs/ComplianceTestDialog";
import { ForgetMeDialog, SkipFtueDialog } from "./dialogs/confirmations";
import { DeveloperAchievementsDialog } from "./dialogs/DeveloperAchievementsDialog";
import { DeveloperContentDialog } from "./dialogs/DeveloperContentDialog";
import { DeveloperEngagementModDialog } from "./dialogs/DeveloperEngagementModDialog";
import { DeveloperLogDialog } from "./dialogs/DeveloperLogDialog";
import { DeveloperPlayerDetailsDialog } from "./dialogs/DeveloperPlayerDetailsDialog";
import { FtueTestDialog } from "./dialogs/FtueTestDialog";
import { LosePreview, WinPreview } from "./dialogs/GameOverPreview";
import { GiftboxOpenDialog } from "./dialogs/GiftboxOpenDialog";
import { HapticsTestDialog } from "./dialogs/HapticsTestDialog";
import { IapStatusDialog } from "./dialogs/IapStatusDialog";
import { IdfaDiagnosticDialog } from "./dialogs/IdfaDiagnosticDialog";
import { InitTimingDialog } from "./dialogs/InitTimingDialog";
import { LeagueDeveloperToolsDialog } from "./dialogs/LeagueDeveloperToolsDialog";
import { PushNotificationTestDialog } from "./dialogs/PushNotificationTestDialog";
import { RemoteConfigOverrideDialog } from "./dialogs/RemoteConfigOverrideDialog";
import { RequirementsTestDialog } from "./dialogs/RequirementsTestDialog";
import { RtbfTestDialog } from "./dialogs/RtbfTestDialog";
import { TimeOffsetDialog } from "./dialogs/TimeOffsetDialog";
import { WalletEditorDialog } from "./dialogs/WalletEditorDialog";
import type { Tool } from "./kit";
import { openTool } from "./openTools";

/**
 * The result of `run` is left open, so an entry may return a promise for its caller to follow.
 */
export interface MenuAction {
  label: string;
  color: string;
  /** Closes the menu when its time has come. */
  run(close: () => void): unknown;
}

const TAG = "[DevSettings]";

/** By what an action is about. */
const colors = {
  player: "#2466a0",
  rewards: "#9a5b00",
  live: "#6d3fc9",
  money: "#0f7a38",
  device: "#4f5f6e",
  tutorial: "#b0306f",
  danger: "#b42323",
};

/**
 * Closes first, so the menu is out of the way of whatever the action shows, and stays closed even
 * if the action fails. The action's result is passed on, so a promise can still be followed by the
 * caller.
 */
const closing = (action: () => unknown) => (close: () => void) => {
  close();
  return action();
};
const opens = (tool: Tool) => closing(() => openTool(tool));
/**
 * Looks up the simulation at the press, not when this module loads. The promise lets callers wait
 * before they read what the action brought about.
 */
const runDevAction = (name: string) => services.simulation.enqueue(createAdminDevActionCommand(name));

/**
 * The reverse of `closing`: the menu stays until the work is done. If the promise rejects, `close`
 * is never reached and the menu remains open.
 */
const closingAfter = (action: () => Promise<unknown>) => async (close: () => void) => {
  await action();
  close();
};

/**
 * Built once, when the module loads. Whatever needs `services` is therefore wrapped in a function,
 * to be read at the press. The two counters, games completed and turns played, never close the
 * menu, so they can be pressed several times in a row. `spinWheel` is a constant defined further
 * down and may only be named inside a function here; the function declarations below can be passed
 * as they are.
 */
export const menuActions: readonly MenuAction[] = [
  { label: "🗑️ Forget Me", color: colors.danger, run: opens(ForgetMeDialog) },
  { label: "📦 Content", color: colors.device, run: opens(DeveloperContentDialog) },
  { label: "📳 Haptics", color: colors.device, run: opens(HapticsTestDialog) },
  { label: "💰 Wallet", color: colors.player, run: opens(WalletEditorDialog) },
  { label: "✅ Requirements", color: colors.player, run: opens(RequirementsTestDialog) },
  { label: "🎁 TestGiftBox", color: colors.rewards, run: openGiftBox },
  {
    label: "🎲 Unlock All Tiles",
    color: colors.player,
    run: closingAfter(() => runDevAction("UnlockAllTiles")),
  },
  { label: "📦 Chest Overlay", color: colors.rewards, run: closing(openChest) },
  { label: "🧪 Experiments", color: colors.live, run: opens(RemoteConfigOverrideDialog) },
  { label: "🔔 Push Notifications", color: colors.device, run: opens(PushNotificationTestDialog) },
  { label: "👤 Player Details", color: colors.player, run: opens(DeveloperPlayerDetailsDialog) },
  { label: "🏆 Achievements", color: colors.live, run: opens(DeveloperAchievementsDialog) },
  { label: "🔔 Test Toast", color: colors.rewards, run: closing(showToast) },
  { label: "📋 Logs", color: colors.device, run: opens(DeveloperLogDialog) },
  { label: "🏁 +GameComplete", color: colors.player, run: () => runDevAction("IncrementGameComplete") },
  { label: "🔄 +TurnsPlayed", color: colors.player, run: () => runDevAction("IncrementTurnsPlayed") },
  { label: "🏆 League Tools", color: colors.live, run: opens(LeagueDeveloperToolsDialog) },
  { label: "📢 Interstitial", color: colors.money, run: closing(testPrompts) },
  { label: "🎰 Prize Wheel", color: colors.rewards, run: closing(() => spinWheel("standard")) },
  { label: "🎰 Deluxe Wheel", color: colors.rewards, run: closing(() => spinWheel("deluxe")) },
  { label: "⭐ Rate App", color: colors.live, run: closing(showRateApp) },
  { label: "💰 Freecash", color: colors.money, run: closing(() => showFreecash()) },
  { label: "🚫 No Ads Choice", color: colors.money, run: closing(showNoAdsChoicePromptDialog) },
  { label: "🛡️ Compliance", color: colors.money, run: opens(ComplianceTestDialog) },
  { label: "🎓 Reset FTUE", color: colors.tutorial, run: closing(resetTutorial) },
  { label: "⏭️ Skip FTUE", color: colors.tutorial, run: opens(SkipFtueDialog) },
  { label: "👩🏫 FTUE Test", color: colors.tutorial, run: opens(FtueTestDialog) },
  { label: "📺 Ads", color: colors.money, run: opens(AdsTestDialog) },
  { label: "📊 RTBF", color: colors.money, run: opens(RtbfTestDialog) },
  { label: "🔒 IDFA", color: colors.device, run: opens(IdfaDiagnosticDialog) },
  { label: "⏱️ Init Timing", color: colors.device, run: opens(InitTimingDialog) },
  { label: "💳 IAP Status", color: colors.money, run: opens(IapStatusDialog) },
  { label: "⏰ Time Offset", color: colors.device, run: opens(TimeOffsetDialog) },
  { label: "🔒 IDFA Prompt", color: colors.device, run: closing(() => services.idfa.showPromptForTesting()) },
  { label: "⏳ + Exp Swap", color: colors.player, run: closing(grantExpiringSwaps) },
  { label: "🎁 Reset LTO", color: colors.money, run: resetOffers },
  { label: "⚔️ DJ Reset", color: colors.live, run: closingAfter(() => services.duelJourney.resetState()) },
  {
    label: "⚔️ DJ +Win",
    color: colors.live,
    run: closingAfter(() => services.duelJourney.handleMatchComplete(true, false)),
  },
  { label: "🚫 Clear Ad-Free", color: colors.money, run: closing(clearAdFree) },
  { label: "🐛 Bugsnag", color: colors.device, run: opens(BugsnagTestDialog) },
  { label: "📊 Engagement Mods", color: colors.player, run: opens(DeveloperEngagementModDialog) },
];

/** How matches end. Only an open one can be finished. */
export function getOutcomeActions(): MenuAction[] {
  // Read at each call, so the list has to be asked for anew to follow a match that opens or ends.
  // The entries keep the function found now, and without one only the previews remain.
  const finish = window.__devQuickFinishMatch;
  return [
    ...(finish
      ? [
          { label: "🏆 Win Game", color: colors.danger, run: closing(() => finish("win")) },
          { label: "💀 Lose Game", color: colors.danger, run: closing(() => finish("lose")) },
        ]
      : []),
    { label: "🎉 Preview Win Overlay", color: colors.tutorial, run: opens(WinPreview) },
    { label: "☠️ Preview Lose Overlay", color: colors.tutorial, run: opens(LosePreview) },
  ];
}

/**
 * Decides about closing itself: the menu goes only when there is loot to show.
 */
async function openGiftBox(close: () => void): Promise<void> {
  await runDevAction("FreeChest");
  // The import is a live binding, so after the wait this sees the present value and not the one
  // from the time of the press.
  if (!lastTestLootResult) return;
  close();
  openTool(GiftboxOpenDialog);
}

/**
 * Runs the same action as the gift box but shows the loot in the chest overlay. The menu is closed
 * by then, so without loot nothing appears.
 */
async function openChest(): Promise<void> {
  await runDevAction("FreeChest");
  if (!lastTestLootResult) return;
  const { flattenedResourceGrants, otherGrants } = lastTestLootResult;
  // Resources go in as they are, while the other grants are first turned into what the overlay
  // needs to draw tile parts.
  await showChestOverlay("gold", flattenedResourceGrants, buildTilePartDisplayInfos(otherGrants));
}

/**
 * Puts an invented achievement, at 3 of 5 points, into the queue of notifications. Its values are
 * fixed here and not read from the player.
 */
function showToast(): void {
  achievementNotifications.enqueue({
    etid: 0,
    name: "Test Achievement",
    description: "Win 5 games in a row",
    tierIndex: 1,
    groupEtid: 0,
    score: 3,
    goalScore: 5,
  });
}

/** Asks for both prompts before it shows one, for then the planner pauses. */
function testPrompts(): void {
  const { interstitialPlanner } = services;
  try {
    const inLobby = interstitialPlanner.getLobbyPrompt();
    const afterTurn = interstitialPlanner.getTurnPrompt();
    Log.Info(
      inLobby
        ? `${TAG} lobby prompt found: etid=${inLobby.etid}`
        : `${TAG} no lobby interstitial matched — all blocked by unlock/frequency/cooldown`,
    );
    Log.Info(
      afterTurn ? `${TAG} turn prompt found: etid=${afterTurn.etid}` : `${TAG} no turn interstitial matched`,
    );
    // Only the lobby prompt is shown; the one for the turn is merely logged. The promise is not
    // awaited, so the surrounding try would miss its rejection, and the empty catch keeps that
    // from surfacing as unhandled.
    if (inLobby) interstitialPlanner.display(inLobby).catch(() => {});
  } catch (error) {
    Log.Warn(`${TAG} interstitial test failed: ${error}`);
  }
}

/**
 * Both wheels use the same etid, so the variant alone tells them apart.
 */
const spinWheel = (variant: "standard" | "deluxe") =>
  showPrizeWheelDialog({ variant, etid: KnownETs.DefaultPrizeWheel, source: "dev_test" });

function resetTutorial(): void {
  // The menu is already closed, so a failure is told in the log.
  try {
    services.ftue.resetAllProgress();
    Log.Info(`${TAG} FTUE progress reset`);
  } catch (error) {
    Log.Warn(`${TAG} FTUE reset failed: ${error}`);
  }
}

// These change the player without a command.

function grantExpiringSwaps(): void {
  // Uses the game's clock, the one that the time offset tool moves, and not the device's.
  gameState.player.grantExpiringResource(KnownETs.Swap, 2, services.time.now, 300);
}

/**
 * Takes `close` itself because it may do nothing: while no player is loaded it returns early, and
 * the menu stays open as a sign of that.
 */
function resetOffers(close: () => void): void {
  if (!gameState.isPlayerLoaded) return;
  // Replaces the whole state with an empty one. No command runs here, so the change has to be
  // announced by hand, and only after it is made, so that listeners find the new state.
  gameState.player.proto.ltoState = {};
  markPlayerChanged();
  Log.Info(`${TAG} LTO state cleared — all offers will re-evaluate on next update tick`);
  close();
}

function clearAdFree(): void {
  // Undefined unsets the date. As with the offers, the announcement follows the change.
  gameState.player.proto.adFreeDate = undefined;
  markPlayerChanged();
  Log.Info(`${TAG} Ad-free date cleared`);
}
