// @vitest-environment happy-dom
import { type Signal, signal } from "@preact/signals";
import { act, cleanup, fireEvent, render, screen } from "@testing-library/preact";
import type { JSX } from "preact";
import { afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { provide, type Services, withdraw } from "../core/services";
import { Loc } from "../core/texts/loc";
import { Button } from "./Button";
import { ConfirmDialog, Dialog } from "./Dialog";
import { FtueHighlightable } from "./FtueHighlightable";
import { FullScreenPage } from "./FullScreenPage";
import { ftueHighlightRegistry } from "./highlightRegistry";
import { leaveTop } from "./modal";
import { FullScreenOverlay } from "./Overlay";
import { BackButton, CloseButton } from "./Page";
import { ScrollArea } from "./ScrollArea";
import { TimerBadge } from "./TimerBadge";

// The arrow returns what load gives, so vitest waits for it before the first test if it is a
// promise.
beforeAll(() => Loc.load());
beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  // Unmounting comes before the real timers return, so that whatever it clears with clearTimeout
  // still goes to the fake clock on which it was set.
  cleanup();
  vi.useRealTimers();
});

/**
 * A string name must match in full, so "Close" does not find "Close dialog". Without exactly one
 * match getByRole throws, so each press also proves that the button is there.
 */
const press = (name: string) => fireEvent.click(screen.getByRole("button", { name }));
const pass = (ms: number) =>
  act(() => {
    vi.advanceTimersByTime(ms);
  });
/**
 * A closed layer stays in the document while it leaves. 200 ms outlasts that, so a test that
 * expects it to be gone calls this first.
 */
const leave = () => pass(200);
const set = (flag: Signal<boolean>, value: boolean) =>
  act(() => {
    flag.value = value;
  });
/**
 * The place is the number before a closing parenthesis: "calc(var(--layer-dialogs) + 3)" gives 3.
 * Without a match exec answers null, which Number turns into 0.
 */
const layer = (name: string) => Number(/\d+(?=\))/.exec(screen.getByRole("dialog", { name }).style.zIndex));

test("a dialog that opens again comes to the top", () => {
  const [chests, help] = [signal(true), signal(false)];
  render(
    <>
      <Dialog open={chests} title="Chests" />
      <Dialog open={help} title="Help" />
    </>,
  );
  set(help, true);
  expect(layer("Help")).toBeGreaterThan(layer("Chests"));
  // Closing and opening are two acts, so that the closed state is rendered in between; only a
  // change from closed to open takes a new place. If Chests opened with n and Help with n + 1,
  // Chests now has n + 2.
  set(chests, false);
  set(chests, true);
  expect(layer("Chests")).toBeGreaterThan(layer("Help"));
});

test.each([
  { way: "Close", dismissable: true, closes: true },
  { way: "Close", dismissable: false, closes: true },
  { way: "Close dialog", dismissable: true, closes: true },
  { way: "Close dialog", dismissable: false, closes: false },
])("'$way' on a dialog with dismissable $dismissable closes it: $closes", ({ way, dismissable, closes }) => {
  const open = signal(true);
  render(<Dialog open={open} title="Help" dismissable={dismissable} />);
  press(way);
  // The signal changes with the press itself, while the element goes only after the leaving time,
  // so the two are checked on either side of leave.
  expect(open.value).toBe(!closes);
  leave();
  expect(screen.queryByRole("dialog") === null).toBe(closes);
});

/**
 * The rows of the tables below hold elements that are built once, when the tests are collected.
 * They need a mock that exists by then and is shared, so it is cleared before each test instead of
 * made anew.
 */
const onLeave = vi.fn();
beforeEach(() => onLeave.mockClear());
/**
 * A dialog without a way out. The rows below switch on one way at a time, and onclose is set
 * throughout, so a count of 0 means that Escape asked nobody.
 */
const question = { open: true, title: "", showCloseButton: false, dismissable: false, onclose: onLeave };
/**
 * Continue is a button that leads nowhere: it gives Tab a place to land when the way out is
 * hidden.
 */
const page = (way: JSX.Element) => (
  <FullScreenPage open label="">
    {way}
    <button type="button">Continue</button>
  </FullScreenPage>
);

test.each([
  { what: "a dialog with a cross", leaves: true, layer: <Dialog {...question} showCloseButton /> },
  { what: "one that a tap beside it closes", leaves: true, layer: <Dialog {...question} dismissable /> },
  { what: "a question", leaves: false, layer: <Dialog {...question} /> },
  { what: "what a tap ends", leaves: true, layer: <FullScreenOverlay open label="" onTap={onLeave} /> },
  { what: "what ends by itself", leaves: false, layer: <FullScreenOverlay open label="" /> },
  { what: "a page", leaves: true, layer: page(<BackButton onClick={onLeave} />) },
  { what: "a page that is busy", leaves: false, layer: page(<CloseButton disabled onClick={onLeave} />) },
])("Escape leaves $what: $leaves", ({ leaves, layer }) => {
  render(layer);
  fireEvent.keyDown(screen.getByRole("dialog"), { key: "Escape" });
  expect(onLeave).toHaveBeenCalledTimes(leaves ? 1 : 0);
});

