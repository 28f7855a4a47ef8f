import { createHash } from "node:crypto";
import { mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";

/**
 * Records on disk, one file each. A write is complete before it returns and replaces the old file in one
 * step, so a killed process leaves every record either as it was or as it was answered. Nothing is kept in
 * memory. Folder names are ours; ids may come from outside and are hashed into file names.
 */
export class Store {
  constructor(private readonly root: string) {
    mkdirSync(root, { recursive: true, mode: 0o700 });
  }

  readBytes(folder: string, id: string): Buffer | undefined {
    try {
      return readFileSync(this.pathOf(folder, id));
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === "ENOENT") return undefined;
      throw error;
    }
  }

  writeBytes(folder: string, id: string, content: string | Uint8Array): void {
    const path = this.pathOf(folder, id);
    mkdirSync(dirname(path), { recursive: true });
    writeFileSync(`${path}.new`, content);
    renameSync(`${path}.new`, path);
  }

  read<T>(folder: string, id: string | number): T | undefined {
    const bytes = this.readBytes(folder, String(id));
    return bytes && (JSON.parse(bytes.toString()) as T);
  }

  write(folder: string, id: string | number, record: object): void {
    this.writeBytes(folder, String(id), JSON.stringify(record));
  }

  remove(folder: string, id: string): void {
    rmSync(this.pathOf(folder, id), { force: true });
  }

  removeFolder(folder: string): void {
    rmSync(join(this.root, folder), { recursive: true, force: true });
  }

  private pathOf(folder: string, id: string): string {
    return join(this.root, folder, createHash("sha256").update(id).digest("hex").slice(0, 40));
  }
}
