/*
 * Runs a whole `SimulationManager` against a map for the device and the `cloud` object for the
 * store, and checks what a start of the game would find after each kind of trouble. Commands go in
 * by `enqueue`, changes come out as a device copy and perhaps an upload, and `reload` reads both
 * back through `loadPlayer`. Tests steer the store by the fields of `cloud` and time by `pass`,
 * and empty the device where the cloud alone is to answer. Short real timeouts give pending work a
 * chance to run before a test claims that nothing happened.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Log } from "../core/log";
import { provide, services } from "../core/services";
import { replaceService } from "../platform/replaceService";
import { runtime } from "../platform/runtime";
import { storageOn } from "../platform/testStorage";
import { webStorage } from "../platform/webStorage";
import { toJsonText } from "../schema/forms";
import { PlayerCommandSchema } from "../schema/generated/game_pb";
import {
  createGrantResourceCommand,
  createIncrementBotStatsCommand,
  createResolvedMatchCommand,
  createSetFlagCommand,
  createSetPlayerTurnStateCommand,
} from "./commands";
import { registerCommand } from "./commandTable";
import { isNoted } from "./debts";
import { gameState } from "./gameState";
import { Player } from "./player";
import { createCommand } from "./playerCommand";
import { loadPlayer } from "./saves/loadPlayer";
import { takePlayer } from "./saves/ownerPage";
import { LOCAL_SAVE_INTERVAL_MS, REMOTE_SAVE_INTERVAL_MS, RETRY_INTERVAL_MS } from "./saves/playerSaver";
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
  /** What the store says that it holds. */
  read: (): { successful: boolean; state?: { payLoad: Uint8Array } } => ({
    successful: true,
    state: { payLoad: cloud.save },
  }),
};
/**
 * The honest answer, kept for the tests that put another `read` in its place and later want it
 * back.
 */
const { read } = cloud;
/**
 * Runs on from test to test, so only differences count. The saver takes its due time from it at
 * each start.
 */
let clock = 0;
let undo: () => void;
let simulation: SimulationManager;

