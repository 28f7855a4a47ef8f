// @vitest-environment happy-dom
import { signal } from "@preact/signals";
import { act, render, screen } from "@testing-library/preact";
import { expect, test, vi } from "vitest";
import { provide } from "../core/services";
import { lazy } from "./lazy";

test("what is asked for without network comes as soon as there is one", async () => {
  const online = signal(false);
  provide("network", {
    get isOnline() {
      return online.value;
    },
  } as never);
  const load = vi.fn(async () => ({ Chest: () => <p>Chest</p> }));
  const Chest = lazy(load, "Chest", "Waiting");
  render(<Chest />);
  // The effect has run by now, but it returns before loading while offline.
  expect(load).not.toHaveBeenCalled();
  await act(async () => {
    // Lazy reads isOnline as it renders, so the signal draws it again, and the effect that depends
    // on it fetches.
    online.value = true;
  });
  await screen.findByText("Chest");
});
