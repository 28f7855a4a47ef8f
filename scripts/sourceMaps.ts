/*
 * Has a release build make source maps that its scripts don't mention, then takes them out of the
 * bundle and writes them to a folder next to the output.
 */
import { mkdirSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import type { Plugin } from "vite";

/** A release keeps its source maps for reading crash reports: beside the build, for players need none. */
export function sourceMaps(): Plugin {
  let isWritten: boolean;
  return {
    name: "source-maps",
    apply: (_, { command, mode }) => command === "build" && mode === "release",
    config: () => ({ build: { sourcemap: "hidden" } }),
    configResolved({ build }) {
      isWritten = build.write;
    },
    generateBundle: {
      order: "post",
      handler({ dir }, bundle) {
        for (const [name, file] of Object.entries(bundle)) {
          if (file.type !== "asset" || !name.endsWith(".map")) continue;
          // Done even when nothing is written, so the bundle holds no maps either way.
          delete bundle[name];
          if (!isWritten) continue;
          // With dist as the output, assets/game.js.map goes to dist-maps/assets/game.js.map.
          const path = join(`${dir}-maps`, name);
          mkdirSync(dirname(path), { recursive: true });
          writeFileSync(path, file.source);
        }
      },
    },
  };
}