beforeEach(async () => {
  // Only intervals are faked. The saver's short timeout after a change stays real, so device
  // copies come by themselves, while its regular tick waits for `pass`.
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  for (const level of ["Info", "Warn", "Error"] as const) vi.spyOn(Log, level).mockImplementation(() => {});
  device.clear();
  undo = replaceService(webStorage, storageOn(device));
  Object.assign(cloud, { save: new Uint8Array(), uploads: 0, archives: 0, until: Promise.resolve() });
  Object.assign(cloud, { fails: false, losesAnswer: false, read });
  const saveState = {
    // Keeps the order the saver relies on: wait, read what is there now, ask `mayReplace`, and
    // only then store. An upload that was held therefore judges the cloud as it is on release, not
    // as it was when asked for.
    async save(_blob: string, save: Uint8Array, mayReplace: (current?: { payLoad: Uint8Array }) => boolean) {
      await cloud.until;
      const { successful, state } = cloud.read();
      if (!successful || !mayReplace(state)) return false;
      if (!cloud.fails) Object.assign(cloud, { save, uploads: cloud.uploads + 1 });
      // A failing store keeps nothing; one that loses its answer has stored the save and still
      // says false. The saver can't tell these apart.
      return !cloud.fails && !cloud.losesAnswer;
    },
    archive: async () => cloud.archives++,
    fetch: async () => cloud.read(),
  };
  provide("storage", { saveState } as never);
  provide("gameConstants", { gameDataVersion: 11 } as never);
  startTestWorld();
  // Wall clock and monotonic clock are one here, so a test that sets the time back moves both.
  runtime.now = runtime.monotonic = () => clock;
  simulation = new SimulationManager();
  await simulation.init();
});
afterEach(() => {
  // First of all, while the storage and the fake intervals it was started with are still in place.
  simulation.abandonAndStop();
  undo();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const setFlag = (name: string, value?: number) => simulation.enqueue(createSetFlagCommand(name, value));
const playTurn = (turn: string) => simulation.enqueue(createSetPlayerTurnStateCommand("match", turn));
/** What a start of the game now would load. */
const reload = () => loadPlayer(BLOB, 7, cloud.save);

/**
 * The default is evaluated before the old manager stops, so it loads what is stored at the moment
 * of the call. The player must be in `gameState` before `init`, as the saver reads the lineage by
 * that player's id.
 */
async function startAgain(player = reload()): Promise<void> {
  simulation.abandonAndStop();
  gameState.player = player;
  simulation = new SimulationManager();
  await simulation.init(cloud.save);
}

/** Uploads wait until the returned function is called. */
function holdUploads(): () => void {
  // A promise runs its executor at once, so `release` is already the real one when it is returned.
  let release = () => {};
  cloud.until = new Promise((resolve) => {
    release = resolve;
  });
  return release;
}

function pass(ms: number): void {
  // The clock goes first, since a tick compares it with the time an upload is due. All ticks of
  // one call see the final time: `pass(30_000)` fires three, each 30 seconds on.
  clock += ms;
  vi.advanceTimersByTime(ms);
}

test("what another device has saved meanwhile stays, and this one gives the player up", async () => {
  await setFlag("here");
  await vi.waitFor(() => expect(cloud.uploads).toBe(1));
  // Its fingerprint is not in the lineage, so the next upload finds the save to be another's,
  // calls itself off and reports the player as overtaken.
  cloud.save = encrypt('{"id":"7","flags":{"there":1}}');
  await setFlag("later");
  await vi.waitFor(() => expect(simulation.stopped).toBe("elsewhere"));
  expect(cloud.uploads).toBe(1);
  expect(reload().proto.flags).toEqual({ there: 1 });
});

test("a look at the cloud sends nothing", async () => {
  await setFlag("here");
  // The archive comes after the saver has marked the upload as arrived; the count of uploads rises
  // before that.
  await vi.waitFor(() => expect(cloud.archives).toBe(1));
  // Encrypted now, the player would differ from the cloud's save. The look must compare with the
  // last save that was sent, not with a new one.
  gameState.player.proto.sessionSeconds++; // as reading some of the player does, without a mark
  await simulation.findOutWhoPlays();
  expect([cloud.uploads, simulation.stopped]).toEqual([1, null]);
  cloud.save = encrypt('{"id":"7","flags":{"there":1}}');
  await simulation.findOutWhoPlays();
  expect([cloud.uploads, simulation.stopped]).toEqual([1, "elsewhere"]);
});

test.each([
  ["nobody knows what the cloud holds", { successful: false }],
  ["a store finds nothing where something was", { successful: true }],
])("as long as %s, nothing is written over it", async (_, answer) => {
  // The saver has to know that the cloud holds something. Before a first save, an empty answer
  // would mean that the place is free.
  await setFlag("here");
  await vi.waitFor(() => expect(cloud.uploads).toBe(1));
  cloud.read = () => answer;
  await setFlag("later");
  await new Promise((resolve) => setTimeout(resolve, 5));
  expect([cloud.uploads, simulation.stopped]).toEqual([1, null]);
  cloud.read = read;
  // A refused upload is due again after the retry interval, not after the five minutes that follow
  // a success.
  pass(RETRY_INTERVAL_MS);
  await vi.waitFor(() => expect(cloud.uploads).toBe(2));
});

test("an earlier save that arrives late, over a newer one, is replaced at the next look", async () => {
  await setFlag("first");
  await vi.waitFor(() => expect(cloud.archives).toBe(1));
  const late = cloud.save;
  await setFlag("second");
  await vi.waitFor(() => expect(cloud.uploads).toBe(2));
  // The first save is in the lineage, so it counts as ours, but it isn't the latest there. That is
  // what makes the look send the player again.
  cloud.save = late;
  await simulation.findOutWhoPlays();
  await vi.waitFor(() => expect(cloud.uploads).toBe(3));
  // From here on only the cloud can answer.
  device.clear();
  expect(reload().proto.flags).toEqual({ first: 1, second: 1 });
});

test.each([
  ["gives nothing", { read: () => ({ successful: false }) }],
  ["takes nothing", { fails: true }],
])("a save whose answer got lost stays the device's own, however long the store %s", async (_, fault) => {
  cloud.losesAnswer = true;
  await setFlag("arrived");
  await vi.waitFor(() => expect(cloud.uploads).toBe(1));
  Object.assign(cloud, fault);
  // More turns than the lineage has room for, which is 1000. A store that takes nothing is still
  // asked each time, and each attempt puts the fingerprint of what the cloud holds back among the
  // first two, so it can't drop off the end. A store that gives nothing ends the attempt before
  // the lineage grows.
  for (let turn = 0; turn < 1100; turn++) {
    await playTurn(`${turn}`);
    await simulation.forceSaveNow();
    await new Promise((resolve) => setTimeout(resolve));
  }
  Object.assign(cloud, { read, fails: false, losesAnswer: false });
  // The device's copy wins only because the save in the cloud is still known as an ancestor.
  expect(reload().getPlayerTurnState("match")).toBe("1099");
  await simulation.forceSaveNow();
  await vi.waitFor(() => expect(cloud.uploads).toBe(2));
});

test("commands run in their order", async () => {
  // The same flag twice: in the wrong order `a` would end as 1.
  const commands = [createSetFlagCommand("a"), createSetFlagCommand("a", 0), createSetFlagCommand("b")];
  const results = await Promise.all(commands.map((command) => simulation.enqueue(command)));
  expect(results.map(({ successful }) => successful)).toEqual([true, true, true]);
  expect(commands.map(({ header }) => header?.sequenceId)).toEqual([1, 2, 3]);
  expect(gameState.player.proto.flags).toEqual({ a: 0, b: 1 });
});

test("a win is recorded at once, also on a network that never answers", () => {
  provide("collectionLevel", {} as never);
  holdUploads();
  simulation.enqueue(createIncrementBotStatsCommand(50, true));
  simulation.enqueue(createResolvedMatchCommand("m", true, 10, 9, false, 0, { isBotMatch: true }));
  // Read without any `await`, so both commands must have run and reached the device before
  // `enqueue` returned. A page that closes right after the win loses nothing.
  const later = reload();
  expect(later.proto.gamesWonByBotWinRate).toEqual({ 50: 1 });
  expect(later.playerStats.gamesWon).toBe(1);
});

test("a refused command says why, changes nothing, and is saved like any other of its kind", async () => {
  const refused = await setFlag("");
  expect(refused).toMatchObject({ successful: false, errorMessage: "Flag name is required" });
  const unknown = createCommand("beginLevel", {});
  expect((await simulation.enqueue(unknown)).errorMessage).toBe("No handler registered for command case 4");
  // The case is named but carries no value, so the handler is found and has to refuse the payload
  // itself.
  const empty = { ...unknown, PlayerCommandInternal: { case: "grantResource" } as never };
  expect((await simulation.enqueue(empty)).errorMessage).toBe("GrantResource payload missing");
  const spend = await simulation.enqueue(createGrantResourceCommand(1, -5, ""));
  expect(spend.errorMessage).toBe("Adjusting resource 1 by -5 would make it negative (current 0)");
  expect(gameState.player.proto).toMatchObject({ flags: {}, wallet: {} });
  // Nothing has changed, yet an urgent command asks for a save even when it is refused.
  await vi.waitFor(() => expect(cloud.uploads).toBe(1));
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
  // Not awaited, since it can't settle before the start. The flag set next overtakes it, so a
  // waiting command doesn't hold up the others.
  const purchase = simulation.enqueue(createCommand("dummy", {}));
  await setFlag("a");
  expect(give).not.toHaveBeenCalled();
  services.initialized = true;
  expect((await purchase).successful).toBe(true);
});

test("a command that breaks down ends everything, and nothing half done is saved", async () => {
  await setFlag("saved");
  let queued: Promise<unknown> | undefined;
  // Queues a command from within, changes the player and then breaks, so there is both something
  // waiting and something half done.
  registerCommand("dummy", (_, { player }) => {
    queued = setFlag("queued");
    player.setFlag("half");
    throw new Error("broken");
  });
  // The handler runs before `enqueue` returns; otherwise `queued` would still be undefined below.
  const broken = simulation.enqueue(createCommand("dummy", {}));
  await Promise.all([
    expect(broken).rejects.toThrow("broken"),
    expect(queued).rejects.toThrow("SimulationManager panicked"),
  ]);
  // What was queued at the breakdown is rejected, but what comes afterwards gets an ordinary
  // refusal.
  expect((await setFlag("late")).errorMessage).toBe("SimulationManager is in panicked state");
  expect(simulation.stopped).toBe("panicked");
  // Both ways to a save are tried, the explicit one and the tick. The flag `half` must come by
  // neither.
  await simulation.forceSaveNow();
  pass(LOCAL_SAVE_INTERVAL_MS);
  expect(reload().proto.flags).toEqual({ saved: 1 });
});

test("each change is on the device a moment later, and in the cloud every five minutes", async () => {
  await simulation.enqueue(createGrantResourceCommand(1, 5, ""));
  // Set past the queue: the saver follows the player's changes, not the commands.
  gameState.player.setFlag("seen");
  await vi.waitFor(() => expect(reload().proto).toMatchObject({ wallet: { 1: 5 }, flags: { seen: 1 } }));
  // 290 seconds, 29 ticks, and the upload is not due. The 30th tick reaches the 300 seconds.
  pass(REMOTE_SAVE_INTERVAL_MS - LOCAL_SAVE_INTERVAL_MS);
  expect(cloud.uploads).toBe(0);
  pass(LOCAL_SAVE_INTERVAL_MS);
  await vi.waitFor(() => expect([cloud.uploads, cloud.archives]).toEqual([1, 1]));
});

test("what a full device refused is there as soon as it has room", async () => {
  const { set } = webStorage;
  webStorage.set = () => false;
  await setFlag("a");
  webStorage.set = set;
  // The save that the device refused still goes to the cloud, from where the flag would come back
  // and hide that the device lacks it.
  cloud.save = new Uint8Array();
  expect(reload().proto.flags).toEqual({});
  pass(LOCAL_SAVE_INTERVAL_MS);
  expect(reload().proto.flags).toEqual({ a: 1 });
});

test("saves that come together share an upload, and those that come during one the next", async () => {
  const release = holdUploads();
  simulation.forceSaveNow();
  simulation.forceSaveNow();
  // Lets the first upload take its save and get stuck in the store. What is asked for now has to
  // wait for the next one.
  await new Promise((resolve) => setTimeout(resolve, 5));
  simulation.forceSaveNow();
  gameState.player.setFlag("late");
  // Takes the place of the save that waits already, so four requests make two uploads, and the
  // second has the late flag.
  simulation.forceSaveNow();
  release();
  await vi.waitFor(() => expect([cloud.uploads, cloud.archives]).toEqual([2, 1]));
  device.clear();
  expect(reload().proto.flags).toEqual({ late: 1 });
});

test("a save that waits for an upload gets its turn though that breaks down", async () => {
  const release = holdUploads();
  // Breaks down once and puts itself right before it throws, so the second upload meets a working
  // store.
  cloud.read = () => {
    cloud.read = read;
    throw new Error("broken");
  };
  await setFlag("first");
  await new Promise((resolve) => setTimeout(resolve, 5));
  await setFlag("second");
  release();
  await vi.waitFor(() => expect(cloud.uploads).toBe(1));
  device.clear();
  expect(reload().proto.flags).toEqual({ first: 1, second: 1 });
});

test("nothing is written after the player was abandoned, nor by an upload that had begun", async () => {
  const release = holdUploads();
  await setFlag("a");
  await new Promise((resolve) => setTimeout(resolve, 5));
  // The copy with `a` is removed, so whatever is found at the end was written after the player was
  // given up.
  device.clear();
  gameState.player.setFlag("b");
  simulation.abandonAndStop();
  // The held upload now asks whether it may replace the cloud's save, and the stopped saver says
  // no.
  release();
  await simulation.forceSaveNow();
  await new Promise((resolve) => setTimeout(resolve, 5));
  expect([device.size, cloud.uploads]).toEqual([0, 0]);
});

test("a page leaves the player, with all that they did there, to one that started later", async () => {
  holdUploads();
  gameState.player.setFlag("done here");
  // No time has passed since, which is within the 500 ms in which a page may still write. That is
  // just enough to hand over the flag, while the next command is already refused.
  takePlayer("another");
  expect((await setFlag("late")).successful).toBe(false);
  expect(reload().proto.flags).toEqual({ "done here": 1 });
  expect(simulation.stopped).toBe("elsewhere");
});

test.each([
  ["", 60_000],
  [", nor when the clock was set back", -60_000],
])("a page that slept while another one took the player writes nothing any more%s", async (_, passed) => {
  takePlayer("another");
  // A minute on is past the 500 ms of grace. A minute back gives a negative time, which tells
  // nothing about how long ago it was and counts as too long.
  clock += passed;
  gameState.player.setFlag("old");
  await simulation.forceSaveNow();
  await setFlag("late");
  expect([cloud.uploads, reload().proto.flags]).toEqual([0, {}]);
});

test("whenever the page dies, the last urgent command that was done is there again", async () => {
  const deaths: { device: [string, string][]; save: Uint8Array; done: number }[] = [];
  let done = 0;
  const watched = webStorage.set;
  // Takes a copy of the device's entries, as the map goes on changing. The store swaps its save
  // for a new one, so a reference will do.
  const mayDieHere = () => deaths.push({ device: [...device], save: cloud.save, done });
  webStorage.set = (key, value) => {
    mayDieHere();
    // A page may die just before a write or just after it. `push` answers with the new length,
    // which is above 0, so a successful write still answers true.
    return watched(key, value) && mayDieHere() > 0;
  };
  for (let step = 1; step <= 8; step++) {
    // Steps 3 and 6 fail, steps 2, 5 and 8 arrive without an answer, and 1, 4 and 7 go well.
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
    const player = loadPlayer(BLOB, 7, death.save);
    // At least, not exactly: a step may be stored before its command has answered and `done` has
    // moved on.
    expect(player.proto.flags.step ?? 0).toBeGreaterThanOrEqual(death.done);
  }
  // The loop itself takes only eight snapshots, so this shows that the writes to the device were
  // watched too.
  expect(deaths.length).toBeGreaterThan(30);
});

test("however long the cloud can't be reached, the device goes on from what it has", async () => {
  await playTurn("online");
  cloud.fails = true;
  // The cloud keeps the save of "online", from which each later copy on the device descends, so
  // the device goes first.
  for (let turn = 0; turn < 150; turn++) await playTurn(`offline ${turn}`);
  expect(reload().getPlayerTurnState("match")).toBe("offline 149");
});

test("a device without room for its copy goes on from the cloud's", async () => {
  await playTurn("fits");
  // Refuses only keys that end in the blob's name, which the player's copy does. The older copy
  // with "fits" stays and must not win over the cloud.
  webStorage.set = (key, value) => !key.endsWith(BLOB) && !!device.set(key, value);
  await playTurn("too long");
  await vi.waitFor(() => expect(reload().getPlayerTurnState("match")).toBe("too long"));
  // Granting is not urgent and would wait for its five minutes. It goes up at once because the
  // saver finds that the device did not take the change.
  await simulation.enqueue(createGrantResourceCommand(1, 5, ""));
  await vi.waitFor(() => expect(reload().proto.wallet).toEqual({ 1: 5 }));
});

test.each([
  ["only the cloud", true, false, true],
  ["only the device", false, true, true],
  ["nobody", true, true, false],
])("a save tells whether the player is safe: %s takes it", async (_, deviceFails, cloudFails, isSafe) => {
  if (deviceFails) webStorage.set = () => false;
  cloud.fails = cloudFails;
  gameState.player.setFlag("paid");
  // Waits for the upload only where the device lacks the change; one place that has it is enough.
  expect(await simulation.forceSaveNow()).toBe(isSafe);
});

test("a scripted match, which is not to be saved, stays out of uploads asked for before", async () => {
  const release = holdUploads();
  simulation.forceSaveNow();
  simulation.forceSaveNow();
  // The bytes of an upload are made when it is asked for, so what the script does from here on
  // can't get into them.
  simulation.persistenceEnabled = false;
  gameState.player.setFlag("scripted");
  release();
  await vi.waitFor(() => expect(cloud.uploads).toBe(1));
  await new Promise((resolve) => setTimeout(resolve, 5));
  expect(reload().proto.flags).toEqual({});
});

test("a save of another device counts more than what this one played on from an older save", async () => {
  await playTurn("here");
  const other = encrypt(JSON.stringify({ id: "7", playerTurnStates: { match: "there" } }));
  cloud.fails = true;
  await playTurn("offline");
  expect(reload().getPlayerTurnState("match")).toBe("offline");
  // The device's copy descends from "here" and not from this save, so it loses although it was
  // played on offline.
  cloud.save = other;
  expect(reload().getPlayerTurnState("match")).toBe("there");
  // From now on it is this device's own.
  await startAgain();
  // The restart took the other device's save into the lineage, so a copy made on top of it goes
  // before it again.
  await playTurn("offline again");
  expect(reload().getPlayerTurnState("match")).toBe("offline again");
});

test("what a device has paid comes again, once, when another one has saved the player without it", async () => {
  services.initialized = true;
  expect(await simulation.payDebt("prize", createGrantResourceCommand(1, 500, ""))).toBeDefined();
  // The other device's player has 20 and no prize. The note on this device brings the 500 once
  // more, which makes 520.
  await startAgain(Player.fromJson('{"id":"7","wallet":{"1":20}}'));
  await vi.waitFor(() => expect(gameState.player.getWalletBalance(1)).toBe(520));
  // This player has the prize already, so the same note must pay nothing.
  await startAgain(gameState.player);
  await new Promise((resolve) => setTimeout(resolve, 5));
  expect(gameState.player.getWalletBalance(1)).toBe(520);
});

/**
 * A new command each time, because `enqueue` writes its sequence number into the one it gets.
 */
const gift = () => createGrantResourceCommand(1, 500, "");
const inClear = () => JSON.stringify([["old", toJsonText(PlayerCommandSchema, gift())]]);

test.each<[string, book: (another: string) => string]>([
  ["somebody has written", inClear],
  ["belongs to another player", (another) => another],
])("a book of debts that %s is worth nothing", async (_, write) => {
  services.initialized = true;
  await simulation.payDebt("prize", gift());
  // A sealed text begins with the key it was kept under. Copied from player 7 to player 8 it still
  // decrypts, but names the wrong place; plain JSON fails before that.
  device.set("__player_8_debts", write(device.get("__player_7_debts")!));
  await startAgain(Player.fromJson('{"id":"8"}'));
  await new Promise((resolve) => setTimeout(resolve, 5));
  expect(gameState.player.getWalletBalance(1)).toBe(0);
});

test("a device notes the latest of what it has paid, and pays nothing again that it has forgotten", async () => {
  for (let debt = 0; debt < 130; debt++) await simulation.payDebt(`prize ${debt}`, gift());
  // The latest 100 of 130 stay noted, from 30 to 129.
  expect([0, 29, 30, 129].map((debt) => isNoted(`prize ${debt}`))).toEqual([false, false, true, true]);
  // Its note is gone, yet it isn't paid a second time: the balance stays at 130 times 500, or
  // 65,000.
  await simulation.payDebt("prize 0", gift());
  expect(gameState.player.getWalletBalance(1)).toBe(130 * 500);
});
