/*
 * Drives both notification managers against replaced platform services, with a fixed time and a
 * permission that each test can change. The push test follows a token from the prompt to the
 * callback and through a failed renewal. The browser test expects silence, and the last one checks
 * that full schedules replace each other in turn. Replacements are collected in undo and taken
 * back after each test.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { device } from "../../platform/device";
import { messaging } from "../../platform/messaging";
import { type PushListeners, push } from "../../platform/push";
import { type Reminder, reminders } from "../../platform/reminders";
import { replaceService } from "../../platform/replaceService";
import { runtime } from "../../platform/runtime";
import { Log } from "../log";
import { Stats } from "../stats/stats";
import { LocalNotificationManager } from "./localNotificationManager";
import { PushNotificationManager } from "./pushNotificationManager";

const NOW = 1_750_000_000_000;
const undo: (() => void)[] = [];
/**
 * Waits for a timer turn, which lets promise callbacks already queued run first.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));
let permission: string;

beforeEach(() => {
  permission = "granted";
  vi.spyOn(Log, "Warn");
  // Replaced before a test builds its managers, for PushNotificationManager reads isNative once,
  // on construction.
  undo.push(replaceService(device, { isNative: true }), replaceService(runtime, { now: () => NOW }));
});
afterEach(() => {
  // Taking all entries out with splice leaves the list empty for the next test.
  for (const restore of undo.splice(0)) restore();
  vi.restoreAllMocks();
});

test("only a phone that may show messages registers; its token survives a failure to renew it", async () => {
  const counted = vi.spyOn(Stats, "Count");
  const getToken = vi.fn(async () => "token-one");
  let phone: PushListeners | undefined;
  undo.push(
    replaceService(messaging, { getToken }),
    replaceService(push, {
      listen: async (listeners) => {
        phone = listeners;
      },
      requestPermission: async () => permission,
      // Answers a registration by calling the listener that init handed over, which in turn
      // fetches the messaging token.
      register: async () => phone?.registered("from the platform"),
    }),
  );
  const manager = new PushNotificationManager();
  const told = vi.fn();
  manager.onTokenReceived = told;
  await manager.init();

  permission = "denied";
  expect(await manager.requestPermissionAndRegister()).toBe(false);
  expect(counted).toHaveBeenLastCalledWith("pn_prompt_result", { accepted: false, status: "denied" });
  expect(getToken).not.toHaveBeenCalled();

  permission = "granted";
  expect(await manager.requestPermissionAndRegister()).toBe(true);
  // The listener doesn't wait for the token, so the registration may return before it has arrived.
  await settled();
  expect(told).toHaveBeenCalledWith("token-one");

  // Fails a single time; the token fetched before must remain, next to the text of the failure.
  getToken.mockRejectedValueOnce("offline");
  await manager.requestPermissionAndRegister();
  await settled();
  expect(manager.token).toBe("token-one");
  expect(manager.registrationError).toBe("FCM getToken failed: offline");
});

test("in a browser notifications stay silent", async () => {
  device.isNative = false;
  const messages = new PushNotificationManager();
  const local = new LocalNotificationManager();
  await messages.init();
  await local.init("Vennmoor");
  await local.doFullSchedule();
  // Ten minutes is well over the minimum delay, so a short delay can't be why nothing is pending.
  await local.scheduleNotification(600, "Come back");
  await messages.clearBadge();
  expect(await messages.requestPermissionAndRegister()).toBe(false);
  expect(await local.getPendingCount()).toBe(0);
  expect(Log.Warn).not.toHaveBeenCalled();
});

test("each full schedule replaces all reminders, and waits for the one before it", async () => {
  let pending: Reminder[] = [];
  undo.push(
    replaceService(reminders, {
      requestPermission: async () => permission,
      checkPermission: async () => permission,
      schedule: async (reminder) => {
        // Makes scheduling slow enough that two full schedules would mix if the second didn't
        // wait.
        await settled();
        pending.push(reminder);
      },
      getPendingIds: async () => pending.map(({ id }) => id),
      cancel: async (ids) => {
        pending = pending.filter(({ id }) => !ids.includes(id));
      },
      removeAllDelivered: async () => {},
    }),
  );
  const manager = new LocalNotificationManager();
  await manager.init("Vennmoor");
  // Stands first to show that a failing scheduler doesn't stop the one after it.
  manager.addScheduler("broken", () => Promise.reject("no content"));
  manager.addScheduler("league", async () => {
    await manager.scheduleNotificationAt(new Date(NOW - 1), "past");
    await manager.scheduleNotificationAt(new Date(NOW + 119_999), "too soon");
    // 120,999 ms are cut to 120 s, so the reminder is expected at NOW + 120,000. The two before it
    // are refused and use up no id.
    await manager.scheduleNotificationAt(new Date(NOW + 120_999), "The league ends soon");
    await manager.scheduleNotification(3600, "The league starts", "League");
  });
  // The second run cancels ids 1 and 2 of the first and schedules them again, which leaves two
  // reminders, not four.
  await Promise.all([manager.doFullSchedule(), manager.doFullSchedule()]);
  const expected = [
    { id: 1, title: "Vennmoor", body: "The league ends soon", at: new Date(NOW + 120_000) },
    { id: 2, title: "League", body: "The league starts", at: new Date(NOW + 3_600_000) },
  ];
  expect(pending).toEqual(expected);

  // With the permission gone the run stops before it clears anything, so the earlier reminders are
  // still there.
  permission = "denied";
  await manager.doFullSchedule();
  expect(pending).toEqual(expected);
});