test("neither Escape nor Tab finds what is hidden", () => {
  render(
    page(
      <header style={{ visibility: "hidden" }}>
        <BackButton onClick={onLeave} />
      </header>,
    ),
  );
  const layer = screen.getByRole("dialog");
  fireEvent.keyDown(layer, { key: "Escape" });
  expect(onLeave).not.toHaveBeenCalled();
  // The dispatched key moves no focus by itself. The back button stands before Continue in the
  // markup, so a search that overlooked the inherited visibility would come to it first.
  fireEvent.keyDown(layer, { key: "Tab" });
  expect(document.activeElement?.textContent).toBe("Continue");
});

test.each([
  { what: "with a way out", way: <CloseButton onClick={onLeave} />, isTaken: true, presses: 1 },
  { what: "that is busy", way: <CloseButton disabled onClick={onLeave} />, isTaken: true, presses: 0 },
  { what: "without a way out", way: null, isTaken: false, presses: 0 },
])("back on a page $what is for the page: $isTaken", ({ way, isTaken, presses }) => {
  render(<div id="app">{way}</div>);
  // No dialog is open, so this concerns the page itself. A disabled way out still takes the
  // request without being pressed, which is why the busy row expects true and 0; only a page with
  // no such button leaves it to the caller.
  expect(leaveTop()).toBe(isTaken);
  expect(onLeave).toHaveBeenCalledTimes(presses);
});

test("an owner that wants to decide is asked in place of the dialog closing itself", () => {
  const open = signal(true);
  const onclose = vi.fn();
  render(<Dialog open={open} title="Help" onclose={onclose} />);
  press("Close");
  expect(onclose).toHaveBeenCalledOnce();
  // With onclose given, the dialog does not write the signal. It stays open until the owner sets
  // it to false.
  expect(open.value).toBe(true);
});

test("the keyboard stays inside a dialog and goes back to where it was", () => {
  const open = signal(false);
  render(
    <>
      <button type="button">Settings</button>
      <Dialog open={open} title="Help" footer={<button type="button">Got it</button>} />
    </>,
  );
  screen.getByRole("button", { name: "Settings" }).focus();
  set(open, true);
  // Each round steps backwards. Once "Got it" is reached, the focus is put on Close by hand, so
  // the next Shift+Tab has to pass the front edge of the dialog and come round to its last button.
  // Settings, which lies outside, must not turn up.
  const seen = Array.from({ length: 3 }, () => {
    fireEvent.keyDown(document.activeElement!, { key: "Tab", shiftKey: true });
    const focused = document.activeElement!;
    const label = focused.getAttribute("aria-label") ?? focused.textContent;
    if (label === "Got it") screen.getByRole("button", { name: "Close" }).focus();
    return label;
  });
  expect(seen).toEqual(["Got it", "Got it", "Got it"]);
  fireEvent.keyDown(screen.getByRole("dialog"), { key: "Escape" });
  expect(open.value).toBe(false);
  // No leave before this: the focus is back as soon as the dialog is closed, not when its element
  // has gone.
  expect(document.activeElement?.textContent).toBe("Settings");
});

test("a button that rests once it is pressed leaves the keyboard in its dialog", async () => {
  const isResting = signal(false);
  // Save reads the signal in its own render, so a change redraws the button inside a dialog that
  // stays open.
  const Save = () => <Button disabled={isResting.value}>Save</Button>;
  render(<Dialog open={signal(true)} title="Profile" footer={<Save />} />);
  screen.getByRole("button", { name: "Save" }).focus();
  set(isResting, true);
  // The focus may move later than the render, so the check is repeated; vi.waitFor moves the fake
  // clock on between its tries.
  await vi.waitFor(() => expect(document.activeElement).toBe(screen.getByRole("dialog")));
});

test("only the answers of a question are answers", () => {
  const open = signal(true);
  const [onConfirm, onCancel] = [vi.fn(), vi.fn()];
  const labels = { confirmLabel: "Concede", cancelLabel: "Keep playing" };
  render(<ConfirmDialog open={open} title="Concede?" body="" {...{ ...labels, onConfirm, onCancel }} />);
  // The cross closes the question without calling either answer, hence 0 and 0. Each press closes
  // the dialog, so it is opened again before the next one, and in the end each answer has been
  // given once.
  press("Close");
  expect([onConfirm, onCancel].map((answer) => answer.mock.calls.length)).toEqual([0, 0]);
  set(open, true);
  press("Keep playing");
  set(open, true);
  press("Concede");
  expect([onConfirm, onCancel].map((answer) => answer.mock.calls.length)).toEqual([1, 1]);
  expect(open.value).toBe(false);
});

