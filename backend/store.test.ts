/*
 * Runs the store against a real database in a temporary folder that is new for each test. The
 * tests open the store themselves, so that one of them can open it again on the same folder.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, test } from "vitest";
import { Store } from "./store";

let root: string;
let store: Store;
const open = () => {
  store = new Store(root);
};

beforeEach(() => {
  root = mkdtempSync(join(tmpdir(), "store-"));
});
afterEach(async () => {
  await store.close();
  rmSync(root, { recursive: true });
});

test("a request that breaks off leaves everything as it was", async () => {
  open();
  store.write("accounts", 1, { deleted: false });
  store.writeBytes("games/1/blobs", "save", "progress");
  const deletion = () =>
    store.transaction(() => {
      store.removeFolder("games/1");
      store.write("accounts", 1, { deleted: true });
      // Thrown after the removal and the write, so both have to be undone.
      throw new Error("killed");
    });
  expect(deletion).toThrow("killed");
  await store.close();
  open();
  expect(store.read("accounts", 1)).toEqual({ deleted: false });
  expect(store.readBytes("games/1/blobs", "save")?.toString()).toBe("progress");
});

test("a folder goes with all that is in it, and no other", () => {
  open();
  // "games/10" begins with the same text as "games/1", but its keys start with "games/10/", which
  // sorts after the range from "games/1/" to "games/10".
  for (const folder of ["games/1", "games/1/blobs", "games/10", "games/2"]) store.write(folder, "player", {});
  store.removeFolder("games/1");
  const left = ["games/1", "games/1/blobs", "games/10", "games/2"].map((folder) =>
    store.read(folder, "player"),
  );
  expect(left).toEqual([undefined, undefined, {}, {}]);
});

test("a folder that can't be used is named", () => {
  // The cleanup after each test closes `store`, so this test needs one that works too.
  open();
  const other = join(root, "other");
  mkdirSync(other);
  writeFileSync(join(other, "world.mdb"), "no database");
  expect(() => new Store(other)).toThrow(`The data folder ${other} can't be used: `);
});
