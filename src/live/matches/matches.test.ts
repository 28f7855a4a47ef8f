/*
 * Plays matches through the match service against a test world and checks that local play and the
 * service's answers end up in agreement. The tests swap world.network to delay, drop or fake
 * answers, and then compare three things: the matches at hand, the requests sent, and what the
 * service itself has stored. Calls on world.guest.social speak to the service directly, past the
 * match service under test, and so play the part of another device.
 */
import { afterAll, beforeAll, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { services } from "../../core/services";
import { Stats } from "../../core/stats/stats";
import { gameState } from "../../simulation/gameState";
import { badNetwork, goodNetwork, LiveWorld } from "../testLiveWorld";
import { MatchStatus } from "./matchRecords";

const world = new LiveWorld();
beforeAll(() => world.start());
afterAll(() => world.close());
// The network is repaired first, since the test before may have left one that fails or never
// answers, and a new player needs a working one. The requests are cleared last so that those of
// the setup don't count.
beforeEach(async () => {
  world.network = goodNetwork;
  await world.newPlayer();
  world.requests = [];
});

/**
 * Only the length of the list matters to these tests; the turns themselves are empty.
 */
const stateOfTurns = (count: number) => JSON.stringify({ turns: Array(count).fill({}) });
/** Once a match is over, the service only knows their number. */
const turnsIn = (matchId: string) => {
  // An unknown match counts as one with 0 turns.
  const { serializedGameState: state = "", turnCount = 0 } = services.match.allMatches.get(matchId) ?? {};
  return state ? JSON.parse(state).turns.length : turnCount;
};
const startMatch = async () => (await services.match.findMatch({ isBotMatch: true }))!.newMatch!.uniqueId;
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** Holds back the next answer to an action. Resolves once the service has given it, with the way to let it through. */
function holdAnswer(action: string): Promise<() => void> {
  return new Promise((held) => {
    // Requests for other actions pass untouched. Once the awaited one has its answer, the network
    // is set back to normal before the wait begins, so later requests aren't held, not even those
    // for the same action.
    world.network = async (asked, send) => {
      const answer = await send();
      if (asked !== action) return answer;
      world.network = goodNetwork;
      await new Promise<void>((release) => held(release));
      return answer;
    };
  });
}

test("a refresh that is answered late changes nothing that is newer than it", async () => {
  const { match } = services;
  const [played, conceded, gone] = [await startMatch(), await startMatch(), await startMatch()];
  // The service ends this match without the device being told, so only the refresh can reveal that
  // it is gone.
  await world.guest.social("Match/ConcedeMatch", { MatchId: gone, IsEarlyConcede: true });

  const held = holdAnswer("Match/RefreshMatches");
  const refreshed = match.refreshMatches();
  // From here on the refresh has its answer, which shows the matches as they were before the next
  // three steps. It knows no turn of the first match, still has the second and lacks the one found
  // below.
  const release = await held;
  await match.updateMatchState(played, stateOfTurns(1));
  await match.concedeMatch(conceded);
  const found = await startMatch();
  release();
  await refreshed;
  // The match ended elsewhere goes with the refresh, the conceded one doesn't return, and the new
  // one isn't dropped for being absent from the old answer.
  expect([...match.allMatches.keys()]).toEqual([played, found]);
  expect(turnsIn(played)).toBe(1);
});

test("of a match that goes on while its state is sent, the service then hears the latest and the end", async () => {
  const { match } = services;
  const id = await startMatch();
  world.requests = [];
  const held = holdAnswer("Match/UpdateMatchState");
  const first = match.updateMatchState(id, stateOfTurns(1));
  const release = await held;
  // These are made while the first update is still on its way. They show locally at once, as the
  // next check demands before anything is released.
  const rest = [2, 3, 4].map((turns) => match.updateMatchState(id, stateOfTurns(turns)));
  expect(turnsIn(id)).toBe(4);
  // The state with 5 turns comes after the end of the match and must be ignored, which is why 4
  // turns are expected at the last check.
  rest.push(match.completeMatch(id, world.guest.id), match.updateMatchState(id, stateOfTurns(5)));
  expect(match.allMatches.get(id)?.status).toBe(MatchStatus.Complete);
  release();
  await Promise.all([first, ...rest]);
  // Turns 2 to 4 need no requests of their own: the completion that follows is all that is sent
  // after the first update.
  expect(world.requests).toEqual(["Match/UpdateMatchState", "Match/CompleteMatch"]);
  await match.refreshMatches();
  expect(match.allMatches.get(id)).toMatchObject({ status: MatchStatus.Complete, turnCount: 4 });
});

test("what happened offline counts, also when the game was closed since", async () => {
  const [won, left, open] = [await startMatch(), await startMatch(), await startMatch()];
  world.network = async () => {
    throw new Error("offline");
  };
  // None of these calls may fail for want of a network. Each is expected to take effect locally
  // and reach the service later.
  await services.match.completeMatch(won, world.guest.id, stateOfTurns(9));
  await services.match.concedeMatch(left, false);
  await services.match.updateMatchState(open, stateOfTurns(3));
  await services.match.refreshMatches();

  world.network = goodNetwork;
  // Looks up services.match at the time of the call, so it sees the service as it is after
  // world.enter().
  const expectNothingLost = () => {
    const { allMatches } = services.match;
    expect([...allMatches.keys()]).toEqual([won, open]);
    expect(allMatches.get(won)).toMatchObject({ status: "Complete", winningPlayers: [world.guest.id] });
    expect(turnsIn(open)).toBe(3);
  };
  await world.enter();
  expectNothingLost();
  await services.match.refreshMatches();
  // Asks the service directly, to make sure that it has heard of everything and not just that the
  // device remembers it.
  const { MatchState } = await world.guest.social("Match/RefreshMatches");
  expect(MatchState.MatchData[won]).toMatchObject({ Status: "Complete", TurnCount: 9 });
  expect(MatchState.MatchData[left]).toMatchObject({ Conceded: true });
  expect(MatchState.MatchData[open].TurnCount).toBe(3);
});

test.each([
  ["the network", true],
  ["the player's eyes", false],
])(
  "a device that lost %s in mid-match leaves alone what another one has played since",
  async (_, isOffline) => {
    const { match } = services;
    const id = await startMatch();
    await match.updateMatchState(id, stateOfTurns(2));
    // In the offline case a third turn stays unsent on the device. In the other case nothing is
    // pending, and the device merely doesn't know of the turns played elsewhere.
    if (isOffline) {
      world.network = async () => {
        throw new Error("offline");
      };
      await match.updateMatchState(id, stateOfTurns(3));
    }
    world.network = goodNetwork;
    // The other device takes the match to 8 turns, further than this one has got.
    await world.guest.social("Match/UpdateMatchState", {
      MatchId: id,
      SerializedGameState: stateOfTurns(8),
    });
    world.requests = [];
    await match.updateMatchState(id, stateOfTurns(4));
    expect(turnsIn(id)).toBe(8);
    // After a failed update the device asks for the current matches first and, finding 8 turns
    // there, doesn't send its own 4.
    if (isOffline) expect(world.requests).toEqual(["Match/RefreshMatches"]);
    // The player may go on for a moment with the old state on screen. This too must not replace
    // the 8 turns, neither now nor after a refresh.
    await match.updateMatchState(id, stateOfTurns(5));
    await match.refreshMatches();
    expect(turnsIn(id)).toBe(8);
  },
);

test.each([
  ["won", 1],
  ["lost", -1],
])(
  "a match that is %s counts once and at once, whether or not the service hears of it",
  async (result, side) => {
    const { match } = services;
    const id = await startMatch();
    // Set up after the match was started, so that only what is counted at its end is recorded.
    const counted = vi.spyOn(Stats, "Count");
    onTestFinished(() => counted.mockRestore());
    // The answer never comes. Counting has to happen within the call itself, which for the same
    // reason isn't awaited below.
    world.network = () => new Promise(() => {});
    // The value that game_count is expected to report.
    gameState.player.playerStats.gamesPlayed = 1;
    match.completeMatch(id, side > 0 ? world.guest.id : -1, stateOfTurns(9));
    expect(counted.mock.calls).toEqual([
      [
        "game_finished",
        expect.objectContaining({ result, disposition: "completed", turns_played: 9, game_count: 1 }),
      ],
    ]);
  },
);

test("a match that the player has left or cleared away doesn't come back with an answer", async () => {
  const { match } = services;
  const [won, left] = [await startMatch(), await startMatch()];
  // Fetched while both matches are still running, to have a genuine record of the one that is
  // about to be left.
  const { MatchState } = await world.guest.social("Match/RefreshMatches");
  // Every request is answered with the left match as if it were new. Taking over NewMatch blindly
  // would bring it back.
  world.network = async () => Response.json({ Successful: true, NewMatch: MatchState.MatchData[left] });
  await match.concedeMatch(left);
  expect([...match.allMatches.keys()]).toEqual([won]);

  // The completion fails, so the won match is known as finished on the device alone when it is
  // cleared away.
  world.network = async () => new Response("", { status: 503 });
  await match.completeMatch(won, world.guest.id, stateOfTurns(9));
  world.network = async (asked, send) => {
    const answer = await send();
    // Lets the refresh arrive only after the clearing is done. The constant is declared further
    // down, which works because it is read after an await, when the code below has already run.
    if (asked === "Match/RefreshMatches") await cleared;
    return answer;
  };
  const refreshed = match.refreshMatches();
  const cleared = match.clearRecentMatches();
  // The list is empty at once, before the service has answered.
  expect(match.allMatches.size).toBe(0);
  await refreshed;
  expect(match.allMatches.has(won)).toBe(false);
  expect((await world.guest.social("Match/RefreshMatches")).MatchState.MatchData).not.toHaveProperty(won);
});

test("over a slow and faulty network, in whatever order answers come, no match loses a turn", async () => {
  const { match } = services;
  const matchIds = [await startMatch(), await startMatch(), await startMatch()];
  // The number of turns last played in each match, against which the device is checked after every
  // round.
  const played = new Map(matchIds.map((id) => [id, 0]));
  const expectNothingLost = () => {
    for (const [id, turns] of played) expect(turnsIn(id)).toBe(turns);
  };
  world.network = badNetwork(8);
  // The calls are collected and not awaited one by one, so that they overlap and their answers can
  // overtake each other.
  const underWay: Promise<void>[] = [];
  for (let turn = 1; turn <= 20; turn++) {
    for (const id of matchIds) {
      played.set(id, turn);
      underWay.push(match.updateMatchState(id, stateOfTurns(turn)));
    }
    // Six refreshes in twenty rounds, each of which may bring back a state older than the one on
    // the device.
    if (turn % 3 === 0) underWay.push(match.refreshMatches());
    await pause(Math.random() * 10);
    expectNothingLost();
  }
  const [won, lost, open] = matchIds as [string, string, string];
  // The second completion passes no state, so the 20 turns have to come from the updates made
  // before it.
  underWay.push(match.completeMatch(won, world.guest.id, stateOfTurns(20)), match.completeMatch(lost, -1));
  await Promise.all(underWay);
  expectNothingLost();

  world.network = goodNetwork;
  await match.refreshMatches();
  await world.enter();
  expectNothingLost();
  const { allMatches } = services.match;
  expect(allMatches.get(won)).toMatchObject({ status: "Complete", winningPlayers: [world.guest.id] });
  // Only that there is exactly one winner is checked, not who it is.
  expect(allMatches.get(lost)?.winningPlayers).toEqual([expect.any(Number)]);
  expect(allMatches.get(open)?.status).toBe(MatchStatus.InProgress);
});
