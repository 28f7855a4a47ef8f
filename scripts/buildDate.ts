import { appendFileSync } from "node:fs";
import { join } from "node:path";
import type { Plugin } from "vite";

/** Tells the built game when it was built. */
export function buildDate(): Plugin {
  return {
    name: "build-date",
    apply: "build",
    writeBundle({ dir }) {
      const now = new Date().toISOString().replace(/\.\d+/, "");
      appendFileSync(join(dir!, "environment.txt"), `BUILT_ON=${now}\n`);
    },
  };
}
