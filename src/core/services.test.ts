/*
 * Tests the registry of managers and the two ways in which logic asks for dialogs. The registry is
 * one object for all tests here, so what a test provides it also withdraws. Stores and queues are
 * made anew in each test.
 */
import { expect, test, vi } from "vitest";
import { createRequestQueue, createRequestStore } from "./requestStore";
import { isProvided, provide, services, withdraw } from "./services";

/**
 * The casts let plain objects stand in for managers, and names be read that the types don't know.
 */
const registry = services as unknown as Record<string, unknown>;
const put = provide as unknown as (name: string, manager: unknown) => void;
const take = withdraw as unknown as (name: string) => void;

test("a manager can be read once its start-up step has made it, and says why before", () => {
  const absent = "ServiceLocator not initialized. Manifest not loaded yet.";
  expect(() => registry.manifest).toThrow(absent);
  expect(() => registry.content).toThrow("ServiceLocator not initialized. Call services.init() first.");
  put("manifest", { version: 1 });
  expect(registry.manifest).toEqual({ version: 1 });
  take("manifest");
  expect(() => registry.manifest).toThrow(absent);
  expect(() => registry.sounds).toThrow("ServiceLocator not initialized. sounds not loaded yet.");
});

test("events are counted only once analytics exist", () => {
  expect(services.analyticsReady).toBe(false);
  put("analytics", {});
  // Asking whether something is there gives false, where reading it would throw.
  expect([services.analyticsReady, isProvided("log")]).toEqual([true, false]);
  take("analytics");
});

test("a dialog request reaches its host, and a replaced one is refused", async () => {
  const store = createRequestStore<{ title: string }, boolean>(false);
  // No host is registered yet, so this one just waits. The second `show` answers it with false
  // before the host hears of the second and resolves that with true.
  const first = store.show({ title: "first" });
  const host = vi.fn(() => store.get()?.resolve(true));
  const leave = store.on(host);
  expect(await store.show({ title: "second" })).toBe(true);
  expect(await first).toBe(false);

  const successor = vi.fn();
  store.on(successor);
  // The successor has the place by now, so leaving must not remove it: the third request reaches
  // it, and the old host stays at one call.
  leave();
  store.clear();
  store.show({ title: "third" });
  expect([host, successor].map((mock) => mock.mock.calls.length)).toEqual([1, 1]);
});

test("requests in a queue are all served, one after the other", async () => {
  const queue = createRequestQueue<{ chest: string }, string>();
  const answers = [queue.show({ chest: "wood" }), queue.show({ chest: "gold" })];
  for (let request = queue.take(); request; request = queue.take()) request.resolve(request.chest);
  expect(await Promise.all(answers)).toEqual(["wood", "gold"]);
  expect(queue.isEmpty).toBe(true);
});
