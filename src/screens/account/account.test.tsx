// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from "@testing-library/preact";
import { afterEach, beforeAll, expect, it, vi } from "vitest";
import { UserAccountErrorCodes as Code } from "../../core/identity/identityRequests";
import { provide } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { CreateAccountWithEmail } from "./CreateAccountWithEmail";
import { LoginWithEmail } from "./LoginWithEmail";

// The tests find fields and compare errors by their English words, so the texts must be there
// before a form is rendered.
beforeAll(() => Loc.load());
afterEach(cleanup);

/**
 * LoginWithEmail calls trackAxonLogin between the successful answer and onLoggedIn, so without it
 * that callback wouldn't be reached.
 */
const noted = { trackAxonSignUp: vi.fn(), trackAxonLogin: vi.fn() };

/**
 * Sets the services up so that a request gets the given answer, or fails if that is an Error. It
 * renders nothing: call it before the form is submitted, and use the returned spy to see what was
 * sent.
 */
function openForm(answer: unknown) {
  const send = vi.fn(async (..._: unknown[]) => {
    if (answer instanceof Error) throw answer;
    return answer;
  });
  // One spy serves both methods, which lets a test try sign-up and login against the same answer.
  provide("userAccount", { createUserAccount: send, loginToUserAccount: send } as never);
  provide("gameConstants", { appId: 417 } as never);
  provide("adMediation", { axon: noted } as never);
  return send;
}

/**
 * Takes a map from label to typed value, and gives the alert's text or "" if there is none. Labels
 * are matched whole, so "Password" doesn't also find "Confirm Password".
 */
async function submit(input: Record<string, string>): Promise<string> {
  for (const [label, value] of Object.entries(input)) {
    fireEvent.input(screen.getByLabelText(label), { target: { value } });
  }
  // Sends the event straight to the form, which bypasses the browser's own validation and leaves
  // the decision to the form's checks.
  fireEvent.submit(document.querySelector("form")!);
  // The form answers asynchronously, so the alert is read after no submit button is disabled any
  // more.
  await vi.waitFor(() => expect(document.querySelector("[type=submit]:disabled")).toBeNull());
  return screen.queryByRole("alert")?.textContent ?? "";
}

// The rows also fix the order of the checks: "12345" against "1" is both too short and unequal,
// and the length is what gets reported. An email of blanks counts as none.
it.each([
  [{ Email: "  ", Password: "123456", "Confirm Password": "123456" }, "Email is required."],
  [{ Email: "a@b.c", Password: "", "Confirm Password": "" }, "Password is required."],
  [{ Email: "a@b.c", Password: "12345", "Confirm Password": "1" }, "Password must be at least 6 characters."],
  [{ Email: "a@b.c", Password: "123456", "Confirm Password": "123457" }, "Passwords do not match."],
])("sends nothing for %o", async (input, error) => {
  const send = openForm({});
  render(<CreateAccountWithEmail onBack={() => {}} onAccountCreated={() => {}} />);
  expect(await submit(input)).toBe(error);
  expect(send).not.toHaveBeenCalled();
});

it("makes an account for the address without blanks and the password as typed", async () => {
  const send = openForm({ successful: true });
  const onAccountCreated = vi.fn();
  render(<CreateAccountWithEmail onBack={() => {}} onAccountCreated={onAccountCreated} />);
  // Seven characters with its blanks but five without. Trimming would bring it below the minimum
  // of six, so success shows that the blanks count.
  const password = " 12345 ";
  expect(await submit({ Email: " a@b.c ", Password: password, "Confirm Password": password })).toBe("");
  expect(send).toHaveBeenCalledWith(417, "a@b.c", password);
  expect(onAccountCreated).toHaveBeenCalledOnce();
});

it("tells the game whether the player logged in to another account", async () => {
  openForm({ successful: true, didSwitchAccounts: true });
  const onLoggedIn = vi.fn();
  render(<LoginWithEmail onBack={() => {}} onLoggedIn={onLoggedIn} />);
  await submit({ Email: "a@b.c", Password: "1" });
  expect(onLoggedIn).toHaveBeenCalledWith(true);
});

const unknown = "Something went wrong. Please try again.";

// Each row holds a code, the text at sign-up and the text at login. The same code may mean
// something to one form and be unknown to the other. The last row guards code 0, which must not
// pass for success.
it.each([
  [Code.DuplicateEmail, "An account with that email already exists.", unknown],
  [Code.NoPasswordProvided, unknown, "Incorrect password. Please try again."],
  [Code.AccountNotFound, unknown, "No account found with that email."],
  [Code.AccountBanned, "This account has been banned.", "This account has been banned."],
  [0, unknown, unknown],
])("explains refusal %d to who signs up and to who logs in", async (errorCode, signingUp, loggingIn) => {
  openForm({ successful: false, errorCode });
  render(<CreateAccountWithEmail onBack={() => {}} onAccountCreated={() => {}} />);
  const input = { Email: "a@b.c", Password: "123456" };
  expect(await submit({ ...input, "Confirm Password": "123456" })).toBe(signingUp);
  // Takes the first form away; with two on the page, getByLabelText would find two fields for
  // "Email" and throw.
  cleanup();
  render(<LoginWithEmail onBack={() => {}} onLoggedIn={() => {}} />);
  expect(await submit(input)).toBe(loggingIn);
});

it("blames the connection when no answer comes", async () => {
  // The Error makes the request reject, unlike a refusal, which arrives as an ordinary answer with
  // a code.
  openForm(new Error("offline"));
  render(<LoginWithEmail onBack={() => {}} onLoggedIn={() => {}} />);
  expect(await submit({ Email: "a@b.c", Password: "1" })).toMatch(/^Could not connect/);
});
