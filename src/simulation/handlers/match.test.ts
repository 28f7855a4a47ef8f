/*
 * Tests what a match changes for the player: statistics, rewards, turn counts, the saved ship
 * layout, the cost of power-ups and the results against bots. Each test starts its own game, sends
 * commands and reads the player's state or the reason for a refusal.
 */
import { expect, test } from "vitest";
import { GrantType, type PlayerCommandResult } from "../../schema/generated/game_pb";
import { KnownETs } from "../../schema/knownTemplates";
import * as commands from "../commands";
import { NOW, startTestGame } from "./testGame";

const COINS = KnownETs.TileUpgrade;
const GEMS = KnownETs.PremiumCurrency;
const CLASSIC = KnownETs.MatchTuningClassic;
const coins = (grantAmount: number) => ({
  grantType: GrantType.ResourceGrant,
  grantSubjectId: COINS,
  grantAmount,
});
const leaguePoints = { grantType: GrantType.LeagueScoreGrant, grantSubject: "WinMatch" };
const templates = {
  [COINS]: { resource: {} },
  [GEMS]: { resource: {} },
  [CLASSIC]: { matchTuning: { winRewards: [coins(50), leaguePoints], loseRewards: [coins(5)] } },
};
/**
 * Takes the value of the first model event, which for a resolved match holds the rewards.
 */
const rewardsOf = ({ modelEvents }: PlayerCommandResult) => modelEvents[0]?.ModelEventType.value;

test("matches go into the statistics", async () => {
  const { player, run } = startTestGame({ player: { playerTurnStates: { ftue: "turn", other: "turn" } } });
  const resolve = (won: boolean, points: number, options?: commands.ResolvedMatchOptions, isFtue = false) =>
    run(commands.createResolvedMatchCommand("ftue", won, points, 9, isFtue, 0, options));

  expect(rewardsOf(await resolve(true, 120, { isBotMatch: true, opponentPlayerId: 3 }, true))).toMatchObject({
    rewards: [],
  });
  // Only the turn state of the match that was resolved is gone.
  expect(player.proto).toMatchObject({ ftueMatchesPlayed: 1, playerTurnStates: { other: "turn" } });
  // Although an opponent id was given, this match with isBotMatch and isFtue set adds no entry to
  // opponentWins.
  expect(player.playerStats).toMatchObject({ averageScore: 120, currentWinStreak: 1, opponentWins: {} });
  await resolve(false, 50, { opponentPlayerId: 3 });
  // Scores of 120 and 50 average to 85.
  expect(player.playerStats).toMatchObject({ averageScore: 85, currentWinStreak: 0, prevWinStreak: 1 });
  await resolve(true, 0, { opponentPlayerId: 0 });
  // The third score is 0: 170 over 3 games is 56.67, stored as 56. Opponent id 0 counts as no
  // opponent, so opponentWins stays empty.
  expect(player.playerStats).toMatchObject({
    gamesPlayed: 3,
    gamesWon: 2,
    gamesLost: 1,
    highestWinStreak: 1,
    botGamesPlayed: 1,
    botGamesWon: 1,
    highestScore: 120,
    averageScore: 56,
    opponentWins: {},
    opponentLosses: { 3: 1 },
  });
});

test("a victory is rewarded, and the league's points are told apart from what the player got", async () => {
  const scored: number[] = [];
  const league = { calculatePoints: () => 30, incrementScore: (points: number) => scored.push(points) };
  let introduced = false;
  const ftue = { isScriptComplete: () => introduced };
  const { player, run } = startTestGame({ templates }, { league, ftue });
  const win = async (won = true) =>
    rewardsOf(await run(commands.createResolvedMatchCommand("m", won, 0, 9, false, CLASSIC)));

  const given = { grantType: GrantType.ResourceGrant, grantSubjectId: COINS, amount: 50, wasApplied: true };
  const points = { grantType: GrantType.LeagueScoreGrant, amount: 30 };
  // Until the script is complete, the 30 points are shown but not scored.
  expect(await win()).toMatchObject({ rewards: [given, { ...points, wasApplied: false }] });
  introduced = true;
  expect(await win()).toMatchObject({ rewards: [given, { ...points, wasApplied: true }] });
  expect(await win(false)).toMatchObject({ rewards: [{ amount: 5 }] });
  // 50, 50 and 5 coins make 105; the points were scored only in the second match.
  expect([player.getWalletBalance(COINS), scored]).toEqual([105, [30]]);
});

test("turns are counted", async () => {
  const { player, run } = startTestGame({ player: { turnsCompleted: 7 } });
  for (let turn = 0; turn < 2; turn++) await run(commands.createMatchPlayerTurnEndCommand("m"));
  // The total goes on from 7, while the daily count starts at 0.
  expect([player.turnsCompleted, player.proto.dailyTurnsCompleted]).toEqual([9, 2]);
});

