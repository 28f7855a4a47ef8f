/*
 * Follows a player from welcomePlayer through account and avatar to the match that waits for them.
 * meet() builds the game from the player's flags, their login and the games they have started,
 * with a search that finds an opponent; state() then reads the signals of newcomer. These outlive
 * a test, so meet() empties firstGame, and welcomePlayer sets the other two anew.
 */
import { expect, it, vi } from "vitest";
import { services } from "../core/services";
import { gameState } from "../simulation/gameState";
import { startTestGame } from "../simulation/handlers/testGame";
import { completeAccountSetup, completeAvatar, newcomer, welcomePlayer } from "./newcomer";

const profile = (playerId: number) => ({ playerId, screenNameWithoutSuffix: `Player ${playerId}` });

/** A player of some experience. `canLogIn`: they have an account for other devices too. */
function meet(flags: string[], canLogIn = false, gamesStarted = 0) {
  newcomer.firstGame.value = {};
  const findMatch = vi.fn(async () => ({
    successful: true,
    newMatch: { uniqueId: "first" },
    matchProfiles: new Map([7, 8].map((id) => [id, profile(id)])),
  }));
  const { player } = startTestGame(
    { player: { flags: Object.fromEntries(flags.map((flag) => [flag, 1])), playerStats: { gamesStarted } } },
    { userAccount: { hasNonDeviceAuth: canLogIn }, match: { findMatch } },
  );
  gameState.playerProfile = profile(7) as never;
  return player;
}

const state = () => ({
  account: newcomer.needsAccountSetup.value,
  avatar: newcomer.needsAvatar.value,
  game: newcomer.firstGame.value.matchId,
});

const SET_UP = "account_setup_complete";
const PICKED = "avatar_picked";

// A first match takes a login, a picked avatar and no game started. The returning guest has played
// nothing either, but gets none for want of a login.
it.each<[string, string[], boolean, number, ReturnType<typeof state>]>([
  ["a new guest", [], false, 0, { account: true, avatar: false, game: undefined }],
  ["a guest without a face", [SET_UP], false, 0, { account: false, avatar: true, game: undefined }],
  ["a guest who returns", [SET_UP, PICKED], false, 0, { account: false, avatar: false, game: undefined }],
  ["somebody who logged in", [], true, 0, { account: false, avatar: true, game: undefined }],
  ["somebody known who never played", [PICKED], true, 0, { account: false, avatar: false, game: "first" }],
  ["somebody known", [PICKED], true, 9, { account: false, avatar: false, game: undefined }],
])("asks %s for what is missing", async (_, flags, canLogIn, gamesStarted, expected) => {
  const player = meet(flags, canLogIn, gamesStarted);
  await welcomePlayer();
  expect(state()).toEqual(expected);
  expect(player.hasCompletedAccountSetup).toBe(canLogIn || flags.includes(SET_UP));
});

it("doesn't let a newcomer wait for ever for a match", async () => {
  meet([SET_UP]);
  services.match.findMatch = () => new Promise(() => {});
  await welcomePlayer();
  vi.useFakeTimers();
  // Not awaited yet: the search ends only when the clock moves on. The avatar step must then be
  // over although no match was found.
  const done = completeAvatar();
  await vi.advanceTimersByTimeAsync(10_000);
  await done;
  vi.useRealTimers();
  expect(state()).toEqual({ account: false, avatar: false, game: undefined });
});

it("leads a new guest by account and avatar into their first match", async () => {
  const player = meet([]);
  await welcomePlayer();
  await completeAccountSetup();
  expect(state()).toEqual({ account: false, avatar: true, game: undefined });
  await completeAvatar();
  expect(state()).toEqual({ account: false, avatar: false, game: "first" });
  expect(newcomer.firstGame.value.opponent?.playerId).toBe(8);
  expect([player.hasCompletedAccountSetup, player.hasPickedAvatar]).toEqual([true, true]);
});
