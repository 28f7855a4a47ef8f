// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, within } from "@testing-library/preact";
import { afterEach, expect, test, vi } from "vitest";
import { withdraw } from "../core/services";
import { isDeveloperMenuOpen, showDeveloperMenu } from "../live/dialogRequests";
import { startTestGame } from "../simulation/handlers/testGame";
import { after } from "../ui/testActions";
import { DeveloperTools } from "./DeveloperTools";
import { openTools } from "./openTools";

// The signals belong to modules and outlive the rendered tree, so unmounting alone would leave the
// menu or a tool open for the next test.
afterEach(() => {
  cleanup();
  isDeveloperMenuOpen.value = false;
  openTools.value = [];
});

/**
 * True only if the field exists and no ancestor is leaving. Without the field, `?.` gives
 * undefined, which is not null, so a menu that is gone counts as closed too.
 */
const isMenuOpen = () => screen.queryByPlaceholderText("Search...")?.closest("[class*=leaving]") === null;
const press = (name: string) => after(() => fireEvent.click(screen.getByRole("button", { name })));
/**
 * An action's label has a space between emoji and name. The sort button has one as well, and is
 * dropped by its letters.
 */
const labels = () =>
  within(screen.getByRole("dialog", { name: "Developer" }))
    .getAllByRole("button")
    .map((button) => button.textContent!)
    .filter((label) => label.includes(" ") && !/A-Z|Z-A/.test(label));

function start(gameConstants: object) {
  const game = startTestGame({}, { gameConstants });
  render(<DeveloperTools />);
  return game;
}

test("actions are found by name, and by the alphabet", async () => {
  start({});
  await after(showDeveloperMenu);
  expect(labels().slice(0, 3)).toEqual(["🏆 Achievements", "📺 Ads", "🐛 Bugsnag"]);
  // Five labels from index 38 on make 43 in all, so a new action shifts this index. The two
  // previews follow "Wallet" because they are not sorted with the rest.
  expect(labels().slice(38)).toEqual([
    "🔄 +TurnsPlayed",
    "🎲 Unlock All Tiles",
    "💰 Wallet",
    "🎉 Preview Win Overlay",
    "☠️ Preview Lose Overlay",
  ]);
  await press("↑ A-Z");
  expect(labels()[0]).toBe("💰 Wallet");
  await after(() => fireEvent.input(screen.getByLabelText("Search"), { target: { value: " idfa " } }));
  // Blanks and case don't matter to the search. The longer name comes first because the order is
  // still Z to A.
  expect(labels().slice(0, 2)).toEqual(["🔒 IDFA Prompt", "🔒 IDFA"]);
  // The search text outlives this test and would filter the menu in the next ones.
  await after(() => fireEvent.input(screen.getByLabelText("Search"), { target: { value: "" } }));
});

test("counting actions leave the menu open, tools take its place", async () => {
  const { player } = start({ isReleaseBuild: false });
  await after(showDeveloperMenu);
  await press("🏁 +GameComplete");
  await press("🏁 +GameComplete");
  expect(player.playerStats.gamesWon).toBe(2);
  expect(isMenuOpen()).toBe(true);
  await press("⏰ Time Offset");
  expect(isMenuOpen()).toBe(false);
  expect(screen.getByRole("dialog", { name: "Time Offset" }).textContent).toContain("Offset:None");
});

test("a match that began after the menu was first opened can be won from it", async () => {
  start({});
  await after(showDeveloperMenu);
  expect(screen.queryByRole("button", { name: "🏆 Win Game" })).toBeNull();
  // The match hook is a plain property that no signal watches. Closing and opening again draws the
  // menu anew, and only then is the hook seen.
  await after(() => {
    isDeveloperMenuOpen.value = false;
  });
  window.__devQuickFinishMatch = vi.fn();
  await after(showDeveloperMenu);
  await press("🏆 Win Game");
  expect(window.__devQuickFinishMatch).toHaveBeenCalledWith("win");
  expect(isMenuOpen()).toBe(false);
  // A hook left behind would add its actions to the menus of later tests.
  window.__devQuickFinishMatch = undefined;
});

test("a tool that needs what hasn't started yet says so", async () => {
  start({});
  withdraw("achievements");
  await after(showDeveloperMenu);
  await press("🏆 Achievements");
  expect(screen.getByRole("dialog", { name: "Not Available" }).textContent).toContain("AchievementsManager");
});

test("an action that needs the player says so while they are not loaded", async () => {
  start({});
  withdraw("simulation");
  await after(showDeveloperMenu);
  await press("🎲 Unlock All Tiles");
  expect(screen.getByRole("dialog", { name: "Not Available" }).textContent).toContain("SimulationManager");
});

test("the menu lies over a running tutorial", async () => {
  start({});
  const layer = () => getComputedStyle(document.documentElement).getPropertyValue("--layer-tutorial");
  // Empty at first, because the style that sets the layer is rendered only while the menu or a
  // tool is open.
  expect(layer()).toBe("");
  await after(showDeveloperMenu);
  expect(layer()).toBe("190");
});
