import { expect, it, vi } from "vitest";
import { services } from "../../core/services";
import { startTestGame } from "../../simulation/handlers/testGame";
import { forgetTurnState, loadTurnState, saveTurnState } from "./turnStates";

it("keeps the newest turn at hand, and sends no older one that still waits", async () => {
  startTestGame();
  const sent: unknown[] = [];
  const answers: (() => void)[] = [];
  vi.spyOn(services.simulation, "enqueue").mockImplementation(({ PlayerCommandInternal: { value } }) => {
    sent.push((value as { serializedState: string }).serializedState);
    return new Promise((resolve) => answers.push(resolve as () => void));
  });
  const answer = async () => {
    answers.shift()!();
    await new Promise((resolve) => setTimeout(resolve));
  };

  for (const turn of ["one", "two", "three"]) saveTurnState("m1", turn);
  expect(loadTurnState("m1")).toBe("three");
  await answer();
  expect(sent).toEqual(["one", "three"]);

  saveTurnState("m1", "four");
  forgetTurnState("m1");
  await answer();
  expect(sent).toEqual(["one", "three"]);
  expect(loadTurnState("m1")).toBeNull();
});

it("doesn't save a turn again that hasn't changed", async () => {
  startTestGame();
  const enqueue = vi.spyOn(services.simulation, "enqueue");
  for (const turn of ["one", "one", "two"]) await saveTurnState("m1", turn);
  expect(enqueue).toHaveBeenCalledTimes(2);
  expect(loadTurnState("m1")).toBe("two");
});
