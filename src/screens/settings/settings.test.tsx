// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from "@testing-library/preact";
import { afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { CredentialType } from "../../core/identity/accounts";
import { Log } from "../../core/log";
import { provide, services } from "../../core/services";
import { HapticsManager } from "../../core/sound/hapticsManager";
import { SoundManager } from "../../core/sound/soundManager";
import { Loc } from "../../core/texts/loc";
import { showSettings } from "../../live/dialogRequests";
import { appState } from "../../platform/appState";
import { mailApp } from "../../platform/mailApp";
import { replaceService } from "../../platform/replaceService";
import { webStorage } from "../../platform/webStorage";
import { startTestWorld } from "../../simulation/testWorld";
import { SettingsDialog } from "./SettingsDialog";

/**
 * These mocks live outside the tests so that the services set up before each test and the
 * expectations at its end hold the same function.
 */
const restart = vi.fn();
const openMail = vi.fn();
const abandonAndStop = vi.fn();
const deleteUserAccount = vi.fn();
/**
 * The undo functions that replaceService hands back, filled anew before each test and run after
 * it.
 */
let restore: (() => void)[];

beforeAll(() => Loc.load());
beforeEach(async () => {
  // Call counts must start at zero, since the deletion test expects restart and abandonAndStop to
  // have been called exactly once or not at all.
  vi.clearAllMocks();
  for (const level of ["Info", "Warn"] as const) vi.spyOn(Log, level).mockImplementation(() => {});
  restore = [replaceService(appState, { restart }), replaceService(mailApp, { open: openMail })];
  startTestWorld();
  provide("sounds", new SoundManager());
  // The manager is a real one, so that muting works as in the game, and only playing is replaced.
  // The spy has to follow the provide above, or it would sit on another object.
  vi.spyOn(services.sounds, "playSfx").mockImplementation(() => {});
  provide("haptics", new HapticsManager());
  // Awaited because the tests read and write preferences straight away.
  await services.preferences.init();
  // The two texts differ so that the support mail shows which of them it carries.
  provide("environment", { version: "1.2.3", versionText: "1.2.3 - Built" } as never);
  provide("gameConstants", {
    isReleaseBuild: true,
    supportEmail: "help@example.com",
    appDisplayName: "Vennmoor",
  } as never);
  provide("social", { currentProfile: { screenName: "Ann#3" } } as never);
  provide("compliance", { shouldShowPrivacySettingsButton: () => false } as never);
  provide("simulation", { abandonAndStop } as never);
  // A player without any account is the usual case here; the test of the credentials provides its
  // own account over this one.
  provide("userAccount", { activeAccount: null, activeGameAccount: null, deleteUserAccount } as never);
});
afterEach(() => {
  cleanup();
  for (const back of restore) back();
});

/**
 * Takes the last match, because the settings and the dialog that opens over them can both have a
 * button of the same name. getAllByRole throws when there is none, so there is always an element
 * to return.
 */
const button = (name: string) => screen.getAllByRole<HTMLButtonElement>("button", { name }).at(-1)!;
/** Until all that follows from it is on screen. */
const click = (element: Element) =>
  act(async () => {
    // The timer after this event ends only once the promise steps already queued have run, so what
    // they change is drawn before act returns.
    fireEvent.click(element);
    await new Promise((resolve) => setTimeout(resolve));
  });
const press = (name: string) => click(button(name));

async function openSettings(): Promise<void> {
  render(<SettingsDialog />);
  // The dialog must be rendered before it is asked for. The void drops what showSettings returns,
  // so that act doesn't wait for it.
  await act(async () => void showSettings());
}

test("a switch says what is on, and the preferences keep what is not", async () => {
  await openSettings();
  const sound = screen.getByRole("switch", { name: "Toggle sound effects" });
  // A press begins with the pointer, so both events are sent: neither may sound when the press
  // turns sound off.
  fireEvent.pointerDown(sound);
  await click(sound);
  expect(services.sounds.playSfx).not.toHaveBeenCalledWith("ButtonClick");
  expect(services.sounds.sfxMuted).toBe(true);
  // The preference holds the opposite of the switch. The default given is the opposite of what is
  // expected, so a key that was never written fails the test, here and after the second click.
  expect(services.preferences.GetBool("SFXMuted", false)).toBe(true);
  await click(sound);
  expect(services.sounds.playSfx).toHaveBeenLastCalledWith("ButtonClick");
  expect(sound.getAttribute("aria-checked")).toBe("true");
  expect(services.preferences.GetBool("SFXMuted", true)).toBe(false);

  await press("Privacy Settings");
  await click(screen.getByRole("switch", { name: "Toggle personalized ads" }));
  expect(services.preferences.GetBool("PersonalizedAdsOptOut", false)).toBe(true);
  // Moving the switch for ads must leave the one for analytics alone.
  expect(services.preferences.GetBool("AnalyticsOptOut", false)).toBe(false);
});

test.each([
  [[], "Create Account"],
  [[{ credentialType: CredentialType.Device }], "Create Account"],
  [[{ credentialType: CredentialType.Apple }], "Logged in with Apple"],
])("an account with %o is offered or shown as %s", async (credentials, shown) => {
  // The entries of an array are keyed by index: one credential becomes a Map from "0" to it, and
  // the empty list an empty Map.
  const accountCredentials = new Map(Object.entries(credentials));
  provide("userAccount", { activeAccount: { accountCredentials }, activeGameAccount: null } as never);
  await openSettings();
  screen.getByText(shown);
  // There is no game account in these rows, so the ID reads Unknown whatever the credentials are.
  screen.getByText(/ID: Unknown$/);
});

test("support learns from the mail who writes and what they play on", async () => {
  await openSettings();
  await press("Contact Support");
  const [address, subject, body] = openMail.mock.calls[0] as string[];
  expect([address, subject]).toEqual(["help@example.com", "Vennmoor Support Request"]);
  // Only the start of the body is pinned. It must hold the short version, 1.2.3, and not the text
  // with "Built".
  expect(body).toMatch(/^\n\n\n-+ My Info -+\nPlayer Id: \d+\nScreen Name: Ann#3\nApp Version: 1\.2\.3\n/);
});

/**
 * Goes as far as the typed word and returns the last button unpressed, so that a test can either
 * look at it or press it.
 */
async function confirmDeletion(word: string): Promise<HTMLButtonElement> {
  await openSettings();
  await press("Delete Account");
  // The same name again: the first press opens the question, and this one finds the button that
  // now stands last.
  await press("Delete Account");
  fireEvent.input(screen.getByPlaceholderText("tap to type"), { target: { value: word } });
  // An empty act lets the typed word take effect on the button before it is looked up.
  await act(async () => {});
  return button("Delete Account");
}

// One letter too few, a space too many and a letter too many: the word must match as a whole,
// without trimming.
test.each(["delet", "delete ", "deleted"])("%j deletes no account", async (word) => {
  expect((await confirmDeletion(word)).disabled).toBe(true);
});

test.each([
  ["nothing is touched and the player is told", false],
  ["the device forgets the player and starts anew", true],
])("%s when the service answers %s", async (_, successful) => {
  // One key of a player's save and one unrelated key, to show that deletion clears the first and
  // spares the second.
  webStorage.set("__player_7_PlayerState-11", "save");
  webStorage.set("other", "kept");
  services.preferences.SetString("PlayerName", "Ann");
  deleteUserAccount.mockResolvedValue({ successful, errorCode: 0 });
  // Mixed case is accepted, unlike the near misses above.
  await click(await confirmDeletion("DeLeTe"));
  expect(webStorage.get("__player_7_PlayerState-11")).toBe(successful ? null : "save");
  expect(webStorage.get("other")).toBe("kept");
  // The default "nobody" comes back only if the name is gone from the preferences.
  expect(services.preferences.GetString("PlayerName", "nobody")).toBe(successful ? "nobody" : "Ann");
  expect(abandonAndStop).toHaveBeenCalledTimes(successful ? 1 : 0);
  expect(restart).toHaveBeenCalledTimes(successful ? 1 : 0);
  // queryByText gives null where getByText would throw, which the successful row needs because no
  // such message may appear there.
  expect(screen.queryByText(/^Your account was not deleted/) !== null).toBe(!successful);
});
