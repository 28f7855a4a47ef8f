// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from "@testing-library/preact";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { runtime } from "../../platform/runtime";
import { LocalizationSheet, UxScriptContext } from "../../schema/generated/game_pb";
import { ftueHighlightRegistry } from "../../ui/highlightRegistry";
import { FtueOverlay } from "./FtueOverlay";
import { findSpots, noSpots } from "./highlights";
import { loadTutorial, type Script } from "./testTutorial";

// The tests look for the words on the screen, so the texts must be there before the first of them
// runs.
await Loc.load();
beforeEach(() => {
  vi.spyOn(console, "log").mockImplementation(() => {});
  // The overlay's clock stands still until a test moves it.
  runtime.monotonic = () => now;
  // Whatever point is asked for, the modal dialogs in the page are what lies there. One open
  // dialog therefore covers every highlight, and without one nothing is covered.
  document.elementsFromPoint = () => [...document.querySelectorAll("[aria-modal]")];
});
afterEach(cleanup);

/**
 * Never set back between tests. That does no harm, as the overlay only compares it with the moment
 * at which its message appeared.
 */
let now = 0;

type Action = NonNullable<NonNullable<Script["states"]>[number]["actions"]>[number];

/**
 * Without a continue button the step needs something else to end it, such as an event from
 * `until`.
 */
const says = (key: string, showContinueButton = false): Action["Action"] => ({
  case: "tutorialOverlay",
  value: { bodyText: { sheet: LocalizationSheet.FTUE, key }, showContinueButton },
});

const until = (eventName: string): Action["AdvancementCriteria"] => ({
  case: "viewEvent",
  value: { events: [{ eventName }] },
});

/** Shows a script of these steps, and gives what the player tells it. */
async function show(...actions: Action[]): Promise<string[]> {
  // The tutorial has to be loaded before the overlay is rendered, which takes it from the
  // services, and before anyone can listen to its events.
  const ftue = await loadTutorial({
    script: { contexts: [{ context: UxScriptContext.GameScriptContext }], states: [{ actions }] },
  });
  const told: string[] = [];
  services.ftueEvents.on(({ type, id }) => told.push(id ? `${type} ${id}` : type));
  render(<FtueOverlay />);
  await act(() => ftue.lookForScripts(UxScriptContext.GameScriptContext));
  // Highlights are looked up in animation frames only, so until one has passed the overlay knows
  // of no holes and no covering dialog.
  await nextFrame();
  return told;
}

/**
 * A second is well beyond the 400 ms in which a tap counts as the second of a double tap. A
 * smaller `after` tests just that. The clock moves before the click, because the click reads it.
 */
const press = (name: string, after = 1000) =>
  act(() => {
    now += after;
    fireEvent.click(screen.getByRole("button", { name }));
  });

/**
 * The overlay asked for its frame earlier, so it has looked by the time this one is called, and
 * `act` then lets it render.
 */
const nextFrame = () => act(() => new Promise<void>((done) => requestAnimationFrame(() => done())));

it("speaks, and goes on at a tap on the dark or on the button", async () => {
  const told = await show(
    { Action: says("korvane_ftue_intro_step_1", true), showUnderlay: true },
    { Action: says("korvane_ftue_intro_step_6", true), showUnderlay: true },
  );
  expect(screen.getByRole("status").textContent).toContain("Welcome to Vennmoor!");
  await press("Tap to continue");
  // Only 200 ms after the second message came up, so it is ignored and leaves no trace in `told`.
  // The next press comes at 1200 ms and counts; being on the button, it tells of the tap and of
  // the button.
  await press("Continue", 200);
  expect(screen.getByRole("status").textContent).toContain("Two dice name one cell");
  await press("Continue");
  expect(told).toEqual(["TapAnywhere", "TapAnywhere", "ButtonClicked TutorialButton"]);
  expect(services.ftue.isScriptActive).toBe(false);
});

it("waits without a word where the script has none", async () => {
  await show({
    Action: { case: "tutorialOverlay", value: { showContinueButton: true } },
    showUnderlay: true,
  });
  // No bubble is drawn for an empty text, yet the continue button that the step asks for still
  // makes the dark tappable.
  expect(screen.getByRole("status").textContent).toBe("");
  await press("Tap to continue");
  expect(services.ftue.isScriptActive).toBe(false);
});

it("gives the keyboard back when its own button ends the script", async () => {
  render(<button type="button">Below</button>);
  const below = screen.getByRole("button", { name: "Below" });
  below.focus();
  // From here on the dark lies over every point, so the button below counts as covered and must
  // lose the focus.
  document.elementFromPoint = () => screen.getByRole("button", { name: "Tap to continue" });
  await show({ Action: says("korvane_ftue_intro_step_1", true), showUnderlay: true });
  expect(document.activeElement).not.toBe(below);
  // Now nothing is covered, and the focus may rest on the continue button without being sent back
  // to the dark.
  document.elementFromPoint = () => null;
  screen.getByRole("button", { name: "Continue" }).focus();
  await press("Continue");
  // The focus was inside the speech when the script ended, so it goes back to the button that had
  // it before.
  expect(document.activeElement).toBe(below);
});

