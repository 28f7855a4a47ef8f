// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from "@testing-library/preact";
import { expect, test, vi } from "vitest";
import { provide } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { showUnlockTileSetDialog } from "../../live/dialogRequests";
import { startTestWorld } from "../../simulation/testWorld";
import { UnlockTileSetDialog } from "./UnlockTileSetDialog";

test("a new set of dice can't be tapped away before the player has seen it", async () => {
  await Loc.load();
  // The fake clock comes after the texts are loaded, so only the dialog's own timer depends on it.
  vi.useFakeTimers();
  provide("sounds", { playSfx() {} } as never);
  startTestWorld();
  render(<UnlockTileSetDialog />);
  let isSeen = false;
  await act(async () => {
    showUnlockTileSetDialog(5).then(() => {
      isSeen = true;
    });
  });
  const dialog = screen.getByRole("dialog");
  expect(dialog.textContent).toContain("Tile Set #5");
  // Moves the clock on, taps once, and tells whether the request has been settled by then.
  const tapAfter = async (ms: number) => {
    await act(() => vi.advanceTimersByTimeAsync(ms).then(() => {}));
    await act(async () => void fireEvent.click(dialog));
    return isSeen;
  };
  // The two waits add up, as the array is evaluated in order: the taps fall at 799 and at 800 ms,
  // on either side of SEEN_AFTER_MS.
  expect([await tapAfter(799), await tapAfter(1)]).toEqual([false, true]);
  cleanup();
  vi.useRealTimers();
});
