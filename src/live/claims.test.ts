/*
 * Lets the game die at each request, answer and storage write of a claim in turn, and checks that
 * the player still ends up with the prize exactly once. The hooks set up before the tests count
 * these moments down through momentsLeft, and diskAtDeath holds what the device had stored when
 * the count ran out. Each round wins fresh prizes, starts the game, kills it during the claim,
 * puts that disk back, starts again and claims twice more.
 */
import { afterAll, beforeAll, expect, test } from "vitest";
import { provide, services } from "../core/services";
import { replaceService } from "../platform/replaceService";
import { webStorage } from "../platform/webStorage";
import { KnownETs } from "../schema/knownTemplates";
import { gameState } from "../simulation/gameState";
import { loadPlayer } from "../simulation/saves/loadPlayer";
import { SimulationManager } from "../simulation/simulationManager";
import type { EventInstance } from "./events/eventRecords";
import { LiveWorld } from "./testLiveWorld";

const world = new LiveWorld();
let restoreStorage: () => void;

/** Requests, answers and writes to the device that the game still lives to see. What it does later never happened. */
let momentsLeft = Number.POSITIVE_INFINITY;
let diskAtDeath: Map<string, string> | undefined;

function live(): void {
  // Hits zero once per round: afterwards the count goes negative, so later moments can't overwrite
  // the copy. Infinity stays Infinity when decremented, so outside of dieDuring nobody dies.
  if (--momentsLeft === 0) diskAtDeath = new Map(world.disk);
}

beforeAll(async () => {
  await world.start();
  world.network = async (_, send) => {
    live();
    // A death before sending keeps the request from the service. A death at the second count below
    // is the harder case: the service has acted, but nothing the game stores afterwards survives.
    if (diskAtDeath) throw new Error("the game is over");
    const answer = await send();
    live();
    return answer;
  };
  const { set, remove } = webStorage;
  restoreStorage = replaceService(webStorage, {
    set(key, value) {
      // Counted before the write, so the write at which the game dies is missing from the copy.
      live();
      return set(key, value);
    },
    remove(key) {
      live();
      remove(key);
    },
  });
});
afterAll(() => {
  restoreStorage();
  return world.close();
});

async function startGame(): Promise<void> {
  gameState.player = loadPlayer("PlayerState-11", 7, new Uint8Array());
  const simulation = new SimulationManager();
  provide("simulation", simulation);
  await simulation.init();
  await world.enter();
}

const isTournament = ({ configuration }: EventInstance) => !configuration.scope.isJourney;

async function winPrizes(): Promise<void> {
  world.disk.clear();
  world.backend.time = Date.parse("2026-01-05T09:00:00Z"); // a Monday
  await world.newPlayer();
  provide("collectionLevel", {} as never);
  provide("gameConstants", { gameDataVersion: 11 } as never);
  provide("storage", { saveState: { save: async () => false } } as never);
  const { uniqueId } = services.events.getActiveEvents().find(isTournament)!;
  await services.events.registerForEvent(uniqueId);
  await services.events.incrementScore(uniqueId, "WinMatch", 1000);
  await services.league.register();
  await services.league.incrementScore(500);
  // The score is sent while the tournament and the season run; a week later both have ended and
  // can be claimed.
  world.backend.passDays(7);
}

/** What a player does who sees that something is still to be had. */
const claims = {
  async prize() {
    const tournament = services.events.getEndedEvents().find(isTournament)!;
    if (services.events.hasUnclaimedPrize(tournament)) {
      await services.events.claimEventReward(tournament.uniqueId);
    }
  },
  async season() {
    const reward = services.league.getFirstUnclaimedReward();
    if (reward) await services.league.claimReward(reward.season);
  },
};

/** False when the claim was over before. */
async function dieDuring(claim: () => Promise<void>, moment: number): Promise<boolean> {
  momentsLeft = moment;
  await claim();
  services.simulation.abandonAndStop();
  const kept = diskAtDeath;
  // Both must be reset before the next start, since every request throws while diskAtDeath is set.
  momentsLeft = Number.POSITIVE_INFINITY;
  diskAtDeath = undefined;
  if (!kept) return false;
  world.disk.clear();
  for (const [key, value] of kept) world.disk.set(key, value);
  return true;
}

test.each([
  ["prize", 100],
  ["season", 30],
] as const)("a %s is paid once, at whatever moment the game dies", async (kind, pay) => {
  const claim = claims[kind];
  // Ends with the first moment that the claim doesn't reach. That round, without a death, is
  // checked as well.
  for (let moment = 1, died = true; died; moment++) {
    await winPrizes();
    await startGame();
    died = await dieDuring(claim, moment);
    await startGame();
    await claim();
    // The claim before this one may still have to finish what the death cut off; this one must add
    // nothing.
    await claim();
    services.simulation.abandonAndStop();
    const gems = gameState.player.getWalletBalance(KnownETs.PremiumCurrency);
    expect(gems, `after a death at moment ${moment}`).toBe(pay);
  }
});
