// @vitest-environment happy-dom
import { act, cleanup, render } from "@testing-library/preact";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Log } from "../core/log";
import { provide, type Services, withdraw } from "../core/services";
import { runtime } from "../platform/runtime";
import { KnownETs } from "../schema/knownTemplates";
import { gameState } from "../simulation/gameState";
import { markPlayerChanged } from "../simulation/playerChanges";
import { startTestWorld } from "../simulation/testWorld";
import { LevelWidget, ResourceWidget } from "./playerWidgets";

const GEMS = KnownETs.PremiumCurrency;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(Log, "Info").mockImplementation(() => {});
  startTestWorld({ now: Date.now(), templates: { [GEMS]: { resource: {} } } });
  // Date is looked up at each call, so the game's time follows the fake clock and pass moves both.
  runtime.now = () => Date.now();
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

const pass = (ms: number) =>
  act(() => {
    vi.advanceTimersByTime(ms);
  });

test("the pill follows the wallet, and units that expire run down and go", () => {
  const { player } = gameState;
  player.grantResource(GEMS, 10);
  const { container } = render(<ResourceWidget etid={GEMS} />);
  expect(container.textContent).toBe("10");
  act(() => {
    player.grantResource(GEMS, 5);
  });
  expect(container.textContent).toBe("15");
  act(() => {
    player.grantExpiringResource(GEMS, 1, new Date(), 61);
  });
  // Count and countdown stand side by side without a space: 15 lasting units and 1 that expires
  // make 16, then 1:01 for its 61 seconds. Two seconds later it reads 16 and 0:59, and after 61 in
  // all the unit and its countdown are gone.
  expect(container.textContent).toBe("161:01");
  pass(2000);
  expect(container.textContent).toBe("160:59");
  pass(59_000);
  expect(container.textContent).toBe("15");
});

test("the count jumps for a moment when it changes", () => {
  const { player } = gameState;
  const { container } = render(<ResourceWidget etid={GEMS} />);
  // Looks for "bump" anywhere in the class, so the name may carry additions.
  const jumping = () => container.querySelectorAll("[class*=bump]").length;
  const grant = (amount: number) =>
    act(() => {
      player.grantResource(GEMS, amount);
    });
  grant(5);
  expect(jumping()).toBe(1);
  pass(200);
  // The second grant, at 200 ms, starts the 250 ms anew, so the jump ends at 450: still there at
  // 400, gone at 460. Without the restart it would have ended at 250.
  grant(5);
  pass(200);
  expect(jumping()).toBe(1);
  pass(60);
  expect(jumping()).toBe(0);
});

test("the level badge starts from the player's level and follows each rise", () => {
  let level = 7;
  provide("levels", { getPlayerLevel: () => level } as Services["levels"]);
  const { container } = render(<LevelWidget />);
  expect(container.textContent).toBe("7");
  level = 8;
  // Setting the variable tells nobody. The widget asks for the level again only because the player
  // is marked as changed.
  act(markPlayerChanged);
  expect(container.textContent).toBe("8");
  withdraw("levels");
});
