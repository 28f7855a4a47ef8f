import { createHash } from "node:crypto";
import { mkdirSync } from "node:fs";
import { join } from "node:path";
import { open, type RootDatabase } from "lmdb";

/**
 * Records on disk. What one request writes is kept whole or not at all, and is there before it is answered. Folder names
 * are ours; ids may come from outside and are hashed into keys.
 */
export class Store {
  private readonly records: RootDatabase<Buffer, string>;

  constructor(root: string) {
    try {
      mkdirSync(root, { recursive: true, mode: 0o700 });
      this.records = open({ path: join(root, "world.mdb"), encoding: "binary" });
    } catch (error) {
      const message = `The data folder ${root} can't be used: ${(error as Error).message}`;
      throw Object.assign(new Error(message), { stack: message });
    }
  }

  /** All that happens inside counts, or nothing when it throws. */
  transaction<Result>(work: () => Result): Result {
    return this.records.transactionSync(work);
  }

  readBytes(folder: string, id: string): Buffer | undefined {
    return this.records.get(keyOf(folder, id));
  }

  writeBytes(folder: string, id: string, content: string | Uint8Array): void {
    this.records.putSync(keyOf(folder, id), Buffer.from(content));
  }

  read<T>(folder: string, id: string | number): T | undefined {
    const bytes = this.readBytes(folder, String(id));
    return bytes && (JSON.parse(bytes.toString()) as T);
  }

  write(folder: string, id: string | number, record: object): void {
    this.writeBytes(folder, String(id), JSON.stringify(record));
  }

  remove(folder: string, id: string): void {
    this.records.removeSync(keyOf(folder, id));
  }

  removeFolder(folder: string): void {
    const keys = [...this.records.getKeys({ start: `${folder}/`, end: `${folder}0` })]; // "0" follows "/"
    for (const key of keys) this.records.removeSync(key);
  }

  close(): Promise<void> {
    return this.records.close();
  }
}

const keyOf = (folder: string, id: string) =>
  `${folder}/${createHash("sha256").update(id).digest("hex").slice(0, 40)}`;