type Ship = [size: number, row: number, col: number, orientation?: string];
/**
 * The ship of size 4 runs down from row 3 to row 6, and that of size 3 covers columns 4 to 6, so
 * both reach the edge of the board. Rows and columns start at 1.
 */
const fleet: Ship[] = [
  [4, 3, 1, "vertical"],
  [3, 1, 4],
  [2, 2, 4],
  [1, 6, 6],
];
// Only the first case is valid. The others break one rule each, such as the ship of size 4 that
// starts at column 4 and would need column 7.
test.each<[string, Ship[], valid?: "valid"]>([
  ["ships that touch, and one down to the last row", fleet, "valid"],
  ["a ship too many", [...fleet, [1, 6, 4]]],
  [
    "two ships of a size",
    [
      [4, 3, 1, "vertical"],
      [3, 1, 4],
      [3, 2, 4],
      [1, 6, 6],
    ],
  ],
  [
    "a ship over the edge",
    [
      [4, 1, 4],
      [3, 2, 1],
      [2, 3, 1],
      [1, 6, 6],
    ],
  ],
  [
    "a ship below row 1",
    [
      [4, 0, 1],
      [3, 2, 1],
      [2, 3, 1],
      [1, 6, 6],
    ],
  ],
  [
    "ships on one cell",
    [
      [4, 3, 1, "vertical"],
      [3, 1, 4],
      [2, 2, 4],
      [1, 6, 1],
    ],
  ],
])("a fleet with %s", async (_, ships, valid) => {
  const { player, run, refusal } = startTestGame();
  const command = commands.createSetLastShipLayoutCommand(
    ships.map(([size, row, col, orientation = "horizontal"]) => ({ size, row, col, orientation })),
  );
  if (!valid) return expect(await refusal(command)).toBe("SetLastShipLayout: invalid layout");
  await run(command);
  // The word vertical is stored as orientation 1.
  expect(player.proto.lastShipLayout[0]).toMatchObject({ shipSize: 4, row: 3, col: 1, orientation: 1 });
});

// A cost can be given by the resource's name or by its number written as text. An amount of 0 is
// free with a valid id but refused with an empty one. The last value is the balance of gems
// afterwards, out of 3.
test.each<[string, number, refused: string | undefined, left?: number]>([
  ["e_resource_premium_currency", 3, undefined, 0],
  [String(GEMS), 2, undefined, 1],
  [String(GEMS), 0, undefined, 3],
  ["", 0, "UseBombPowerup: bad cost"],
  [String(GEMS), -1, "UseBombPowerup: bad cost"],
  ["e_no_such_thing", 1, "UseBombPowerup: unknown cost etid"],
  ["404", 1, "UseBombPowerup: cost template missing"],
  [String(GEMS), 4, "UseBombPowerup: insufficient resources"],
])('a bomb for "%s" x %i', async (costEtid, amount, refused, left) => {
  const { player, run, refusal } = startTestGame({ templates, player: { wallet: { [GEMS]: 3 } } });
  const command = commands.createUseBombPowerupCommand("m", costEtid, amount, 1, 1);
  if (refused) return expect(await refusal(command)).toBe(refused);
  await run(command);
  expect(player.getWalletBalance(GEMS)).toBe(left);
});

test("a power-up takes what stays before what expires, and of that the oldest", async () => {
  const { player, run } = startTestGame({ templates, player: { wallet: { [GEMS]: 3 } } });
  const now = new Date(NOW);
  for (const seconds of [300, 100]) player.grantExpiringResource(GEMS, 1, now, seconds);
  // Three lasting gems go first, then one of the two expiring ones.
  await run(commands.createUseScanPowerupCommand("m", String(GEMS), 4, "row", 1));
  expect(player.getWalletBalance(GEMS)).toBe(0);
  // The gem that runs out after 100 seconds was taken, though it was granted second; the one with
  // 300 seconds is left.
  expect(player.getExpiringResourceValue(GEMS, now)).toMatchObject({
    count: 1,
    firstExpiration: new Date(NOW + 300_000),
  });
});

test("victories over bots are counted by the rate that they aimed at", async () => {
  const { player, run } = startTestGame();
  for (const won of [true, false]) await run(commands.createIncrementBotStatsCommand(70, won));
  // Both matches count as played and one as won at rate 70; rate 60, never used here, reads as 0.
  expect([player.getBotGamesPlayed(70), player.getBotGamesWon(70), player.getBotGamesPlayed(60)]).toEqual([
    2, 1, 0,
  ]);
});