it("darkens the screen only while there is something to tap", async () => {
  await show({
    Action: says("korvane_ftue_intro_step_5"),
    showUnderlay: true,
    highlightElements: [{ name: "RollButton" }],
    AdvancementCriteria: until("RollComplete"),
  });
  // Neither a hole nor a continue button: a dark layer here would lock the player in.
  expect(screen.queryByRole("button")).toBeNull();
  ftueHighlightRegistry.registerRect("RollButton", { x: 20, y: 700, width: 350, height: 60 });
  await nextFrame();
  expect(screen.getByRole("button", { name: "Tap to continue" })).toBeTruthy();
  // The registry is shared by all tests, so what one registers it also takes out.
  ftueHighlightRegistry.unregister("RollButton");
});

it("keeps out of the way of a dialog that lies over what is to be tapped", async () => {
  ftueHighlightRegistry.registerRect("NewGameButton", { x: 90, y: 180, width: 210, height: 70 });
  const { container } = render(<div role="dialog" aria-modal="true" />);
  await show({
    Action: says("ftue_lobby_intro_new_game"),
    showUnderlay: true,
    highlightElements: [{ name: "NewGameButton" }],
    AdvancementCriteria: until("ButtonClicked"),
  });
  // The dialog covers the highlight, so the overlay shows neither dark nor speech until it is
  // gone.
  expect(screen.queryByRole("button")).toBeNull();
  container.remove();
  await nextFrame();
  expect(screen.getByRole("button", { name: "Tap to continue" })).toBeTruthy();
  expect(screen.getByRole("status").textContent).toContain("New Game");
  ftueHighlightRegistry.unregister("NewGameButton");
});

it("stops speaking once something to tap comes up behind the speech", async () => {
  const stand = (y: number) => {
    ftueHighlightRegistry.registerRect("SaveAndPlayButton", { x: 90, y, width: 210, height: 70 });
    return nextFrame();
  };
  const measure = vi.spyOn(HTMLElement.prototype, "getBoundingClientRect");
  // Every element now measures x from 20 to 370 and y from 650 to 820, the bubble included.
  measure.mockReturnValue(new DOMRect(20, 650, 350, 170));
  await show({
    Action: says("korvane_ftue_intro_step_3"),
    highlightElements: [{ name: "SaveAndPlayButton" }],
    AdvancementCriteria: until("FleetDeployed"),
  });
  const isSeen = () =>
    (screen.getByRole("status", { hidden: true }).firstElementChild as HTMLElement).style.visibility !==
    "hidden";
  // The middle of the button is at (195, 535), above the bubble. At 700 it is at (195, 735),
  // within it.
  await stand(500);
  expect(isSeen()).toBe(true);
  await stand(700);
  expect(isSeen()).toBe(false);
  // The window has been turned.
  await stand(500);
  expect(isSeen()).toBe(true);
  measure.mockRestore();
  ftueHighlightRegistry.unregister("SaveAndPlayButton");
});

it("finds what is drawn on a canvas wherever that has moved, and dice within it", () => {
  const canvas = document.createElement("canvas");
  canvas.getBoundingClientRect = () => ({ left: 400, top: 10, width: 480, height: 800 }) as DOMRect;
  ftueHighlightRegistry.registerRect("DiceArea", { x: 100, y: 600, width: 234, height: 90 }, canvas);
  // This answers in page coordinates, unlike the registered rectangle, which is relative to the
  // canvas.
  window.__ftueGetArrowSubRect = (_, face) =>
    face === "4" ? { x: 500, y: 610, width: 90, height: 90 } : null;
  const look = (more: object) =>
    findSpots([{ name: "DiceArea", arrowTargetKeys: [], arrowDirection: "", ...more } as never], 800);

  // 400 + 100 and 10 + 600 give the place on the page; 4 pixels more on each side give 496, 606,
  // 242 and 98.
  expect(look({}).holes).toEqual([{ x: 496, y: 606, width: 242, height: 98 }]);
  // The hole's middle is at 496 + 121 = 617, and half of the arrow's width of 120 less is 557.
  expect(look({}).arrows).toEqual([{ left: 557, top: 514, rotation: 90 }]);
  // The die with the 4 has its middle at 545, hence 485. No die shows a 5, so that key adds no
  // arrow; alone, as below, it leaves one arrow all the same.
  expect(look({ arrowTargetKeys: ["4", "5"] }).arrows).toEqual([{ left: 485, top: 514, rotation: 90 }]);
  expect(look({ arrowTargetKeys: ["5"] }).arrows).toHaveLength(1);
  expect(look({ hideArrow: true })).toMatchObject({ holes: [{}], arrows: [] });
  expect(look({ name: "Nowhere" })).toEqual(noSpots);
  ftueHighlightRegistry.unregister("DiceArea");
});
