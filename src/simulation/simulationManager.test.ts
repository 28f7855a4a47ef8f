import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Log } from "../core/log";
import { provide, services } from "../core/services";
import { replaceService } from "../platform/replaceService";
import { runtime } from "../platform/runtime";
import { storageOn } from "../platform/testStorage";
import { webStorage } from "../platform/webStorage";
import {
  createGrantResourceCommand,
  createIncrementBotStatsCommand,
  createResolvedMatchCommand,
  createSetFlagCommand,
  createSetPlayerTurnStateCommand,
} from "./commands";
import { registerCommand } from "./commandTable";
import { gameState } from "./gameState";
import { createCommand } from "./playerCommand";
import { loadPlayer } from "./saves/loadPlayer";
import { takePlayer } from "./saves/ownerPage";
import { LOCAL_SAVE_INTERVAL_MS, REMOTE_SAVE_INTERVAL_MS } from "./saves/playerSaver";
import { encrypt } from "./saves/saveFormat";
import { SimulationManager } from "./simulationManager";
import { startTestWorld } from "./testWorld";

const BLOB = "PlayerState-11";
const device = new Map<string, string>();
/** An upload waits for `until`. Then it may fail, or arrive and lose its answer. */
const cloud = {
  save: new Uint8Array() as Uint8Array,
  uploads: 0,
  archives: 0,
  fails: false,
  losesAnswer: false,
  until: Promise.resolve(),
};
let clock = 0;
let undo: () => void;
let simulation: SimulationManager;

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  for (const level of ["Info", "Warn", "Error"] as const) vi.spyOn(Log, level).mockImplementation(() => {});
  device.clear();
  undo = replaceService(webStorage, storageOn(device));
  Object.assign(cloud, { save: new Uint8Array(), uploads: 0, archives: 0, until: Promise.resolve() });
  cloud.fails = cloud.losesAnswer = false;
  const saveState = {
    async save(_blob: string, save: Uint8Array) {
      await cloud.until;
      if (!cloud.fails) Object.assign(cloud, { save, uploads: cloud.uploads + 1 });
      return !cloud.fails && !cloud.losesAnswer;
    },
    archive: async () => cloud.archives++,
  };
  provide("storage", { saveState } as never);
  provide("gameConstants", { gameDataVersion: 11 } as never);
  startTestWorld();
  runtime.now = () => clock;
  simulation = new SimulationManager();
  await simulation.init();
});
afterEach(() => {
  simulation.abandonAndStop();
  undo();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const setFlag = (name: string, value?: number) => simulation.enqueue(createSetFlagCommand(name, value));
/** Done once it is saved: only then the next command runs. */
async function playTurn(turn: string) {
  simulation.enqueue(createSetPlayerTurnStateCommand("match", turn));
  await simulation.enqueue(createGrantResourceCommand(1, 1, ""));
}
/** What a start of the game now would load. */
const reload = () => loadPlayer(BLOB, 7, cloud.save);

const savedOnDevice = (times: number) =>
  vi.waitFor(() => {
    const done = "[SimulationManager] local save complete (localStorage)";
    expect(vi.mocked(Log.Info).mock.calls.filter(([message]) => message === done)).toHaveLength(times);
  }, 20_000);

/** Uploads wait until the returned function is called. */
function holdUploads(): () => void {
  let release = () => {};
  cloud.until = new Promise((resolve) => {
    release = resolve;
  });
  return release;
}

function pass(ms: number): void {
  clock += ms;
  vi.advanceTimersByTime(ms);
}

test("commands run in their order, and the next one waits for an urgent one to be saved", async () => {
  const release = holdUploads();
  const commands = [createSetFlagCommand("a"), createSetFlagCommand("a", 0), createSetFlagCommand("b")];
  const results = commands.map((command) => simulation.enqueue(command));
  expect((await results[0]!).successful).toBe(true);
  expect(commands.map(({ header }) => header?.sequenceId)).toEqual([1, 2, 3]);
  expect(gameState.player.proto.flags).toEqual({ a: 1 });
  release();
  await Promise.all(results);
  expect(gameState.player.proto.flags).toEqual({ a: 0, b: 1 });
});

test("who leaves right after a win has it recorded, also on a slow network", async () => {
  provide("collectionLevel", {} as never);
  holdUploads();
  simulation.enqueue(createIncrementBotStatsCommand(50, true));
  simulation.enqueue(createResolvedMatchCommand("m", true, 10, 9, false, 0, { isBotMatch: true }));
  simulation.forceSaveNow();
  await savedOnDevice(2);
  const later = await reload();
  expect(later.proto.gamesWonByBotWinRate).toEqual({ 50: 1 });
  expect(later.playerStats.gamesWon).toBe(1);
});

test("a network that doesn't answer holds the game up once, and for three seconds", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  cloud.until = new Promise(() => {});
  const results = ["a", "b", "c", "d"].map((name) => setFlag(name));
  await vi.waitUntil(() => vi.getTimerCount() > 0, { interval: 0 });
  vi.advanceTimersByTime(2900);
  await new Promise(setImmediate);
  expect(gameState.player.proto.flags).toEqual({ a: 1 });
  vi.advanceTimersByTime(100);
  await Promise.all(results);
  expect(gameState.player.proto.flags).toEqual({ a: 1, b: 1, c: 1, d: 1 });
});

test("a refused command says why, changes nothing, and is saved like any other of its kind", async () => {
  const refused = await setFlag("");
  expect(refused).toMatchObject({ successful: false, errorMessage: "Flag name is required" });
  const unknown = createCommand("beginLevel", {});
  expect((await simulation.enqueue(unknown)).errorMessage).toBe("No handler registered for command case 4");
  const empty = { ...unknown, PlayerCommandInternal: { case: "grantResource" } as never };
  expect((await simulation.enqueue(empty)).errorMessage).toBe("GrantResource payload missing");
  const spend = await simulation.enqueue(createGrantResourceCommand(1, -5, ""));
  expect(spend.errorMessage).toBe("Adjusting resource 1 by -5 would make it negative (current 0)");
  expect(gameState.player.proto).toMatchObject({ flags: {}, wallet: {} });
  expect(cloud.uploads).toBe(1);
});

test("a command whose managers are missing is refused", async () => {
  const give = vi.fn();
  registerCommand("dummy", give, { needs: ["levels"] });
  const { errorMessage } = await simulation.enqueue(createCommand("dummy", {}));
  expect(errorMessage).toBe("ServiceLocator not initialized. LevelManager not loaded yet.");
  expect(give).not.toHaveBeenCalled();
});

test("what is paid for waits until the game has started", async () => {
  const give = vi.fn();
  registerCommand("dummy", give, { waitsForStart: true });
  const purchase = simulation.enqueue(createCommand("dummy", {}));
  await setFlag("a");
  expect(give).not.toHaveBeenCalled();
  services.initialized = true;
  expect((await purchase).successful).toBe(true);
});

test("a command that breaks down ends everything, and nothing half done is saved", async () => {
  await setFlag("saved");
  registerCommand("dummy", (_, { player }) => {
    player.setFlag("half");
    throw new Error("broken");
  });
  const broken = [simulation.enqueue(createCommand("dummy", {})), setFlag("queued")];
  const errors = await Promise.allSettled(broken);
  expect(errors.map((error) => (error as PromiseRejectedResult).reason.message)).toEqual([
    "broken",
    "SimulationManager panicked",
  ]);
  expect((await setFlag("late")).errorMessage).toBe("SimulationManager is in panicked state");
  expect(simulation.panicked.value).toBe(true);
  await simulation.forceSaveNow();
  pass(LOCAL_SAVE_INTERVAL_MS);
  expect((await reload()).proto.flags).toEqual({ saved: 1 });
});

test("changes are saved here every ten seconds and in the cloud every five minutes", async () => {
  const localSaves = () => simulation.lastLocalSaveTime;
  const started = clock;
  pass(LOCAL_SAVE_INTERVAL_MS);
  expect(localSaves()).toBe(0);
  await simulation.enqueue(createGrantResourceCommand(1, 5, ""));
  simulation.persistenceEnabled = false;
  pass(LOCAL_SAVE_INTERVAL_MS);
  simulation.persistenceEnabled = true;
  pass(LOCAL_SAVE_INTERVAL_MS);
  await vi.waitFor(() => expect(localSaves()).toBeGreaterThan(started));
  expect((await reload()).proto.wallet).toEqual({ 1: 5 });
  expect(cloud.uploads).toBe(0);
  pass(REMOTE_SAVE_INTERVAL_MS);
  await vi.waitFor(() => expect([cloud.uploads, cloud.archives]).toEqual([1, 1]));
});

test("however many saves are asked for during an upload, one more follows it, with the newest state", async () => {
  const release = holdUploads();
  const first = simulation.forceSaveNow();
  await vi.waitFor(() => expect(device.size).toBe(2));
  gameState.player.setFlag("late");
  const others = [simulation.forceSaveNow(), simulation.forceSaveNow()];
  await savedOnDevice(3);
  release();
  await Promise.all([first, ...others]);
  expect([cloud.uploads, cloud.archives]).toEqual([2, 1]);
  device.clear();
  expect((await reload()).proto.flags).toEqual({ late: 1 });
});

test("nothing is written after the player was abandoned, not even what was being encrypted", async () => {
  gameState.player.setFlag("a");
  const saving = simulation.forceSaveNow();
  simulation.abandonAndStop();
  await saving;
  expect([device.size, cloud.uploads]).toEqual([0, 0]);
});

test("a page leaves the player, with all that they did there, to one that started later", async () => {
  const release = holdUploads();
  setFlag("urgent");
  const queued = setFlag("queued");
  takePlayer("another");
  expect((await setFlag("late")).successful).toBe(false);
  expect((await queued).successful).toBe(true);
  const bothDone = { urgent: 1, queued: 1 };
  await vi.waitFor(async () => expect((await reload()).proto.flags).toEqual(bothDone), 10_000);
  expect(simulation.isElsewhere.value).toBe(true);
  release();
});

test("a page that slept while another one took the player writes nothing any more", async () => {
  takePlayer("another");
  clock += 60_000;
  gameState.player.setFlag("old");
  await simulation.forceSaveNow();
  await setFlag("late");
  expect([cloud.uploads, (await reload()).proto.flags]).toEqual([0, {}]);
});

test("whenever the page dies, the last urgent command that was done is there again", async () => {
  const deaths: { device: [string, string][]; save: Uint8Array; done: number }[] = [];
  let done = 0;
  const watched = webStorage.set;
  const mayDieHere = () => deaths.push({ device: [...device], save: cloud.save, done });
  webStorage.set = (key, value) => {
    mayDieHere();
    return watched(key, value) && mayDieHere() > 0;
  };
  for (let step = 1; step <= 8; step++) {
    cloud.fails = step % 3 === 0;
    cloud.losesAnswer = step % 3 === 2;
    await setFlag("step", step);
    await simulation.enqueue(createGrantResourceCommand(1, 1, ""));
    done = step;
    mayDieHere();
  }
  webStorage.set = watched;
  for (const death of deaths) {
    device.clear();
    for (const [key, value] of death.device) device.set(key, value);
    const player = await loadPlayer(BLOB, 7, death.save);
    expect(player.proto.flags.step ?? 0).toBeGreaterThanOrEqual(death.done);
  }
  expect(deaths.length).toBeGreaterThan(30);
});

test("however long the cloud can't be reached, the device goes on from what it has", async () => {
  await playTurn("online");
  cloud.fails = true;
  for (let turn = 0; turn < 150; turn++) await playTurn(`offline ${turn}`);
  expect((await reload()).getPlayerTurnState("match")).toBe("offline 149");
});

test("a device without room for its copy goes on from the cloud's", async () => {
  await playTurn("fits");
  webStorage.set = (key, value) => !key.endsWith(BLOB) && !!device.set(key, value);
  await playTurn("too long");
  expect((await reload()).getPlayerTurnState("match")).toBe("too long");
});

test.each([
  ["only the cloud", true, false, true],
  ["only the device", false, true, true],
  ["nobody", true, true, false],
])("a save tells whether the player is safe: %s takes it", async (_, deviceFails, cloudFails, isSafe) => {
  if (deviceFails) webStorage.set = () => false;
  cloud.fails = cloudFails;
  gameState.player.setFlag("paid");
  expect(await simulation.forceSaveNow()).toBe(isSafe);
});

test("a scripted match, which is not to be saved, stays out of uploads asked for before", async () => {
  const release = holdUploads();
  const saves = [simulation.forceSaveNow(), simulation.forceSaveNow()];
  await savedOnDevice(2);
  simulation.persistenceEnabled = false;
  gameState.player.setFlag("scripted");
  release();
  await Promise.all(saves);
  expect((await reload()).proto.flags).toEqual({});
});

test("a save of another device counts more than what this one played on from an older save", async () => {
  await playTurn("here");
  const other = await encrypt(JSON.stringify({ id: "7", playerTurnStates: { match: "there" } }));
  cloud.fails = true;
  await playTurn("offline");
  expect((await reload()).getPlayerTurnState("match")).toBe("offline");
  cloud.save = other;
  expect((await reload()).getPlayerTurnState("match")).toBe("there");
  // From now on it is this device's own.
  gameState.player = await reload();
  await playTurn("offline again");
  expect((await reload()).getPlayerTurnState("match")).toBe("offline again");
});
