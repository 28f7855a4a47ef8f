// @vitest-environment happy-dom
import { render } from "@testing-library/preact";
import { expect, it } from "vitest";
import { network } from "../platform/network";
import { replaceService } from "../platform/replaceService";

it("stands still on a slow line, and goes on doing so when the line gets better", async () => {
  const improve = replaceService(network, { isSlow: () => true });
  // Imported only after the replacement, because the module asks `network.isSlow()` once while it
  // loads; a static import would run first and keep the real line's answer.
  const { Captain } = await import("./Captain");
  const look = () => render(<Captain pose="wink" size={140} />).container.querySelector("img")!.src;
  expect(look()).toContain("narrator_wink.png");
  // The second look renders anew, yet the module still holds its first answer.
  improve();
  expect(look()).toContain("narrator_wink.png");
});
