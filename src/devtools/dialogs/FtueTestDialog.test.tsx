// @vitest-environment happy-dom
import { signal } from "@preact/signals";
import { cleanup, fireEvent, render, screen } from "@testing-library/preact";
import { afterEach, beforeAll, expect, test, vi } from "vitest";
import { Log } from "../../core/log";
import { provide, services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { FtueOverlay } from "../../match/tutorial/FtueOverlay";
import { loadTutorial, send } from "../../match/tutorial/testTutorial";
import { runtime } from "../../platform/runtime";
import { UxScriptContext } from "../../schema/generated/game_pb";
import { after } from "../../ui/testActions";
import { FtueTestDialog } from "./FtueTestDialog";

beforeAll(() => Loc.load());
afterEach(cleanup);

let now = 0;
// The clock is driven by hand here: code that asks the runtime for the time gets `now`, which
// moves on only when `press` adds to it.
runtime.monotonic = () => now;

/**
 * A full second passes before the click, so whatever measures the time between two presses sees
 * them well apart.
 */
const press = (name: string) =>
  after(() => {
    now += 1000;
    fireEvent.click(screen.getByRole("button", { name }));
  });
/**
 * Undefined when no driver is active, but an empty list for a preview that points at nothing.
 */
const shown = () => services.ftue.activeDriver?.highlightKeys;

test("a preview takes the place of a script, says the text, and ends in every way there is", async () => {
  vi.spyOn(Log, "Info").mockImplementation(() => {});
  const ftue = await loadTutorial({
    e_script: {
      contexts: [{ context: UxScriptContext.HomeContext }],
      states: [{ actions: [{ AdvancementCriteria: { case: "viewEvent", value: { events: [{}] } } }] }],
    },
  });
  provide("ftue", ftue);
  ftue.lookForScripts(UxScriptContext.HomeContext);
  expect(ftue.isScriptActive).toBe(true);
  const open = signal(true);
  render(
    <>
      <FtueTestDialog open={open} />
      <FtueOverlay />
    </>,
  );
  const text = screen.getByLabelText("Preview Text");
  await after(() => fireEvent.input(text, { target: { value: "Land ahoy!" } }));

  await press("Small");
  // Starting a preview force-completes the running script first, so the script already counts as
  // done after one press.
  expect(ftue.isScriptComplete("e_script")).toBe(true);
  expect(shown()).toEqual(["ftue_test_small"]);
  expect(screen.getByRole("status").textContent).toBe("Land ahoy!");
  // A tap anywhere does not end a preview that has a target. Pressing the same button again does,
  // as that sets the target back to null.
  await after(() => send("TapAnywhere"));
  expect(shown()).toEqual(["ftue_test_small"]);
  await press("Small");
  expect(shown()).toBeUndefined();

  await press("🎭 No Highlight");
  expect(shown()).toEqual([]);
  await press("Continue");
  expect(shown()).toBeUndefined();

  await press("⭐");
  // Closing leaves the target set. The driver still goes, because the effect that installed it
  // depends on `open` as well and runs its cleanup.
  await after(() => {
    open.value = false;
  });
  expect(shown()).toBeUndefined();
});
