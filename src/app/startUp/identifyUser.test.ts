/*
 * Checks how often the account is asked who plays before the start gives up, by replacing the
 * answer of `identify` and counting the calls.
 */
import { afterEach, expect, test, vi } from "vitest";
import { IdentifyUserResultCode, identifyResult } from "../../core/identity/identifyResult";
import { UserAccountErrorCodes } from "../../core/identity/identityRequests";
import { UserAccountManager } from "../../core/identity/userAccountManager";
import { Log } from "../../core/log";
import { provide } from "../../core/services";
import { startTestWorld } from "../../simulation/testWorld";
import { identifyUser } from "./identifyUser";

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const refuse = (errorCode: number) => async () =>
  identifyResult(IdentifyUserResultCode.ErrorOccurred, { errorCode });

// Only a timeout is worth a second question, hence 2. Another error code or a rejected promise
// ends the attempt at the first.
test.each([
  ["no answer came", refuse(UserAccountErrorCodes.RequestTimedOut), 2],
  ["the account can't be opened any more", refuse(UserAccountErrorCodes.AccountRecoveryFailed), 1],
  ["the key store is shut", () => Promise.reject(new Error("the key store does not open")), 1],
])("where %s, a start asks who plays as often as it may", async (_, answer, times) => {
  vi.useFakeTimers();
  vi.spyOn(Log, "Info").mockImplementation(() => {});
  startTestWorld();
  provide("gameConstants", { appId: 1 } as never);
  provide("environment", { version: "1.0" } as never);
  const identify = vi.spyOn(UserAccountManager.prototype, "identify").mockImplementation(answer);
  // The expectation is attached before time moves; otherwise the promise would reject with nobody
  // listening yet.
  const failure = expect(identifyUser()).rejects.toThrow("[IdentifyUser]");
  // Skips the pause of a second that comes before the repeated question.
  await vi.runAllTimersAsync();
  await failure;
  expect(identify).toHaveBeenCalledTimes(times);
});
