import { readFile } from "node:fs/promises";
import { join } from "node:path";

const CONTENT_FILE = /^\/Assets\/\w+\/(ios|android)\/(Manifest|ContentSet)-\d+\.\d+\.\d+\.zip$/;

/** A delivered archive, or nothing when the path names none or the content is not built yet. */
export async function readContentFile(contentDir: string, path: string): Promise<Buffer | undefined> {
  if (!CONTENT_FILE.test(path)) return undefined;
  return readFile(join(contentDir, path)).catch(() => undefined);
}
