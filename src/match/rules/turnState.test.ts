/*
 * Checks that a turn survives being stored as text, and which damaged texts are repaired or
 * refused.
 */
import { expect, it } from "vitest";
import { createPlayerTurnState, parsePlayerTurnState, serializePlayerTurnState } from "./turnState";

const turn = { ...createPlayerTurnState(4), diceValues: [2, 5, 5], turnStarted: true };

it("is stored without its holds", () => {
  const text = serializePlayerTurnState({ ...turn, diceHeld: [true, true, false] });
  // The text is compared as a whole, so the order of the fields in createPlayerTurnState matters
  // here too.
  expect(text).toBe(
    '{"diceValues":[2,5,5],"diceHeld":[false,false,false],"rerollsUsed":0,"rollCount":4,"turnStarted":true,' +
      '"hasUsedRv":false,"shotsFiredThisTurn":0}',
  );
  expect(parsePlayerTurnState(text)).toEqual(turn);
});

it.each([
  ["shots of another type", { ...turn, shotsFiredThisTurn: "1" }, turn],
  ["two dice", { ...turn, diceValues: [1, 2] }, null],
  ["no holds", { ...turn, diceHeld: undefined }, null],
  ["re-rolls of another type", { ...turn, rerollsUsed: "1" }, null],
  ["a list", [], null],
  ["nothing", null, null],
])("read from a text with %s", (_, stored, expected) => {
  expect(parsePlayerTurnState(JSON.stringify(stored))).toEqual(expected);
});

it("is none in an empty text", () => {
  expect(parsePlayerTurnState("")).toBeNull();
});
