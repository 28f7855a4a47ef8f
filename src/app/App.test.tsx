// @vitest-environment happy-dom
import { signal } from "@preact/signals";
import { act, render, screen } from "@testing-library/preact";
import { expect, test, vi } from "vitest";
import { provide } from "../core/services";
import { appState } from "../platform/appState";
import { replaceService } from "../platform/replaceService";
import { App } from "./App";

// The network's getter reads a signal, so components that read isOnline are drawn anew when the
// line changes.
test("a game that nobody brings can be asked for anew, and one that comes late starts all the same", async () => {
  vi.useFakeTimers();
  const line = signal(true);
  provide("network", {
    get isOnline() {
      return line.value;
    },
    init: async () => {},
  } as never);
  const restart = vi.fn();
  const restore = replaceService(appState, { restart });
  let bring = (_: unknown) => {};
  // Held open, so that the test decides when the game arrives.
  const arriving = new Promise<never>((resolve) => {
    bring = resolve as typeof bring;
  });
  const startGame = vi.fn(async () => {});
  render(<App arriving={arriving} />);
  const wait = (ms: number) => act(async () => void (await vi.advanceTimersByTimeAsync(ms)));
  // App waits 30,000 ms: at 29,000 there is no button yet, and the next 1000 bring it.
  await wait(29_000);
  expect(screen.queryByText("Restart")).toBeNull();
  await wait(1000);
  screen.getByText("Restart");
  // The time limit has already run out, yet the promise still resolves: App clears the failure and
  // calls startGame.
  bring({ Game: () => null, startGame });
  await wait(0);
  expect(screen.queryByText("Restart")).toBeNull();
  expect(startGame).toHaveBeenCalledOnce();
  // A line that goes and comes back must not restart a game that has started.
  for (const isOnline of [false, true]) line.value = isOnline;
  expect(restart).not.toHaveBeenCalled();
  restore();
  vi.useRealTimers();
});
