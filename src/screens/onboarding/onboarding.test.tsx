// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from "@testing-library/preact";
import { afterEach, beforeAll, expect, it, vi } from "vitest";
import { provide } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { gameState } from "../../simulation/gameState";
import { PickAvatarPage } from "./PickAvatarPage";

beforeAll(() => Loc.load());
afterEach(cleanup);

/**
 * Only the two fields the test needs are filled in; the cast to `never` lets this partial object
 * stand in for a whole profile.
 */
const profile = (screenNameWithoutSuffix: string) => ({ playerId: 7, screenNameWithoutSuffix }) as never;

/**
 * Mounts the page on faked services: each name update resolves to `answer`, whatever was sent.
 * SetString and SetInt write into the same record, so a test can compare all that was kept in one
 * go.
 */
function open(answer: object) {
  vi.spyOn(console, "log").mockImplementation(() => {});
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const updateScreenName = vi.fn(async () => answer);
  const kept: Record<string, string | number> = {};
  const keep = (name: string, value: string | number) => {
    kept[name] = value;
  };
  provide("social", { updateScreenName } as never);
  provide("preferences", { SetString: keep, SetInt: keep } as never);
  gameState.playerProfile = profile("");
  const onComplete = vi.fn();
  render(<PickAvatarPage onComplete={onComplete} />);
  return { updateScreenName, kept, onComplete };
}

/**
 * Types a name, presses Continue and gives back the text of the alert, or undefined when there is
 * none.
 */
async function save(name: string): Promise<string | undefined> {
  fireEvent.input(screen.getByLabelText("Name"), { target: { value: name } });
  const button = screen.getByText("Continue");
  fireEvent.click(button);
  // Saving is asynchronous, so the alert is read only once the button can be pressed again.
  await vi.waitFor(() => expect(button).toHaveProperty("disabled", false));
  return screen.queryByRole("alert")?.textContent ?? undefined;
}

it("sends the name without blanks and the chosen face, and keeps both", async () => {
  const { updateScreenName, kept, onComplete } = open({ successful: true, errorCode: 0, me: profile("Ann") });
  expect(screen.getAllByRole("radio")[0]).toHaveProperty("checked", true);
  fireEvent.click(screen.getByRole("radio", { name: "Avatar 12" }));
  expect(await save("  Ann ")).toBeUndefined();
  // The service gets the face as the text "Avatar: 12", while the preferences keep the bare number
  // 12.
  expect(updateScreenName).toHaveBeenCalledWith("Ann", "Avatar: 12");
  expect(kept).toEqual({ PlayerName: "Ann", PlayerAvatar: 12 });
  expect(onComplete).toHaveBeenCalledOnce();
});

it("refuses a name that is too short, and says what the service has against one", async () => {
  const { updateScreenName, onComplete } = open({ successful: false, errorCode: 9002, me: null });
  // Without its blanks the name has two letters, one fewer than allowed, so it is refused before
  // the service is asked.
  expect(await save(" Al ")).toBe("Please enter a new name between 3 and 30 characters!");
  expect(updateScreenName).not.toHaveBeenCalled();
  // Ten letters pass the check of the length, so this message comes from the error code in the
  // faked answer.
  expect(await save("Blackbeard")).toMatch(/bad word/);
  expect(onComplete).not.toHaveBeenCalled();
});
