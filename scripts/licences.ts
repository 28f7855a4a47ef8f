import { appendFileSync, readFileSync } from "node:fs";
import { join } from "node:path";
import type { Plugin } from "vite";

const FONT = "@fontsource-variable/nunito";

/** Puts the licences of all that others made into the build. Vite knows those of the libraries, but not the font's. */
export function licences(): Plugin {
  let root: string;
  return {
    name: "licences",
    apply: "build",
    config: () => ({ build: { license: { fileName: "licences.md" } } }),
    configResolved(config) {
      root = config.root;
    },
    writeBundle({ dir }) {
      const licence = readFileSync(join(root, "node_modules", FONT, "LICENSE"), "utf8");
      appendFileSync(join(dir!, "licences.md"), `\n## ${FONT}\n\n${licence}`);
    },
  };
}
