// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from "@testing-library/preact";
import { afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { provide } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { showLevelUpDialog } from "../../live/dialogRequests";
import { showGenericRewardsDialog } from "../../monetization/dialogRequests";
import { GrantType } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import { startTestWorld } from "../../simulation/testWorld";
import { GenericRewardsDialog } from "./GenericRewardsDialog";
import { LevelUpDialog } from "./LevelUpDialog";

// The texts are loaded once for all tests, while the world and the stub services are set up anew
// before each.
beforeAll(() => Loc.load());
beforeEach(() => {
  startTestWorld();
  provide("sounds", { playSfx() {} } as never);
  provide("haptics", { impact() {}, notification() {} } as never);
});
afterEach(cleanup);

test("rewards say how much they are or how long they last, and whoever showed them goes on after a tap", async () => {
  // All grants share one subject, so their labels differ only by type, amount and seconds.
  const grant = (grantType: GrantType, grantAmount: number, expiringSeconds?: number) => ({
    grantType,
    grantAmount,
    expiringSeconds,
    grantSubjectId: KnownETs.PremiumCurrency,
  });
  const { ResourceGrant, CounterGrant, ExtendAdFreeGrant, ExpiringResourceGrant } = GrantType;
  render(<GenericRewardsDialog />);
  let seen = false;
  await act(async () => {
    showGenericRewardsDialog("Yours!", [
      grant(ResourceGrant, 20),
      grant(CounterGrant, 1),
      grant(ExtendAdFreeGrant, 1440),
      grant(ExtendAdFreeGrant, 60, 259_200),
      grant(ExtendAdFreeGrant, 52_560_000),
      grant(ExpiringResourceGrant, 2, 7300),
      grant(ExpiringResourceGrant, 2, 59),
      grant(ExpiringResourceGrant, 2),
    ]).then(() => {
      seen = true;
    });
  });
  const dialog = screen.getByRole("dialog");
  // The 20 shows as x20. 1440 minutes make 1d, 259200 seconds 3d, and 52560000 minutes count as
  // forever. 7300 seconds are cut to the largest unit, 2h, and 59 stay 59s. The counter grant of 1
  // and the last grant, which has no seconds, add no text.
  expect(dialog.textContent).toBe("Yours!x201d3dFOREVER2h59sTap to continue");
  await act(async () => void fireEvent.click(dialog));
  expect(seen).toBe(true);
});

// Each row holds a name, the level, whether the simulation takes the command, and the events
// expected in the order they are sent.
test.each([
  ["a level that is counted by itself", 5, true, ["xp_level_5", "xp_level_any"]],
  ["another", 21, true, ["xp_level_any"]],
  ["a level whose reward could not be given", 5, false, []],
])("%s is collected once, and reported", async (_, level, succeeds, reported) => {
  const events: string[] = [];
  // Throwing stands for a simulation that could not carry out the command, which makes the dialog
  // skip its report.
  const enqueue = vi.fn(async () => {
    if (!succeeds) throw new Error("stopped");
  });
  provide("simulation", { enqueue } as never);
  provide("adMediation", { axon: { trackAxonLevelComplete() {} } } as never);
  provide("adjust", {
    // Only level 21 has no token of its own, so it is reported by "xp_level_any" alone.
    resolveToken: (event: string) => (event === "xp_level_21" ? undefined : "token"),
    trackEvent: (event: string) => events.push(event),
  } as never);
  render(<LevelUpDialog />);
  let seen = false;
  await act(async () => {
    showLevelUpDialog(9, level, []).then(() => {
      seen = true;
    });
  });
  const collect = screen.getByRole("button", { name: "Collect" });
  // Two clicks directly after one another must still send a single command, or the level would be
  // acknowledged twice.
  await act(async () => {
    fireEvent.click(collect);
    fireEvent.click(collect);
  });
  expect(enqueue).toHaveBeenCalledOnce();
  // Even in the failing row seen is true, because the dialog answers its request whatever became
  // of the command.
  expect([seen, ...events]).toEqual([true, ...reported]);
});
