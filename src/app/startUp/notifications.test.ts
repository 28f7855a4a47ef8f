/*
 * Starts the push set-up for several players in turn on one simulated phone and checks which
 * message topics stay joined. The stored preferences and the joined topics live in a map and a set
 * that outlast the single start, so a later start has to deal with what an earlier one left
 * behind.
 */
import { expect, it, vi } from "vitest";
import { PushNotificationManager } from "../../core/notifications/pushNotificationManager";
import { keyValueStore } from "../../platform/keyValueStore";
import { messaging } from "../../platform/messaging";
import { replaceService } from "../../platform/replaceService";
import { gameState } from "../../simulation/gameState";
import { startTestGame } from "../../simulation/handlers/testGame";
import { initPushNotifications } from "./notifications";

it("a phone gets the messages of whoever plays on it, and no longer those of others", async () => {
  const joined = new Set<string>();
  let isReached = true;
  const reach = () => {
    if (!isReached) throw new Error("offline");
  };
  const disk = new Map<string, string>();
  replaceService(keyValueStore, {
    get: async (key) => disk.get(key) ?? null,
    set: async (key, text) => void disk.set(key, text),
  });
  replaceService(messaging, {
    subscribeTo: async (topic) => {
      reach();
      joined.add(topic);
    },
    unsubscribeFrom: async (topic) => {
      reach();
      joined.delete(topic);
    },
  });
  const startAs = async (playerId: number) => {
    const pushNotifications = new PushNotificationManager();
    startTestGame(
      {},
      {
        pushNotifications,
        social: {
          postCommand: async () => ({ successful: true }),
          clearBadge: async () => ({ successful: true }),
        },
      },
    );
    // The topic is taken from this getter when the token callback runs, so the player must be set
    // before that.
    vi.spyOn(gameState, "playerProfile", "get").mockReturnValue({ playerId } as never);
    await initPushNotifications();
    // Calls by hand the callback that initPushNotifications has set; awaiting it covers
    // registration, topics and badge.
    await pushNotifications.onTokenReceived?.("token");
    return [...joined].sort();
  };

  expect(await startAs(1)).toEqual(["1", "marketing"]);
  expect(await startAs(2)).toEqual(["2", "marketing"]);
  // Player 2's topic is still joined here, and the two offline starts can neither join nor leave
  // anything. The last start must still find topic 2 in the stored preference and leave it.
  isReached = false;
  await startAs(1);
  await startAs(3);
  isReached = true;
  expect(await startAs(1)).toEqual(["1", "marketing"]);
});