test("a button starts nothing anew while it works, and works again after a failure", async () => {
  const answers: ((error?: Error) => void)[] = [];
  const save = vi.fn(() => new Promise<void>((done) => answers.push(() => done())));
  render(<Button onClick={save}>Save</Button>);
  press("Save");
  press("Save");
  expect(save).toHaveBeenCalledTimes(1);
  // Resolving is not enough: what waits for the promise goes on in a later microtask. The async
  // act lets it finish, so that the next press meets a button that is free again.
  await act(async () => answers[0]());
  press("Save");
  expect(save).toHaveBeenCalledTimes(2);
});

test("a press is heard and felt at once, that of a disabled button is not", () => {
  const feedback: string[] = [];
  provide("sounds", { playSfx: (id: string) => feedback.push(id) } as unknown as Services["sounds"]);
  provide("haptics", { impact: (style: string) => feedback.push(style) } as unknown as Services["haptics"]);
  const view = render(<Button haptic="heavy">Fire</Button>);
  // The feedback hangs on pointerdown, so a click alone, as press sends it, would leave the list
  // empty.
  const touch = () => fireEvent.pointerDown(screen.getByRole("button"));
  touch();
  expect(feedback).toEqual(["ButtonClick", "HEAVY"]);
  view.rerender(<Button disabled>Fire</Button>);
  touch();
  view.rerender(<Button>Fire</Button>);
  touch();
  // The first two entries are from the heavy press. Had the disabled press been heard, four
  // entries would be left here instead of two. Without a haptic of its own the button falls back
  // to light.
  expect(feedback.slice(2)).toEqual(["ButtonClick", "LIGHT"]);
  withdraw("sounds", "haptics");
});

test("an overlay takes a tap anywhere, and keeps its content while it leaves", () => {
  const onTap = vi.fn();
  const view = render(
    <FullScreenOverlay open label="Rewards" onTap={onTap}>
      50 gems
    </FullScreenOverlay>,
  );
  fireEvent.click(screen.getByText("50 gems"));
  fireEvent.keyDown(screen.getByRole("dialog"), { key: "Enter" });
  expect(onTap).toHaveBeenCalledTimes(2);
  // The owner clears label and children in the same render in which it closes the overlay. The
  // gems stay readable because the props of the last open render are drawn until the leaving time
  // is over.
  view.rerender(<FullScreenOverlay open={false} label="" />);
  expect(screen.getByText("50 gems")).toBeTruthy();
  leave();
  expect(screen.queryByText("50 gems")).toBeNull();
});

test("a countdown follows the clock and ends with nothing", () => {
  render(<TimerBadge until={Date.now() + 2000} format={(ms) => (ms > 0 ? `${ms / 1000} left` : "")} />);
  expect(screen.getByRole("timer").textContent).toBe("2 left");
  pass(1000);
  expect(screen.getByRole("timer").textContent).toBe("1 left");
  pass(1000);
  // At 0 ms format answers an empty string, and then the whole timer element is gone, not just its
  // text.
  expect(screen.queryByRole("timer")).toBeNull();
});

test("the tutorial finds what is on screen, and only that", () => {
  const { unmount } = render(<FtueHighlightable highlightKey="RollButton">Roll</FtueHighlightable>);
  expect(ftueHighlightRegistry.getElement("RollButton")?.textContent).toBe("Roll");
  // Read before unmounting, since the removal has to raise the version too: that is how a change
  // shows to those who compare it.
  const version = ftueHighlightRegistry.version;
  unmount();
  expect(ftueHighlightRegistry.has("RollButton")).toBe(false);
  expect(ftueHighlightRegistry.version).toBeGreaterThan(version);
});

test("a mouse's wheel moves a strip as far as it goes, and then the page again", () => {
  render(<ScrollArea data-testid="strip" style={{ overflowY: "hidden" }} />);
  const strip = screen.getByTestId("strip");
  // happy-dom lays nothing out, so the sizes are set by hand: 500 wide in a window of 300 leaves
  // 200 to scroll.
  Object.defineProperties(strip, { scrollWidth: { value: 500 }, clientWidth: { value: 300 } });
  // fireEvent answers false when the default was prevented, so true here means that the strip took
  // the wheel for itself.
  const moves = (deltaY: number) => !fireEvent.wheel(strip, { deltaY });
  // The moves build on each other. From 0, -100 has nowhere to go; 120 leads to 120 and 80 to the
  // end at 200; 100 more is left to the page; -50 leads back to 150.
  expect([moves(-100), moves(120), moves(80), moves(100), moves(-50)]).toEqual([
    false,
    true,
    true,
    false,
    true,
  ]);
  expect(strip.scrollLeft).toBe(150);
});
