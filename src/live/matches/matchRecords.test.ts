/*
 * Checks how raw records become matches and participants, which ones are refused and with what
 * warning, and what is then derived from them for stakes and analytics. Most cases start from one
 * valid record and change a few of its keys. Log.Warn is replaced for the whole run, so that the
 * reasons for a refusal can be compared as text, and a social service is provided whose current
 * player is ME.
 */
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { Log } from "../../core/log";
import type { Json } from "../../core/records";
import { provide, withdraw } from "../../core/services";
import { parseMatchParticipant } from "./matchParticipant";
import { getMatchProperties } from "./matchProperties";
import { getOutcome, parseFormatConfiguration, parseMatch } from "./matchRecords";

const ME = 7;
const formats = new Map([
  ["Default", parseFormatConfiguration({ FormatName: "Default", ExpirySeconds: 60 })],
]);
/**
 * Valid as it stands. One player id is text on purpose, as ids may come either way and should both
 * end up as numbers.
 */
const record = { UniqueId: "m", Players: [ME, "8"], ActivePlayer: ME, CreatedBy: 8, Status: "InProgress" };
/**
 * The changes are spread over the valid record, so a case names only what sets it apart.
 */
const parse = (changes: Json) => parseMatch({ ...record, ...changes }, formats);

let warnings: string[] = [];
beforeAll(() => {
  vi.spyOn(Log, "Warn").mockImplementation((text) => void warnings.push(text));
  provide("social", { currentProfile: { playerId: ME } } as never);
});
afterAll(() => {
  withdraw("social");
  vi.restoreAllMocks();
});

// The cases cover the gaps that get filled. Creator and active player stand in for each other, but
// with a single player ActivePlayer stays 0. A list such as ["nobody"] isn't empty, so the match
// is accepted, though no usable id is left. Rules sent along with the match make the unknown
// format "Blitz" acceptable.
test.each<[Json, object]>([
  [{}, { players: [ME, 8], formatName: "Default", matchExpiresSeconds: 60, isPractice: false }],
  [{ CreatedBy: 0 }, { createdBy: ME }],
  [{ ActivePlayer: 0 }, { activePlayer: 8 }],
  [
    { ActivePlayer: 0, Players: [ME] },
    { activePlayer: 0, isPractice: true },
  ],
  [{ Players: ["nobody"] }, { players: [], isPractice: true }],
  [{ FormatName: "Blitz", FormatRules: { ExpirySeconds: 5 } }, { matchExpiresSeconds: 5 }],
  [{ DepositedStakes: { 7: 10, 8: 0, 9: "5" } }, { depositedStakes: { 7: 10 } }],
])("a match with %j is read as %j", (changes, expected) => {
  expect(parse(changes)).toMatchObject(expected);
});

// Each case breaks one rule and must give exactly one warning. "Blitz" is refused here because no
// FormatRules come with it and the map knows only "Default".
test.each<[Json, string]>([
  [{ UniqueId: "" }, "missing UniqueId"],
  [{ ActivePlayer: 0, CreatedBy: 0 }, "neither ActivePlayer nor CreatedBy set for m"],
  [{ Players: [] }, "no players present"],
  [{ Status: "" }, "no status set"],
  [{ FormatName: "Blitz" }, 'unknown format "Blitz" for match m'],
])("a match with %j is left out", (changes, reason) => {
  // The list is shared by all tests of the file, so it is emptied before the call whose warnings
  // are compared.
  warnings = [];
  expect(parse(changes)).toBeNull();
  expect(warnings).toEqual([`[Match] ${reason}`]);
});

test("the player's standing keeps only what it can use", () => {
  const whole = { UniqueId: "s", FiresOn: 0, Opponent: 8 };
  // Of the three scheduled matches only the first is whole: the second has no opponent and the
  // third is no record at all. FiresOn 0 is a valid time and must not be taken for a missing one.
  const participant = parseMatchParticipant({
    ScheduledBotMatches: [whole, { UniqueId: "t", FiresOn: 5 }, null],
    BlockList: { 9: {}, x: {} },
  });
  expect(participant).toMatchObject({
    playerId: 0,
    matchLimit: 0,
    scheduledBotMatches: [{ uniqueId: "s", firesOn: 0, opponentId: 8 }],
    blockedPlayers: [9],
  });
  expect(parseMatchParticipant({ PlayerId: -1 })).toBeNull();
});

test("the outcome of a match for stakes is that of its winner", () => {
  // For a win by player 7 the entry of player 8 is a list instead of a record and is dropped. The
  // stakes for a win by player 8 have no Results, so that whole outcome is refused.
  const MatchStakes = { 7: { Results: { 7: { BaseScore: 10, Delta: 5 }, 8: [] } }, 8: {} };
  const won = parse({ Status: "Complete", WinningPlayers: [ME], MatchStakes })!;
  expect(getOutcome(won, ME)?.results).toEqual({ 7: { player: ME, baseScore: 10, delta: 5 } });
  // The first is null because no outcome was kept for player 8, the second because the match is
  // still in progress.
  expect([getOutcome(won, 8), getOutcome(parse({ MatchStakes })!, ME)]).toEqual([null, null]);
});

test("analytics learn of a match what is known", () => {
  expect(getMatchProperties("")).toEqual({});
  expect(getMatchProperties("gone")).toEqual({ game_id: "gone" });
  const finished = { Status: "Complete", CreatedOn: 1000, FinishedOn: 61_400, IsBotMatch: true };
  expect(getMatchProperties(parse({ ...finished, WinningPlayers: [8], Conceded: true }))).toEqual({
    game_id: "m",
    game_mode: "Default",
    status: "Complete",
    opponent_type: "bot",
    opponent: 8,
    disposition: "conceded",
    match_duration_seconds: 60,
    result: "lost",
  });
  // Without winners a finished match is a draw, and "completed" is what remains when it was
  // neither conceded nor timed out.
  expect(getMatchProperties(parse(finished))).toMatchObject({ result: "draw", disposition: "completed" });
  expect(getMatchProperties(parse({}))).not.toHaveProperty("result");
});
