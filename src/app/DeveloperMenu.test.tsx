// @vitest-environment happy-dom
import { cleanup, fireEvent, render } from "@testing-library/preact";
import { afterEach, expect, test, vi } from "vitest";
import { isDeveloperMenuOpen } from "../live/dialogRequests";
import { startTestGame } from "../simulation/handlers/testGame";
import { DeveloperMenu } from "./DeveloperMenu";

vi.mock("../devtools/DeveloperTools", () => ({ DeveloperTools: () => null }));
afterEach(cleanup);

test.each([
  ["a developer's build", { initialized: true, isReleaseBuild: false }, true],
  ["a release", { initialized: true, isReleaseBuild: true }, false],
  ["a build that isn't known yet", { initialized: false, isReleaseBuild: false }, false],
])("in %s the backquote key opens the menu: %s", (_, gameConstants, opens) => {
  startTestGame({}, { gameConstants });
  render(<DeveloperMenu />);
  fireEvent.keyDown(window, { key: "`" });
  expect(isDeveloperMenuOpen.value).toBe(opens);
  fireEvent.keyDown(window, { key: "`" });
  expect(isDeveloperMenuOpen.value).toBe(false);
});
