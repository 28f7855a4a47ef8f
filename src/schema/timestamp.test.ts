/*
 * Checks the conversions between timestamps, RFC 3339 text and milliseconds, with care for times
 * before 1970 and digits below a millisecond.
 */
import { create } from "@bufbuild/protobuf";
import { TimestampSchema } from "@bufbuild/protobuf/wkt";
import { expect, test } from "vitest";
import { rfc3339ToTimestamp, timestampFromMs, timestampToMs, timestampToRfc3339 } from "./timestamp";

const at = (seconds: number, nanos: number) => create(TimestampSchema, { seconds: BigInt(seconds), nanos });

// Nanoseconds count forward even before 1970: -1 s and 500000000 ns is half a second before
// midnight.
test.each([
  [0, 0, "1970-01-01T00:00:00.000Z"],
  [1, 500, "1970-01-01T00:00:01.0000005Z"],
  [1, 123_000_000, "1970-01-01T00:00:01.123Z"],
  [1_700_000_000, 120_000_000, "2023-11-14T22:13:20.120Z"],
  [1_700_000_000, 123_456_789, "2023-11-14T22:13:20.123456789Z"],
  [-1, 500_000_000, "1969-12-31T23:59:59.500Z"],
])("%d s and %d ns are %s", (seconds, nanos, text) => {
  expect(timestampToRfc3339(at(seconds, nanos))).toBe(text);
  expect(rfc3339ToTimestamp(text)).toEqual(at(seconds, nanos));
});

// Short fractions are filled up on the right, a tenth digit is cut off, and with an offset the
// milliseconds come from Date.parse.
test.each([
  ["2023-11-14T22:13:20Z", 0],
  ["2023-11-14T22:13:20.5Z", 500_000_000],
  ["2023-11-14T22:13:20.1234567891Z", 123_456_789],
  ["2023-11-14T23:13:20.250+01:00", 250_000_000],
])("%s has %d ns", (text, nanos) => {
  expect(rfc3339ToTimestamp(text)).toEqual(at(1_700_000_000, nanos));
});

test("milliseconds survive, also before 1970 and with a fraction", () => {
  // -1500 becomes -2 s and 500000000 ns.
  for (const ms of [0, 999, 1_700_000_000_123, -1, -1500])
    expect(timestampToMs(timestampFromMs(ms))).toBe(ms);
  expect(timestampFromMs(1_234.567)).toEqual(at(1, 234_000_000));
});
