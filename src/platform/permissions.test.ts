/*
 * Checks that push messages and reminders share one question to the player. Both plugins are
 * replaced by fakes over the same `phone`, so an answer given through one is what the other reads.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { push } from "./push";
import { reminders } from "./reminders";

/** Android has one permission for both. Who refuses it a second time can never be asked again. */
const phone = vi.hoisted(() => ({ state: "prompt", answer: "", asked: 0 }));
/**
 * Returns nothing, so `ask() ?? …` below goes on to build its object, and reads the state only
 * after the answer is in it.
 */
const ask = () => {
  phone.asked++;
  phone.state = phone.answer;
};

vi.mock("./device", () => ({ device: { isNative: true, platform: "android" } }));
vi.mock("@capacitor/push-notifications", () => ({
  PushNotifications: {
    checkPermissions: async () => ({ receive: phone.state }),
    requestPermissions: async () => ask() ?? { receive: phone.state },
  },
}));
vi.mock("@capacitor/local-notifications", () => ({
  LocalNotifications: {
    checkPermissions: async () => ({ display: phone.state }),
    requestPermissions: async () => ask() ?? { display: phone.state },
  },
}));

beforeEach(() => Object.assign(phone, { state: "prompt", asked: 0 }));

test.each(["granted", "prompt-with-rationale"])(
  "a player is asked once for all notifications, and not at the next start: %s",
  async (answer) => {
    phone.answer = answer;
    // The second pair stands for the next start. The first push finds "prompt" and asks; the other
    // three find the answer and leave `asked` at 1.
    for (const service of [push, reminders, push, reminders]) {
      expect(await service.requestPermission()).toBe(answer);
    }
    expect(phone.asked).toBe(1);
  },
);
