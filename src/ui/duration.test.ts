/*
 * Checks in two tables how a duration is written and which picture address a profile's avatar
 * leads to. Both call plain functions and compare their texts.
 */
import { beforeAll, expect, test } from "vitest";
import { Loc } from "../core/texts/loc";
import { resolveAvatarUrl } from "./avatarUrl";
import { formatClock, formatCountdownShort, formatTime } from "./duration";

beforeAll(() => Loc.load());

// The columns are milliseconds, the most parts in words, then the words, the countdown and the
// clock. Words and countdown round seconds down, the clock rounds them up: 500 ms give 0:00 but
// 0:01. The last row is 1445 minutes, and its words skip the empty hours.
test.each([
  [-1, 2, "", "", ""],
  [0, 2, "", "", ""],
  [500, 2, "0s", "0:00", "0:01"],
  [59_999, 2, "59s", "0:59", "1:00"],
  [3_600_000, 2, "1h", "60:00", "1:00:00"],
  [7_384_000, 2, "2h 3m", "123:04", "2:03:04"],
  [7_384_000, 3, "2h 3m 4s", "123:04", "2:03:04"],
  [86_700_000, 2, "1d 5m", "1445:00", "24:05:00"],
])("%i ms are '%s' in words, %s as a countdown", (ms, parts, words, countdown, clock) => {
  expect(formatTime(ms, parts)).toBe(words);
  expect(formatCountdownShort(ms)).toBe(countdown);
  expect(formatClock(ms)).toBe(clock);
});

const canned = (n: string) => `/assets/avatars/avatar_${n}.png`;

// A number that is unreadable or above 30 leads to the first picture, not to the fallback of 3.
// The fallback serves an empty avatar, a missing custom picture or an address of another kind.
test.each([
  ["Avatar: 7", undefined, undefined, canned("07")],
  ["Avatar: 12", "https://a.b/c.png", 3, canned("12")],
  ["Avatar: x", undefined, 3, canned("01")],
  ["Avatar: 31", undefined, 3, canned("01")],
  ["profile_picture", "https://a.b/c.png", 3, "https://a.b/c.png"],
  ["profile_picture", "", 3, canned("03")],
  ["/assets/common/practice_bot.png", undefined, 3, "/assets/common/practice_bot.png"],
  ["", undefined, 5, canned("05")],
  [undefined, undefined, 0, canned("01")],
  ["javascript:alert(1)", undefined, undefined, canned("01")],
])("the avatar '%s' with the picture %s and the fallback %s", (avatar, custom, fallback, url) => {
  expect(resolveAvatarUrl(avatar, custom, fallback)).toBe(url);
});
