/*
 * Real match content and an empty player go through the config and bot readers, to check what
 * experiments and the player's record change. Before each test the services are provided afresh,
 * with every experiment at variant 0. A test then sets variants or records first and calls the
 * readers after, since they take the state of that moment. The map of components is built once and
 * shared by all tests.
 */
import { create } from "@bufbuild/protobuf";
import { beforeEach, expect, it } from "vitest";
import { matches } from "../../content/matches";
import { provide, withdraw } from "../core/services";
import { TimeManager } from "../core/timeManager";
import { ComponentSetSchema, PlayerSchema } from "../schema/generated/game_pb";
import { ET_NAME_TO_ID } from "../schema/knownTemplates";
import { gameState } from "../simulation/gameState";
import { Player } from "../simulation/player";
import { RequirementManager } from "../simulation/requirements";
import { DEFAULT_BOT_DIFFICULTY } from "./rules/bot";
import { StreakBotStrategy, TurnTargetBotStrategy } from "./rules/botStrategies";
import { createMatchBot, readMatchConfig } from "./tuning";

const components = new Map(
  Object.entries(matches).map(([name, data]) => [name, create(ComponentSetSchema, data as object)]),
);
/**
 * An unknown name still gives an object, only without components, so a bot can be met only at a
 * difficulty that is in the map.
 */
const getTemplateByName = (name: string) => ({ components: components.get(name) });
const getTemplateById = (id: number) =>
  getTemplateByName(Object.keys(ET_NAME_TO_ID).find((name) => ET_NAME_TO_ID[name] === id) ?? "");

let variants: Record<string, number>;
let player: Player;

beforeEach(() => {
  variants = {};
  player = new Player(create(PlayerSchema));
  provide("content", { getTemplateByName, getTemplateById } as never);
  provide("experiments", { getVariant: (name: string) => variants[name] ?? 0 } as never);
  gameState.player = player;
  provide("requirements", new RequirementManager());
  provide("time", new TimeManager());
});

const meetBot = (difficulty = DEFAULT_BOT_DIFFICULTY) =>
  createMatchBot(difficulty, readMatchConfig(), { playerId: 2, targetId: 1 });

it("a match has the shots of its experiment, and one where none can be asked", () => {
  variants = { shots_per_turn: 1 };
  expect(readMatchConfig()).toMatchObject({ boardSize: 6, freeRerollsPerTurn: 1, shotsPerTurn: 2 });
  // With nobody to ask, readVariant catches the failure and gives 0, so the same player falls from
  // 2 shots to 1.
  withdraw("experiments");
  expect(readMatchConfig()).toMatchObject({ shotsPerTurn: 1, chainShotsOnHit: false });
});

it("a bot lets newcomers win, and later plays to win", () => {
  expect(meetBot().neverWins).toBe(true);
  player.playerStats.gamesPlayed = 3;
  expect(meetBot().neverWins).toBe(false);
});

it("a bot gives its best while the player has won more than its difficulty wants", () => {
  const tuning = [{ playerWinRate: 60 }];
  components.set("three_of_five", create(ComponentSetSchema, { botDifficulty: { tuning } }));
  // Counted under the target win rate, 60. Of 10 games 7 won is 70 percent, above the target; 6
  // won is exactly 60, which is not more.
  player.proto.gamesPlayedByBotWinRate = { 60: 10 };
  player.proto.gamesWonByBotWinRate = { 60: 7 };
  expect(meetBot("three_of_five").strategy).toMatchObject({ wantsToWin: true });
  player.proto.gamesWonByBotWinRate = { 60: 6 };
  expect(meetBot("three_of_five").strategy).toMatchObject({ wantsToWin: false });
});

it("a bot keeps to the plan for its match where the experiment says so", () => {
  expect(meetBot().strategy).toBeInstanceOf(StreakBotStrategy);
  variants = { bot_strategy: 1, shots_per_turn: 2 };
  const { strategy } = meetBot();
  expect(strategy).toBeInstanceOf(TurnTargetBotStrategy);
  const tuning = components.get("e_bot_tuning_turns_variant1_shots_chain")?.botTuningTurns;
  // No games played yet, plus one, makes this match number 1.
  expect(strategy).toMatchObject({ tuning, matchNumber: 1 });
});
