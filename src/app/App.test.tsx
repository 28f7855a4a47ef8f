// @vitest-environment happy-dom
import { act, render, screen } from "@testing-library/preact";
import { expect, test, vi } from "vitest";
import { provide } from "../core/services";
import { App } from "./App";

test("a game that nobody brings can be asked for anew, and one that comes late starts all the same", async () => {
  vi.useFakeTimers();
  provide("network", { isOnline: true, init: async () => {} } as never);
  let bring = (_: unknown) => {};
  const arriving = new Promise<never>((resolve) => {
    bring = resolve as typeof bring;
  });
  const startGame = vi.fn(async () => {});
  render(<App arriving={arriving} />);
  const wait = (ms: number) => act(async () => void (await vi.advanceTimersByTimeAsync(ms)));
  await wait(29_000);
  expect(screen.queryByText("Restart")).toBeNull();
  await wait(1000);
  screen.getByText("Restart");
  bring({ Game: () => null, startGame });
  await wait(0);
  expect(screen.queryByText("Restart")).toBeNull();
  expect(startGame).toHaveBeenCalledOnce();
  vi.useRealTimers();
});
