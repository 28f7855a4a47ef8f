// @vitest-environment happy-dom
import { cleanup, fireEvent, render } from "@testing-library/preact";
import { afterEach, expect, test, vi } from "vitest";
import { isDeveloperMenuOpen } from "../live/dialogRequests";
import { startTestGame } from "../simulation/handlers/testGame";
import { DeveloperMenu } from "./DeveloperMenu";

// The tests watch only the signal, so the tools themselves are replaced by a component that draws
// nothing.
vi.mock("../devtools/DeveloperTools", () => ({ DeveloperTools: () => null }));
afterEach(cleanup);

const network = { isOnline: true };

test.each([
  ["a developer's build", { initialized: true, isReleaseBuild: false }, true],
  ["a release", { initialized: true, isReleaseBuild: true }, false],
  ["a build that isn't known yet", { initialized: false, isReleaseBuild: false }, false],
])("in %s the backquote key opens the menu: %s", (_, gameConstants, opens) => {
  startTestGame({}, { gameConstants, network });
  render(<DeveloperMenu />);
  fireEvent.keyDown(window, { key: "`" });
  expect(isDeveloperMenuOpen.value).toBe(opens);
  // Closes what the first press opened. Where that press was ignored this one is too, so the
  // signal is false in each case.
  fireEvent.keyDown(window, { key: "`" });
  expect(isDeveloperMenuOpen.value).toBe(false);
});

test("five fingers that come together open the menu, on whatever they lie", () => {
  startTestGame({}, { gameConstants: { initialized: true, isReleaseBuild: false }, network });
  render(<DeveloperMenu />);
  const touches = [1, 2, 3, 4, 5, 6].map((identifier) => ({ identifier }));
  // A plain event with both lists attached is enough, for the menu reads nothing from them but
  // identifiers.
  const touch = (changed: object[], all: object[]) =>
    fireEvent(window, Object.assign(new Event("touchstart"), { changedTouches: changed, touches: all }));
  // All five already touch, but this event tells only of 1 to 3. The fifth, 5, comes with the next
  // one, so the menu toggles once; toggling on both would close it again.
  touch(touches.slice(0, 3), touches.slice(0, 5));
  touch(touches.slice(3, 5), touches.slice(0, 5));
  expect(isDeveloperMenuOpen.value).toBe(true);
  // A sixth finger leaves 5 in fifth place and isn't 5 itself, so nothing toggles.
  touch(touches.slice(5), touches);
  expect(isDeveloperMenuOpen.value).toBe(true);
});
