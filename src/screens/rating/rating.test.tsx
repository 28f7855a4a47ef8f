// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from "@testing-library/preact";
import { afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { Log } from "../../core/log";
import { provide } from "../../core/services";
import { Stats } from "../../core/stats/stats";
import { Loc } from "../../core/texts/loc";
import { showRateApp } from "../../live/dialogRequests";
import { inAppReview } from "../../platform/inAppReview";
import { mailApp } from "../../platform/mailApp";
import { replaceService } from "../../platform/replaceService";
import { startTestWorld } from "../../simulation/testWorld";
import { RateAppSoftPromptDialog } from "./RateAppSoftPromptDialog";

/**
 * Resolves at once, as if the platform had accepted the request for a review.
 */
const request = vi.fn(async () => {});
const open = vi.fn();
let counted: string[];
/**
 * Undoes the replaced platform services after each test, so that they do not leak into the next
 * one.
 */
let restore: (() => void)[];

beforeAll(() => Loc.load());
beforeEach(() => {
  vi.clearAllMocks();
  vi.spyOn(Log, "Info").mockImplementation(() => {});
  startTestWorld();
  provide("gameConstants", { appDisplayName: "Vennmoor", supportEmail: "help@example.com" } as never);
  provide("social", { currentProfile: null } as never);
  provide("environment", { version: "1.2.3" } as never);
  restore = [replaceService(inAppReview, { request }), replaceService(mailApp, { open })];
  counted = [];
  vi.spyOn(Stats, "Count").mockImplementation((action, props) => {
    // Shortens an event to its ending and appends its values: a click on Submit with five stars is
    // noted as "clicked 5".
    counted.push([action.replace("app_soft_review_", ""), ...Object.values(props ?? {})].join(" "));
  });
});
afterEach(() => {
  cleanup();
  for (const back of restore) back();
});

// Each row holds the presses in order, the answer they lead to and the events counted on the way.
// Even an answer of true ends in a dismissal, because the dialog counts one whenever its request
// ends.
test.each([
  [["Close"], false, ["displayed", "dismissed"]],
  [["5 stars", "Submit"], true, ["displayed", "clicked 5", "dismissed"]],
  [
    ["3 stars", "Submit", "No Thanks"],
    false,
    ["displayed", "clicked 3", "feedback_displayed", "feedback_dismissed"],
  ],
  [
    ["5 stars", "3 stars", "Submit", "Send Feedback"],
    true,
    ["displayed", "clicked 3", "feedback_displayed", "feedback_dismissed"],
  ],
])("%j answers %s", async (presses, result, events) => {
  render(<RateAppSoftPromptDialog />);
  let answer: Promise<boolean>;
  await act(async () => {
    // Kept but not awaited here: the promise settles only through the presses below, so waiting
    // for it now would never end.
    answer = showRateApp();
  });
  for (const name of presses) {
    await act(async () => {
      // Stars and the closing button are found by their label, the others by their text. Where a
      // text occurs more than once, the last one in the document is pressed.
      fireEvent.click(screen.queryByLabelText(name) ?? screen.getAllByText(name).at(-1)!);
    });
  }
  expect(await answer!).toBe(result);
  expect(counted).toEqual(events);
  // The native review is due only if five stars are submitted directly. The last row also begins
  // with five, but goes down to three before Submit.
  expect(request).toHaveBeenCalledTimes(presses[0] === "5 stars" && presses.length === 2 ? 1 : 0);
  // The body is the third argument of `open`, and the rating stands in its last line.
  expect(open.mock.calls.map(([, , body]) => body.split("\n").at(-1))).toEqual(
    presses.includes("Send Feedback") ? ["Rating: 3/5"] : [],
  );
});
