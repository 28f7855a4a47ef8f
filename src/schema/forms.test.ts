/*
 * Checks that player states survive the way through JSON text, and what that text looks like. One
 * test fills the fields of the schema by walking its description, so new fields are covered
 * without edits here. The others pin single rules with small states: defaults, map order, numbers
 * out of range and unknown members. The last one turns to the binary reader, which drops what it
 * doesn't know where the JSON reader keeps it.
 */
import { create, type DescField, type DescMessage, equals, ScalarType, toBinary } from "@bufbuild/protobuf";
import { TimestampSchema } from "@bufbuild/protobuf/wkt";
import { expect, test } from "vitest";
import { fromBytes, fromJsonText, toJsonText } from "./forms";
import { PlayerSchema, PlayerStatisticsSchema } from "./generated/game_pb";

/** A message with something in every field, but never inside itself. */
function fill(type: DescMessage, above: DescMessage[] = []): Record<string, unknown> {
  // The nanoseconds are no whole number of milliseconds, so a conversion that went through a Date
  // alone would lose digits and fail.
  if (type.typeName === TimestampSchema.typeName) return { seconds: 1_700_000_000n, nanos: 123_456_789 };
  const one = (field: DescField) => {
    if (field.message) return fill(field.message, [...above, type]);
    // Open enums begin with 0, which can count as unset and be left out of the text; the last
    // value avoids that where there is more than one.
    if (field.enum) return field.enum.values.at(-1)!.number;
    switch (field.scalar) {
      case ScalarType.STRING:
        return `${field.name} "ä" 🚢`;
      case ScalarType.BOOL:
        return true;
      case ScalarType.INT64:
        // Far outside the range in which a JSON number is exact, so it has to travel as a string.
        return -(2n ** 62n);
      case ScalarType.UINT32:
        // Fits a uint32 but not an int32: limited like an int32 it would come back as 2147483647.
        return 4_000_000_000;
      default:
        // Negative field numbers differ from field to field, so mixed-up fields show. 0.5 is exact
        // as float and as double.
        return field.scalar === ScalarType.INT32 ? -field.number : 0.5;
    }
  };
  const filled: Record<string, unknown> = {};
  for (const field of type.fields) {
    // Ends the descent into types that contain themselves, which would otherwise never stop.
    if (field.message && above.includes(field.message)) continue;
    if (field.fieldKind === "list") filled[field.localName] = [one(field)];
    else if (field.fieldKind === "map") filled[field.localName] = { 7: one(field) };
    else if (field.oneof) filled[field.oneof.localName] = { case: field.localName, value: one(field) };
    else filled[field.localName] = one(field);
  }
  return filled;
}

test("a state with something in every field comes back whole from its text", () => {
  const player = create(PlayerSchema, fill(PlayerSchema));
  const read = fromJsonText(PlayerSchema, toJsonText(PlayerSchema, player));
  expect(equals(PlayerSchema, read, player)).toBe(true);
  expect(toBinary(PlayerSchema, read)).toEqual(toBinary(PlayerSchema, player));
});

// Presence decides what is written: an empty message and a map entry of 0 stay, an unset field
// goes. A oneof's own name vanishes and its member stands in its place. The key 9007199254740993
// is 2 ** 53 + 1, which a number could not hold.
test("the text leaves out what is at its default and writes long integers, enums and times its own way", () => {
  expect(toJsonText(PlayerSchema, create(PlayerSchema))).toBe("{}");
  const player = create(PlayerSchema, {
    id: 42n,
    installDate: { seconds: 1_700_000_000n },
    wallet: { 166264: 0 },
    playerHistory: {},
    expiringWallet: { 9: { expirations: [{ seconds: 1n, nanos: 500 }] } },
    regeneratingResourceState: { 5: {} },
    dailyBonus: { 3: { DailyBonusPersistentState: { case: "rvLadder", value: {} } } },
    playerStats: { shipsSunkSize1: 2, opponentWins: { "9007199254740993": 1 } },
  });
  expect(JSON.parse(toJsonText(PlayerSchema, player))).toEqual({
    id: "42",
    installDate: "2023-11-14T22:13:20.000Z",
    wallet: { 166264: 0 },
    playerHistory: {},
    expiringWallet: { 9: { expirations: ["1970-01-01T00:00:01.0000005Z"] } },
    regeneratingResourceState: { 5: "1970-01-01T00:00:00.000Z" },
    dailyBonus: { 3: { rvLadder: {} } },
    playerStats: { shipsSunkSize1: 2, opponentWins: { "9007199254740993": 1 } },
  });
});

// Objects keep the order in which such keys were added, so without the sorting in walk these texts
// would differ.
test("equal states give equal texts, whatever order their maps were filled in", () => {
  const text = (flags: Record<string, number>) => toJsonText(PlayerSchema, create(PlayerSchema, { flags }));
  expect(text({ b: 1, a: 2 })).toBe(text({ a: 2, b: 1 }));
});

// An int32 is cut towards zero and then limited, and NaN becomes 0. A uint32 wraps around instead,
// so -1 becomes 2 ** 32 - 1.
test("a fraction, an overflow or no number at all in an int32 does not block a save", () => {
  const player = create(PlayerSchema, {
    turnsCompleted: 2.9,
    dauCount: 3e9,
    streakCount: Number.NaN,
    wallet: { 1: -7.5 },
    recentDaysTurnsPlayed: [1.5],
    globalRngSeed: -1,
  });
  const read = fromJsonText(PlayerSchema, toJsonText(PlayerSchema, player));
  expect(read).toMatchObject({
    turnsCompleted: 2,
    dauCount: 2_147_483_647,
    streakCount: 0,
    wallet: { 1: -7 },
    recentDaysTurnsPlayed: [1],
    globalRngSeed: 4_294_967_295,
  });
  expect(() => toBinary(PlayerSchema, read)).not.toThrow();
});

test("members that only a newer version knows are written again, and null is passed over", () => {
  const text =
    '{"id":"7","fromTheFuture":{"a":1},"playerStats":{"gamesWon":2,"fromTheFuture":[3]},"wallet":null}';
  const read = fromJsonText(PlayerSchema, text);
  expect(equals(PlayerSchema, read, create(PlayerSchema, { id: 7n, playerStats: { gamesWon: 2 } }))).toBe(
    true,
  );
  // Changed in place on purpose: the unknown members are remembered by the identity of the message
  // object, and a copy would not have them.
  read.playerStats!.gamesWon = 3;
  expect(JSON.parse(toJsonText(PlayerSchema, read))).toEqual({
    id: "7",
    fromTheFuture: { a: 1 },
    playerStats: { gamesWon: 3, fromTheFuture: [3] },
  });
});

test("binary fields the reader doesn't know are gone when the message is written again", () => {
  // A player's field 8 is the wallet; statistics have none.
  const bytes = toBinary(PlayerSchema, create(PlayerSchema, { wallet: { 1: 2 } }));
  // Reading with another message's schema makes the wallet an unknown field; were it kept, its
  // bytes would be written again below.
  const read = fromBytes(PlayerStatisticsSchema, bytes);
  expect(toBinary(PlayerStatisticsSchema, read)).toHaveLength(0);
});
