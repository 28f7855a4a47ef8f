/*
 * Checks the save format and the choice of the save that a start goes on from. The format is
 * compared with a second implementation on Node's own crypto, so that an error in one can't hide
 * in the other. The loading tests put copies into a map behind `webStorage`, hand `loadPlayer` the
 * cloud's bytes, and tell by the login count which save was read.
 */
import { createCipheriv, createDecipheriv, pbkdf2Sync } from "node:crypto";
import { create, toBinary } from "@bufbuild/protobuf";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { buildSettings } from "../../core/settings/buildSettings";
import { replaceService } from "../../platform/replaceService";
import { storageOn } from "../../platform/testStorage";
import { webStorage } from "../../platform/webStorage";
import { PlayerSchema } from "../../schema/generated/game_pb";
import { Player } from "../player";
import { startTestWorld } from "../testWorld";
import { loadPlayer } from "./loadPlayer";
import { decrypt, encrypt } from "./saveFormat";

const BLOB = "PlayerState-11";
const device = new Map<string, string>();
let undo: () => void;

beforeEach(() => {
  device.clear();
  undo = replaceService(webStorage, storageOn(device));
  startTestWorld();
});
afterEach(() => undo());

/** The same format, written down a second time. */
const secret = pbkdf2Sync(buildSettings.savePassPhrase, buildSettings.saveSalt, 1000, 48, "sha1");
/**
 * The 48 derived bytes are cut as in `saveFormat`: 32 for the key, the last 16 for the vector.
 * Spread, they fit both the encrypting and the decrypting call.
 */
const cipher = ["aes-256-cbc", secret.subarray(0, 32), secret.subarray(32)] as const;

test("a save is the text in two bytes a character, encrypted with the build's key", () => {
  // The ship lies outside the basic plane: two UTF-16 units, thus four bytes, which an encoder
  // that went by code points would get wrong.
  const text = '{"flags":{"Überfahrt 🚢":1}}';
  const save = encrypt(text);
  const encryption = createCipheriv(...cipher);
  expect(Buffer.from(save)).toEqual(
    Buffer.concat([encryption.update(Buffer.from(text, "utf16le")), encryption.final()]),
  );
  const decryption = createDecipheriv(...cipher);
  expect(Buffer.concat([decryption.update(save), decryption.final()]).toString("utf16le")).toBe(text);
  expect(decrypt(save)).toBe(text);
  expect([encrypt(""), decrypt(new Uint8Array())]).toEqual([new Uint8Array(), ""]);
  // Two whole blocks, so the length is fine and only the padding can give it away.
  expect(() => decrypt(new Uint8Array(32))).toThrow();
});

test("the browser's own key is the same", async () => {
  const save = encrypt("Ahoy!");
  // `encrypt` has already left a key in the module, with which `prepareCipher` would return at
  // once. Only a fresh module derives one by the browser's way.
  vi.resetModules();
  const fresh = await import("./saveFormat");
  await fresh.prepareCipher();
  expect(fresh.decrypt(save)).toBe("Ahoy!");
});

const base64 = (bytes: Uint8Array) => Buffer.from(bytes).toString("base64");
const raw = (id: bigint) => toBinary(PlayerSchema, create(PlayerSchema, { id, loginCount: 3 }));
const encrypted = (id: number) => encrypt(`{"id":"${id}","loginCount":5}`);
const nothing = new Uint8Array();

test("an account without a save starts as a new player", () => {
  const player = loadPlayer(BLOB, 7, nothing);
  expect(player).toMatchObject({ id: 7, loginCount: 0, installDate: new Date(1_750_000_000_000) });
  expect(player.proto).toMatchObject({ lastEntityId: 100n, playerHistory: { sessionCount: 0 } });
});

test("the device's copy is taken when the cloud has none, but only that of the same player", () => {
  device.set(`__player_7_${BLOB}`, base64(encrypted(7)));
  expect(loadPlayer(BLOB, 7, nothing).loginCount).toBe(5);
  // The key still names player 7, but the id inside the save decides.
  device.set(`__player_7_${BLOB}`, base64(encrypted(8)));
  expect(loadPlayer(BLOB, 7, nothing).loginCount).toBe(0);
  device.set(`__player_7_${BLOB}`, "not a save");
  expect(loadPlayer(BLOB, 7, nothing).loginCount).toBe(0);
});

test("a save from before encryption is read, but none of somebody else", () => {
  expect(loadPlayer(BLOB, 7, raw(7n)).loginCount).toBe(3);
  // In the cloud a foreign save is an error in either format, while on the device it is merely
  // passed over.
  for (const save of [raw(8n), encrypted(8)]) {
    expect(() => loadPlayer(BLOB, 7, save)).toThrow("belongs to another player");
  }
});

test("the copy that all accounts shared goes to the first that plays and has none", () => {
  device.set(`__player_${BLOB}`, base64(encrypted(7)));
  expect(loadPlayer(BLOB, 7, nothing).loginCount).toBe(5);
  expect([...device.keys()]).toEqual([`__player_7_${BLOB}`]);
  // Player 7 has a copy by now, so the shared one is not taken, yet it goes away all the same.
  device.set(`__player_${BLOB}`, base64(encrypted(9)));
  expect(loadPlayer(BLOB, 7, nothing).loginCount).toBe(5);
  expect([...device.keys()]).toEqual([`__player_7_${BLOB}`]);
});

test("a player comes back whole from its text", () => {
  const player = Player.fromJson(
    '{"id":"42","wallet":{"1":100},"sessionTime":"2023-11-14T22:13:20.123456789Z"}',
  );
  // Nine decimals have to survive; a `Date` would keep three.
  expect(player.proto.sessionTime).toMatchObject({ seconds: 1_700_000_000n, nanos: 123_456_789 });
  expect(Player.fromBinary(player.toBinary()).toJson()).toBe(player.toJson());
});
